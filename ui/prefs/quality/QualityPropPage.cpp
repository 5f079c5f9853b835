/*
 * Shows and changes print quality, copies, paper type, grayscale and sharpening on a property
 * page. The truth is in settings_, not in the controls: handlers write there, usually let
 * ResolveConflicts settle what depends on it, and have the page painted again. OnEraseBkgnd then
 * calls showSettings, which brings the controls into line. sensesMedia_ tells which of two kinds
 * of page this is, and only one of them has the automatic quality, the resolution list and the
 * links. OnInitDialog reads the product's options, on which the other methods rely.
 */
#include "ui/prefs/quality/QualityPropPage.h"

#include <algorithm>

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/prefs/window/PrinterNumbers.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using enum LCDEVMODE::Quality;

// The order of the rows is also the order of the buttons in pictures_, so DoDataExchange and
// preparePictures must walk this table and skip rows in the same way.
constexpr struct Quality {
  LONG value;
  int button, pictureButton;
  UINT picture;
} kQualities[] = {{kAutomatic, IDC_AUTOMATIC, IDC_AUTOMATIC_PICTURE, PIC_AUTOMATIC},
                  {kDraft, IDC_DRAFT, IDC_DRAFT_PICTURE, PIC_DRAFT},
                  {kNormalQuality, IDC_NORMAL, IDC_NORMAL_PICTURE, PIC_NORMAL},
                  {kBetter, IDC_PHOTO, IDC_PHOTO_PICTURE, PIC_BETTER},
                  {kBest, IDC_BEST, IDC_BEST_PICTURE, PIC_BEST}};

// An index here is an index in headings_ too. The first row is special: drawLines hands the line
// between the columns to that heading alone.
constexpr struct {
  int control;
  UINT text;
} kHeadings[] = {{IDC_QUALITY_HEADING, TXT_QUALITY_HEADING},
                 {IDC_COPIES_HEADING, TXT_COPIES_HEADING},
                 {IDC_MEDIA_HEADING, TXT_MEDIA_HEADING}};

// Two digits at most, which is also the limit that OnInitDialog sets for typing; a larger number
// needs a larger kMostDigits.
constexpr int kMostCopies = 99;

constexpr ControlHelp kHelp[] = {{IDH_PHOTO, {IDC_PHOTO}, {IDC_PHOTO_PICTURE, IDC_RESOLUTION}},
                                 {IDH_NORMAL, {IDC_NORMAL}, {IDC_NORMAL_PICTURE}},
                                 {IDH_DRAFT, {IDC_DRAFT}, {IDC_DRAFT_PICTURE}},
                                 {IDH_BEST, {IDC_BEST}, {IDC_BEST_PICTURE}},
                                 {IDH_AUTOMATIC, {IDC_AUTOMATIC}, {IDC_AUTOMATIC_PICTURE}},
                                 {IDH_GRAYSCALE, {IDC_GRAYSCALE}, {IDC_GRAYSCALE_PICTURE}},
                                 {IDH_COPIES, {IDC_COPIES_NAME}, {IDC_COPIES}},
                                 {IDH_COLLATE, {IDC_COLLATE}},
                                 {IDH_LAST_PAGE_FIRST, {IDC_LAST_PAGE_FIRST}},
                                 {IDH_MEDIA, {IDC_DETECT_MEDIA, IDC_CHOOSE_MEDIA}, {IDC_MEDIA}},
                                 {IDH_PAPERS, {IDC_PAPERS_LINK}},
                                 {IDH_SHARPEN, {IDC_SHARPEN}, {IDC_SHARPEN_PICTURE}}};

}  // namespace

// Only the two derived pages can be created from their runtime class. They share this message map
// and all handlers, so a handler must work with and without media sensing.
IMPLEMENT_DYNAMIC(QualityPage, PreferencesPage)
IMPLEMENT_DYNCREATE(QualityPropPage, QualityPage)
IMPLEMENT_DYNCREATE(QualityPropPageNoMediaSense, QualityPage)

