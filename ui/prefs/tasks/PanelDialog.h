#pragma once
#include <initializer_list>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// A dialog with a dark ground and one raised panel, on which all that can be chosen stands. Dark bands above the panel say
/// what it is about.
class PanelDialog : public CDialog {
  DECLARE_DYNAMIC(PanelDialog)
public:
  PanelDialog(UINT templateId, PrinterSettings& settings) : CDialog(templateId), settings_(settings) {}

protected:
  BOOL OnInitDialog() override;
  /// Pictures, on the panel.
  virtual void drawOn(CDC&) {}
  DECLARE_MESSAGE_MAP()

  struct Text {
    int control;  // 0 is the title
    UINT text;
  };
  void SetTexts(std::initializer_list<Text> texts);

  PrinterSettings& settings_;
  CGUIFont font_;

private:
  BOOL OnEraseBkgnd(CDC* target);
};

}  // namespace kiv
