#pragma once
#include <windows.h>

#include <string>

#include "driver/settings/LCDEVMODE.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// The printing preferences, as long as somebody here uses them: the window where people choose how documents come out,
/// with its texts and pictures. All uses at a time share one start of the library, also one that has failed: then a box
/// has told so once, texts are empty, and nothing can be changed. Any thread.
///
/// The library may ask a person something while it starts. Who comes then goes on without it, at latest after some
/// seconds.
class PreferencesLibrary {
public:
  PreferencesLibrary();
  ~PreferencesLibrary();
  PreferencesLibrary(const PreferencesLibrary&) = delete;

  explicit operator bool() const;
  std::string LoadPrpString(int id) const;
  /// Null without the library.
  HMODULE pictures() const;
  /// Shows the window. False when the person leaves all as it was, and at once while the window is open somewhere else
  /// in this process.
  bool edit(LCDEVMODE& settings, STATUSINFO& status, PORTINFO& port, INKINFO& ink) const;

private:
  const bool isUse_;  // counted, and to be given back
};

}  // namespace kiv
