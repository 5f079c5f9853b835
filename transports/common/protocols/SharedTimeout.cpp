/*
 * Reads a time limit from the settings and stores it for all threads.
 */
#include "transports/common/protocols/SharedTimeout.h"

#include "framework/settings/Setting.h"

namespace kiv {

void SharedTimeout::read(const char* subKey, const char* name, KeySelector selector) {
  milliseconds_ = limitSetting(readSetting(name, get(), subKey, selector), default_);
}

}  // namespace kiv
