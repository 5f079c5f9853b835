#include "core/scanning/BpdScanJobSettings.h"

#include "protocols/properties/TagMap.h"

namespace kiv {

std::string BpdScanJobSettings::get(LONG clientId) const {
  return settings_.change([=](const auto& all) {
    auto found = all.find(clientId);
    return found == all.end() ? std::string() : found->second;
  });
}

void BpdScanJobSettings::erase(LONG clientId) {
  settings_.change([=](auto& all) { all.erase(clientId); });
}

bool BpdScanJobSettings::getValue(LONG clientId, const std::string& tag, std::string& value) const {
  return getTagValue(get(clientId), tag, value);
}

void BpdScanJobSettings::replaceValue(LONG clientId, const std::string& tag, const std::string& value) {
  settings_.change([&](auto& all) {
    TagMap tags(all[clientId]);
    tags.replaceValue(tag, value);
    all[clientId] = tags.toString();
  });
}

}  // namespace kiv
