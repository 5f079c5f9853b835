#include "framework/log/BasicLogger.h"

#include <algorithm>
#include <atomic>
#include <cstdio>

#include "framework/base/Exception.h"

namespace kiv {
namespace {

std::atomic<bool> disabled = false;

std::string logDrive() {
  char folder[MAX_PATH + 1];
  UINT length = GetWindowsDirectoryA(folder, sizeof folder);
  return length == 0 || length > MAX_PATH ? "c:\\" : std::string(folder, 3);
}

std::string idText(const char* name, DWORD id) {
  char text[32];
  snprintf(text, sizeof text, "%s=%04x ", name, id);
  return text;
}

// In any code page: only these bytes end a line or steer a terminal.
std::string visible(std::string text) {
  for (char& c : text)
    if (static_cast<unsigned char>(c) < ' ' || c == '\x7F') c = '.';
  return text;
}

Handle openLog(const std::string& path, DWORD disposition, SecurityEveryone& security) {
  return Handle(CreateFileA(path.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                            security.getSecurityAttributes(), disposition, FILE_ATTRIBUTE_NORMAL, nullptr));
}

}  // namespace

std::string BasicLogger::getClockTime() {
  SYSTEMTIME now;
  GetLocalTime(&now);
  char text[64];
  snprintf(text, sizeof text, "%04u/%02u/%02u-%02u:%02u:%02u.%03u ", now.wYear, now.wMonth, now.wDay,
           now.wHour, now.wMinute, now.wSecond, now.wMilliseconds);
  return text;
}

void BasicLogger::disable() {
  disabled = true;
}
bool BasicLogger::isDisabled() {
  return disabled;
}

BasicLogger::BasicLogger(const std::string& fileName) {
  size_t name = fileName.rfind('\\') + 1;
  path_ = name == 0 ? logDrive() + fileName : fileName;
  constexpr DWORD kPatience = 5000;
  if (guard([&] { mutex_ = std::make_unique<OpenMutex>("QNLOG_" + fileName.substr(name), kPatience); }) != 0)
    disable();
}

void BasicLogger::log(const LogCategory& category, DWORD level, const std::string& text) {
  writeLine(category, level, text.c_str());
}

void BasicLogger::writeLine(const LogCategory& category, DWORD level, const char* text) {
  guard([&] {
    if (!mutex_) return;
    DWORD time = 0, process = 0, thread = 0;
    getSetting("Clocktime_In_Header", time, 1);
    getSetting("Proc_Id_In_Header", process, 0);
    getSetting("Thread_Id_In_Header", thread, 0);

    OpenLock lock(*mutex_);  // before the time is taken, so that the times ascend
    if (!lock.isLocked()) return;
    std::string line = linePrefix(category, level, text);
    if (time) line += getClockTime();
    if (process) line += idText("pid", GetCurrentProcessId());
    if (thread) line += idText("tid", GetCurrentThreadId());
    std::string name = category.getName();
    name.resize(std::max(name.size(), categoryWidth_), ' ');
    line += name + std::string(1 + std::max(0, getIndent(GetCurrentThreadId())), ' ') + visible(text);
    line += lineSuffix(category, level, text) + "\r\n";
    append(line);
  });
}

// The file is opened for every line: it may be deleted at any time, and no process keeps it.
void BasicLogger::append(const std::string& line) {
  Handle file = openLog(path_, OPEN_EXISTING, fileSecurity_);
  if (!file) {
    onNewFile();
    file = openLog(path_, OPEN_ALWAYS, fileSecurity_);
  }
  LONG high = 0;
  DWORD done;
  if (file && SetFilePointer(file.get(), 0, &high, FILE_END) != INVALID_SET_FILE_POINTER)
    WriteFile(file.get(), line.data(), static_cast<DWORD>(line.size()), &done, nullptr);
}

void BasicLogger::deleteLogFile() {
  guard([this] {
    if (!mutex_) return;
    OpenLock lock(*mutex_);
    DeleteFileA(path_.c_str());
  });
}

void BasicLogger::getSetting(const std::string& name, DWORD& value, DWORD otherwise) {
  value = name != "startLog" ? otherwise : openLog(path_, OPEN_EXISTING, fileSecurity_) ? 0xFFFFFFFF : 0;
}

bool BasicLogger::isEnabled(const LogCategory& category, DWORD level) {
  if (disabled) return false;
  if (level & kLogError) return true;
  DWORD started = 0, all = 0, own = 0;
  getSetting("startLog", started, 0);
  if (!started) return false;
  getSetting(category::kAll.getName(), all, category::kAll.getDefaultMask());
  getSetting(category.getName(), own, category.getDefaultMask());
  return (level & (all | own)) != 0;
}

int BasicLogger::setCategoryWidth(int width) {
  if (width <= 0) return ERROR_INVALID_PARAMETER;
  categoryWidth_ = width;
  return ERROR_SUCCESS;
}

void BasicLogger::indent(int by) {
  CriticalSectionLock hold(indentLock_);
  auto depth = indents_.try_emplace(GetCurrentThreadId(), 0).first;
  depth->second += by;
  if (depth->second == 0) indents_.erase(depth);
}

int BasicLogger::getIndent(DWORD threadId) {
  CriticalSectionLock hold(indentLock_);
  auto depth = indents_.find(threadId);
  return depth == indents_.end() ? 0 : depth->second;
}

}  // namespace kiv
