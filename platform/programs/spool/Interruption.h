#pragma once

namespace platform {

/// Ctrl+C as something to wait for: a command that prints has to say what becomes of the document.
class Interruption {
public:
  /// From now on. The second one ends the process at once, whatever it waits for. What a script has left in the
  /// background hears of none.
  static void expect();
  /// Can be read from when the first one has come. No open file before expect(), and in the background.
  static int file() { return ends_[0]; }
  /// The process ends of it when it has come: behind any other end a shell would go on with its script.
  static void obey();

private:
  static inline int ends_[2] = {-1, -1};  // of a pipe
};

}  // namespace platform
