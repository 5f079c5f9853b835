/*
 * Offers the borderless papers that the product supports and puts the chosen one into the
 * settings. kSizes ties each product option to a text and a paper number; OnInitDialog adds the
 * rows whose option is set, and from then on the list works with the paper numbers alone. A choice
 * is stored, checked for conflicts and then drawn.
 */
#include "ui/prefs/layout/BorderlessPropPage.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {
namespace {

/// Each is offered where the product has its option.
constexpr struct {
  // The name under which the product's settings are asked for this paper; a new size needs only a
  // row here.
  const char* option;
  UINT name;
  // Stored as it stands as the paper size, so it must be the number that the paper settings use
  // for this paper.
  LONG size;
} kSizes[] = {{"IDO_E2ES_LETTER", TXT_BORDERLESS_LETTER, kLetterBorderless},
              {"IDO_E2ES_LEGAL", TXT_BORDERLESS_LEGAL, 308},
              {"IDO_E2ES_A4", TXT_BORDERLESS_A4, kA4Borderless},
              {"IDO_E2ES_A5", TXT_BORDERLESS_A5, 298},
              {"IDO_E2ES_A6", TXT_BORDERLESS_A6, 299},
              {"IDO_E2ES_4X6", TXT_BORDERLESS_4_BY_6, kPhotoBorderless},
              {"IDO_E2ES_HAGAKI", TXT_BORDERLESS_HAGAKI, 271},
              {"IDO_E2ES_312X5", TXT_BORDERLESS_3_BY_5, 302},
              {"IDO_E2ES_5X7", TXT_BORDERLESS_5_BY_7, 303},
              {"IDO_E2ES_L", TXT_BORDERLESS_L, 304},
              {"IDO_E2ES_2L", TXT_BORDERLESS_2L, 305}};

constexpr ControlHelp kHelp[] = {{IDH_SIZE, {IDC_BORDERLESS_SIZE}}};

}  // namespace

IMPLEMENT_DYNAMIC(BorderlessPropPage, OptionPage)

BEGIN_MESSAGE_MAP(BorderlessPropPage, OptionPage)
  ON_CBN_SELCHANGE(IDC_BORDERLESS_SIZE, &BorderlessPropPage::OnSelchangeSize)
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

BorderlessPropPage::BorderlessPropPage() : OptionPage(5224, kHelp) {}

void BorderlessPropPage::DoDataExchange(CDataExchange* exchange) {
  OptionPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_BORDERLESS_SIZE, sizes_);
  DDX_Control(exchange, IDC_BORDERLESS_TEXT, text_);
}

BOOL BorderlessPropPage::OnInitDialog() {
  // Attaches sizes_ and text_ to their controls, so it has to come before both are filled.
  OptionPage::OnInitDialog();
  setText(IDC_BORDERLESS_SIZE_NAME, TXT_PLAIN_SIZE);
  takeLetter(TXT_PLAIN_SIZE, IDC_BORDERLESS_SIZE);
  // An option with any value other than 1 leaves its paper out, so the length of the list depends
  // on the product.
  for (const auto& size : kSizes)
    if (preferences().product.CompareSetting(size.option, 1)) sizes_.add(getPlainText(size.name), size.size);
  setFonts(*this, {IDC_BORDERLESS_SIZE}, font_);
  text_.SetWindowText(getText(TXT_BORDERLESS_TEXT));
  return TRUE;
}

void BorderlessPropPage::showSettings() {
  // A paper that is not in the list, such as plain A4, shows as borderless Letter. Only the list
  // changes: settings_ keeps its paper until a person chooses another.
  if (!sizes_.choose(settings_->paper.GetPaperSize())) sizes_.choose(kLetterBorderless);
}

void BorderlessPropPage::draw(PageBackground& ground) {
  drawPicture(ground, IDC_BORDERLESS_PICTURE, PIC_BORDERLESS_OPTION);
}

void BorderlessPropPage::OnSelchangeSize() {
  // Without a choice Letter is taken, the same fallback as in showSettings().
  const LONG size = sizes_.getChosen().value_or(kLetterBorderless);
  // Both sizes are set before the conflicts are resolved, which may change settings again; the
  // page is drawn only after that.
  settings_->paper.SetPaperSize(size);
  settings_->paper.SetBorderlessPaperSize(size);
  settings_->ResolveConflicts();
  redraw();
}

}  // namespace kiv
