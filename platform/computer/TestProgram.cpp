#include "platform/computer/TestProgram.h"

#include <strings.h>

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

}  // namespace platform
