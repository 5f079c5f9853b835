#pragma once
#include <optional>
#include <string>
#include <vector>

namespace kiv {

/// A small file that programs of several users share. It is open only for the length of an operation, so anybody may
/// change or delete it in between. What cannot be written is lost.
class TextFile {
public:
  explicit TextFile(std::string path) : path_(std::move(path)) {}

  /// Nothing when it is not there.
  std::optional<std::string> read() const { return read(false); }
  /// Nothing either when it belongs to somebody who is neither an administrator nor this program's user: for steps that
  /// the program will do.
  std::optional<std::string> readTrusted() const { return read(true); }
  void write(const std::string& text) const;
  /// Adds a line, which stays whole when others add theirs at the same time.
  void append(const std::string& line) const;

private:
  std::optional<std::string> read(bool isTrustedOnly) const;

  std::string path_;
};

/// Without their ends and without the empty ones.
std::vector<std::string> splitLines(const std::string& text);
std::vector<std::string> splitWords(const std::string& text);
/// As a log shows them: "01 4A 00".
std::string showBytes(const void* bytes, size_t count);

}  // namespace kiv
