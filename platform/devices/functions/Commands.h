#pragma once
// The lines that people, and tests, type while a device runs: a table for each kind of device.

#include <cstring>
#include <functional>
#include <span>
#include <string>

namespace platform {

template <class Device>
struct Command {
  const char* words;  // what it begins with; what follows is its arguments
  const char* arguments;
  const char* help;
  void (*run)(Device& device, const std::string& first, const std::string& rest);
};

/// Does what the line says; false when no command of the table does.
template <class Device>
bool obey(std::span<const Command<Device>> commands, Device& device, const std::string& line) {
  for (const auto& command : commands) {
    size_t size = strlen(command.words);
    if (!(line + ' ').starts_with(std::string(command.words) + ' ') || !command.run) continue;
    std::string arguments = line.size() > size ? line.substr(size + 1) : "";
    size_t end = std::min(arguments.find(' '), arguments.size());
    command.run(device, arguments.substr(0, end), arguments.substr(std::min(end + 1, arguments.size())));
    return true;
  }
  return false;
}

std::string helpLine(const char* words, const char* arguments, const char* help);

template <class Device>
std::string helpOf(std::span<const Command<Device>> commands) {
  std::string text;
  for (const auto& command : commands) text += helpLine(command.words, command.arguments, command.help);
  return text;
}

/// Hands over the lines of standard input until "quit", and says "done: LINE" behind each, or what is wrong with it.
/// When they end without that, it goes on until somebody ends the program.
void takeCommands(const std::function<void(const std::string& line)>& obey);

/// Throw std::invalid_argument. Without a text it is once.
size_t numberIn(const std::string& text);
size_t timesIn(const std::string& text);

}  // namespace platform