BEGIN_MESSAGE_MAP(QualityPage, PreferencesPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_PHOTO, IDC_DRAFT, &QualityPage::OnQuality)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_PHOTO_PICTURE, IDC_DRAFT_PICTURE, &QualityPage::OnQuality)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BEST, IDC_BEST_PICTURE, &QualityPage::OnQuality)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_AUTOMATIC, IDC_AUTOMATIC, &QualityPage::OnQuality)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_AUTOMATIC_PICTURE, IDC_AUTOMATIC_PICTURE, &QualityPage::OnQuality)
  ON_CBN_SELCHANGE(IDC_RESOLUTION, &QualityPage::OnSelchangePhotoResolution)
  ON_BN_CLICKED(IDC_GRAYSCALE, &QualityPage::OnGrayscale)
  ON_BN_CLICKED(IDC_GRAYSCALE_PICTURE, &QualityPage::OnGrayscale)
  ON_BN_CLICKED(IDC_SHARPEN, &QualityPage::OnAutoSharpening)
  ON_BN_CLICKED(IDC_SHARPEN_PICTURE, &QualityPage::OnAutoSharpening)
  ON_EN_CHANGE(IDC_COPIES, &QualityPage::OnChangeCopies)
  ON_EN_KILLFOCUS(IDC_COPIES, &QualityPage::OnLeaveCopies)
  ON_BN_CLICKED(IDC_COLLATE, &QualityPage::OnCollate)
  ON_BN_CLICKED(IDC_LAST_PAGE_FIRST, &QualityPage::OnPageOrder)
  ON_BN_CLICKED(IDC_DETECT_MEDIA, &QualityPage::OnAutoMedia)
  ON_BN_CLICKED(IDC_CHOOSE_MEDIA, &QualityPage::OnManualMedia)
  // An open list reports it under the same number.
  ON_CBN_SELCHANGE(IDC_MEDIA, &QualityPage::OnSelchangeMedia)
  ON_BN_CLICKED(IDC_MEDIA_LINK, &QualityPage::OnQualityLink)
  ON_BN_CLICKED(IDC_PAPERS_LINK, &QualityPage::OnHelpLink)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

// ---- beginning --------------------------------------------------------------------------------------------------

void QualityPage::SetSettings(PrinterSettings* settings) {
  PreferencesPage::SetSettings(settings);
  JobSettings& job = settings->job;
  // Any order that is neither of the two becomes first page first, so that the check box and
  // OnPageOrder deal with two values only.
  if (job.GetPageOrder() != LCDEVMODE::kLastPageFirst) job.SetPageOrder(LCDEVMODE::kFirstPageFirst);
}

void QualityPage::DoDataExchange(CDataExchange* exchange) {
  PreferencesPage::DoDataExchange(exchange);
  // The array is filled without gaps. With media sensing, automatic is at 0 and draft at 1;
  // without it, draft moves to 0 and everything after it follows.
  COwnButton* picture = pictures_;
  for (const Quality& quality : kQualities)
    if (sensesMedia_ || quality.value != kAutomatic) DDX_Control(exchange, quality.pictureButton, *picture++);
  DDX_Control(exchange, IDC_GRAYSCALE_PICTURE, *picture++);
  DDX_Control(exchange, IDC_SHARPEN_PICTURE, *picture++);
  for (int i = 0; const auto& heading : kHeadings) DDX_Control(exchange, heading.control, headings_[i++]);
  DDX_Control(exchange, IDC_COLLATION_PICTURE, collation_);
  DDX_Control(exchange, IDC_MEDIA, media_);
  // On the other page these three members get no window. Code that uses them has to test
  // sensesMedia_ first, or offersResolution_, which implies it.
  if (!sensesMedia_) return;
  DDX_Control(exchange, IDC_RESOLUTION, resolution_);
  DDX_Control(exchange, IDC_MEDIA_LINK, mediaLink_);
  DDX_Control(exchange, IDC_PAPERS_LINK, papersLink_);
}

