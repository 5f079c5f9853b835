/*
 * Finds the program that a Windows command line means and cuts the rest into words. findProgram
 * tries ever longer beginnings of the line, findFile turns each into a Linux path or an empty
 * string, and the first hit ends the search. Only then does splitWords part what follows.
 */
#include "platform/threads/CommandLine.h"

#include <dlfcn.h>

#include <algorithm>
#include <filesystem>

#include "platform/files/Paths.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// What every Windows has, and the device that one plugs into it, lie with the layer, not on the computer's
// drives.
constexpr std::string_view kLayersOwn[] = {"regedit.exe", "allinone.exe", "services.exe", "comlaunch.exe",
                                           "spool.exe",   "spoolsv.exe",  "ping.exe",     "netdev.exe",
                                           "zez1dev.exe", "rundll32.exe", "pnp.exe",      "prochost.exe"};

// Found relative to the library that contains this code: /x/lib/some.so leads to
// /x/lib/../programs. Whether the file exists is not checked.
std::string layersOwnFile(const std::string& name) {
  Dl_info library;
  dladdr(reinterpret_cast<void*>(&findProgram), &library);
  return std::filesystem::path(library.dli_fname).parent_path() / "../programs" / name;
}

/// Empty when there is no such program.
std::string findFile(std::string name, const std::string& root) {
  // Zero when the name has no path, since npos + 1 wraps around. Dots in folders do not count as
  // an extension: "C:\my.dir\ends" still gets ".exe".
  size_t nameOnly = name.find_last_of("\\/:") + 1;
  if (name.find('.', nameOnly) == name.npos) name += ".exe";
  auto isThere = [&](const std::string& path) {
    std::error_code none;
    return std::filesystem::is_regular_file(linuxPath(path, root), none);
  };
  // A name with a path is never looked for elsewhere.
  if (nameOnly) return isThere(name) ? linuxPath(name, root) : "";
  for (const char* folder : {"C:\\WINDOWS\\system32\\", "C:\\WINDOWS\\"})
    if (isThere(folder + name)) return linuxPath(folder + name, root);
  name = foldCase(name);
  return std::count(std::begin(kLayersOwn), std::end(kLayersOwn), name) ? layersOwnFile(name) : "";
}

}  // namespace

std::vector<std::string> splitWords(std::string_view text) {
  std::vector<std::string> words;
  bool inWord = false, inQuotes = false;
  size_t backslashes = 0;  // directly before the character
  for (char c : text) {
    bool isBlank = (c == ' ' || c == '\t') && !inQuotes;
    // A quote begins a word too, so "" gives an empty one.
    if (!isBlank && !inWord) words.emplace_back();
    inWord = !isBlank;
    if (c == '"') {  // two backslashes before it are one, an odd one makes it a character like others
      // The backslashes are already in the word. Of three before a quote, (3 + 1) / 2 = 2 go, and
      // the quote is kept as a character; of two, one goes and the quote switches inQuotes.
      words.back().resize(words.back().size() - (backslashes + 1) / 2);
      if (backslashes % 2 == 0) inQuotes = !inQuotes;
    }
    if (!isBlank && (c != '"' || backslashes % 2)) words.back() += c;
    backslashes = c == '\\' ? backslashes + 1 : 0;
  }
  return words;
}

Command findProgram(std::string_view line, const std::string& root) {
  line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
  bool isQuoted = line.starts_with('"');
  if (isQuoted) line.remove_prefix(1);
  for (size_t end = 0; end < line.size(); ++end) {
    // For C:\My Tools\scan -x the end moves to 5, 16 and 19, the length of the line. A quoted name
    // has one end only.
    end = std::min(line.find_first_of(isQuoted ? "\"" : " \t", end), line.size());
    std::string name(line.substr(0, end)), file = findFile(name, root);
    auto rest = line.substr(std::min(end + isQuoted, line.size()));
    // Dropped before any file counts, and what follows is searched like a new line.
    if (foldCase(name) == "start") return findProgram(rest, root);
    if (!file.empty()) {
      auto words = splitWords(rest);
      words.insert(words.begin(), name);
      return {file, words};
    }
    if (isQuoted) break;
  }
  return {};
}

}  // namespace platform
