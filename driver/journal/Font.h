#pragma once
#include <winddi.h>

#include <optional>
#include <string>

namespace kiv::journal {

/// By which name programs find the font; empty when nobody knows.
std::u16string familyOf(FONTOBJ* font);
/// All that a journal says of it: the 320 bytes by which any printer's player finds one like it.
std::string describeFont(FONTOBJ* font);

}  // namespace kiv::journal
