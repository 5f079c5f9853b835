#pragma once
#include <windows.h>

#include "outside/script/TextFile.h"

namespace kiv {

/// Follows a file of steps, one a line, while somebody adds to it. A line counts once its end is there; empty ones
/// are skipped, and a file that a stranger has put there does not exist. Used by one thread at a time.
class Script {
public:
  /// How often to look for more, in milliseconds.
  static constexpr DWORD kPause = 20;

  explicit Script(std::string path) : file_(std::move(path)) {}

  bool exists() const { return file_.readTrusted().has_value(); }
  /// The words of the next step; none when there is no step yet.
  std::vector<std::string> peek() const;
  /// The same, and goes on behind it.
  std::vector<std::string> take();
  /// Waits for the next step and takes it; none when there is no file.
  std::vector<std::string> wait();

private:
  std::vector<std::string> find(size_t& position) const;

  TextFile file_;
  size_t position_ = 0;
};

}  // namespace kiv
