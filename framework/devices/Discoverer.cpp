/*
 * Refuses to search or keep defaults, but answers a specific search with success without notifying
 * observers or using its argument.
 */
#include "framework/devices/Discoverer.h"

namespace kiv {

int Discoverer::doDiscover(const std::string&) {
  return ERROR_INVALID_FUNCTION;
}

int Discoverer::doDiscoverSpecific(const std::string&) {
  return ERROR_SUCCESS;
}

int Discoverer::doGetDiscoveryDefaults(char*, DWORD, DWORD*) {
  return ERROR_INVALID_FUNCTION;
}

int Discoverer::doSetDiscoveryDefaults(const std::string&) {
  return ERROR_INVALID_FUNCTION;
}

}  // namespace kiv
