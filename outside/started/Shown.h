#pragma once
#include <string>

namespace kiv {

/// Adds a line to the file for tests to read. A person at a display sees the text in a small window, which takes the
/// place of the last one with that title.
void show(const char* title, const char* file, const std::string& line, const std::string& text);
/// The arguments, with | between two.
std::string joinArguments(int count, char** words);

}  // namespace kiv
