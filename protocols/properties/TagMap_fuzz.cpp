// Whatever a property text holds, a property that is set in it is read back.

#include <algorithm>
#include <cstdlib>

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  std::string text(reinterpret_cast<const char*>(bytes), size);
  BYTE address[6];
  DWORD length;
  getByteArrayProperty(text, property::kMacAddress, address, sizeof address, length);

  std::string changed = text, name;
  setStringProperty(changed, property::kJobName, text);
  std::replace(text.begin(), text.end(), '<', '_');
  if (getStringProperty(changed, property::kJobName, name) != ERROR_SUCCESS || name != text) abort();
  return 0;
}
