#pragma once
#include "ui/prefs/layout/OptionPage.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {

/// A layout without options: a picture and a sentence explain it.
class ExplainedLayoutPage : public OptionPage {
protected:
  struct Explanation {
    int pictureControl;
    UINT picture;
    int textControl;
    UINT text;
  };
  ExplainedLayoutPage(UINT templateId, const Explanation& explanation)
      : OptionPage(templateId), explanation_(explanation) {}

  BOOL OnInitDialog() override {
    setText(explanation_.textControl, explanation_.text);
    return OptionPage::OnInitDialog();
  }
  void draw(PageBackground& ground) override {
    drawPicture(ground, explanation_.pictureControl, explanation_.picture);
  }

private:
  const Explanation explanation_;
};

class BookletPropPage : public ExplainedLayoutPage {
public:
  BookletPropPage() : ExplainedLayoutPage(5069, {IDC_BOOKLET_PICTURE, 5067, IDC_BOOKLET_TEXT, 388}) {}
};

class MirrorPropPage : public ExplainedLayoutPage {
public:
  MirrorPropPage() : ExplainedLayoutPage(5326, {IDC_MIRROR_PICTURE, 5144, IDC_MIRROR_TEXT, 387}) {}
};

}  // namespace kiv
