/*
 * Edits the width and height of a paper in one of two units and writes them to the settings on OK.
 * The text fields are the centre: typing, arrows, sliders and keys all end in a changed field, and
 * OnChange() reads it back into the side's length, moves the slider and arrows, checks the limits
 * and repaints the picture. A length means nothing without isMetric_, so the units must be set
 * before a length is taken, shown or converted. Limits are checked in millimetres in either unit.
 */
#include "ui/prefs/paper/CustomPaperSizeDlg.h"

#include <cmath>
#include <cstdlib>
#include <cstring>

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/drawEdge.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {
namespace {

constexpr double kPerInch = 300;  // of the units in which settings keep lengths
constexpr double kMillimetresPerInch = 25.4;
// 2.54, the factor between the two units in which a length can count.
constexpr double kMillimetresPerTenth = kMillimetresPerInch / 10;

int readOption(const char* name) {
  return static_cast<int>(preferences().product.getNumber(name));
}

/// What is no number at all is 0.
double parse(CString text, bool isMetric) {
  text.Replace(',', '.');
  // strspn() counts the leading characters that are allowed; if that is not the whole text,
  // something else is in it. An empty text passes and becomes 0 below.
  if (strspn(text, "0123456789.") != static_cast<size_t>(text.GetLength())) return 0;
  // Inches count in tenths: "8,5" has become "8.5" and gives 85. Millimetres are whole, as atoi()
  // stops at a point: "210.7" gives 210.
  return isMetric ? std::atoi(text) : std::atof(text) * 10;
}

constexpr ControlHelp kTopics[] = {
    {IDH_WIDTH, {IDC_SIZE_WIDTH, IDC_SIZE_WIDTH_ARROWS, IDC_SIZE_WIDTH_SLIDER}},
    {IDH_HEIGHT, {IDC_SIZE_HEIGHT, IDC_SIZE_HEIGHT_ARROWS, IDC_SIZE_HEIGHT_SLIDER}},
    {IDH_UNITS, {IDC_INCHES, IDC_MILLIMETRES}}};

}  // namespace

IMPLEMENT_DYNAMIC(CustomPaperSizeDlg, CDialog)

BEGIN_MESSAGE_MAP(CustomPaperSizeDlg, CDialog)
  ON_CONTROL_RANGE(EN_CHANGE, IDC_SIZE_WIDTH, IDC_SIZE_HEIGHT, &CustomPaperSizeDlg::OnChange)
  ON_BN_CLICKED(IDC_INCHES, &CustomPaperSizeDlg::OnInches)
  ON_BN_CLICKED(IDC_MILLIMETRES, &CustomPaperSizeDlg::OnMillimetres)
  ON_WM_HSCROLL()
  ON_WM_VSCROLL()
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

CustomPaperSizeDlg::CustomPaperSizeDlg(PrinterSettings& settings) : CDialog(5208), settings_(settings) {
  // The product states its limits in both units. Sliders and check() go by the millimetres, the
  // arrows by whichever unit is chosen.
  width_.millimetres = {readOption("IDO_DMMINWIDTHMM"), readOption("IDO_DMMAXWIDTHMM")};
  width_.tenths = {readOption("IDO_DMMINWIDTHIN"), readOption("IDO_DMMAXWIDTHIN")};
  width_.usual = readOption("IDO_DMDEFAULTWIDTHMM");
  height_.millimetres = {readOption("IDO_DMMINHEIGHTMM"), readOption("IDO_DMMAXHEIGHTMM")};
  height_.tenths = {readOption("IDO_DMMINHEIGHTIN"), readOption("IDO_DMMAXHEIGHTIN")};
  height_.usual = readOption("IDO_DMDEFAULTHEIGHTMM");
}

BOOL CustomPaperSizeDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  constexpr ControlText kTexts[] = {
      {IDC_SIZE_WIDTH_NAME, TXT_WIDTH}, {IDC_SIZE_HEIGHT_NAME, TXT_HEIGHT}, {IDC_UNITS, TXT_UNITS},
      {IDC_INCHES, TXT_INCHES},         {IDC_MILLIMETRES, TXT_MILLIMETRES}, {IDOK, TXT_OWN_SIZE_OK}};
  SetWindowText(getText(TXT_OWN_SIZE_TITLE));
  setTexts(*this, kTexts, font_);
  setFonts(*this, font_);
  warning_.SubclassDlgItem(IDC_SIZE_WARNING, this);
  warning_.SetTextColor(RGB(255, 0, 0));

  // These limits hold for typing only; a text that show() sets is not cut.
  SendDlgItemMessage(IDC_SIZE_WIDTH, EM_LIMITTEXT, 3);
  SendDlgItemMessage(IDC_SIZE_HEIGHT, EM_LIMITTEXT, 4);
  width_.slider.SubclassDlgItem(IDC_SIZE_WIDTH_SLIDER, this);
  width_.arrows.SubclassDlgItem(IDC_SIZE_WIDTH_ARROWS, this);
  height_.slider.SubclassDlgItem(IDC_SIZE_HEIGHT_SLIDER, this);
  height_.arrows.SubclassDlgItem(IDC_SIZE_HEIGHT_ARROWS, this);
  // The ranges come before the first takeSize(), which ends in moving the sliders, and a slider
  // keeps its position within its range.
  for (Side* side : {&width_, &height_})
    side->slider.SetRange(side->millimetres.least, side->millimetres.most);

  // Comes before takeSize(), which converts by isMetric_. Any stored unit but inches counts as
  // millimetres.
  useUnits(settings_.paper.GetCustomPaperUnits() != LCDEVMODE::kInches);
  CheckRadioButton(IDC_INCHES, IDC_MILLIMETRES, isMetric_ ? IDC_MILLIMETRES : IDC_INCHES);
  takeSize(width_, settings_.paper.GetCustomPaperWidth());
  takeSize(height_, settings_.paper.GetCustomPaperLength());
  return TRUE;
}

