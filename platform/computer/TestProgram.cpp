#include "platform/computer/TestProgram.h"

#include <strings.h>

#include <filesystem>
#include <stdexcept>

#include "platform/threads/CommandLine.h"

namespace platform {

TestProgram::Body TestProgram::find(const std::string& path) {
  size_t begin = path.find_last_of("/\\") + 1;
  std::string name = path.substr(begin, path.find('.', begin) - begin);
  const TestProgram* program = first;
  while (program && strcasecmp(program->name_, name.c_str()) != 0) program = program->next_;
  return program ? program->body_ : nullptr;
}

Command TestProgram::command(const std::string& commandLine) {
  auto words = splitWords(commandLine);
  if (words.empty() || !find(words[0])) return {};
  return {"/proc/self/exe", words};
}

void TestProgram::install(const std::string& windowsPath, const Computer& computer) {
  // Started under any other name it would be the tests again, and start itself without end.
  if (!find(windowsPath)) throw std::invalid_argument("no test program has the name of " + windowsPath);
  std::filesystem::path place = computer.file(windowsPath);
  std::filesystem::create_directories(place.parent_path());
  std::filesystem::remove(place);
  std::filesystem::create_symlink(std::filesystem::read_symlink("/proc/self/exe"), place);
}

}  // namespace platform
