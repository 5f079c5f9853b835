#pragma once
// For tests: what is asked of the scan core, and answers in place of its own.
//
// C:\scw.log has a line for each call with its object, its place and its values, and with the result for ScanCore:
//
//   ScanInfo 9 150 150        ScanCore 3 = 0
//
// C:\scw.txt has answers, a line each. Each is used once, but the last status for good:
//
//   status 48 3     flags in hexadecimal, seconds        3 256     what function 3 of ScanCore answers
//   codetype 1      devices -26                          4 -       lets one call of function 4 pass

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "outside/script/TextFile.h"

namespace kiv {

class Diary {
public:
  void note(const std::string& line) const { log_.append(line); }

  /// The words behind the name in its next line; nothing when the call is to pass.
  std::optional<std::vector<std::string>> takeAnswer(const std::string& name);

private:
  const TextFile log_{"C:\\scw.log"}, answers_{"C:\\scw.txt"};
  std::string seen_;                    // of the answers, to notice a new file
  std::map<std::string, size_t> used_;  // how many of each name
};

Diary& diary();

}  // namespace kiv
