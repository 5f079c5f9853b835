#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Inner.h"

namespace platform {

/// A command line as programs get it: blanks part the words, quotes hold them together, and a backslash is
/// only special before a quote. So "C:\my files\" a\"b is the words: C:\my files" a"b ...
PLATFORM_INNER std::vector<std::string> splitWords(std::string_view text);

/// The program that a command line names, and its words.
struct Command {
  std::string file;  // its place in Linux; empty when there is no such program
  std::vector<std::string> words;
};

/// The program is the first word, quoted or not, and unquoted even with blanks in it: "C:\My Tools\scan -x"
/// runs C:\My.exe when there is one, else "C:\My Tools\scan.exe". A name without a path is looked for in the
/// system directory, the Windows directory and among the programs that every Windows has.
PLATFORM_INNER Command findProgram(std::string_view commandLine, const std::string& root);

}  // namespace platform
