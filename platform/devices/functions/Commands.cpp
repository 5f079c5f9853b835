#include "platform/devices/functions/Commands.h"

#include <iostream>
#include <stdexcept>

#include "platform/include/winbase.h"

namespace platform {

std::string helpLine(const char* words, const char* arguments, const char* help) {
  std::string usage = std::string(words) + ' ' + arguments;
  usage.resize(std::max<size_t>(usage.size() + 1, 32), ' ');
  return "  " + usage + help + '\n';
}

void takeCommands(const std::function<void(const std::string& line)>& obey) {
  for (std::string line; std::getline(std::cin, line) && line != "quit";) try {
      if (line.empty()) continue;
      obey(line);
      puts(("done: " + line).c_str());
      fflush(stdout);
    } catch (const std::exception& error) {
      printf("%s: %s\n", line.c_str(), error.what());
      fflush(stdout);
    }
  if (!std::cin) Sleep(INFINITE);
}

size_t numberIn(const std::string& text) {
  if (text.empty() || text.find_first_not_of("0123456789") != std::string::npos || text.size() > 9)
    throw std::invalid_argument("it needs a number");
  return std::stoul(text);
}

size_t timesIn(const std::string& text) {
  return text.empty() ? 1 : numberIn(text);
}

}  // namespace platform
