#pragma once
#include <string>

namespace platform {

/// All windows that can be seen with their controls, a line each, those in front first.
std::string listWindows();
/// The whole screen, as PNG.
void savePicture(const std::string& file);
/// Throws Desk::Missing: the sentence, all windows, and where a picture of them lies.
[[noreturn]] void failAtDesk(const std::string& sentence);

}  // namespace platform
