#pragma once
// The text files that tell an installation what to do, in the computer's code page, or in UTF-16 behind its mark:
//
//   file    = { line }
//   line    = [ "[" section "]" | [ text "=" ] [ text { "," text } ] ] [ ";" comment ] line end
//   text    = { character | '"' { character | '""' } '"' }      blanks around it do not count, unless quoted
//
//   [Mark]                                            A section may come in several parts. "\" at the end goes on in
//   HKLM,Software\VornStart,Name,,%name%              the next line, a quote ends with its line at the latest, and
//   [Strings]                                         what stands between two "%" is a name from [Strings], when
//   name = "Vorn 580"                                 that section has it; "%%" is one "%".
//
// They come with devices, from anybody. Section and key are found in any case.

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

/// Why a text is no such file, and the line that shows it.
struct InfError : std::runtime_error {
  const DWORD code;
  const UINT line;

  InfError(DWORD code, UINT line);
};

class PLATFORM_INNER InfFile {
public:
  /// So much a name from [Strings] can make of a short text.
  static constexpr size_t kLongestText = 4096;

  /// Throws InfError.
  explicit InfFile(std::string_view text);
  /// The file with that Windows path. Throws InfError, in line 0 when it cannot be read.
  static InfFile open(const std::string& path);

  // A line is named by its number in the file, comments and empty lines not counted.

  /// In their order; none when there is no such section.
  const std::vector<UINT>& linesOf(std::string_view section) const;
  /// The first line of the section with that key; without a key its first line.
  std::optional<UINT> find(std::string_view section, const char* key) const;
  /// Of all fields of that line, the texts. Without such a line there are none.
  std::vector<std::string> fieldsOf(std::string_view section, const char* key) const;

  bool hasLine(UINT line) const { return line < lines_.size(); }
  /// Without the key.
  UINT fieldCount(UINT line) const { return static_cast<UINT>(lines_[line].fields.size()); }
  /// 0 is the key, which may be empty. Empty for a field that the line does not have.
  std::string text(UINT line, size_t field) const;
  /// All fields, in their shortest form: one line that says the same.
  std::string wholeText(UINT line) const;

private:
  struct Line {
    std::string key;
    std::vector<std::string> fields;
  };
  class Scanner;

  std::string withStrings(const std::string& text) const;

  std::vector<Line> lines_;
  std::unordered_map<std::string, std::vector<UINT>> sections_;
  std::unordered_map<std::string, std::string> strings_;
};

}  // namespace platform
