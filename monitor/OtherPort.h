#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// A port of another print monitor that the spooler reaches through this one. It is open for the length of one
/// document. All operations answer FALSE with the last error.
class OtherPort {
public:
  virtual ~OtherPort() = default;
  virtual BOOL open(const std::string& name) = 0;
  virtual BOOL startDoc(const std::u16string& printer, DWORD job, DWORD level, LPBYTE document) = 0;
  virtual BOOL write(LPBYTE data, DWORD size, LPDWORD written) = 0;
  virtual BOOL endDoc() = 0;
  virtual BOOL close() = 0;
  /// The other monitor's, since the last open.
  virtual HANDLE getHandle() const = 0;
};

}  // namespace kiv