BOOL QualityPage::OnInitDialog() {
  constexpr int kMostDigits = 2;
  // The base call leads to DoDataExchange, so the control members can be used only after it.
  PreferencesPage::OnInitDialog();
  QnlProduct& product = preferences().product;
  // These options come before the steps that need them: prepareLabels asks for hasBest_, and
  // fillLists for offersResolution_.
  hasBest_ = product.getNumber("IDO_SUPPORT_BESTPRINTQUALITY") != 0;
  offersResolution_ = sensesMedia_ && product.CompareSetting("IDO_SUPPORT_PHOTODPI", 1);
  offersSharpening_ = product.CompareSetting("IDO_IMAGE_SHARPENING", 1);
  palette_.CreatePalette256(PIC_PALETTE);
  boldFont_.SetBold(TRUE);
  prepareLabels();
  preparePictures();
  if (sensesMedia_) prepareLinks();
  fillLists();
  // The low word is the upper end of the range, so MAKELONG(99, 1) lets the arrows run from 1 to
  // 99.
  send(IDC_COPIES_ARROWS, UDM_SETRANGE, 0, MAKELONG(kMostCopies, 1));
  send(IDC_COPIES, EM_LIMITTEXT, kMostDigits);

  show({IDC_BEST, IDC_BEST_PICTURE}, hasBest_);
  if (sensesMedia_) show({IDC_RESOLUTION}, offersResolution_);
  show({IDC_SHARPEN, IDC_SHARPEN_PICTURE}, offersSharpening_);
  // UpdateFromSettings reads the saved quality on this page, so it has to start out equal to the
  // quality of the job.
  if (sensesMedia_) settings_->job.SetSavePrintQuality(settings_->job.GetPrintQuality());
  // FALSE keeps Windows from choosing a control for the focus; UpdateFromSettings puts it on the
  // marked quality if it is outside the page.
  return FALSE;
}

/// Letters count in this order.
void QualityPage::prepareLabels() {
  if (sensesMedia_) setLabel(IDC_AUTOMATIC, TXT_AUTOMATIC);
  setLabel(IDC_DRAFT, TXT_DRAFT);
  // Without a detector it is always called "Photo" where there is nothing better.
  setLabel(IDC_PHOTO, sensesMedia_ || hasBest_ ? getBetterQualityText() : TXT_PHOTO);
  setLabel(IDC_NORMAL, TXT_NORMAL);
  setLabel(IDC_GRAYSCALE, TXT_GRAYSCALE);
  setLabel(IDC_COLLATE, TXT_COLLATE);
  setLabel(IDC_LAST_PAGE_FIRST, TXT_LAST_PAGE_FIRST);
  setLabel(IDC_COPIES_NAME, TXT_COPIES);
  setLabel(IDC_BEST, TXT_BEST);
  if (sensesMedia_) setLabel(IDC_DETECT_MEDIA, TXT_DETECT_MEDIA);
  if (sensesMedia_) setLabel(IDC_CHOOSE_MEDIA, TXT_CHOOSE_MEDIA);
  setLabel(IDC_SHARPEN, TXT_SHARPEN);
  for (int i = 0; const auto& heading : kHeadings) {
    headings_[i].SetBold();
    headings_[i++].SetWindowText(getText(heading.text));
  }
}

void QualityPage::preparePictures() {
  COwnButton* button = pictures_;
  auto prepare = [&button](UINT picture) { (button++)->Initialize(picture, picture, kTransparent, 0); };
  for (const Quality& quality : kQualities)
    if (sensesMedia_ || quality.value != kAutomatic) prepare(quality.picture);
  prepare(PIC_GRAYSCALE);
  prepare(PIC_SHARPEN);
}

void QualityPage::prepareLinks() {
  constexpr int kBesideMark = 16;
  constexpr COLORREF kPale = 0xC0C0C0;
  auto prepare = [](CGUIUrlLink& link, UINT text) {
    link.Initialize(PIC_LINK_MARK, PIC_LINK_MARK, PIC_LINK_MARK, kTransparent, RGB(255, 255, 255));
    link.SetTextAlignmentFlags(DT_WORDBREAK);
    link.SetTextStart(kBesideMark, 0);
    link.SetWindowText(getText(text));
  };
  auto disable = [](CGUIUrlLink& link, COLORREF colour) {
    link.SetLinkTextColor(colour);
    link.EnableWindow(FALSE);
  };
  prepare(mediaLink_, TXT_MEDIA_LINK);
  prepare(papersLink_, TXT_PAPERS_LINK);
  QnlProduct& product = preferences().product;
  if (product.CompareSetting("IDO_AUTOPAPERTYPE_LINK", "1") ||
      product.CompareSetting("IDO_AUTOMEDIASENSE_AUTOQUALITY", 2))
    mediaLink_.ShowWindow(SW_HIDE);
  // Comes before the test of the port, whose loop disables both links and replaces this pale
  // colour with the system's gray.
  if (!settings_->canDetectMedia()) disable(mediaLink_, kPale);
  if (settings_->portType == kPortWithoutMenus)
    for (CGUIUrlLink* link : {&mediaLink_, &papersLink_}) disable(*link, GetSysColor(COLOR_GRAYTEXT));
}

