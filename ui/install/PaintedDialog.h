/*
 * Gives a dialog its colours in prepare() and, at each painting, lets other windows cover it
 * before PaintedWindow draws; labels can take a text by its id.
 */
#pragma once
#include "ui/install/FrontDialog.h"
#include "ui/util/dialogs/PaintedWindow.h"

namespace kiv {

/// White, with controls that it paints.
class PaintedDialog : public PaintedWindow<FrontDialog> {
protected:
  using PaintedWindow::PaintedWindow;

  void prepare() override { useColoursOf(IDB_COLOURS); }
  void paint(CDC& dc) override {
    letBeCovered();
    PaintedWindow::paint(dc);
  }

  using PaintedWindow::setLabel;
  transbkstatic& setLabel(int control, UINT text, bool isBold = false) {
    return setLabel(control, getText(text), isBold);
  }
};

}  // namespace kiv