// ---- lengths --------------------------------------------------------------------------------------------------

/// One that is too short for the printer has never been chosen.
void CustomPaperSizeDlg::takeSize(Side& side, float stored) {
  // Settings count 300 to the inch: 2550 is 8.5 inches, thus 215.9 millimetres here and a length
  // of 85 when inches are chosen.
  double millimetres = stored * kMillimetresPerInch / kPerInch;
  // One millimetre of tolerance keeps a smallest size that lost a little in conversion. With a
  // least of 90, 89.3 stays, but 0 gives way to the usual size.
  if (millimetres < side.millimetres.least - 1) millimetres = side.usual;
  side.length = isMetric_ ? millimetres : millimetres / kMillimetresPerTenth;
  show(side);
}

float CustomPaperSizeDlg::toStored(const Side& side) const {
  // The way back from takeSize(): 85 tenths are 8.5 inches and give 2550, and 210 millimetres give
  // about 2480.3.
  const double inches = isMetric_ ? side.length / kMillimetresPerInch : side.length / 10;
  return static_cast<float>(inches * kPerInch);
}

int CustomPaperSizeDlg::toMillimetres(double length) const {
  // Rounds to the whole millimetres of sliders and limits: 85 tenths are 215.9 and become 216.
  return static_cast<int>(std::lround(isMetric_ ? length : length * kMillimetresPerTenth));
}

void CustomPaperSizeDlg::show(Side& side) {
  CString text;
  if (isMetric_)
    text.Format("%ld", std::lround(side.length));
  else
    text.Format("%.1f", std::round(side.length) / 10);
  // Setting the text raises EN_CHANGE, so OnChange() runs before this returns and the length
  // becomes what the field shows: 215.9 millimetres are shown as 216 and are 216 from then on.
  SetDlgItemText(&side == &width_ ? IDC_SIZE_WIDTH : IDC_SIZE_HEIGHT, text);
}

void CustomPaperSizeDlg::OnChange(UINT field) {
  Side& side = field == IDC_SIZE_WIDTH ? width_ : height_;
  CString text;
  GetDlgItemText(static_cast<int>(field), text);
  side.length = parse(text, isMetric_);
  side.slider.SetPos(toMillimetres(side.length));
  side.arrows.SetPos(static_cast<int>(std::lround(side.length)));
  check();
  CRect preview = placeInParent(*GetDlgItem(IDC_SIZE_PREVIEW));
  // The shadow reaches 5 pixels past the sheet to the right and below, and would leave traces if
  // only the preview were repainted.
  preview.InflateRect(0, 0, 5, 5);
  InvalidateRect(preview);
}

bool CustomPaperSizeDlg::check() {
  UINT warning = 0;
  const struct {
    Side& side;
    UINT metricWarning, inchWarning;
  } rows[] = {{height_, TXT_HEIGHT_IN_MILLIMETRES, TXT_HEIGHT_IN_INCHES},
              {width_, TXT_WIDTH_IN_MILLIMETRES, TXT_WIDTH_IN_INCHES}};  // the last one wins
  for (const auto& [side, metricWarning, inchWarning] : rows) {
    // A text that parse() took for 0 fails here as well, as long as the least is above 0.
    const int millimetres = toMillimetres(side.length);
    if (millimetres < side.millimetres.least || millimetres > side.millimetres.most)
      warning = isMetric_ ? metricWarning : inchWarning;
  }
  if (warning) warning_.SetWindowText(getText(warning));
  warning_.ShowWindow(warning ? SW_SHOW : SW_HIDE);
  GetDlgItem(IDOK)->EnableWindow(!warning);
  return !warning;
}

// ---- units ----------------------------------------------------------------------------------------------------

void CustomPaperSizeDlg::useUnits(bool isMetric) {
  // Only the units and the arrows' ranges change here; the caller has to convert the lengths.
  isMetric_ = isMetric;
  for (Side* side : {&width_, &height_}) {
    const auto [least, most] = isMetric ? side->millimetres : side->tenths;
    side->arrows.SetRange(least, most);
  }
}

