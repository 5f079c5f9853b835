#pragma once
// What the user does in one dialog, as a line of words. Numbers are decimal or begin with 0x; "-" is an empty text.
//
//   KIND RESULT
//   7 RESULT \\PC\SHARE               has the shared printer checked first
//   16 RESULT NAME PIN CODEPAGE       reads name and PIN first, and has these applied

#include <optional>
#include <string>
#include <vector>

#include "ui/install/InstallDialogs.h"

namespace kiv {

struct Step {
  /// Nothing when the words are no step in a dialog of that kind.
  static std::optional<Step> read(int kind, const std::vector<std::string>& words);

  int result = 0;
  std::optional<std::string> share;
  std::optional<dialog::PinScreenRecord> record;
};

}  // namespace kiv
