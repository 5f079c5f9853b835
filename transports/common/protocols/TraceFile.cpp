#include "transports/common/protocols/TraceFile.h"

#include <algorithm>

#include "framework/base/FileOwner.h"
#include "framework/base/Handle.h"
#include "framework/settings/Setting.h"

namespace kiv {
namespace {

/// Every user can write the record that the port's name comes from: it must not lead to another file.
bool isPortName(const std::string& name) {
  return !name.empty() && name.find("..") == name.npos && std::ranges::none_of(name, [](unsigned char c) {
    return c < ' ' || c == 0x7F || c == '\\' || c == '/' || c == ':';
  });
}

}  // namespace

TraceFile::TraceFile(const char* setting, const std::string& portName, const char* ending)
    : path_("c:\\" + portName + ending),
      isOn_(readSetting(setting, 0) != 0 && isPortName(portName) && begin()) {}

// Everybody can turn the trace on, and put a file in its place that he can read. So it is always a new one.
bool TraceFile::begin() {
  DeleteFileA(path_.c_str());
  return Handle(open(CREATE_NEW)).get() != nullptr;
}

void TraceFile::append(const Data& data) {
  if (isOn_ && !write(data)) isOn_ = false;
}

HANDLE TraceFile::open(DWORD disposition) const {
  return CreateFileA(path_.c_str(), GENERIC_WRITE, FILE_SHARE_READ, nullptr, disposition,
                     FILE_ATTRIBUTE_NORMAL, nullptr);
}

bool TraceFile::write(const Data& data) const {
  const Handle file(open(OPEN_EXISTING));
  LONG high = 0;
  DWORD written;
  return file && isOfTrustedOwner(file.get()) &&
         SetFilePointer(file.get(), 0, &high, FILE_END) != INVALID_SET_FILE_POINTER &&
         WriteFile(file.get(), data.data(), static_cast<DWORD>(data.size()), &written, nullptr);
}

}  // namespace kiv
