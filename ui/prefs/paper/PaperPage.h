#pragma once
#include "ui/prefs/paper/PaperSizeList.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/PreferencesPage.h"
#include "ui/util/controls/COwnButton.h"
#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// What the pages for paper have in common: the kinds of it, the sizes in which the chosen kind comes, and how a page
/// lies on it. They differ in what they call a kind.
class PaperPage : public PreferencesPage {
  DECLARE_DYNAMIC(PaperPage)
public:
  struct Kind {
    enum Look { kSheet, kEnvelopes, kChain, kFull };

    LONG value;
    int button;
    UINT label;
    UINT heading;  // over its sizes
    Look look = kSheet;
  };

  void UpdateFromSettings() override;
  /// Also the keys of the list of sizes.
  BOOL PreTranslateMessage(MSG* message) override;

protected:
  PaperPage(UINT templateId, std::span<const Kind> kinds, int kindHeading, std::span<const ControlHelp> help)
      : PreferencesPage(templateId, 24722), kinds_(kinds), kindHeading_(kindHeading), help_(help) {}

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

  /// The one in force; null when it is none of the page's.
  virtual const Kind* getKind() const = 0;
  /// Fills the list with the sizes that can be chosen now.
  virtual void showSizes() = 0;
  /// Brings all other controls into line with the settings.
  virtual void showSettings();
  virtual UINT getHeading() const;

  void setHeading(int control, UINT text);
  /// What some choices leave out.
  void removeSize(int row) { list_.DeleteItem(row); }

  PaperSizeList sizes_;
  CListCtrl list_;

private:
  void showOrientation();
  BOOL OnEraseBkgnd(CDC* dc);
  void OnSysColorChange();
  void OnListClick(NMHDR* notice, LRESULT* result);
  void OnOrientation(UINT control);
  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);

  const std::span<const Kind> kinds_;
  const int kindHeading_;
  const std::span<const ControlHelp> help_;
  COwnButton portrait_, landscape_;
  UINT shownPicture_ = 0;
  transbkstatic headings_[2];
  CGUIFont boldFont_;
  CPalette256 palette_;
};

}  // namespace kiv