void CustomPaperSizeDlg::OnInches() {
  // Without this, a second click on the chosen unit would convert the lengths again.
  if (!isMetric_) return;
  useUnits(false);
  // The new unit is already set, as show() and the OnChange() it brings need it. While the width
  // is shown, check() still sees the height in the old unit; showing the height then settles it.
  for (Side* side : {&width_, &height_}) side->length /= kMillimetresPerTenth, show(*side);
}

void CustomPaperSizeDlg::OnMillimetres() {
  if (isMetric_) return;
  useUnits(true);
  for (Side* side : {&width_, &height_}) side->length *= kMillimetresPerTenth, show(*side);
}

// ---- arrows and sliders ---------------------------------------------------------------------------------------

void CustomPaperSizeDlg::OnHScroll(UINT, UINT, CWnd*) {
  // The width slider is the horizontal one, so its position is read without asking who sent the
  // message. 216 millimetres become 85.04 tenths, and the field shows 8.5.
  const int millimetres = width_.slider.GetPos();
  width_.length = isMetric_ ? millimetres : millimetres / kMillimetresPerTenth;
  show(width_);
}

void CustomPaperSizeDlg::OnVScroll(UINT code, UINT, CWnd* control) {
  // Both pairs of arrows report as vertical scrolling, whichever side they belong to. Their
  // position is in the chosen units already and needs no conversion.
  for (Side* side : {&width_, &height_})
    if (*control == side->arrows && code == SB_THUMBPOSITION) {
      side->length = side->arrows.GetPos();
      show(*side);
    }
  if (!(*control == height_.slider)) return;
  const int millimetres = height_.slider.GetPos();
  height_.length = isMetric_ ? millimetres : millimetres / kMillimetresPerTenth;
  show(height_);
}

/// A slider goes by millimetres, its keys by what the field shows.
BOOL CustomPaperSizeDlg::PreTranslateMessage(MSG* message) {
  if (message->message == WM_KEYDOWN)
    for (Side* side : {&width_, &height_}) {
      if (message->hwnd != side->slider.m_hWnd) continue;
      const WPARAM key = message->wParam;
      const int step = key == VK_LEFT || key == VK_UP ? -1 : key == VK_RIGHT || key == VK_DOWN ? 1 : 0;
      // Other keys, Tab among them, go on to the base class.
      if (!step) break;
      // One step is a millimetre or a tenth of an inch: 85 becomes 86, shown as 8.6. Returning
      // TRUE keeps the slider from moving by itself as well.
      side->length = std::round(side->length) + step;
      show(*side);
      return TRUE;
    }
  return CDialog::PreTranslateMessage(message);
}

// ---- the rest -------------------------------------------------------------------------------------------------

void CustomPaperSizeDlg::OnOK() {
  if (!check()) return;
  {
    // The block ends the change before the dialog closes.
    SettingsChange change(settings_);
    settings_.paper.SetCustomPaperWidth(toStored(width_));
    settings_.paper.SetCustomPaperLength(toStored(height_));
    settings_.paper.SetCustomPaperUnits(isMetric_ ? LCDEVMODE::kMillimetres : LCDEVMODE::kInches);
    const LONG layout = settings_.layout.GetLayout();
    // A size of one's own does not go with these layouts, so they fall back to the normal one
    // before conflicts are resolved.
    if (layout == LCDEVMODE::kSeveralPages || layout == LCDEVMODE::kBooklet || layout == LCDEVMODE::kPoster)
      settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
    settings_.ResolveConflicts();
  }
  EndDialog(IDOK);
}

/// The sheet in proportion to the largest one, with its shadow.
BOOL CustomPaperSizeDlg::OnEraseBkgnd(CDC* target) {
  CMemDC dc(target);
  CRect area;
  GetClientRect(area);
  dc.FillSolidRect(area, GetSysColor(COLOR_BTNFACE));
  CRect sheet = placeInParent(*GetDlgItem(IDC_SIZE_PREVIEW));
  // With a preview 100 pixels wide and a most of 216, a slider at 108 gives a sheet of 50. The 1
  // avoids a division by zero when the product states no largest size.
  sheet.right = sheet.left + sheet.Width() * width_.slider.GetPos() / std::max(width_.millimetres.most, 1);
  sheet.bottom = sheet.top + sheet.Height() * height_.slider.GetPos() / std::max(height_.millimetres.most, 1);
  // Painted before the sheet, which then covers all but the right and lower rims.
  dc.FillSolidRect(sheet + CPoint(5, 5), GetSysColor(COLOR_BTNSHADOW));
  dc.FillSolidRect(sheet, GetSysColor(COLOR_BTNHIGHLIGHT));
  drawEdge(dc, sheet, 0, 0);
  return FALSE;
}

BOOL CustomPaperSizeDlg::OnHelpInfo(HELPINFO* info) {
  if (!showHelpOf(*info, kTopics, settings_)) LaunchHelpTopic(settings_, IDH_SIZE);
  return TRUE;
}

void CustomPaperSizeDlg::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kTopics, settings_);
}

}  // namespace kiv
