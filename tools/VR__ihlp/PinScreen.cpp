#include "tools/VR__ihlp/PinScreen.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "client/loader/KivClient.h"
#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tools/VR__ihlp/Collected.h"

namespace kiv {
namespace {

constexpr size_t kLongestName = 260, kLongestPin = 4, kLongestCodePage = 4;

using Hids = std::vector<DWORD>;

int read(KivClient& client, const char* key, size_t longest, std::string& value) {
  std::string buffer(longest + 1, '\0');
  LONG length = 0;
  int code = client.getHostInfo(key, buffer.data(), static_cast<LONG>(buffer.size()), &length);
  value = buffer.c_str();
  return code;
}

int write(KivClient& client, const char* key, const std::string& value) {
  return client.setHostInfo(key, value.c_str(), static_cast<LONG>(value.size() + 1));
}

template <size_t kSize>
std::string textIn(const char (&field)[kSize]) {
  return {field, std::find(field, field + kSize, '\0')};
}

template <size_t kSize>
void fill(char (&field)[kSize], const std::string& text) {
  field[text.copy(field, kSize - 1)] = '\0';
}

/// The panels of the installed network printers. The one on `port` stands in for all whose ports begin alike.
Hids collectHids(KivClient& client, const std::string& port) {
  constexpr size_t kCompared = 4;
  std::string transport;
  LocalizedSettings().getNetworkTransport(transport);
  Collected<std::string> ports;
  client.enumWindowsHids(
      transport.c_str(),
      +[](LONG, const char*, const char* found) { return Collected<std::string>::add(found); });
  std::erase_if(ports.items, [&](const std::string& found) {
    return toLower(found.substr(0, kCompared)) == toLower(port.substr(0, kCompared));
  });
  if (!port.empty()) ports.items.push_back(port);
  Hids hids;
  for (const std::string& name : ports.items)
    if (DWORD hid = 0; client.enumSpecificHid(name.c_str(), &hid) == ERROR_SUCCESS) hids.push_back(hid);
  return hids;
}

/// Opening a panel is what tells its printer the name and the PIN that are stored at that moment.
int introduce(KivClient& client, DWORD hid) {
  int code = client.openHid(hid);
  if (code == ERROR_SUCCESS) client.closeHid(hid);
  return code;
}

void introduce(KivClient& client, const Hids& hids) {
  for (DWORD hid : hids) introduce(client, hid);
}

/// Stores the name and tries it on the panels, which it collects. 52 when one knows it for another computer, 31 when
/// none can be reached.
int validatePcName(KivClient& client, const std::string& name, const std::string& port, Hids& hids) {
  TraceScope trace(category::kInstallHelper,
                   [&] { return StringBuilder("validatePcName()") << " name=" << name; });
  std::string old;
  if (int code = read(client, property::kPcName, kLongestName, old)) return trace.result(code);
  if (int code = write(client, property::kPcName, name)) return trace.result(code);
  hids = collectHids(client, port);
  int verdict = ERROR_GEN_FAILURE;
  for (DWORD hid : hids) {
    int code = introduce(client, hid);
    if (code == ERROR_SUCCESS || code == ERROR_DUP_NAME) verdict = code;
    if (code == ERROR_DUP_NAME) break;
  }
  if (verdict != ERROR_SUCCESS) write(client, property::kPcName, old);
  if (verdict == ERROR_DUP_NAME) introduce(client, hids);  // those before it have taken the new name
  return trace.result(verdict);
}

}  // namespace

int fillPinRecord(dialog::PinScreenRecord& record) {
  KivClient client(HMODULE{}, "", false);
  auto get = [&](const char* what, const char* key, size_t longest, std::string& value) {
    int code = read(client, key, longest, value);
    if (code != ERROR_SUCCESS)
      log(category::kInstallHelper, kLogDetail,
          [&] { return StringBuilder("CBpin()") << " KivGetHostInfo(" << what << ") error=" << code; });
    return code == ERROR_SUCCESS;
  };
  std::string pin, name, codePage;
  if (!get("pinNumber", property::kPinNumber, kLongestPin, pin) ||
      !get("pcName", property::kPcName, kLongestName, name) ||
      !get("codePage", property::kCodePage, kLongestCodePage, codePage))
    return dialog::kNo;
  fill(record.pcName, name);
  fill(record.pin, pin);
  record.codePage = std::atoi(codePage.c_str());
  return dialog::kAccepted;
}

int applyPinRecord(const dialog::PinScreenRecord& record, const std::string& port) {
  std::string name = textIn(record.pcName), pin = textIn(record.pin);
  // Cancel hands back what the dialog has read at its start, and that is nothing when the reading failed.
  if (name.empty()) return dialog::kNo;
  if (pin.size() > kLongestPin) return dialog::kNotApplied;  // it could never be read again
  KivClient client(HMODULE{}, "", false);
  Hids hids;
  if (int code = validatePcName(client, name, port, hids))
    return code == ERROR_DUP_NAME ? dialog::kNo : dialog::kNotApplied;
  if (write(client, property::kPinNumber, pin) != ERROR_SUCCESS ||
      write(client, property::kCodePage, std::to_string(record.codePage).substr(0, kLongestCodePage)) !=
          ERROR_SUCCESS)
    return dialog::kNotApplied;
  introduce(client, hids);
  return dialog::kAccepted;
}

}  // namespace kiv
