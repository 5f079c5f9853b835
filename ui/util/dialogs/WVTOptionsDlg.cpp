/*
 * Edits one printer's settings for the job status window: the choices are read from the registry
 * at the opening, changed in memory by the buttons, and written only by OK. The skins come from a
 * list of libraries; each step loads one just long enough to take its preview picture and palette,
 * then returns to the caller's resources. One of the two ways of opening must come first, because
 * it stores the printer, the folder and the resource handle that everything later goes back to.
 * Modal and modeless dialogs share the same ending.
 */
#include "ui/util/dialogs/WVTOptionsDlg.h"

#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/dialogs/resource.h"
#include "ui/util/links/CMemDC.h"
#include "ui/util/registry/RegistryValues.h"
#include "ui/util/services/Help.h"

namespace kiv {
namespace {

constexpr char kStatusWindow[] = "WVT", kSkinValue[] = "WVT Skin";

/// Topics of the help file: for F1, and for the menu of the right mouse button.
constexpr DWORD kNoTopic = static_cast<DWORD>(-1);
constexpr struct {
  int control;
  DWORD topic, menuTopic;
} kHelp[] = {{IDC_SHOW_ALWAYS, IDH_SHOW_ALWAYS, IDH_SHOW_ALWAYS},
             {IDC_SHOW_MINIMIZED, IDH_SHOW_MINIMIZED, IDH_SHOW_MINIMIZED},
             {IDC_SHOW_NEVER, IDH_SHOW_NEVER, IDH_SHOW_NEVER},
             {IDC_SOUND, IDH_SOUND, IDH_SOUND},
             {IDC_SKINS_LINK, IDH_SKINS, kNoTopic},
             {IDC_PREVIOUS_SKIN, IDH_SKINS, IDH_SKINS},
             {IDC_NEXT_SKIN, IDH_SKINS, IDH_SKINS},
             {IDC_SHOW_CAPTION, kNoTopic, kNoTopic},
             {IDC_PREVIEW, kNoTopic, kNoTopic},
             {IDC_INK_NOTICE, kNoTopic, kNoTopic},
             {IDC_STYLE_CAPTION, kNoTopic, kNoTopic},
             {IDC_SOUND_CAPTION, kNoTopic, kNoTopic}};

/// Others may write the printer's key, so what it says is a name and never a way to a library elsewhere.
bool isSkinName(const CString& name) {
  // "vrkask3.dll" passes; "..\x.dll" fails for its backslash, and the colon keeps out names with a
  // drive, such as "C:x.dll".
  return name.FindOneOf("\\/:") < 0;
}

/// A skin whose pictures are found while it lives.
class SkinInUse {
public:
  SkinInUse(const CString& path, HINSTANCE resourcesAfterwards)
      : module_(LoadLibraryA(path)), afterwards_(resourcesAfterwards) {
    // When the library does not load, the resource handle stays as it was, and pictures are looked
    // for there.
    if (module_) AfxSetResourceHandle(module_);
  }
  ~SkinInUse() {
    // The handle goes back first, so that it does not point to a library that is already unloaded.
    AfxSetResourceHandle(afterwards_);
    if (module_) FreeLibrary(module_);
  }
  // A copy would free the library a second time.
  SkinInUse(const SkinInUse&) = delete;
  SkinInUse& operator=(const SkinInUse&) = delete;

