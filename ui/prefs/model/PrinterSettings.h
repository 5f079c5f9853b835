#pragma once
#include <afxwin.h>

#include "ui/prefs/conflicts/ConflictRules.h"
#include "ui/prefs/model/JobSettings.h"
#include "ui/prefs/model/LayoutSettings.h"
#include "ui/prefs/model/PaperSettings.h"
#include "ui/prefs/model/SettingsWindow.h"

namespace kiv {

/// The settings while their window is open. Pages keep no copy: they write each change here at once, call
/// ResolveConflicts, and show what stands here whenever they paint.
///
///   SettingsChange change(*settings);  // where a layout, a paper or two-sided printing may begin or end
///   settings->layout.SetLayout(LCDEVMODE::kPoster);
///   settings->ResolveConflicts();
class PrinterSettings {
public:
  PrinterSettings();
  PrinterSettings(const PrinterSettings&) = delete;
  PrinterSettings& operator=(const PrinterSettings&) = delete;

  void Load(const LCDEVMODE& record);
  /// What the settings do not know stays in the record.
  void Save(LCDEVMODE& record) const;

  /// The sizes to begin with, by the user's locale.
  void SetLocalePaperDefaults();

  /// Asks about each pair of settings that do not go together, and changes one of them. Does nothing until `resolves`
  /// is set, nor while a question is open.
  void ResolveConflicts();
  bool isAsking() const { return rules_.isAsking(); }
  /// Before iron-on paper gets the normal layout. False when the answer has changed the settings: the caller stops.
  bool CheckLayoutChange();

  /// To put everything back without a question, as it was in such a copy.
  SettingsValues getValues() const { return values_; }
  void putBack(const SettingsValues& values) { values_ = values; }

  CString GetFriendlyName() const { return values_.record.dmPrinterFriendlyName; }
  /// What the printer has seen in its tray; 0 when it is not known.
  DWORD GetAutoMediaType1() const;

  /// Printers on some kinds of port cannot say what lies in their tray.
  bool canDetectMedia() const;

private:
  SettingsValues values_;

public:
  PaperSettings paper{values_};
  JobSettings job{values_};
  LayoutSettings layout{values_};

  // What PPStart and the window tell.

  SettingsWindow* window = nullptr;
  CString moduleFolder;  // ends in "\"; the help files lie there
  CString serialNumber;
  DWORD portType = 0;
  LONG autoMedia = 0;  // whether the printer is to look at its paper, as it was chosen for all its documents
  LONG cartridges[2]{};
  bool resolves = false;

  // By the locale.

  LONG plainDefaultSize = 0, bannerDefaultSize = 0, borderlessDefaultSize = 0;

private:
  friend class SettingsChange;

  ConflictRules rules_;
  class SettingsChange* change_ = nullptr;  // the outermost one
};

}  // namespace kiv