void QualityPage::fillLists() {
  media_.clear();
  for (const Media& media : getOfferedMedia(PhotoPaperNames(), settings_->paper.getRegion()))
    media_.add(getPlainText(media.name), media.type);
  // Only a beginning: showMedia marks the paper of the settings as soon as the page is shown.
  media_.choose(kPlainPaper);
  media_.SetFont(font_.GetFont(), FALSE);
  if (!offersResolution_) return;
  resolution_.clear();
  // The values stored with the texts are print qualities, so what is chosen in this list can go
  // straight to chooseQuality.
  resolution_.add(getPlainText(TXT_BEST_RESOLUTION), kBest);
  resolution_.add(getPlainText(TXT_BETTER_RESOLUTION), kBetter);
}

// ---- showing ----------------------------------------------------------------------------------------------------

BOOL QualityPage::OnSetActive() {
  // Lasts for one visit to the page. UpdateFromSettings sets it again if it finds grayscale on.
  mayEndGray_ = false;
  return PreferencesPage::OnSetActive();
}

void QualityPage::UpdateFromSettings() {
  JobSettings& job = settings_->job;
  LayoutSettings& layout = settings_->layout;
  PaperSettings& paper = settings_->paper;
  // Zero would not fit the range of the arrows, and OnChangeCopies never stores it either.
  if (job.GetCopies() == 0) job.SetCopies(1);
  const LONG quality = sensesMedia_ ? job.GetSavePrintQuality() : job.GetPrintQuality();
  // The range test relies on kBest being the lowest and kDraft the highest of the fixed qualities;
  // whatever lies outside becomes automatic. The page without sensing has no automatic button, so
  // there kAutomatic ends as normal quality.
  if (sensesMedia_)
    job.chooseQuality(quality >= kBest && quality <= kDraft ? quality : kAutomatic);
  else if (quality != kDraft && quality != kBetter && quality != kBest)
    job.SetPrintQuality(kNormalQuality);
  // Where the colour setting says something definite it overrides the grayscale flag; any other
  // value leaves the flag as it was.
  if (layout.GetColor() == DMCOLOR_MONOCHROME || layout.GetColor() == DMCOLOR_COLOR)
    paper.SetGrayscale(layout.GetColor() == DMCOLOR_MONOCHROME);
  if (offersSharpening_) job.SetAutoImageSharpening(job.GetAutoImageSharpening() == 1);
  // Without a detector nothing could ever fill in the detected type, so plain paper takes its
  // place before the controls are shown.
  if (!settings_->canDetectMedia()) {
    if (paper.GetMediaType() == kDetectedPaper) paper.SetMediaType(kPlainPaper);
    job.SetAutoMedia(0);
  }
  // Who finds the box ticked can always take that back.
  if (paper.GetGrayscale() == 1) mayEndGray_ = true;
  // Decided here and not in showSettings, so a repaint after a click on the box cannot disable it.
  // While mayEndGray_ is set, the cartridges are not asked at all.
  enable({IDC_GRAYSCALE, IDC_GRAYSCALE_PICTURE}, mayEndGray_ || canPrintGray());
  // Has to precede showSettings, or the controls would show values that are about to change.
  settings_->ResolveConflicts();
  showSettings();
  redraw();
  // The focus moves only when it is outside the page, so an update does not pull it out of a field
  // in use.
  if (!::IsChild(m_hWnd, ::GetFocus())) focusQuietly(qualityControl());
}

void QualityPage::showSettings() {
  // Writing the number of copies sends EN_CHANGE at once. With this flag OnChangeCopies ignores
  // it, instead of taking the page's own output for typing and resolving conflicts in the middle
  // of a paint.
  isShowing_ = true;
  showQuality();
  showCopies();
  showMedia();
  setCheck(IDC_GRAYSCALE, settings_->paper.GetGrayscale() == 1);
  setCheck(IDC_SHARPEN, settings_->job.GetAutoImageSharpening() == 1);
  isShowing_ = false;
}

int QualityPage::qualityControl() const {
  switch (settings_->job.GetPrintQuality()) {
    case kDraft:
      return IDC_DRAFT;
    case kNormalQuality:
      return IDC_NORMAL;
    case kBetter:
      return IDC_PHOTO;
    case kBest:
      // With a resolution list, best and better are both the photo button, and the list tells them
      // apart. The same holds for best quality on a product without a best button.
      return hasBest_ && !offersResolution_ ? IDC_BEST : IDC_PHOTO;
    default:
      return sensesMedia_ ? IDC_AUTOMATIC : IDC_NORMAL;
  }
}

