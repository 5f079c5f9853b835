#pragma once
#include <filesystem>

namespace platform {

/// A folder that is a disk of its own, whose power may fail. As on several file systems, a new name can be on it before
/// the bytes that belong there.
class FailingDisk {
public:
  explicit FailingDisk(std::filesystem::path folder);
  ~FailingDisk();
  FailingDisk(const FailingDisk&) = delete;
  /// Only root can have one, and not on every machine.
  explicit operator bool() const { return isThere_; }

  /// What nobody has waited for is lost. Then the power is back; by then no program may have anything open there.
  void cutPower();

private:
  bool mount();

  const std::filesystem::path folder_, image_;
  bool isThere_ = false;
};

}  // namespace platform
