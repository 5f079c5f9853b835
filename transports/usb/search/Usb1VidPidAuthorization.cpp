#include "transports/usb/search/Usb1VidPidAuthorization.h"

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/TagMap.h"

namespace kiv {
namespace {

void logDetail(std::initializer_list<std::string> parts) {
  log(category::kUsb1TransportDiscovery, kLogDetail, [&] {
    StringBuilder line("Usb1VidPidAuthorization::update: ");
    for (const std::string& part : parts) line << part;
    return line;
  });
}

// Calls `use` with the name and text of each value.
void forEachText(const std::string& key, const char* label,
                 const std::function<void(const std::string&, const std::string&)>& use) {
  LocalizedSettings settings;
  std::vector<std::string> names;
  settings.getValueNames(key, names, kProductKey);
  for (const std::string& name : names) {
    std::string text;
    if (settings.getString(key, name, text, kProductKey))
      use(name, text);
    else
      logDetail({label, "unable to get string value for name=", name, "."});
  }
}

// The number as hexToUShort takes it.
bool getId(const std::string& text, const char* tag, std::string& id) {
  if (!getTagValue(text, tag, id)) return false;
  id = "x" + id;
  return true;
}

}  // namespace

void Usb1VidPidAuthorization::readLists() {
  vids_.clear();
  pairs_.clear();
  std::string vid, pid;
  forEachText("USB1\\Vids", " Vid - ", [&](const std::string& name, const std::string& text) {
    if (!getId(text, "Vid", vid)) return logDetail({" Unable to parse name=", name, " data=", text, "."});
    logDetail({" Adding vid=", vid, "."});
    vids_.insert(hexToUShort(vid));
  });
  forEachText("USB1\\VidPidPairs", " Pairs: ", [&](const std::string& name, const std::string& text) {
    if (!getId(text, "Vid", vid)) return logDetail({" Unable to parse vid name=", name, " data=", text, "."});
    if (!getId(text, "Pid", pid)) return logDetail({" Unable to parse pid name=", name, " data=", text, "."});
    logDetail({" Adding pair vid=", vid, ", pid=", pid, "."});
    pairs_.insert({hexToUShort(vid), hexToUShort(pid)});
  });
}

Usb1VidPidAuthorization::Reason Usb1VidPidAuthorization::findReason(const UsbDevice& device) const {
  if (vids_.empty() && pairs_.empty()) return kNoLists;
  if (vids_.contains(device.getVid())) return kVid;
  return hasPair(device) ? kPair : kRefused;
}

const char* Usb1VidPidAuthorization::textOf(Reason reason) {
  constexpr const char* kTexts[] = {"", "no authorization vids or vid,pid pairs", "authorization vid found",
                                    "authorization vid, pid pair found"};
  return kTexts[reason];
}

}  // namespace kiv
