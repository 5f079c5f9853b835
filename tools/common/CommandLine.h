#pragma once
#include <string>
#include <string_view>

#include "framework/base/Lowercase.h"

namespace kiv {

/// A command line as installers write it: case does not count, a switch is found anywhere, also as the beginning of a
/// longer word, and quotes mean nothing.
class CommandLine {
public:
  explicit CommandLine(std::string text) : text_(toLower(std::move(text))) {}

  /// In lower case, as all that comes from it.
  const std::string& getText() const { return text_; }
  bool has(std::string_view option) const { return text_.find(option) != text_.npos; }
  /// What follows the switch and one separator, up to the next blank: "c:\a.ini" of "/n C:\A.INI", for "/n" and for
  /// "/n ", which brings its separator along. Empty when the switch is missing or nothing follows it.
  std::string getArgument(std::string_view option) const;

private:
  std::string text_;
};

}  // namespace kiv
