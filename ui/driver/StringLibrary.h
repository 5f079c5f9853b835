#pragma once
#include <windows.h>

#include <string>

#include "framework/libraries/OutsideLibrary.h"

namespace kiv {

/// The driver's own texts, dialogs and pictures: ui/driver/strings. Loaded before the driver's first call and freed
/// after its last one.
class StringLibrary {
public:
  /// False when it is missing, or lies so deep that older programs could not name it: the driver is of no use then.
  static bool load();
  static void unload();

  static HMODULE handle();
  static std::string getText(UINT id);
  /// With a name in its place.
  static std::string getText(UINT id, const std::string& name);
  /// `otherwise` when there is no such number.
  static WORD getNumber(int id, WORD otherwise);
};

}  // namespace kiv
