#pragma once
#include <string_view>

#include "platform/base/Object.h"

namespace platform {

/// What CreateFileA opens and ReadFile and WriteFile work on: a plain file (PlainFile.h) or a device
/// (usb/DeviceFile.h). The calls answer a code, 0 when all bytes went through and 997 for what completes
/// later.
class File : public Object {
public:
  virtual DWORD read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) = 0;
  virtual DWORD write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) = 0;
  virtual DWORD control(DWORD /*code*/, std::string_view /*input*/, void* /*output*/, DWORD /*size*/,
                        DWORD& /*done*/, OVERLAPPED*) {
    return ERROR_INVALID_FUNCTION;
  }
  /// Ends the calls that wait: those of one thread (0: of all) and with one record (null: with any). False
  /// when there were none.
  virtual bool cancel(DWORD /*threadId*/, const OVERLAPPED*) { return false; }
};

}  // namespace platform
