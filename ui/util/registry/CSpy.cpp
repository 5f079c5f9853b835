/*
 * Turns an entry into a stamped text for the log file, a message box, or both. The constructor
 * reads the setting once; trace() formats its arguments and goes on through OutputData(), which
 * reaches WriteBuffer() only while the log is on. The threads that use an object share its file
 * handle, and the objects of a process share isBoxOpen.
 */
#include "ui/util/registry/CSpy.h"

#include <cstdarg>
#include <cstdio>

#include "ui/util/registry/RegistryValues.h"

namespace kiv {
namespace {

constexpr char kFile[] = "c:\\vrkagui.log";

// A box has a loop of its own, in which windows paint and timers run; what they log would open the next box in it, and
// so on without end.
std::atomic<bool> isBoxOpen = false;

std::string GetTimeStamp() {
  static constexpr const char* kMonths[] = {"January",   "February", "March",    "April",
                                            "May",       "June",     "July",     "August",
                                            "September", "October",  "November", "December"};
  SYSTEMTIME now;
  GetLocalTime(&now);
  char text[64];
  // wMonth counts from 1: January gives (1 + 11) % 12 = 0 and December (12 + 11) % 12 = 11.
  snprintf(text, sizeof text, "%02u:%02u:%02u <%s %02u, %u>  ", now.wHour, now.wMinute, now.wSecond,
           kMonths[(now.wMonth + 11) % 12], now.wDay, now.wYear);
  return text;
}

DWORD GetSpySetting() {
  CRegistry key;
  const bool isOpen = key.Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\QUENLOR", 0, KEY_ALL_ACCESS);
  return isOpen ? readNumber(key, "GUILOG").value_or(0) : 0;
}

}  // namespace

CSpy::CSpy() {
  DWORD setting = GetSpySetting();
  toFile_ = setting == 1 || setting == 3;
  toBox_ = setting == 2 || setting == 3;
}

CSpy::~CSpy() {
  if (file_) CloseHandle(file_);
}

void CSpy::trace(const char* format, ...) {
  if (!isOn()) return;
  va_list arguments;
  va_start(arguments, format);
  // The first pass only measures; a negative result, which means a format error, becomes an empty
  // text.
  std::string text(static_cast<size_t>(std::max(0, vsnprintf(nullptr, 0, format, arguments))), '\0');
  va_end(arguments);
  // The first pass has used up the arguments, so they are started anew.
  va_start(arguments, format);
  vsnprintf(text.data(), text.size() + 1, format, arguments);
  va_end(arguments);
  OutputData(text.c_str());
}

void CSpy::WriteBuffer(const std::string& text) {
  const std::string entry = GetTimeStamp() + text;
  if (toFile_) WriteLogfile(entry);
  // An entry that comes while a box is open is not kept for a later box; the file still gets it.
  if (toBox_ && !isBoxOpen.exchange(true)) {
    MessageBoxA(nullptr, entry.c_str(), "GUI debug", MB_OK);
    isBoxOpen = false;
  }
}

void CSpy::WriteLogfile(const std::string& entry) {
  HANDLE file = file_;
  if (!file) {
    HANDLE opened = CreateFileA(kFile, GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
    // file_ stays null, so the next entry tries again.
    if (opened == INVALID_HANDLE_VALUE) return;
    // When the exchange fails, it puts the other thread's handle into file, so both write through
    // the same one.
    if (file_.compare_exchange_strong(file, opened))
      file = opened;
    else
      CloseHandle(opened);  // another thread was faster
  }
  DWORD written;
  SetFilePointer(file, 0, nullptr, FILE_END);
  WriteFile(file, entry.data(), static_cast<DWORD>(entry.size()), &written, nullptr);
}

}  // namespace kiv
