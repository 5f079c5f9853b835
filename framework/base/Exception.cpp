#include "framework/base/Exception.h"

#include <algorithm>

namespace kiv {

SourcePlace SourcePlace::here(std::source_location at) {
  std::string file = at.file_name();
  file.erase(0, file.find_last_of('/') + 1);
  return {file.substr(0, file.find('.')), static_cast<int>(at.line())};
}

Exception::Exception(std::string message, int code, std::string file, int line)
    : message_(std::move(message)), code_(code), file_(std::move(file)), line_(line) {}

Exception::Exception(std::string message, int code, SourcePlace place)
    : Exception(std::move(message), code, std::move(place.file), place.line) {}

std::string Exception::description() const {
  return code_ == 0 ? "" : std::to_string(code_);
}

std::string Exception::toString() const {
  std::string text = file_.empty() ? "" : "file:" + file_ + ":" + std::to_string(line_) + ": ";
  text += message_;
  std::string qualifier = description();
  return qualifier.empty() ? text : text + ": " + qualifier;
}

std::string Win32Exception::description() const {
  int code = getCode();
  return code == 0 ? "" : "Win32(" + std::to_string(code) + ") " + getSystemMessage(code);
}

void throwLastError(std::string message, SourcePlace place) {
  throw Win32Exception(std::move(message), GetLastError(), std::move(place));
}

void throwLastError(std::string message, std::source_location at) {
  throwLastError(std::move(message), SourcePlace::here(at));
}

std::string getSystemMessage(int code) {
  constexpr DWORD kEnglish = 1033;
  char buffer[256];
  DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, code,
                                kEnglish, buffer, sizeof buffer, nullptr);
  if (length == 0) return "Error getting message:" + std::to_string(GetLastError());
  std::string text(buffer, length);
  std::erase_if(text, [](char c) { return c == '\r' || c == '\n'; });
  return text;
}

int failureCode(const Exception& failure) {
  int code = failure.getCode();
  return code == 0 ? ERROR_INTERNAL_ERROR : code;
}

int caughtCode() noexcept {
  try {
    throw;
  } catch (const Exception& failure) {
    return failureCode(failure);
  } catch (...) {
    return ERROR_INTERNAL_ERROR;
  }
}

}  // namespace kiv
