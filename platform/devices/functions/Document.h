#pragma once
#include <fstream>
#include <string>

#include "platform/devices/functions/Pages.h"

namespace platform {

/// What the printer gets to print, in a file, with pictures of its pages beside it. It is printed also when the disk
/// has no room for them: nobody who prints waits for that.
class Document {
public:
  /// In zeros, what a host that gives up sends at a time.
  static constexpr size_t kBlock = 4096;

  explicit Document(const std::string& file);

  void add(const std::string& bytes);
  /// A host that gives up pushes a page out with blocks of zeros, perhaps in one piece with the last data: how many
  /// have come since. They belong to the document only when more data follows.
  size_t zeros() const { return zeros_; }
  /// No more comes. The zeros are the document's own, but for whole blocks when it was pushed out. Answers, as soon as
  /// the last picture is made, whether there was room for all. Else the file is gone, too: half of it is no use.
  bool end(bool isPushedOut);
  /// Whether it ends as complete ones do.
  bool isComplete() const;

  const std::string& file() const { return file_; }
  size_t size() const { return size_; }

private:
  void write(const std::string& bytes);

  const std::string file_;
  std::ofstream stream_;
  Pages pages_;
  std::string end_;
  size_t size_ = 0;
  size_t zeros_ = 0;
};

}  // namespace platform
