#pragma once
#include <afxdlgs.h>

#include <map>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// Options of one layout. The page stands beside the list of layouts, and its frame opens towards the chosen one:
///
///     o Normal         +---------+
///     o Banner   ------+         |    top line
///    (o) Poster          options |
///                ------+         |    bottom line
///     o Booklet        +---------+
///
/// It keeps no setting: each paint shows them as they are.
class OptionPage : public CPropertyPage {
  DECLARE_DYNAMIC(OptionPage)
public:
  /// A page with help also has ON_WM_HELPINFO and ON_WM_CONTEXTMENU in its map; without them the layout page answers.
  explicit OptionPage(UINT templateId, std::span<const ControlHelp> help = {})
      : CPropertyPage(templateId), help_(help) {}

  virtual void SetSettings(PrinterSettings* settings) { settings_ = settings; }
  /// Where the two lines run, in the page.
  void SetConnectorLines(int top, int bottom) { top_ = top, bottom_ = bottom; }
  /// Does what the letter stands for; 0 when none of the page's labels has it.
  int OnMnemonic(char key);

  /// Marks first: the focus may come before the first paint, and on an unmarked choice it is a click.
  BOOL OnSetActive() override {
    showSettings();
    return TRUE;
  }
  BOOL PreTranslateMessage(MSG* message) override;

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

  /// Brings the controls into line with the settings.
  virtual void showSettings() {}
  virtual void draw(PageBackground&) {}
  virtual void drawFrame(PageBackground& ground);
  /// From now on the letter of this label presses the control.
  void takeLetter(UINT text, int control);
  void drawPicture(PageBackground& ground, int control, UINT picture);
  bool isPortrait() const { return settings_->job.GetOrientation() == DMORIENT_PORTRAIT; }
  void setText(int control, UINT text);
  /// After a change that the summary shows, too.
  void redraw();

  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);

  PrinterSettings* settings_ = nullptr;
  CGUIFont font_;

private:
  BOOL OnEraseBkgnd(CDC* dc);
  void OnSysColorChange();

  const std::span<const ControlHelp> help_;
  int top_ = 0, bottom_ = 0;
  std::map<char, int> letters_;  // with their controls
  CPalette256 palette_;
};

}  // namespace kiv
