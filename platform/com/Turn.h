#pragma once
#include "platform/com/ClassNames.h"
#include "platform/include/windows.h"

namespace platform {

/// One process at a time takes a step for a class, whoever it belongs to. Any user could keep the others waiting: so
/// after 5 s they go on. Of two servers that are started then, the second stays out.
class Turn {
public:
  Turn(const std::string& step, REFCLSID clsid) {
    constexpr DWORD kPatience = 5000;
    SECURITY_DESCRIPTOR everyone;
    InitializeSecurityDescriptor(&everyone, SECURITY_DESCRIPTOR_REVISION);
    SetSecurityDescriptorDacl(&everyone, TRUE, nullptr, FALSE);
    SECURITY_ATTRIBUTES attributes{sizeof attributes, &everyone, FALSE};
    mutex_ = CreateMutexA(&attributes, FALSE, (step + " " + textOf(clsid)).c_str());
    DWORD answer = mutex_ ? WaitForSingleObject(mutex_, kPatience) : WAIT_FAILED;
    isMine_ = answer == WAIT_OBJECT_0 || answer == WAIT_ABANDONED;
  }
  ~Turn() {
    if (isMine_) ReleaseMutex(mutex_);
    if (mutex_) CloseHandle(mutex_);
  }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

private:
  HANDLE mutex_;
  bool isMine_;
};

}  // namespace platform