  bool isThere() const { return module_ != nullptr; }

private:
  const HMODULE module_;
  const HINSTANCE afterwards_;
};

}  // namespace

IMPLEMENT_DYNAMIC(WVTOptionsDlg, CDialog)

BEGIN_MESSAGE_MAP(WVTOptionsDlg, CDialog)
  ON_BN_CLICKED(IDOK, &WVTOptionsDlg::OnOk)
  ON_BN_CLICKED(IDC_SHOW_ALWAYS, &WVTOptionsDlg::OnAlwaysShow)
  ON_BN_CLICKED(IDC_SHOW_MINIMIZED, &WVTOptionsDlg::OnShowMinimized)
  ON_BN_CLICKED(IDC_SHOW_NEVER, &WVTOptionsDlg::OnNeverShow)
  ON_BN_CLICKED(IDC_NEXT_SKIN, &WVTOptionsDlg::OnNext)
  ON_BN_CLICKED(IDC_PREVIOUS_SKIN, &WVTOptionsDlg::OnPrevious)
  ON_BN_CLICKED(IDC_SOUND, &WVTOptionsDlg::OnSound)
  ON_BN_CLICKED(IDC_SKINS_LINK, &WVTOptionsDlg::OnLink)
  ON_WM_CLOSE()
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
  ON_WM_PALETTECHANGED()
  ON_WM_QUERYNEWPALETTE()
END_MESSAGE_MAP()

WVTOptionsDlg::WVTOptionsDlg() : CDialog(IDD_STATUS_OPTIONS) {}

void WVTOptionsDlg::Init(const char* serialNumber) {
  constexpr int kMostCharacters = 31;
  if (serialNumber) serialNumber_ = CString(serialNumber).Left(kMostCharacters);
}

// Must run while the caller's own resources are current: the handle taken here is the one that
// each skin and the end of the dialog restore.
void WVTOptionsDlg::InitModal(const CString& printer, const CString& folder) {
  printer_ = printer;
  folder_ = folder;
  callersResources_ = AfxGetResourceHandle();
  isModal_ = true;
}

void WVTOptionsDlg::Init(const CString& printer, const CString& folder, const CString* title, DWORD variant,
                         const CRect*) {
  InitModal(printer, folder);
  // InitModal has just set this to true, so the order of these two lines matters. It decides later
  // between EndDialog and DestroyWindow.
  isModal_ = false;
  if (title) title_ = *title;
  variant_ = variant;
  // Create runs OnInitDialog before it returns, so title and variant must be set by now.
  if (Create(IDD_STATUS_OPTIONS)) ShowWindow(SW_SHOW);
}

void WVTOptionsDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PREVIEW, preview_);
  DDX_Control(exchange, IDC_SKINS_LINK, link_);
}

CWnd* WVTOptionsDlg::control(int id) const {
  constexpr DWORD kWithoutShowing = 2;
  // Relies on the numbers in the resources: each id from the caption to the ink notice counts as
  // one of showing, whatever it is. In variant 2 the template may use these numbers for something
  // else, so they are not looked up.
  const bool isOfShowing = (id >= IDC_SHOW_CAPTION && id <= IDC_INK_NOTICE);
  return variant_ == kWithoutShowing && isOfShowing ? nullptr : GetDlgItem(id);
}

BOOL WVTOptionsDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  // The object can run again, and a change from the last time must not be stored with this one.
  isSkinChanged_ = false;
  SetWindowText(title_.IsEmpty() ? printer_ : title_);
  prepareLink();
  settings_ = JobWindowSettings::read(printer_);
  showSettings();

  const CString saved = readSkin();
  skins_.find(product_, folder_);
  if (int index = skins_.indexOf(saved); index >= 0) skin_ = index;
  preview_.SetSaveBmp(TRUE);
  showPreview(skins_.folder(skin_) + saved, "vrkawvtr.dll", nullptr);
  enableSteps();

  for (int id :
       {IDC_SHOW_ALWAYS, IDC_SHOW_MINIMIZED, IDC_SHOW_NEVER, IDC_NEXT_SKIN, IDC_PREVIOUS_SKIN, IDC_INK_NOTICE,
        IDC_SHOW_CAPTION, IDC_SOUND, IDOK, IDCANCEL, IDC_STYLE_CAPTION, IDC_SOUND_CAPTION})
    if (CWnd* window = control(id)) window->SetFont(font_.GetFont());
  hideWhatIsOff();
  // The radio buttons must be numbered in the order of the settings' values, since the value is
  // added to the first id. The same sum checks the button in showSettings.
  CWnd* focus = control(IDC_SHOW_ALWAYS + settings_.show);
  if (focus) focus->SetFocus();
  // FALSE tells Windows that the focus is already set; with TRUE it would move to the first
  // control.
  return !focus;
}

