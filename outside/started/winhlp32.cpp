// The help program. Others take the hand out of its file that they show over links.

#include <windows.h>

#include <cstring>

#include "outside/script/TextFile.h"
#include "outside/started/Shown.h"

namespace kiv {
namespace {

/// The name of a help file is the rest of the command line, with its blanks: nobody quotes it.
const char* argumentsOf(const char* line) {
  const char* end = std::strchr(*line == '"' ? line + 1 : line, *line == '"' ? '"' : ' ');
  if (!end) return "";
  return end + 1 + std::strspn(end + 1, " ");
}

/// What stands under a title such as "Ink [218]". All of the file when it has no such topic.
std::string findTopic(const std::string& text, const std::string& topic) {
  std::string all, found;
  bool isWanted = false;
  for (std::string line : splitLines(text)) {
    if (const size_t mark = line.rfind(" ["); mark != line.npos && line.ends_with(']')) {
      isWanted = line.substr(mark) == " [" + topic + "]";
      line.resize(mark);
    }
    all += (all.empty() ? "" : "\n\n") + line;
    if (isWanted) found += (found.empty() ? "" : "\n\n") + line;
  }
  return found.empty() ? all : found;
}

/// "-n218 -wmain2 C:\ink.hlp", or "1 218 C:\ink.hlp>status" with the name of a window of this program.
std::string answer(const std::string& arguments) {
  const size_t first = arguments.find(' '), second = arguments.find(' ', first + 1);
  if (first == arguments.npos || second == arguments.npos) return arguments;
  const std::string topic = arguments.starts_with("-n") ? arguments.substr(2, first - 2)
                                                        : arguments.substr(first + 1, second - first - 1);
  const std::string file = arguments.substr(second + 1, arguments.find('>') - second - 1);
  const auto text = TextFile(file).read();
  return text ? findTopic(*text, topic) : "There is no help: " + file + " is missing.";
}

}  // namespace
}  // namespace kiv

int main() {
  const std::string arguments = kiv::argumentsOf(GetCommandLineA());
  kiv::show("Help", "C:\\help.txt", arguments, kiv::answer(arguments));
  return 0;
}
