#pragma once
#include "ui/prefs/layout/LayoutPropPage.h"
#include "ui/prefs/paper/AlternatePaperPropPage.h"
#include "ui/prefs/paper/PaperPropPage.h"
#include "ui/prefs/quality/QualityPropPage.h"
#include "ui/prefs/window/EmbeddedSheet.h"

namespace kiv {

/// The pages of the main window, behind the tabs of its page selector.
class PrinterPropSheet : public EmbeddedSheet {
  DECLARE_DYNAMIC(PrinterPropSheet)
public:
  enum Page { kQuality, kPaper, kLayout, kAlternatePaper, kQualityNoMediaSense };

  PrinterPropSheet();

  /// Also decides which of the two quality pages the product has; the other one never gets a window.
  void SetSettings(PrinterSettings* settings);
  int getQualityPage() const { return qualityPage_; }

  /// Makes the windows of all pages; the one for quality is in front then.
  void embed(CWnd& parent, const CRect& place);
  /// The page in front shows the settings anew when it was there already.
  void ShowPage(int index);

  /// The page in front does what the letter stands for.
  int OnMnemonic(char key) { return pageAt(GetActiveIndex()).OnMnemonic(key); }
  /// From now on each page counts when it comes to the front.
  void countUse();

private:
  PreferencesPage& pageAt(int index) const { return static_cast<PreferencesPage&>(*GetPage(index)); }

  QualityPropPage quality_;
  PaperPropPage paper_;
  LayoutPropPage layout_;
  AlternatePaperPropPage alternatePaper_;
  QualityPropPageNoMediaSense qualityNoMediaSense_;
  int qualityPage_ = kQuality;
};

}  // namespace kiv
