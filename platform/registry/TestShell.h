#pragma once
#include <cstdio>
#include <string>

#include "platform/computer/Computer.h"

/// What the sqlite3 shell answers for a file of a computer's registry: sqlite(own, "machine", "SELECT ...").
inline std::string sqlite(const platform::Computer& computer, const std::string& file,
                          const std::string& sql) {
  std::string command =
      "sqlite3 '" + (computer.root() / "registry" / file).string() + "' \"" + sql + "\" 2>&1";
  FILE* shell = popen(command.c_str(), "re");
  std::string answer;
  for (int c; (c = getc(shell)) != EOF;) answer += static_cast<char>(c);
  pclose(shell);
  return answer;
}
