#pragma once
#include <cstdint>
#include <string>

namespace platform {

/// What is known of something, in a file from which no kill and no power cut takes it. Each record stands behind the
/// one before, and the last whole one counts:
///
///   file = (0 size record size)...            or, from older spoolers, a record alone, which never begins with a 0
///
/// So nobody has to wait for the disk: until it has the new record, the old one is there. Of one that lies on two pages
/// it may have only one, and then a size is missing. Under a new file's name there may be neither record, since some
/// file systems write names before bytes.
class RecordFile {
public:
  explicit RecordFile(std::string path);

  /// Empty when there is none.
  const std::string& last() const { return last_; }
  /// One that says the same as the last is not written again. False with errno set: then the last one still counts.
  bool write(const std::string& record);

private:
  std::string path_, last_;
  uint64_t end_ = 0;  // of what counts
};

}  // namespace platform
