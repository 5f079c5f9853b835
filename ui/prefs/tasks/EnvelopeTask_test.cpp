#include "ui/prefs/tasks/EnvelopeTaskDlg.h"

#include "tests/kit/keepPicture.h"
#include "ui/prefs/expectControls.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/tasks/PlayedTask.h"

namespace kiv {
namespace {

using platform::DeskWindow;

class EnvelopeTask : public PlayedTask {
protected:
  EnvelopeTask() {
    record.dmDefaultSource = LCDEVMODE::kAnyTray, record.dmUseBothTrays = 1;
    record.dmMediaType = LCDEVMODE::kPlainPaper;
    // A poster of which there were to be three copies.
    record.dmJFOption = LCDEVMODE::kPoster;
    record.dmCopies = 1, record.dmCollate = 0, record.dmPageOrder = LCDEVMODE::kFirstPageFirst;
    record.dmSaveCopies = 3, record.dmSaveCollate = 1, record.dmSavePageOrder = LCDEVMODE::kLastPageFirst;
    settings.Load(record);
  }

  DeskWindow open() {
    end_ = desk.run([this] { EnvelopeTaskDlg(settings).DoModal(); });
    return desk.window("Print an envelope");
  }
  const LCDEVMODE& result() {
    end_.get();
    settings.Save(record);
    return record;
  }

private:
  std::future<void> end_;
};

TEST_F(EnvelopeTask, LeadsFromAPosterToAnEnvelope) {
  DeskWindow dialog = open();
  keepPicture(dialog, "prefs-envelope");
  expectControls(dialog,
                 {IDC_ENVELOPES, IDC_ENVELOPE_PICTURE, IDC_LOADING_PICTURE, IDC_TASK_PANEL, IDC_ENVELOPE_TEXT,
                  IDC_ENVELOPE_HELP, IDC_ENVELOPE_NAME, IDC_PORTRAIT, IDC_LANDSCAPE, IDC_PORTRAIT_PICTURE,
                  IDC_LANDSCAPE_PICTURE, IDC_SIZE_SPOT, IDC_DIRECTION_SPOT, IDC_LOAD_SPOT, IDOK, IDCANCEL});
  EXPECT_EQ(dialog.flaws(), "");
  const auto panel = dialog.area(IDC_TASK_PANEL), cancel = dialog.area(IDCANCEL);
  EXPECT_EQ(cancel.x + cancel.width, panel.x + panel.width) << "as in the other tasks";
  EXPECT_EQ(dialog.chosen(IDC_ENVELOPES), "DL envelope 110 x 220 mm");
  EXPECT_TRUE(dialog.isChecked(IDC_LANDSCAPE));
  dialog.choose(IDC_ENVELOPES, "DL envelope 110 x 220 mm").key("Up");
  EXPECT_EQ(dialog.chosen(IDC_ENVELOPES), "#10 envelope 4.13 x 9.5 in");
  dialog.click(IDOK);
  DeskWindow question = desk.window("Settings that do not go together");
  EXPECT_EQ(question.text(IDC_FIRST_SETTING), "Envelopes");
  EXPECT_EQ(question.text(IDC_SECOND_SETTING), "Poster");
  question.click(IDOK);

  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPaperCategory, static_cast<LONG>(kEnvelope));
  EXPECT_EQ(edited.dmPaperSize, DMPAPER_ENV_10);
  EXPECT_EQ(edited.dmOrientation, DMORIENT_LANDSCAPE);
  EXPECT_EQ(edited.dmSaveOrientation, DMORIENT_PORTRAIT);
  EXPECT_EQ(edited.dmDefaultSource, LCDEVMODE::kFirstTray);
  EXPECT_EQ(edited.dmUseBothTrays, 0);
  EXPECT_EQ(edited.dmDuplex, DMDUP_SIMPLEX);
  EXPECT_EQ(edited.dmJFOption, LCDEVMODE::kNormalLayout);
  EXPECT_EQ(edited.dmCopies, 3);
  EXPECT_EQ(edited.dmCollate, 1);
  EXPECT_EQ(edited.dmPageOrder, LCDEVMODE::kLastPageFirst);
}

TEST_F(EnvelopeTask, ExplainsWhatTheMousePointsAt) {
  DeskWindow dialog = open();
  for (auto [band, text] : {std::pair(IDC_SIZE_SPOT, "The size stands on the package."),
                            {IDC_DIRECTION_SPOT, "As it lies in the printer"}}) {
    auto isExplained = [&] { return desk.list().find(text) != std::string::npos; };
    dialog.hover(band);
    desk.until(isExplained);
    dialog.hoverAt(20, 320);
    desk.until([&] { return !isExplained(); });
  }
  dialog.key("Escape");
  result();
}

TEST_F(EnvelopeTask, PutsEverythingBackWhenItIsCancelled) {
  settings.Save(record);
  const LCDEVMODE before = record;
  DeskWindow dialog = open();
  dialog.click(IDC_PORTRAIT).choose(IDC_ENVELOPES, "C5 envelope 162 x 229 mm").key("Escape");
  EXPECT_EQ(memcmp(&before, &result(), sizeof before), 0);
}

TEST_F(EnvelopeTask, TakesAnEnvelopeOfOnesOwnSize) {
  settings.layout.SetLayout(LCDEVMODE::kNormalLayout);
  DeskWindow dialog = open();
  dialog.choose(IDC_ENVELOPES, "C6 envelope 114 x 162 mm").click(IDC_PORTRAIT);
  dialog.choose(IDC_ENVELOPES, "Custom size");
  DeskWindow size = desk.window("Custom size");
  keepPicture(size, "prefs-custom-size");
  expectControls(size,
                 {IDC_SIZE_WIDTH_NAME, IDC_SIZE_HEIGHT_NAME, IDC_SIZE_WIDTH_ARROWS, IDC_SIZE_HEIGHT_ARROWS,
                  IDC_SIZE_WIDTH_SLIDER, IDC_SIZE_HEIGHT_SLIDER, IDC_UNITS, IDC_MILLIMETRES, IDOK, IDCANCEL});
  EXPECT_EQ(size.flaws(), "");
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "210");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "297");
  size.key("Escape");
  EXPECT_EQ(dialog.chosen(IDC_ENVELOPES), "C6 envelope 114 x 162 mm");
  EXPECT_TRUE(dialog.isChecked(IDC_PORTRAIT));

  dialog.choose(IDC_ENVELOPES, "Custom size");
  size = desk.window("Custom size");
  size.type(IDC_SIZE_WIDTH, "999").key("Enter");
  EXPECT_FALSE(size.isGone());
  EXPECT_EQ(size.text(IDC_SIZE_WARNING), "The width must be from 76 to 216 mm.");
  EXPECT_FALSE(size.isEnabled(IDOK));
  size.type(IDC_SIZE_WIDTH, "100").type(IDC_SIZE_HEIGHT, "150").click(IDC_INCHES);
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "3.9");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "5.9");
  size.type(IDC_SIZE_WIDTH, "7,4").type(IDC_SIZE_HEIGHT, "10.0").click(IDC_MILLIMETRES);
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "188");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "254");
  size.click(IDOK);
  dialog.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPaperSize, DMPAPER_USER);
  EXPECT_EQ(edited.dmOrientation, DMORIENT_PORTRAIT) << "as the last envelope lay";
  EXPECT_EQ(edited.dmCustomPaperWidth, 2220);
  EXPECT_EQ(edited.dmCustomPaperLength, 3000);
  EXPECT_EQ(edited.dmCustomPaperUnits, LCDEVMODE::kMillimetres);
}

}  // namespace
}  // namespace kiv
