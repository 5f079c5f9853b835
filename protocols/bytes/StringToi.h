#pragma once
#include <string>

namespace kiv {

/// The numbers of object-store texts, no further than the limits of an int:
///
///   #1F   hexadecimal
///   012   decimal 12: one leading 0 is dropped
///   else  as C reads it, so that 0012 is octal; nothing is 0
///
/// Raises a Win32Exception without a code when anything is left over, as in "12 " and "0x10".
int StringToi(const std::string& text);

}  // namespace kiv
