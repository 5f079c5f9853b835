/*
 * Lets the user pick a printing material by button, and changes size, layout and mirroring to suit
 * it. One table ties each material to its button and texts, and is searched from either side. A
 * click on a material goes through choose(), which first undoes what the old material brought;
 * envelopes and banners go to PaperChooser instead. Both ways end in UpdateFromSettings(), so the
 * page shows what the settings hold and not what was clicked.
 */
#include "ui/prefs/paper/AlternatePaperPropPage.h"

#include <algorithm>

#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

// A material needs a row here to be shown as chosen, and a button that leads to OnMedia() needs
// one to be understood.
constexpr PaperPage::Kind kKinds[] = {
    {kPlainPaper, IDC_PLAIN_MEDIA, TXT_PLAIN_MATERIAL, TXT_PLAIN_SIZE},
    {kEnvelopeMedia, IDC_ENVELOPE, TXT_ENVELOPE, TXT_ENVELOPE_SIZE, PaperPage::Kind::kEnvelopes},
    {kBannerMedia, IDC_BANNER, TXT_BANNER, TXT_BANNER_SIZE, PaperPage::Kind::kChain},
    {kGlossyPaper, IDC_GLOSSY_MEDIA, TXT_GLOSSY_MATERIAL, TXT_MATERIAL_SIZE},
    {kCoatedPaper, IDC_COATED_MEDIA, TXT_COATED_MATERIAL, TXT_MATERIAL_SIZE},
    {kTransparency, IDC_TRANSPARENCY, TXT_TRANSPARENCY_MATERIAL, TXT_MATERIAL_SIZE},
    {kIronOnPaper, IDC_IRON_ON_MEDIA, TXT_IRON_ON_MATERIAL, TXT_MATERIAL_SIZE},
    {kCardStock, IDC_CARD_STOCK, TXT_CARD_STOCK_MATERIAL, TXT_MATERIAL_SIZE},
    {kPhotoCard, IDC_PHOTO_CARD, TXT_PHOTO_CARD_MATERIAL, TXT_MATERIAL_SIZE},
};

constexpr ControlHelp kHelp[] = {{IDH_PLAIN, {IDC_PLAIN_MEDIA}},
                                 {IDH_ENVELOPE, {IDC_ENVELOPE}},
                                 {IDH_BANNER, {IDC_BANNER}},
                                 {IDH_GLOSSY, {IDC_GLOSSY_MEDIA}},
                                 {IDH_COATED, {IDC_COATED_MEDIA}},
                                 {IDH_TRANSPARENCY, {IDC_TRANSPARENCY}},
                                 {IDH_IRON_ON, {IDC_IRON_ON_MEDIA}},
                                 {IDH_CARD_STOCK, {IDC_CARD_STOCK}},
                                 {IDH_PHOTO_CARD, {IDC_PHOTO_CARD}},
                                 {IDH_SIZE, {IDC_SIZES}},
                                 {IDH_PORTRAIT, {IDC_PORTRAIT}, {IDC_PORTRAIT_PICTURE}},
                                 {IDH_LANDSCAPE, {IDC_LANDSCAPE}, {IDC_LANDSCAPE_PICTURE}}};

// The member is a pointer such as &Kind::value or &Kind::button, so one search serves both
// directions. No match gives null, not the end of the table.
const PaperPage::Kind* findKind(auto value, auto member) {
  const auto* kind = std::ranges::find(kKinds, value, member);
  return kind == std::end(kKinds) ? nullptr : kind;
}

}  // namespace

IMPLEMENT_DYNAMIC(AlternatePaperPropPage, PaperPage)

BEGIN_MESSAGE_MAP(AlternatePaperPropPage, PaperPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_GLOSSY_MEDIA, IDC_PLAIN_MEDIA, &AlternatePaperPropPage::OnMedia)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_PHOTO_CARD, IDC_PHOTO_CARD, &AlternatePaperPropPage::OnMedia)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_ENVELOPE, IDC_BANNER, &AlternatePaperPropPage::OnShape)
END_MESSAGE_MAP()

AlternatePaperPropPage::AlternatePaperPropPage() : PaperPage(5316, kKinds, IDC_SIZES_HEADING, kHelp) {}

void AlternatePaperPropPage::DoDataExchange(CDataExchange* exchange) {
  PaperPage::DoDataExchange(exchange);
  // Ties heading_ to its window during the first exchange, which the base class runs while it
  // initialises. SetBold() in OnInitDialog() relies on that.
  DDX_Control(exchange, IDC_PAPER_HEADING, heading_);
}

BOOL AlternatePaperPropPage::OnInitDialog() {
  PaperPage::OnInitDialog();
  heading_.SetBold();
  setHeading(IDC_PAPER_HEADING, TXT_PAPER_HEADING);
  // FALSE keeps Windows from putting the focus on the first control.
  return FALSE;
}

// ---- showing ----------------------------------------------------------------------------------------------------

