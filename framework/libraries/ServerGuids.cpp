#include "framework/libraries/ServerGuids.h"

#include <objbase.h>

#include <memory>

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "framework/base/Singleton.h"
#include "framework/base/StringBuilder.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"

namespace kiv {
namespace {

Singleton<ServerGuids> instance;

/// Without the logger and its mutex. Where nothing can be written, nothing is said.
void logFailure(const std::string& text) {
  char directory[MAX_PATH] = "c:\\";
  GetSystemDirectoryA(directory, sizeof directory);
  std::string path = std::string(directory, 3) + Localize::getInstance().getLocalId() + ".log";
  Handle file(CreateFileA(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                          OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr));
  if (!file) return;
  std::string line = BasicLogger::getClockTime() + text + "\r\n";
  LONG high = 0;
  SetFilePointer(file.get(), 0, &high, FILE_END);
  DWORD written;
  WriteFile(file.get(), line.data(), static_cast<DWORD>(line.size()), &written, nullptr);
}

std::string read(const char* name, const char* failure) {
  char text[39];
  DWORD code = getLocalizedString(Localize::getInstance().getModule(),
                                  Localize::getInstance().getLocalId().c_str(), name, text, sizeof text);
  if (code == ERROR_SUCCESS) return text;
  logFailure(failure);
  throw Win32Exception(failure, static_cast<int>(code), "Localize", SourcePlace::here().line);
}

GUID convert(const std::string& text) {
  GUID guid;
  if (int code = stringToGUID(text, guid))
    throw Win32Exception("Localize::stringToGUID(): StringToGUID failed", code, "Localize",
                         SourcePlace::here().line);
  return guid;
}

}  // namespace

const ServerGuids& ServerGuids::getInstance() {
  return instance.get([] {
    std::string serverInterface = getServerIID(), serverClass = getServerCLSID(), eventSink = getEventsIID();
    auto guids = std::make_unique<ServerGuids>();
    guids->serverClass = convert(serverClass);
    guids->serverInterface = convert(serverInterface);
    guids->eventSink = convert(eventSink);
    return guids.release();
  });
}

void ServerGuids::destroyInstance() {
  instance.destroy();
}

ServerGuids getServerGuids() {
  ServerGuids guids;
  guard([&] { guids = ServerGuids::getInstance(); });
  return guids;
}

std::string getServerCLSID() {
  return read("ServerCLSID", "Localize::getServerCLSID() GetLocalizedString() failed");
}

std::string getServerIID() {
  return read("ServerIID", "Localize::getServerIID(): GetLocalizedString() failed");
}

std::string getEventsIID() {
  return read("EventSinkIID", "Localize::getEventsIID(): GetLocalizedString() failed");
}

int stringToGUID(const std::string& text, GUID& guid) {
  HRESULT result = CLSIDFromString(toWideString(text).c_str(), &guid);
  return FAILED(result) ? result & 0xFFFF : ERROR_SUCCESS;
}

}  // namespace kiv
