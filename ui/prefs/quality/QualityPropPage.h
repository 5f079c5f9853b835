#pragma once
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/window/NumberList.h"
#include "ui/prefs/window/PreferencesPage.h"
#include "ui/util/controls/COwnButton.h"
#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/links/CGUIUrlLink.h"

namespace kiv {

/// Quality, copies and the kind of paper. All that the page shows comes from the settings by one function,
/// showSettings(); handlers only change the settings.
class QualityPage : public PreferencesPage {
  DECLARE_DYNAMIC(QualityPage)
public:
  void SetSettings(PrinterSettings* settings) override;
  void UpdateFromSettings() override;

protected:
  /// Printers that see their paper can choose the quality themselves, and the page has controls for that.
  QualityPage(UINT templateId, bool sensesMedia)
      : PreferencesPage(templateId, 24721), sensesMedia_(sensesMedia) {}

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  BOOL OnSetActive() override;
  void press(int control) override;
  DECLARE_MESSAGE_MAP()

private:
  // ---- controls ---------------------------------------------------------------------------------------------

  void prepareLabels();
  void preparePictures();
  void prepareLinks();
  void fillLists();

  void showSettings();
  void showQuality();
  void showCopies();
  void showMedia();
  int qualityControl() const;
  /// The printer sees it, or it is none of those that can be chosen.
  bool isMediaDetected() const;

  BOOL OnEraseBkgnd(CDC* dc);
  void drawLines(class PageBackground& ground);
  UINT collationPicture() const;

  // ---- what people do -----------------------------------------------------------------------------------------

  void OnQuality(UINT control);
  void chooseQuality(LONG quality);
  /// The finest one where the paper is good enough for it.
  void PickPhotoResolution();
  bool isPhotoQuality() const;
  void OnSelchangePhotoResolution();
  void OnGrayscale();
  void OnAutoSharpening();

  /// 0 for an empty field.
  int typedCopies() const;
  void OnChangeCopies();
  void OnLeaveCopies();
  void OnCollate();
  void OnPageOrder();

  void OnAutoMedia();
  void OnManualMedia();
  void OnSelchangeMedia();
  void AfterMediaChange();
  /// A photo gets the resolution that the paper is good enough for.
  void suitPhotoQuality();
  /// Booklets are folded from these two alone.
  void keepBookletSize();

  void OnQualityLink();
  void OnHelpLink();
  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);
  void OnSysColorChange();

  // ---- what the printer can -------------------------------------------------------------------------------------

  /// Only with a black and a colour cartridge, and not while it prints on with little ink.
  bool canPrintGray();

  const bool sensesMedia_;
  bool offersResolution_ = false, offersSharpening_ = false, hasBest_ = false;
  bool mayEndGray_ = false;  // the box was ticked since the page came to the front
  bool isShowing_ = false;   // texts that the page itself sets are no input

  NumberList media_, resolution_;
  transbkstatic headings_[3];
  COwnButton pictures_[7];
  CTransStaticBmp collation_;
  CGUIUrlLink mediaLink_, papersLink_;
  CGUIFont boldFont_;
  CPalette256 palette_;
};

class QualityPropPage : public QualityPage {
  DECLARE_DYNCREATE(QualityPropPage)
public:
  QualityPropPage() : QualityPage(5041, true) {}
};

class QualityPropPageNoMediaSense : public QualityPage {
  DECLARE_DYNCREATE(QualityPropPageNoMediaSense)
public:
  QualityPropPageNoMediaSense() : QualityPage(5392, false) {}
};

}  // namespace kiv
