/*
 * Keeps one string of tags per client in a guarded map. Each change looks up and alters the entry
 * within one call on the guard, while getValue searches a copy and so holds nothing during the
 * parsing.
 */
#include "core/scanning/BpdScanJobSettings.h"

#include "protocols/properties/TagMap.h"

namespace kiv {

std::string BpdScanJobSettings::get(LONG clientId) const {
  return settings_.change([=](const auto& all) {
    auto found = all.find(clientId);
    return found == all.end() ? std::string() : found->second.tags;
  });
}

void BpdScanJobSettings::erase(LONG clientId) {
  settings_.change([=](auto& all) { all.erase(clientId); });
}

void BpdScanJobSettings::eraseSetAt(DWORD scanner, LONG clientId) {
  settings_.change([=](auto& all) {
    auto found = all.find(clientId);
    // The entry remembers the scanner of the last replaceValue: set at 1, then at 2, it survives
    // the close of 1.
    if (found != all.end() && found->second.scanner == scanner) all.erase(found);
  });
}

bool BpdScanJobSettings::getValue(LONG clientId, const std::string& tag, std::string& value) const {
  return getTagValue(get(clientId), tag, value);
}

void BpdScanJobSettings::replaceValue(DWORD scanner, LONG clientId, const std::string& tag,
                                      const std::string& value) {
  settings_.change([&](auto& all) {
    Settings& settings = all[clientId];
    TagMap tags(settings.tags);
    tags.replaceValue(tag, value);
    settings = {scanner, tags.toString()};
  });
}

}  // namespace kiv