void AlternatePaperPropPage::UpdateFromSettings() {
  PaperPage::UpdateFromSettings();
  // The focus moves to the chosen button only while it is outside this page, so an update does not
  // pull it away from someone in the list of sizes. A material without a row, such as
  // kDetectedPaper, moves nothing.
  if (const Kind* kind = getKind(); kind && !::IsChild(m_hWnd, ::GetFocus())) focusQuietly(kind->button);
}

const PaperPage::Kind* AlternatePaperPropPage::getKind() const {
  return findKind(settings_->paper.GetMediaType(), &Kind::value);
}

void AlternatePaperPropPage::showSizes() {
  constexpr int kLastThatFits = 13;
  const LONG layout = settings_->layout.GetLayout(), media = settings_->paper.GetMediaType();
  // The layout is asked before the material: a booklet gets the Letter and A4 sizes whatever it is
  // printed on.
  if (layout == LCDEVMODE::kBooklet) return sizes_.FillLetterA4Sizes();
  if (media == kBannerMedia) return sizes_.FillBannerSizes();
  if (media == kEnvelopeMedia) return sizes_.FillEnvelopeSizes();
  if (media == kPhotoCard) return;
  sizes_.FillPlainSizes();
  if (layout == LCDEVMODE::kSeveralPages || layout == LCDEVMODE::kPoster) removeSize(kLastThatFits);
}

// ---- choosing ---------------------------------------------------------------------------------------------------

/// Plain paper cannot be chosen here: it is what the paper page is for.
void AlternatePaperPropPage::OnMedia(UINT control) {
  // The found row is used without a check, so the ranges in the message map may only hold buttons
  // that the table knows.
  const LONG media = findKind(static_cast<int>(control), &Kind::button)->value;
  if (media != kPlainPaper && media != settings_->paper.GetMediaType()) choose(media);
  // Needed even when nothing was chosen, to show the material that still holds instead of the
  // button just clicked.
  UpdateFromSettings();
}

void AlternatePaperPropPage::choose(LONG media) {
  constexpr LONG kFirstCard = 291, kLastCard = 293;
  SettingsChange change(*settings_);
  PaperSettings& paper = settings_->paper;
  LayoutSettings& layout = settings_->layout;
  auto endBooklet = [&] {
    if (layout.GetLayout() != LCDEVMODE::kBooklet) return;
    layout.SetLayout(LCDEVMODE::kNormalLayout);
    layout.SetDuplex(DMDUP_SIMPLEX);
  };
  if (media == kIronOnPaper) {
    // Must come before the next line: once the layout is normal, endBooklet() no longer sees a
    // booklet and would leave duplex on.
    endBooklet();
    layout.SetLayout(LCDEVMODE::kNormalLayout);
  }
  // Reads the old material from the settings, so it has to run before SetMediaType().
  leaveMedia();
  if (media == kPhotoCard) {
    // Works on the size that leaveMedia() has just put back: 292 is a card and stays, while 9 (A4)
    // becomes 291.
    if (paper.GetPaperSize() < kFirstCard || paper.GetPaperSize() > kLastCard) paper.SetPaperSize(kFirstCard);
    endBooklet();
  }
  paper.SetMediaType(media);
  if (media == kIronOnPaper) layout.SetMirror(1);
  settings_->ResolveConflicts();
}

void AlternatePaperPropPage::leaveMedia() {
  PaperSettings& paper = settings_->paper;
  const LONG media = paper.GetMediaType();
  settings_->job.SetAutoMedia(0);
  const bool isSpecial = media == kBannerMedia || media == kEnvelopeMedia;
  // The sizes of banners and envelopes do not suit sheets, so the way back leads to the default
  // size. From other materials it leads to the size saved earlier.
  if (isSpecial) paper.SetSavePaperSize(settings_->plainDefaultSize);
  paper.SetPaperSize(paper.GetSavePaperSize());
  // A booklet takes Letter or A4 only. The saved size changes too, or the next return would bring
  // the unfit one back.
  if (settings_->layout.GetLayout() == LCDEVMODE::kBooklet && !paper.isLetterOrA4()) {
    paper.SetPaperSize(settings_->plainDefaultSize);
    paper.SetSavePaperSize(settings_->plainDefaultSize);
  }
}

/// These are kinds of paper for the paper page, too: they keep the material.
void AlternatePaperPropPage::OnShape(UINT control) {
  if (const Kind* kind = getKind(); kind && kind->button == static_cast<int>(control)) return;
  settings_->job.SetAutoMedia(0);
  PaperChooser paper(*settings_);
  // The message map sends only the range from envelope to banner here, so whatever is not the
  // envelope counts as the banner.
  control == IDC_ENVELOPE ? paper.SwitchToEnvelope() : paper.SwitchToBanner();
  UpdateFromSettings();
}

/// The letter of photo cards is taken, but a card is only chosen by the mouse.
void AlternatePaperPropPage::press(int control) {
  if (control != IDC_PHOTO_CARD) PaperPage::press(control);
}

}  // namespace kiv
