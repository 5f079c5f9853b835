// What printers on the network are told of this computer, and ask for: one property text that all products of
// the brand share.
//
//   Shared\Settings   "HostInfo" = "<CodePage>1252</CodePage><PcName>DESK</PcName><PinNumber>0000</PinNumber>"

#include "core/calls/ClientBuffer.h"
#include "core/calls/System.h"
#include "framework/base/Exception.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/threads/OpenMutex.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// The text, for the length of one change of it.
class HostInfo {
public:
  HostInfo() { LocalizedSettings().getString(kKey, kName, text_, kSharedKey); }

  int get(const char* key, std::string& value) const { return getStringProperty(text_, key, value); }
  int set(const char* key, const std::string& value) {
    setWriteableStringProperty(text_, key, value);
    if (LocalizedSettings().setString(kKey, kName, text_, kSharedKey)) return ERROR_SUCCESS;
    DWORD code = GetLastError();
    return code ? code : ERROR_INTERNAL_ERROR;
  }

private:
  static constexpr char kKey[] = "Settings\\", kName[] = "HostInfo";

  static OpenMutex& mutex() {
    constexpr DWORD kPatience = 2000, kPause = 60000;
    static OpenMutex mutex("hostInfoMutex", kPatience, kPause);
    return mutex;
  }

  OpenLock lock_{mutex()};
  std::string text_;
};

/// As much as printers show of a computer's name.
constexpr size_t kPcNameLength = 13;

std::string readPcName() {
  char name[MAX_COMPUTERNAME_LENGTH + 1] = {};
  DWORD size = sizeof name;
  if (!GetComputerNameA(name, &size)) throwLastError("no computer name");
  return std::string(name).substr(0, kPcNameLength);
}

/// What a property is before anybody has set it.
struct FirstValue {
  const char* key;
  std::string (*read)();
  size_t size;  // that the value is told to have, at least
};
constexpr FirstValue kFirstValues[] = {
    {property::kPcName, readPcName, kPcNameLength + 1},
    {property::kPinNumber, [] { return std::string("0000"); }, 0},  // none
    {property::kCodePage, [] { return std::to_string(GetACP()); }, 0},
};

const FirstValue* findFirstValue(const std::string& key) {
  auto found = std::ranges::find(kFirstValues, key, &FirstValue::key);
  return found == std::end(kFirstValues) ? nullptr : found;
}

}  // namespace

LONG System::KivGetHostInfo(LONG, const char* key, char* buffer, LONG size, LONG* length) {
  HostInfo info;
  std::string value;
  if (info.get(key, value) == ERROR_SUCCESS) return fillBuffer(buffer, size, *length, value);
  const FirstValue* first = findFirstValue(key);
  if (!first) return ERROR_NOT_FOUND;
  *length = 0;
  value = first->read();
  std::string padded = value;
  padded.resize(std::max(value.size() + 1, first->size));
  int code = fillBuffer(reinterpret_cast<BYTE*>(buffer), size, *length, padded.data(), padded.size());
  if (code == ERROR_SUCCESS) info.set(key, value);
  return code;
}

LONG System::KivSetHostInfo(LONG, const char* key, const char* value, LONG size) {
  std::string text = api::readText(value, size);
  if (!findFirstValue(key) || text.find('<') != text.npos) return ERROR_INVALID_PARAMETER;
  return HostInfo().set(key, text);
}

}  // namespace kiv