void QualityPage::showQuality() {
  const int marked = qualityControl();
  for (const Quality& quality : kQualities) setCheck(quality.button, quality.button == marked);
  if (!offersResolution_) return;
  resolution_.EnableWindow(isPhotoQuality());
  // Under draft or normal quality the list is disabled and shows the best resolution.
  resolution_.choose(settings_->job.GetPrintQuality() == kBetter ? kBetter : kBest);
}

void QualityPage::showCopies() {
  const JobSettings& job = settings_->job;
  const LayoutSettings& layout = settings_->layout;
  const bool isPoster = layout.GetLayout() == LCDEVMODE::kPoster, isBanner = settings_->paper.isBanner();
  // Two-sided jobs and booklets keep the number of copies but lose collating and page order.
  // Posters and banners lose all three.
  const bool hasOrder =
      !isPoster && !isBanner && !layout.isTwoSided() && layout.GetLayout() != LCDEVMODE::kBooklet;
  enable({IDC_COPIES_NAME, IDC_COPIES, IDC_COPIES_ARROWS}, !isPoster && !isBanner);
  enable({IDC_COLLATE}, hasOrder && job.GetCopies() > 1);
  enable({IDC_LAST_PAGE_FIRST}, hasOrder);
  setCheck(IDC_COLLATE, job.GetCollate() == 1);
  setCheck(IDC_LAST_PAGE_FIRST, job.GetPageOrder() == LCDEVMODE::kLastPageFirst);

  // While it is typed, the field may be empty.
  CString text;
  GetDlgItemText(IDC_COPIES, text);
  const bool isBeingTyped = text.IsEmpty() && ::GetFocus() == GetDlgItem(IDC_COPIES)->m_hWnd;
  // The field is written only when its number differs, so the text and caret stay put during
  // typing. An empty field counts as 0 and is filled again once the focus has left it.
  if (std::atoi(text) != job.GetCopies() && !isBeingTyped) SetDlgItemInt(IDC_COPIES, job.GetCopies());
}

bool QualityPage::isMediaDetected() const {
  // With a detector, any type that is not on offer to people counts as detected, not just
  // kDetectedPaper.
  return settings_->canDetectMedia() && !canPeopleChoose(settings_->paper.GetMediaType());
}

void QualityPage::showMedia() {
  const LONG media = settings_->paper.GetMediaType();
  const bool isDetected = sensesMedia_ && isMediaDetected();
  // A photo paper can be missing from the list, for example when getOfferedMedia does not know the
  // region. The list then shows plain paper, while the setting keeps its type.
  if (isDetected || (!media_.choose(media) && isPhotoMedia(media))) media_.choose(kPlainPaper);
  if (!sensesMedia_) return;
  setCheck(IDC_DETECT_MEDIA, isDetected);
  setCheck(IDC_CHOOSE_MEDIA, !isDetected);
  enable({IDC_DETECT_MEDIA}, settings_->canDetectMedia());
  media_.EnableWindow(!isDetected);
}

bool QualityPage::canPrintGray() {
  const auto& [first, second] = settings_->cartridges;
  const CGUIInkDisplay ink;
  // Gray needs both cartridges in place, and the second must not be the one that IsItKCM
  // recognises.
  if (ink.IsItMissing(first) || ink.IsItMissing(second) || ink.IsItKCM(second)) return false;
  QnlProduct& product = preferences().product;
  if (!sensesMedia_ || !product.CompareSetting("IDO_VORN_INKLOW_WARNING_OPTION", 1)) return true;
  // A number that cannot be read counts as 0, so gray stays possible; only a stored 1 forbids it.
  const LONG isCompleting = PrinterNumbers(settings_->GetFriendlyName())
                                .readOrStore("RLQ", product.getText("IDO_KEY_NAME_COMPLETETOPRINT_FLAG"), 0)
                                .value_or(0);
  preferences().spy.OutputData("Complete to print:");
  preferences().spy.OutputData(static_cast<int>(isCompleting));
  return isCompleting != 1;
}

// ---- painting ---------------------------------------------------------------------------------------------------

BOOL QualityPage::OnEraseBkgnd(CDC* dc) {
  {
    PageBackground ground(*this, dc, palette_);
    drawLines(ground);
    // The picture is chosen anew at each paint, which is why OnCollate and OnPageOrder need no
    // more than Invalidate to change it.
    collation_.Initialize(collationPicture(), kTransparent, CTransStaticBmp::InParent);
    collation_.DrawBmp(ground);
    if (sensesMedia_) {
      mediaLink_.DrawButton(ground);
      papersLink_.DrawButton(ground);
    }
  }
  // Handlers that merely invalidate the page depend on this call to get their check boxes and
  // enabled states updated.
  showSettings();  // on that ground: some controls paint themselves at once
  return FALSE;
}

