#pragma once
#include "platform/laws/Object.h"

namespace platform {

/// What CreateFileA opens and ReadFile and WriteFile work on: a plain file (PlainFile.h), or a device beside
/// it. The calls answer a code, 0 when all bytes went through and 997 for what completes later.
class File : public Object {
public:
  virtual DWORD read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) = 0;
  virtual DWORD write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) = 0;
};

}  // namespace platform
