#include "transports/common/SharedTimeout.h"

#include "framework/LocalizedSettings.h"

namespace kiv {

void SharedTimeout::read(const char* subKey, const char* name) {
  DWORD value = get();
  if (LocalizedSettings().getLongDefault(subKey, name, value, value, kProductKey)) milliseconds_ = value;
}

}  // namespace kiv
