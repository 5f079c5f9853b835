#pragma once
#include <optional>
#include <string>
#include <vector>

/// The terminal at which a person takes the script's place.
namespace kiv::console {

bool isThere();
void say(const std::string& line);
/// Waits for a line, and answers its words; nothing at the end of the input.
std::optional<std::vector<std::string>> ask();
/// For names that come from outside: none of their characters is to steer the terminal. "-" for an empty one.
std::string printable(std::string text);

}  // namespace kiv::console
