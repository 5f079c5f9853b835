#pragma once
#include "platform/programs/rescomp/Tokens.h"

namespace rescomp {

/// What a name of the layer's headers stands for, such as WS_TABSTOP; null when it stands for no number.
const uint32_t* findConstant(std::string_view name);

//   number = term ([|+-] term)*
//   term   = 1234 | WS_TABSTOP | - term | ~ term | ( number )
uint32_t takeNumber(Tokens& tokens);
/// A number that may take something away from what its statement gives by itself: NOT WS_VISIBLE | WS_TABSTOP
uint32_t takeStyle(Tokens& tokens, uint32_t given);

}  // namespace rescomp
