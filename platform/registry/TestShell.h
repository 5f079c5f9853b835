#pragma once
#include <cstdio>
#include <string>

#include "platform/computer/Computer.h"

/// The sqlite3 shell at work on a file of a computer's registry.
class TestShell {
public:
  /// The orders are quoted for sh: "'SELECT 1' '.shell sleep 1'".
  TestShell(const platform::Computer& computer, const std::string& file, const std::string& orders) {
    std::string path = (computer.root() / "registry" / file).string();
    shell_ = popen(("sqlite3 '" + path + "' " + orders + " 2>&1").c_str(), "re");
  }
  ~TestShell() { pclose(shell_); }
  TestShell(const TestShell&) = delete;

  /// The next line of its answer; empty at the end.
  std::string line() {
    char text[1000];
    return fgets(text, sizeof text, shell_) ? text : "";
  }

private:
  FILE* shell_;
};

/// All that it answers: sqlite(Computer::own(), "machine", "SELECT ...").
inline std::string sqlite(const platform::Computer& computer, const std::string& file,
                          const std::string& sql) {
  TestShell shell(computer, file, '"' + sql + '"');
  std::string answer;
  for (std::string line; !(line = shell.line()).empty();) answer += line;
  return answer;
}
