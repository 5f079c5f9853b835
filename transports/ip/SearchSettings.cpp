#include "transports/ip/SearchSettings.h"

#include <algorithm>

#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

constexpr char kName[] = "Search";
constexpr char kDefault[] = "<LocalSubnet>1</LocalSubnet><RemoteSubnets></RemoteSubnets>";

}  // namespace

std::string SearchSettings::read() const {
  std::string text;
  return LocalizedSettings().getString(subKey_, kName, text, kSharedKey) ? text : kDefault;
}

std::string SearchSettings::readStored() const {
  std::string text;
  return LocalizedSettings().getString(subKey_, kName, text, kSharedKey) ? text : "";
}

bool SearchSettings::searchesLocalSubnet() const {
  DWORD local = 0;
  return getLongProperty(read(), property::kLocalSubnet, local) == ERROR_SUCCESS && local == 1;
}

std::string SearchSettings::getRemoteSubnets() const {
  std::string subnets;
  getStringProperty(read(), property::kRemoteSubnets, subnets);
  return subnets;
}

int SearchSettings::get(char* buffer, DWORD size, DWORD* needed) const {
  std::string text;
  LocalizedSettings settings;
  if (!settings.getString(subKey_, kName, text, kSharedKey))
    settings.setString(subKey_, kName, text = kDefault, kSharedKey);
  *needed = static_cast<DWORD>(text.size() + 1);
  if (size < *needed) return ERROR_INSUFFICIENT_BUFFER;
  std::copy_n(text.c_str(), *needed, buffer);
  return ERROR_SUCCESS;
}

int SearchSettings::set(const std::string& text) const {
  DWORD local;
  if (getLongProperty(text, property::kLocalSubnet, local) != ERROR_SUCCESS) return ERROR_INVALID_PARAMETER;
  return LocalizedSettings().setString(subKey_, kName, text, kSharedKey) ? ERROR_SUCCESS
                                                                         : ERROR_INTERNAL_ERROR;
}

}  // namespace kiv
