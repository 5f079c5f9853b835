/*
 * Creates the shared instance at its first use, even with several threads.
 */
#include "framework/devices/NullConnectable.h"

namespace kiv {

NullConnectable& NullConnectable::getInstance() {
  static NullConnectable instance;
  return instance;
}

}  // namespace kiv
