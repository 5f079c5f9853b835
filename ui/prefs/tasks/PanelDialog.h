#pragma once
#include <initializer_list>
#include <memory>
#include <vector>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/util/dialogs/InsetWind.h"

namespace kiv {

/// A dialog with a dark ground and one raised panel, on which all that can be chosen stands. Dark bands above the panel
/// say what it is about, and more in a balloon while the mouse is there.
class PanelDialog : public CDialog {
  DECLARE_DYNAMIC(PanelDialog)
public:
  PanelDialog(UINT templateId, DWORD helpTopic, PrinterSettings& settings)
      : CDialog(templateId), settings_(settings), helpTopic_(helpTopic) {}

protected:
  BOOL OnInitDialog() override;
  /// Also sees where the mouse is, over pages and controls, too.
  BOOL PreTranslateMessage(MSG* message) override;
  /// Pictures, on the panel.
  virtual void drawOn(CDC&) {}
  DECLARE_MESSAGE_MAP()

  /// On F1, and for a button.
  void OnHelp();

  void SetTexts(UINT title, std::initializer_list<ControlText> texts);

  struct Band {
    int control;
    UINT caption;
    UINT title = 0, text = 0;  // of its balloon, if it has one
  };
  void AddBands(std::initializer_list<Band> bands) { AddBands(*this, bands); }
  /// Those of a page that the dialog holds.
  void AddBands(CWnd& page, std::initializer_list<Band> bands);

  PrinterSettings& settings_;
  CGUIFont font_;

private:
  BOOL OnEraseBkgnd(CDC* target);
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  void highlightBandAt(CPoint onScreen);

  const DWORD helpTopic_;
  std::vector<std::unique_ptr<InsetWind>> bands_;
  InsetWind* highlighted_ = nullptr;
};

}  // namespace kiv
