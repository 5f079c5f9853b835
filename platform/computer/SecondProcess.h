#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"

namespace platform {

/// Lets a program do its work in a second process, on a fresh computer, which is then removed however the work ends: by
/// a fault, too, or by Ctrl+C.
///
///   int main(int count, char** words) {
///     if (SecondProcess::isThis()) return work();
///     SecondProcess second;  // before the computer
///     return second.run(Computer(), {words, words + count});
///   }
class SecondProcess {
public:
  /// It ends with the first one. Somebody may also have chosen the computer for it, by WINROOT.
  static bool isThis();

  /// From here on a signal ends only what runs.
  SecondProcess();
  /// Ends this process by that signal, as whoever has started it expects: a shell would go on with its script.
  ~SecondProcess();
  SecondProcess(const SecondProcess&) = delete;

  /// A signal has come.
  bool isStopped() const;

  /// The same program with these words, to its end. Answers the exit code, and says it when it is neither 0 nor 1. Does
  /// nothing once a signal has come.
  uint32_t run(const Computer& computer, const std::vector<std::string>& words,
               std::vector<std::string> variables = {});
};

}  // namespace platform
