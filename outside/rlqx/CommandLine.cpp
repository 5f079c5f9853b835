#include "outside/rlqx/CommandLine.h"

#include <algorithm>
#include <cstdlib>

#include "framework/base/Lowercase.h"

namespace kiv {

CommandLine CommandLine::parse(const std::string& arguments) {
  // Shells put them around the whole word: "/F=My Printer".
  std::string text = ' ' + arguments;
  std::erase(text, '"');
  const std::string lowered = toLower(text);
  auto valueOf = [&](const char* option) {
    const size_t found = lowered.find(option);
    if (found == text.npos) return std::string();
    size_t begin = found + std::char_traits<char>::length(option), end = text.size();
    for (const char* next : {" /f=", " /m=", " /t=", " /l="}) end = std::min(end, lowered.find(next, begin));
    std::string value = text.substr(begin, end - begin);
    value.erase(value.find_last_not_of(' ') + 1);
    return value;
  };
  CommandLine line{.printer = valueOf(" /f="), .model = valueOf(" /m=")};
  if (const std::string topic = valueOf(" /t="); !topic.empty()) line.topic = std::atoi(topic.c_str());
  return line;
}

}  // namespace kiv
