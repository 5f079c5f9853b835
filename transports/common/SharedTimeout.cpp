#include "transports/common/SharedTimeout.h"

#include "framework/Setting.h"

namespace kiv {

void SharedTimeout::read(const char* subKey, const char* name) {
  milliseconds_ = readSetting(name, get(), subKey);
}

}  // namespace kiv
