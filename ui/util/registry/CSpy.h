#pragma once
#include <afxwin.h>

#include <atomic>

#include "ui/util/registry/RecordText.h"

namespace kiv {

/// The log of the windows: c:\vrkagui.log, to which all of them append, or a message box for each entry. The DWORD
/// "GUILOG" of HKLM\SOFTWARE\QUENLOR says which, at the time when the object is made: 1 the file, 2 the box, 3 both.
/// Who may not write that key gets no log.
///
/// One object may serve several threads. While the log is off an entry costs nothing; who would have to build a text
/// for it asks isOn() first or uses trace().
class CSpy {
public:
  CSpy();
  virtual ~CSpy();
  CSpy(const CSpy&) = delete;
  CSpy& operator=(const CSpy&) = delete;

  bool isOn() const { return toFile_ || toBox_; }
  /// A text entry, put together as by printf.
  void trace(const char* format, ...) __attribute__((format(printf, 2, 3)));

  /// One entry: the time and the value with its type, "(int)5". RecordText.h tells how each looks: numbers, texts,
  /// bytes with their count, and pointers to records.
  template <class... Value>
  void OutputData(const Value&... value) {
    if (isOn()) WriteBuffer(toLogText(value...));
  }

private:
  void WriteBuffer(const std::string& text);
  void WriteLogfile(const std::string& entry);

  bool toFile_ = false;
  bool toBox_ = false;
  std::atomic<HANDLE> file_ = nullptr;  // opened by the first entry
};

}  // namespace kiv