/// All headings have a line, or none.
void QualityPage::drawLines(PageBackground& ground) {
  constexpr int kRise = 3, kMargin = 10, kTop = 15;
  constexpr PageBackground::Separator kSeparator{kRise, kMargin};
  CFont* bold = boldFont_.GetFont();
  CWnd* columns = GetDlgItem(IDC_COLUMNS_LINE);
  // One heading without room for its line takes the lines from all, so that the columns look
  // alike.
  if (std::ranges::all_of(headings_, [&](CWnd& heading) { return ground.CaptionHasRoom(heading, bold); }))
    for (CWnd& heading : headings_)
      ground.DrawCaptionSeparator(heading, bold, kSeparator, &heading == headings_ ? columns : nullptr);

  CRect page;
  GetClientRect(page);
  const CRect middle = placeInParent(*columns);
  // A control from 200 to 204 puts the groove at 200 + 2 - 3 = 199. It runs from 15 down to 10
  // above the bottom of the page.
  ground.drawUprightGroove(middle.left + middle.Width() / 2 - kRise, kTop, page.bottom - kMargin);
  auto drawAcross = [&](int control) {
    const CRect place = placeInParent(*GetDlgItem(control));
    ground.drawGroove(place.left, place.right, place.top + place.Height() / 2 - kRise);
  };
  drawAcross(IDC_GRAYSCALE_LINE);
  if (offersSharpening_ && !offersResolution_) drawAcross(IDC_SHARPEN_LINE);
}

UINT QualityPage::collationPicture() const {
  const JobSettings& job = settings_->job;
  const bool isLastFirst = job.GetPageOrder() == LCDEVMODE::kLastPageFirst;
  // A single copy looks the same whether collating is on or off. Three collated copies with the
  // last page first give PIC_COLLATED_LAST_FIRST.
  if (job.GetCopies() <= 1) return isLastFirst ? PIC_ONE_COPY_LAST_FIRST : PIC_ONE_COPY;
  if (job.GetCollate() == 0) return isLastFirst ? PIC_COPIES_LAST_FIRST : PIC_COPIES;
  return isLastFirst ? PIC_COLLATED_LAST_FIRST : PIC_COLLATED;
}

void QualityPage::OnSysColorChange() {
  realizePalette(*this, palette_);
}

// ---- quality ----------------------------------------------------------------------------------------------------

void QualityPage::OnQuality(UINT control) {
  const int id = static_cast<int>(control);
  // The result is used without a test for the end, so every control that the message map sends
  // here must have a row in kQualities.
  const Quality& wanted = *std::ranges::find_if(
      kQualities, [&](const Quality& row) { return row.button == id || row.pictureButton == id; });
  focusQuietly(wanted.button);
  if (wanted.value != kBetter || !offersResolution_) return chooseQuality(wanted.value);
  // Another click on the photo button keeps the resolution that was chosen before; only a change
  // from another quality picks one by the paper.
  if (!isPhotoQuality()) PickPhotoResolution();
  if (!isPhotoQuality()) return;  // a question has been answered so
  resolution_.EnableWindow();
  resolution_.SetFocus();
}

void QualityPage::chooseQuality(LONG quality) {
  JobSettings& job = settings_->job;
  // Both ways match UpdateFromSettings, which also takes chooseQuality with media sensing and
  // SetPrintQuality without.
  sensesMedia_ ? job.chooseQuality(quality) : job.SetPrintQuality(quality);
  settings_->ResolveConflicts();
  redraw();
}

bool QualityPage::isPhotoQuality() const {
  const LONG quality = settings_->job.GetPrintQuality();
  return quality == kBetter || quality == kBest;
}

void QualityPage::PickPhotoResolution() {
  constexpr DWORD kSeenPhotoPaper = 2;
  const LONG media = settings_->paper.GetMediaType();
  // Glossy paper gives best and plain paper better. Detected paper gives best only if the
  // detector's last report was photo paper.
  const bool isGoodEnough =
      isPhotoMedia(media) || (media == kDetectedPaper && settings_->GetAutoMediaType1() == kSeenPhotoPaper);
  chooseQuality(isGoodEnough ? kBest : kBetter);
}