void WVTOptionsDlg::prepareLink() {
  CString caption;
  caption.LoadString(IDS_SKINS_LINK);
  link_.Initialize(IDB_SKINS_LINK, IDB_SKINS_LINK, IDB_SKINS_LINK, kTransparent, RGB(255, 255, 255));
  link_.SetTextAlignmentFlags(DT_WORDBREAK);
  link_.SetWindowText(caption);
}

void WVTOptionsDlg::hideWhatIsOff() {
  auto hide = [this](std::initializer_list<int> ids) {
    for (int id : ids)
      if (CWnd* window = control(id)) window->ShowWindow(SW_HIDE);
  };
  if (product_.CompareSetting("IDO_SKIN_URL_OVERRIDE", "1")) hide({IDC_SKINS_LINK});
  if (product_.CompareSetting("IDO_HIDE_APPEARANCESTYLE_OPTION", 1))
    hide({IDC_STYLE_CAPTION, IDC_PREVIEW, IDC_PREVIOUS_SKIN, IDC_NEXT_SKIN, IDC_SKINS_LINK});
  if (product_.CompareSetting("IDO_HIDE_SOUND_OPTION", 1)) hide({IDC_SOUND, IDC_SOUND_CAPTION});
}

// ---- settings ---------------------------------------------------------------------------------------------

void WVTOptionsDlg::showSettings() {
  if (CWnd* notice = control(IDC_INK_NOTICE);
      notice && product_.CompareSetting("IDO_VORN_INKLOW_WARNING_OPTION", 1)) {
    CString text;
    text.LoadString(IDS_INK_NOTICE);
    notice->SetWindowText(text);
  }
  if (!control(IDC_SHOW_ALWAYS)) return;
  CheckRadioButton(IDC_SHOW_ALWAYS, IDC_SHOW_NEVER, IDC_SHOW_ALWAYS + settings_.show);
  CheckDlgButton(IDC_SOUND, settings_.hasSound);
}

CString WVTOptionsDlg::readSkin() {
  constexpr DWORD kNameSize = 50;
  PrinterPartKey key(printer_, kStatusWindow);
  if (auto name = readText(key, kSkinValue, kNameSize); name && isSkinName(*name)) return *name;
  CString usual = product_.getText("IDO_WVTDEFAULTSKIN");
  // The usual skin is written back at once, even if the dialog is cancelled later, and replaces a
  // name that was refused.
  writeText(key, kSkinValue, usual);
  return usual;
}

// ---- skins ------------------------------------------------------------------------------------------------

void WVTOptionsDlg::step(int by) {
  const int next = skin_ + by;
  // With three skins and the last one shown, next is 3 and nothing happens.
  if (next < 0 || next >= skins_.count()) return;
  const CString& name = skins_.name(next);
  const CString path = skins_.folder(next) + name;
  // The list is from the opening, and a file may have gone since then. The index, the picture and
  // the mark of a change then stay as they were.
  if (GetFileAttributesA(path) == INVALID_FILE_ATTRIBUTES) return;
  skin_ = next;
  showPreview(path, name, "Skin not loaded");
  isSkinChanged_ = true;
  RedrawUnder(preview_);
  enableSteps();
}

void WVTOptionsDlg::showPreview(const CString& path, const char* textWhenMissing, const char* caption) {
  SkinInUse skin(path, callersResources_);
  if (!skin.isThere()) MessageBox(textWhenMissing, caption);
  // Picture and palette must both be taken before the skin goes out of scope, as that gives the
  // resources back and unloads the library.
  preview_.Initialize(IDB_SKIN_PREVIEW, kTransparent, CTransStaticBmp::InParent);
  palette_.CreatePalette256(IDB_SKIN_PREVIEW);
}

