#pragma once
#include <string>

namespace kiv {

/// What the status program is started with:
///
///   vr__rlqx /F=PRINTER | /M=MODEL [/T=TOPIC] [/L=a]
///
/// A value goes on up to the next of these, so names may have blanks; quotation marks do not belong to it.
struct CommandLine {
  static constexpr int kMainWindow = 100;

  /// Without the program's name.
  static CommandLine parse(const std::string& arguments);

  std::string printer = {}, model = {};
  int topic = kMainWindow;
};

}  // namespace kiv