void QualityPage::OnSelchangePhotoResolution() {
  // With nothing chosen in the list, this takes best.
  chooseQuality(resolution_.getChosen() == kBetter ? kBetter : kBest);
  const LONG media = settings_->paper.GetMediaType();
  // Quality and paper are read after chooseQuality, since resolving conflicts may have changed
  // them. Detected paper passes without a message, because its real type is not known here.
  if (settings_->job.GetPrintQuality() != kBest || isPhotoMedia(media) || media == kDetectedPaper) return;
  QnlMessageBox(m_hWnd, getPlainText(TXT_BEST_NEEDS_PHOTO_PAPER), settings_->GetFriendlyName(), MB_OK);
  chooseQuality(kBetter);
}

void QualityPage::OnGrayscale() {
  const bool becomesGray = settings_->layout.GetColor() != DMCOLOR_MONOCHROME;
  // The choice is kept twice, as a colour here and as a flag of the paper below. With the flag
  // alone, the next UpdateFromSettings would overwrite it from the colour.
  settings_->layout.SetColor(becomesGray ? DMCOLOR_MONOCHROME : DMCOLOR_COLOR);
  settings_->ResolveConflicts();
  settings_->paper.SetGrayscale(becomesGray);
  settings_->ResolveConflicts();
  redraw();
}

void QualityPage::OnAutoSharpening() {
  settings_->job.SetAutoImageSharpening(settings_->job.GetAutoImageSharpening() != 1);
  Invalidate();
}

// ---- copies -----------------------------------------------------------------------------------------------------

int QualityPage::typedCopies() const {
  CString text;
  GetDlgItemText(IDC_COPIES, text);
  return std::atoi(text);
}

void QualityPage::OnChangeCopies() {
  if (isShowing_) return;
  CString text;
  GetDlgItemText(IDC_COPIES, text);
  if (text == "0") return SetDlgItemText(IDC_COPIES, "1");  // and comes here again
  const int copies = typedCopies();
  // An empty field or "00" counts as 0. The settings keep their last number meanwhile, so a person
  // can clear the field and type a new one.
  if (copies < 1) return;
  settings_->job.SetCopies(copies);
  settings_->ResolveConflicts();
  // Replacing "0" by "1" leaves the caret in front, where typing 5 would make 51 instead of 15.
  // Position 2 is the end of the longest text, and the edit control cuts it down for a shorter
  // one.
  if (LOWORD(send(IDC_COPIES, EM_GETSEL)) == 0) send(IDC_COPIES, EM_SETSEL, 2, 2);
  Invalidate();
}

void QualityPage::OnLeaveCopies() {
  // A valid number is already stored by OnChangeCopies. Otherwise one copy is set, and the repaint
  // writes it into the field.
  if (typedCopies() > 0) return;
  settings_->job.SetCopies(1);
  settings_->ResolveConflicts();
  Invalidate();
}

void QualityPage::OnCollate() {
  settings_->job.SetCollate(settings_->job.GetCollate() == 0);
  settings_->ResolveConflicts();
  Invalidate();
}

void QualityPage::OnPageOrder() {
  settings_->job.SetPageOrder(settings_->job.GetPageOrder() == LCDEVMODE::kLastPageFirst
                                  ? LCDEVMODE::kFirstPageFirst
                                  : LCDEVMODE::kLastPageFirst);
  settings_->ResolveConflicts();
  Invalidate();
}

// ---- paper ------------------------------------------------------------------------------------------------------

void QualityPage::OnAutoMedia() {
  SettingsChange change(*settings_);
  settings_->paper.SetMediaType(kDetectedPaper);
  settings_->ResolveConflicts();
  // Needs the new type in place: best quality stays only if the detector has seen photo paper, and
  // otherwise becomes better.
  suitPhotoQuality();
  // Mirroring goes with iron-on paper, which OnSelchangeMedia switches on, and must not outlast
  // it.
  settings_->layout.SetMirror(0);
  settings_->ResolveConflicts();
  settings_->job.SetAutoMedia(1);
  redraw();
}

void QualityPage::OnManualMedia() {
  if (!isMediaDetected()) return;  // the paper that was chosen stays
  SettingsChange change(*settings_);
  // The disabled list showed plain paper during detection, so the setting now becomes what was
  // already visible.
  settings_->paper.SetMediaType(kPlainPaper);
  settings_->ResolveConflicts();
  settings_->job.SetAutoMedia(0);
  suitPhotoQuality();
  redraw();
}

