#pragma once
#include <optional>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {

/// The sets of settings that are kept for a printer: whole records, each in a registry key of its own.
///
///   GUI\SLOT1             the defaults, which have no name
///   GUI\SLOT2 to SLOT6    named by people; a slot called NULL is empty, whatever else it holds
///   GUI\AUTOMEDIA         whether the printer is to look at its paper
///
/// Not everybody may write there. What cannot be read counts as missing.
class SavedSettings {
public:
  static constexpr int kFirst = 2, kLast = 6;
  static constexpr int kLongestName = 31;

  explicit SavedSettings(PrinterSettings& settings) : settings_(settings) {
    key_.SetFriendlyName(settings.GetFriendlyName());
  }

  /// What could be mistaken for an empty slot is no name.
  static bool isName(const CString& text);

  /// Makes the defaults and all keys of a printer that has none yet.
  void makeDefaults();

  /// Empty for an empty slot; nothing when it cannot be read.
  std::optional<CString> readName(int slot);
  /// The same, but gives a slot without a name that of an empty one.
  CString readOrMakeName(int slot);

  // False when it cannot be written.

  bool save(int slot, const CString& name);
  bool erase(int slot);

  // Printer, name and region stay what they are.

  /// False, and nothing changes, when there is no whole record.
  bool restore(int slot);
  void restoreDefaults();

private:
  bool open(const char* subKey);
  bool open(int slot);
  void create(const char* subKey);
  std::optional<LCDEVMODE> readRecord(const char* name);
  void writeRecord(const char* name, const LCDEVMODE& record);
  void load(LCDEVMODE record);
  void applyAutoMedia(const LCDEVMODE& record);

  PrinterSettings& settings_;
  CRegistry key_;
};

}  // namespace kiv
