/*
 * Shows a fixed picture and a fixed text for layouts that leave nothing to choose. A derived page
 * hands its template and four ids to the base, which sets the text once when the dialog starts and
 * draws the picture whenever the ground is painted.
 */
#pragma once
#include "ui/prefs/layout/OptionPage.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

/// A layout without options: a picture and a sentence explain it.
class ExplainedLayoutPage : public OptionPage {
protected:
  // The controls must belong to the template given along with them.
  struct Explanation {
    int pictureControl;
    UINT picture;
    int textControl;
    UINT text;
  };
  ExplainedLayoutPage(UINT templateId, const Explanation& explanation)
      : OptionPage(templateId), explanation_(explanation) {}

  BOOL OnInitDialog() override {
    // May come before the base call, as no member has to be attached to the control first.
    setText(explanation_.textControl, explanation_.text);
    return OptionPage::OnInitDialog();
  }
  void draw(PageBackground& ground) override {
    drawPicture(ground, explanation_.pictureControl, explanation_.picture);
  }

private:
  // A copy, since the derived constructors pass a temporary.
  const Explanation explanation_;
};

class BookletPropPage : public ExplainedLayoutPage {
public:
  BookletPropPage()
      : ExplainedLayoutPage(5069,
                            {IDC_BOOKLET_PICTURE, PIC_BOOKLET_OPTION, IDC_BOOKLET_TEXT, TXT_BOOKLET_TEXT}) {}
};

class MirrorPropPage : public ExplainedLayoutPage {
public:
  MirrorPropPage()
      : ExplainedLayoutPage(5326, {IDC_MIRROR_PICTURE, PIC_MIRROR_OPTION, IDC_MIRROR_TEXT, TXT_MIRROR_TEXT}) {
  }
};

}  // namespace kiv
