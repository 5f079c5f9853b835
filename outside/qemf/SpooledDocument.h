#pragma once
#include <windows.h>
#include <winspool.h>

#include <string>

namespace kiv {

/// A printer, or what is opened by a name made of one. Raises a Win32Exception when that is refused.
class PrinterHandle {
public:
  explicit PrinterHandle(std::u16string name);
  ~PrinterHandle() { ClosePrinter(handle_); }
  PrinterHandle(const PrinterHandle&) = delete;
  PrinterHandle& operator=(const PrinterHandle&) = delete;
  operator HANDLE() const { return handle_; }

private:
  HANDLE handle_;
};

/// The bytes that a program has printed. What cannot be read raises a Win32Exception.
class SpooledDocument {
public:
  explicit SpooledDocument(const std::u16string& name) : job_(name) {}

  uint64_t size() const;
  /// Fewer behind the end.
  std::string read(uint64_t offset, size_t size) const;

private:
  PrinterHandle job_;
};

}  // namespace kiv
