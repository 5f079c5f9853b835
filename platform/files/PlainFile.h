#pragma once
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/files/File.h"

namespace platform {

class PlainFile : public File {
public:
  explicit PlainFile(Descriptor file) : file_(std::move(file)) {}

  DWORD read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) override;
  DWORD write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) override;
  DWORD setOpenToEveryone(bool everyone) override;

  uid_t getOwner() const;

  /// Moves from `origin` and tells the new place. A file moved to its end appends from then on: what several
  /// processes add to one file stays whole, each write behind the others.
  DWORD seek(int64_t distance, DWORD origin, int64_t& place);

private:
  Descriptor file_;
};

}  // namespace platform
