#pragma once
#include <string>

namespace kiv {

/// Adds a line to the file for tests to read; a person at a display sees it in a small window, too.
void show(const char* title, const char* file, const std::string& line);
/// The arguments, with | between two.
std::string joinArguments(int count, char** words);

}  // namespace kiv
