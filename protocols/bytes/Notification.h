#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// A notice about a device: what an id says depends on its category.
struct Notification {
  DWORD handle = 0;  // the device's
  DWORD category = 0;
  DWORD id = 0;
  Data data;
};

}  // namespace kiv
