#pragma once
#include <memory>
#include <string>

#include "platform/modules/Resources.h"

namespace platform {

/// The file of a module. Its resources stay mapped as long as this lives.
class PLATFORM_INNER ElfFile {
public:
  /// Damaged files and others have no resources.
  explicit ElfFile(const std::string& path);

  /// A program, or a library without code: the machine's loader maps neither.
  bool isOnlyResources() const { return isOnlyResources_; }
  const Resources& resources() const { return resources_; }

private:
  struct Unmap {
    size_t size;
    void operator()(void* pages) const;
  };

  bool isOnlyResources_ = false;
  std::unique_ptr<void, Unmap> pages_;
  Resources resources_;
};

}  // namespace platform
