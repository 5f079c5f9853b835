#pragma once
// An all-in-one for tests, and calls on its pipes.

#include <gtest/gtest.h>
#include <windows.h>

#include "platform/devices/usb/UsbDevice.h"

namespace platform {

inline const UsbDescription kAllInOne = {
    .vendor = 0x12AB,
    .product = 0x0042,
    .serialNumber = "AB12",
    .port = 1,
    .interfaces = {{.kind = UsbClass::kPrinter, .path = "\\\\?\\prn1", .text = "MFG:Vorn;CMD:CPDNPA00;"},
                   {.kind = UsbClass::kScanner, .path = "\\\\?\\scan1", .text = "SCANIN=83 BI=81 BO=2;"},
                   {.kind = UsbClass::kPanel, .path = "\\\\?\\hid1"}}};
inline constexpr UsbPipeName kPrintData{0, 0}, kReplies{0, 1}, kScanRequests{1, 0}, kImage{1, 1},
    kButtons{2, 0};

inline constexpr std::chrono::seconds kSoon(60);  // a loaded machine needs a while; nothing waits for nothing

/// The name that programs open for a path of a test: on another bus a device has its own.
inline std::string (*nameOf)(const std::string& path) = [](const std::string& path) { return path; };

inline HANDLE open(const char* path, DWORD flags = 0, DWORD access = GENERIC_READ | GENERIC_WRITE) {
  return CreateFileA(nameOf(path).c_str(), access, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, OPEN_EXISTING,
                     flags, nullptr);
}

/// How a call has ended: its code, and its bytes or their number.
struct Outcome {
  DWORD code;
  std::string bytes;

  bool operator==(const Outcome&) const = default;
};
inline std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
  return out << outcome.code << " with \"" << outcome.bytes << "\"";
}

/// An overlapped call.
class Later {
public:
  Later() { record_.hEvent = CreateEventA(nullptr, FALSE, FALSE, nullptr); }
  ~Later() { CloseHandle(record_.hEvent); }
  Later(const Later&) = delete;

  void read(HANDLE file, size_t size = 64) {
    buffer_.assign(size, '?');
    begun(ReadFile(file, buffer_.data(), static_cast<DWORD>(size), nullptr, &record_));
  }
  void write(HANDLE file, const std::string& bytes) {
    buffer_ = bytes;
    begun(WriteFile(file, buffer_.data(), static_cast<DWORD>(bytes.size()), nullptr, &record_));
  }

  OVERLAPPED* record() { return &record_; }
  bool hasEnded() { return WaitForSingleObject(record_.hEvent, 0) == WAIT_OBJECT_0; }
  /// The bytes that went through.
  Outcome end(bool wait = true) {
    DWORD count = 0;
    SetLastError(0);
    BOOL worked = GetOverlappedResult(nullptr, &record_, &count, wait);
    EXPECT_EQ(worked, GetLastError() == 0);
    return {GetLastError(), buffer_.substr(0, count)};
  }

private:
  static void begun(BOOL answer) {
    EXPECT_FALSE(answer);
    EXPECT_EQ(GetLastError(), ERROR_IO_PENDING);
  }

  OVERLAPPED record_{};
  std::string buffer_;
};

/// A plain call.
inline Outcome read(HANDLE file, size_t size = 64) {
  std::string buffer(size, '?');
  DWORD count = 0;
  BOOL worked = ReadFile(file, buffer.data(), static_cast<DWORD>(size), &count, nullptr);
  return {worked ? ERROR_SUCCESS : GetLastError(), buffer.substr(0, count)};
}

}  // namespace platform