void WVTOptionsDlg::enableSteps() {
  CWnd &previous = *GetDlgItem(IDC_PREVIOUS_SKIN), &next = *GetDlgItem(IDC_NEXT_SKIN);
  // The keyboard must not stay with a button that stops working.
  auto enable = [](CWnd& button, bool isEnabled, CWnd& other) {
    // A disabled window cannot take the focus, so the other button is enabled before it gets it.
    // At the last of three skins the focus goes from "next" to "previous" this way.
    if (!isEnabled && ::GetFocus() == button.m_hWnd) {
      other.EnableWindow();
      other.SetFocus();
    }
    button.EnableWindow(isEnabled);
  };
  enable(previous, skin_ >= 1, next);
  enable(next, skin_ != skins_.count() - 1, previous);
}

// ---- the rest ---------------------------------------------------------------------------------------------

void WVTOptionsDlg::OnOk() {
  settings_.store(printer_);
  if (isSkinChanged_) {
    PrinterPartKey key(printer_, kStatusWindow);
    // The mark of a change is set only after a step to an existing entry, so the index is a valid
    // one here.
    writeText(key, kSkinValue, skins_.name(skin_));
    writeNumber(key, "WVT Skin Change", 1);
  }
  end();
}

void WVTOptionsDlg::OnCancel() {
  end();
}

void WVTOptionsDlg::end() {
  // Copied first, so that no member is needed once the window is gone.
  const HINSTANCE resources = callersResources_;
  if (isModal_)
    EndDialog(1);
  else
    DestroyWindow();
  AfxSetResourceHandle(resources);
}

void WVTOptionsDlg::OnClose() {
  AfxSetResourceHandle(callersResources_);
  // The default handling of a dialog turns the message into a press of Cancel, which leads to
  // end().
  Default();
}

void WVTOptionsDlg::OnLink() {
  link_.FollowLink(product_.getText("IDO_SKIN_SUBURL"), serialNumber_, FALSE);
}

BOOL WVTOptionsDlg::OnEraseBkgnd(CDC* dc) {
  CMemDC memory(dc);
  usePalette(memory, palette_);
  CRect area;
  GetClientRect(area);
  memory.FillSolidRect(area, GetSysColor(COLOR_BTNFACE));
  // The dialog paints this picture itself, so hiding the control would not be enough to keep it
  // away.
  if (!product_.CompareSetting("IDO_HIDE_APPEARANCESTYLE_OPTION", 1)) preview_.DrawBmp(&memory);
  link_.DrawButton(&memory);
  return FALSE;
}

void WVTOptionsDlg::OnPaletteChanged(CWnd* window) {
  if (window != this) realizePalette(*this, palette_);
}

BOOL WVTOptionsDlg::OnQueryNewPalette() {
  realizePalette(*this, palette_);
  return TRUE;
}

BOOL WVTOptionsDlg::OnHelpInfo(HELPINFO* info) {
  constexpr UINT kInPopup = 8;  // the command for a topic in a small window
  for (const auto& row : kHelp)
    if (row.control == info->iCtrlId && row.topic != kNoTopic)
      ZunoWinHelp(static_cast<HWND>(info->hItemHandle), helpFile(), kInPopup, row.topic, serialNumber_);
  return TRUE;
}

void WVTOptionsDlg::OnContextMenu(CWnd* window, CPoint) {
  // The help call takes pairs of control and topic in one flat array, closed by a pair of zeros.
  // The vector must live until the call returns.
  std::vector<DWORD> table;
  for (const auto& row : kHelp) table.insert(table.end(), {static_cast<DWORD>(row.control), row.menuTopic});
  table.insert(table.end(), {0, 0});
  ZunoWinHelp(*window, helpFile(), HELP_WM_HELP, reinterpret_cast<DWORD_PTR>(table.data()), serialNumber_);
}

}  // namespace kiv
