/*
 * Stores one number in an INI file of the Windows folder, but only after file, section, key and
 * value have each passed a check of their own. The helpers test the shape of the strings and
 * reduce the full path to a bare name, which is what goes to the profile function. A failed check
 * gives the same code whichever it was.
 */
#include "platform/programs/spoolsv/PrinterCounts.h"

#include <algorithm>
#include <filesystem>

#include "platform/files/Paths.h"
#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr size_t kLongestName = 260, kLongestKey = 16, kLongestNumber = 20;
constexpr uintmax_t kLargestFile = 1 << 20;  // everybody's counts wait while it is read

bool isShortText(const std::string& text, size_t most) {
  // A line break, bracket or equals sign could begin another line or section. The character is
  // unsigned so that bytes from 0x80 up pass.
  auto isPlain = [](unsigned char c) { return c >= ' ' && c != '[' && c != ']' && c != '=' && c != ';'; };
  return !text.empty() && text.size() <= most && std::ranges::all_of(text, isPlain);
}

bool isNumber(const std::string& text) {
  return !text.empty() && text.size() <= kLongestNumber &&
         std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

/// "vr__cnt.ini" of "C:\WINDOWS\vr__cnt.ini"; empty for other places.
std::string nameInWindowsFolder(const std::string& file) {
  constexpr std::string_view kFolder = "C:\\WINDOWS\\";
  // A path shorter than the folder leaves an empty name instead of making substr throw.
  const std::string name = file.substr(std::min(file.size(), kFolder.size()));
  const bool isThere = foldCase(file) == foldCase(std::string(kFolder) + name) &&
                       name.find_first_of("\\/:") == name.npos && foldCase(name).ends_with(foldCase(".ini"));
  return isThere ? name : "";
}

}  // namespace

DWORD writeCount(const PrinterSettings& printer, const std::string& file, const std::string& section,
                 const std::string& key, const std::string& value) {
  const std::string name = nameInWindowsFolder(file);
  const bool isOfPrinter =
      isShortText(section, kLongestName) && foldCase(section).ends_with(foldCase(", " + printer.port));
  if (name.empty() || !printer || !isOfPrinter || !isShortText(key, kLongestKey) || !isNumber(value))
    return ERROR_ACCESS_DENIED;
  std::error_code isMissing;
  // The profile function would create a file that does not exist, so it has to be there before.
  const auto size = std::filesystem::file_size(linuxPath(file), isMissing);
  if (isMissing || size > kLargestFile) return ERROR_ACCESS_DENIED;
  const BOOL isWritten =
      WritePrivateProfileStringA(section.c_str(), key.c_str(), value.c_str(), name.c_str());
  return isWritten ? ERROR_SUCCESS : GetLastError();
}

}  // namespace platform
