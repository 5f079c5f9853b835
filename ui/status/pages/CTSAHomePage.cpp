#include "ui/status/pages/CTSAHomePage.h"

#include "ui/status/centre/Cartridges.h"
#include "ui/status/centre/StatusTexts.h"
#include "ui/status/resources/pages.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

constexpr struct {
  int picture, name, level;
} kPlaces[] = {{IDC_CARTRIDGE_1, IDC_CARTRIDGE_NAME_1, IDC_LEVEL_1},
               {IDC_CARTRIDGE_2, IDC_CARTRIDGE_NAME_2, IDC_LEVEL_2}};

/// The host should not have said so.
void reportUnknown(DWORD id, int place) {
  CString text;
  text.Format("The Cartridge ID handed to the TSA is invalid for LogCartID%d:  %x", place + 1, id);
  if (isOption("IDO_DEBUGMSG")) QnlMessageBox(nullptr, text, "ERROR", MB_OK);
  const CString line('!', 55);
  for (const CString& entry : {line, text, line}) shared().spy.OutputData(entry.GetString());
}

}  // namespace

CTSAHomePage::CTSAHomePage(CTSATabDlg& centre) : CentrePage(IDD_HOME, centre), style_(centre.ink.InkStyle) {}

void CTSAHomePage::prepare() {
  prepareStatus();
  for (int heading : {IDC_CARTRIDGES_HEADING, IDC_PAPER_HEADING, IDC_CARTRIDGE_NAME_1, IDC_CARTRIDGE_NAME_2})
    label(heading).SetBold();
  if (style_ != INKINFO::kTanks) return;
  // What comes below takes the room.
  const int missing = topOf(IDC_PAPER_HEADING) - topOf(IDC_CARTRIDGES_HEADING);
  show(IDC_CARTRIDGES_HEADING, false);
  for (int control : {IDC_PAPER_HEADING, IDC_UPPER_PAPER, IDC_LOWER_PAPER}) moveUp(control, missing);
}

void CTSAHomePage::showStatus() {
  CentrePage::showStatus();
  showPaper();
  if (style_ != INKINFO::kTanks) showCartridge(0, centre.ink.iLogCartID1);
  if (style_ == INKINFO::kTwoCartridges) showCartridge(1, centre.ink.iLogCartID2);
}

void CTSAHomePage::showPaper() {
  const auto [upper, lower] = getPaperTexts(centre, centre.stored.isBidirectional);
  if (upper) show(IDC_UPPER_PAPER, *upper);
  if (lower) show(IDC_LOWER_PAPER, *lower);
  show(IDC_PAPER_HEADING, GetDlgItem(IDC_LOWER_PAPER)->GetWindowTextLength() > 0);
}

void CTSAHomePage::showCartridge(int place, DWORD id) {
  if (!m_hWnd) return;
  const auto& controls = kPlaces[place];
  const int percent = ink.percentOf(ink.WhatIsIt(static_cast<int>(id)));
  CString level;
  if (percent >= 0 && percent <= 100) level.Format(getText(IDS_LEVEL), percent);
  show(controls.level, level);

  if (cartridges_[place] == id) return;
  cartridges_[place] = id;
  const CartridgeLook look = getCartridgeLook(id, place);
  show(controls.name, getText(look.name));
  setPicture(controls.picture, look.picture);
  RedrawUnder(*GetDlgItem(controls.picture));
  if (!look.isKnown) reportUnknown(id, place);
}

}  // namespace kiv