void QualityPage::OnSelchangeMedia() {
  const auto chosen = media_.getChosen();
  if (!chosen) return;
  const LONG media = *chosen;
  SettingsChange change(*settings_);
  PaperSettings& paper = settings_->paper;
  LayoutSettings& layout = settings_->layout;
  auto resolve = [this] { settings_->ResolveConflicts(); };

  // The old paper is asked before it is replaced. Choosing iron-on paper again switches mirroring
  // off here and on again below.
  if (paper.GetMediaType() == kIronOnPaper) {
    layout.SetMirror(0);
    resolve();
  }
  // The booklet and its two-sided printing end before the type is set, so iron-on paper and a
  // booklet never meet in the settings.
  if (media == kIronOnPaper && layout.GetLayout() == LCDEVMODE::kBooklet) {
    layout.SetDuplex(DMDUP_SIMPLEX);
    layout.SetLayout(LCDEVMODE::kNormalLayout);
    resolve();
  }
  paper.SetMediaType(media);
  resolve();
  suitPhotoQuality();
  AfterMediaChange();
  // Asks the settings and not media, because AfterMediaChange may have put plain paper in place of
  // iron-on, which must not be mirrored.
  if (paper.GetMediaType() == kIronOnPaper) {
    layout.SetMirror(1);
    resolve();
  }
  keepBookletSize();
  suitPhotoQuality();  // answers may have brought back another paper
  redraw();
}

void QualityPage::AfterMediaChange() {
  PaperSettings& paper = settings_->paper;
  const LONG media = paper.GetMediaType();
  const bool isIronOn = media == kIronOnPaper;
  // Transparencies and photo papers end a banner with the default size. The saved size is
  // overwritten too, so the banner cannot return from there.
  if (paper.isBanner() && (media == kTransparency || isPhotoMedia(media))) {
    paper.SetPaperSize(settings_->plainDefaultSize);
    paper.SetSavePaperSize(settings_->plainDefaultSize);
    paper.SetPaperCategory(0);
    paper.SetSavedCategory(0);
  } else if (paper.isBanner() && isIronOn) {
    // Iron-on paper gives up the banner for the size and category that were saved, not for the
    // default.
    paper.SetPaperSize(paper.GetSavePaperSize());
    paper.SetPaperCategory(paper.GetSavedCategory());
  }
  // Asked after the size may have been restored, since that size can be borderless itself. Here
  // the paper gives way and the size stays.
  if (isIronOn && paper.isBorderless()) {
    paper.SetMediaType(kPlainPaper);
    settings_->layout.SetMirror(0);
  }
  settings_->ResolveConflicts();
}

void QualityPage::keepBookletSize() {
  PaperSettings& paper = settings_->paper;
  // A booklet takes only Letter or A4. Any other size is replaced both as current and as saved
  // size, so that a later restore does not bring it back.
  if (settings_->layout.GetLayout() != LCDEVMODE::kBooklet || paper.isLetterOrA4()) return;
  paper.SetPaperSize(settings_->plainDefaultSize);
  paper.SetSavePaperSize(settings_->plainDefaultSize);
  settings_->ResolveConflicts();
}

void QualityPage::suitPhotoQuality() {
  // Draft, normal and automatic quality stay untouched. With better on plain paper, a change to
  // glossy paper gives best, and a change back to plain gives better again.
  if (offersResolution_ && isPhotoQuality()) PickPhotoResolution();
}

// ---- keys and help ------------------------------------------------------------------------------------------------

void QualityPage::press(int control) {
  // The letter belongs to the label, but the number is typed in the field beside it. All its text
  // is selected there, so the next digit replaces it.
  if (control != IDC_COPIES_NAME) return PreferencesPage::press(control);
  GetDlgItem(IDC_COPIES)->SetFocus();
  send(IDC_COPIES, EM_SETSEL, 0, -1);
}

void QualityPage::OnQualityLink() {
  startStatusProgram(*settings_, StatusTopic::kPrintQuality);
}
void QualityPage::OnHelpLink() {
  LaunchHelpTopic(*settings_, IDH_PAPERS);
}

BOOL QualityPage::OnHelpInfo(HELPINFO* request) {
  // A control without an entry in kHelp leaves the request to the default handling.
  return showHelpOf(*request, kHelp, *settings_) || Default();
}
void QualityPage::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, *settings_);
}

}  // namespace kiv
