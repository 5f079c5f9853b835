/*
 * Runs a dialog that shows the product's version and, on demand, those of single files, read from
 * an ini file and from version resources beside the driver. The versions are filled in once at the
 * opening; a button then just toggles their visibility and the flag that the painting looks at.
 * Options of the product decide which buttons appear. Panels, edges and picture are painted by the
 * dialog while it erases its background.
 */
#include "ui/util/dialogs/VersionDlg.h"

#include <shellapi.h>
#include <winver.h>

#include <cstring>
#include <vector>

#include "setup/Product.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/dialogs/getText.h"
#include "ui/util/dialogs/resource.h"
#include "ui/util/links/CMemDC.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/ActivityTracker.h"
#include "ui/util/services/DriverFolder.h"
#include "ui/util/services/QnlIniFile.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

constexpr char kUnknown[] = "Unknown";

// Entry i is bound to details_[i], so the list needs exactly kDetails entries.
constexpr int kDetailControls[] = {IDC_LIBRARY_NAME,   IDC_LIBRARY_VERSION,  IDC_SYSTEM_NAME,
                                   IDC_SYSTEM_VERSION, IDC_PREFERENCES_NAME, IDC_PREFERENCES_VERSION,
                                   IDC_STATUS_NAME,    IDC_STATUS_VERSION,   IDC_DRIVER_NAME,
                                   IDC_DRIVER_VERSION};

bool isWin9x() {
  return CRegistry::GetOSPlatform() == CRegistry::kWin9xFamily;
}

/// Null when the block has no such part, or a shorter one.
const void* findPart(const std::vector<char>& block, const char* path, UINT leastSize) {
  void* part = nullptr;
  UINT size = 0;
  // The part lies inside the block, so the pointer is good only while the vector lives and keeps
  // its size.
  return VerQueryValueA(block.data(), path, &part, &size) && size >= leastSize ? part : nullptr;
}

// Asks for the size, then for the block, and takes the text in the first language that the file
// lists. An empty result stands for each failure: no version information, no language table, or no
// FileVersion under that language.
CString versionOf(const CString& file) {
  DWORD zero = 0;
  std::vector<char> block(GetFileVersionInfoSizeA(file, &zero));
  if (block.empty() || !GetFileVersionInfoA(file, 0, static_cast<DWORD>(block.size()), block.data()))
    return "";
  WORD language[2];  // and code page
  const void* translation = findPart(block, "\\VarFileInfo\\Translation", sizeof language);
  if (!translation) return "";
  std::memcpy(language, translation, sizeof language);
  CString path;
  // Language 0x0409 with code page 0x04b0 gives \StringFileInfo\040904b0\FileVersion; the zeros in
  // front matter, because the block's name has eight digits.
  path.Format("\\StringFileInfo\\%04x%04x\\FileVersion", language[0], language[1]);
  return static_cast<const char*>(findPart(block, path, 1));
}

/// A line around the rectangle, in one colour above and left of it and in another one at the other two sides.
void drawEdge(CDC& dc, const CRect& area, COLORREF topAndLeft, COLORREF bottomAndRight) {
  CPen first(PS_SOLID, 1, topAndLeft), second(PS_SOLID, 1, bottomAndRight);
  // The right and bottom of a CRect lie just outside it: an area from 10 to 20 has its last pixel
  // at 19.
  const int right = area.right - 1, bottom = area.bottom - 1;
  CPen* previous = dc.SelectObject(&second);
  dc.MoveTo(area.left, bottom);
  dc.LineTo(right, bottom);
  dc.LineTo(right, area.top);
  dc.SelectObject(&first);
  // LineTo leaves out its end point, and the next stroke begins there. This pair runs one pixel
  // inside the top and left border.
  dc.MoveTo(right - 1, area.top + 1);
  dc.LineTo(area.left + 1, area.top + 1);
  dc.LineTo(area.left + 1, bottom - 1);
  // The pens must be out of the device context before they are destroyed at the end of the
  // function.
  dc.SelectObject(previous);
}

}  // namespace

IMPLEMENT_DYNAMIC(VersionDlg, CDialog)

BEGIN_MESSAGE_MAP(VersionDlg, CDialog)
  ON_BN_CLICKED(IDC_UPDATE, &VersionDlg::OnWebTuneUp)
  ON_BN_CLICKED(IDC_DETAILS, &VersionDlg::OnDetails)
  ON_BN_CLICKED(IDC_LEGAL, &VersionDlg::OnLegal)
  ON_WM_ERASEBKGND()
  ON_WM_PALETTECHANGED()
  ON_WM_QUERYNEWPALETTE()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

VersionDlg::VersionDlg() : CDialog(IDD_VERSION) {}

void VersionDlg::Init(const char* serialNumber) {
  constexpr int kMostCharacters = 95;
  if (serialNumber) serialNumber_ = CString(serialNumber).Left(kMostCharacters);
}

void VersionDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  for (int i = 0; i < kDetails; ++i) DDX_Control(exchange, kDetailControls[i], details_[i]);
  DDX_Control(exchange, IDC_VERSION, version_);
  DDX_Control(exchange, IDC_VERSION_CAPTION, versionCaption_);
  DDX_Control(exchange, IDC_UPDATE_NOTE, updateNote_);
  DDX_Control(exchange, IDC_NOTICE, notice_);
  DDX_Control(exchange, IDC_PICTURE, picture_);
}

BOOL VersionDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  SetDlgItemText(IDC_VERSION, productVersion());
  for (transbkstatic* label : {&version_, &versionCaption_}) label->SetBold();
  for (int id : {IDCANCEL, IDC_LEGAL, IDC_UPDATE, IDC_DETAILS}) GetDlgItem(id)->SetFont(font_.GetFont());
  picture_.Initialize(IDB_PICTURE, kTransparent, CTransStaticBmp::InParent);
  palette_.CreatePalette256(IDB_PICTURE);
  fillDetails();
  showDetails(false);
  if (!product_.getNumber("IDO_VERSIONDLGLEGALWARRANTYBUTTON")) GetDlgItem(IDC_LEGAL)->ShowWindow(SW_HIDE);
  if (!product_.getNumber("IDO_SUPPORT_WEBUPDATE")) {
    for (int id : {IDC_UPDATE, IDC_UPDATE_NOTE}) GetDlgItem(id)->ShowWindow(SW_HIDE);
    // Hidden alone, the button would still answer to its keyboard shortcut; disabled, it does not.
    GetDlgItem(IDC_UPDATE)->EnableWindow(FALSE);
  }
  return TRUE;
}

// ---- versions ---------------------------------------------------------------------------------------------

CString VersionDlg::productVersion() {
  if (!product_.CompareSetting("IDO_DISPLAY_PRODUCT_VERSION_FROM_FILE", 1)) return PRODUCT_VERSION;
  CString version = GetDriverVersion();
  // The compiled-in version also serves when the file gives nothing or just the product's default
  // string.
  return version.IsEmpty() || version == product_.getText("IDO_DEFAULTSTRING") ? PRODUCT_VERSION : version;
}

CString VersionDlg::GetDriverVersion() {
  spy_.OutputData("VersionDlg::GetDriverVersion()");
  const CString file = getDriverFolder(product_) + product_.getText("IDO_PRODVER");
  spy_.OutputData("fileName ==");
  spy_.OutputData(file.GetString());
  CString version = QnlIniFile().ReadINI(file, product_.getText("IDO_PRODVERKEYNAME"),
                                         product_.getText("IDO_PRODVERSECTION"));
  spy_.OutputData(version.IsEmpty() ? "Failed to read file" : "Success...driver version number:");
  if (!version.IsEmpty()) spy_.OutputData(version.GetString());
  return version;
}

CString VersionDlg::GetFileVersion(const CString& name) {
  spy_.OutputData("VersionDlg::GetFileVersion()");
  spy_.OutputData(name.GetString());
  const CString file = getDriverFolder(product_) + name;
  spy_.OutputData(file.GetString());
  CString version = versionOf(file);
  spy_.OutputData(version.IsEmpty() ? "GetFileVersionInfo() failed...returning Unknown"
                                    : "Success...returning version info");
  if (version.IsEmpty()) return kUnknown;
  spy_.OutputData(version.GetString());
  return version;
}

// Two of the files go by different options on Windows 9x and on NT. The library's own version is
// the one compiled in, not read from a file.
void VersionDlg::fillDetails() {
  const bool is9x = isWin9x();
  auto show = [this](int id, const char* option) {
    SetDlgItemText(id, GetFileVersion(product_.getText(option)));
  };
  SetDlgItemText(IDC_LIBRARY_VERSION, PRODUCT_VERSION);
  SetDlgItemText(IDC_DRIVER_NAME, getText(IDS_DRIVER_NAME));
  show(IDC_SYSTEM_VERSION, "IDO_FILEKIV");
  show(IDC_PREFERENCES_VERSION, is9x ? "IDO_FILEPP_9X" : "IDO_FILEPP_NT");
  show(IDC_STATUS_VERSION, "IDO_FILERLQX");
  show(IDC_DRIVER_VERSION, is9x ? "IDO_CORE_9X" : "IDO_CORE_NT");
}

void VersionDlg::showDetails(bool areShown) {
  hasDetails_ = areShown;
  for (transbkstatic& detail : details_) detail.ShowWindow(areShown ? SW_SHOW : SW_HIDE);
}

// ---- buttons ----------------------------------------------------------------------------------------------

void VersionDlg::OnDetails() {
  // This only marks the area. The background is painted later, when showDetails has already turned
  // the flag, so the panel appears or goes together with its texts.
  InvalidateRect(placeOf(IDC_DETAILS_PANEL));
  showDetails(!hasDetails_);
  SetDlgItemText(IDC_DETAILS, getText(hasDetails_ ? IDS_FEWER_DETAILS : IDS_MORE_DETAILS));
}

void VersionDlg::OnLegal() {
  // Without the option the button is hidden but not disabled, so its shortcut can still lead here.
  if (!product_.CompareSetting("IDO_VERSIONDLGLEGALWARRANTYBUTTON", 1)) return;
  ShellExecuteA(nullptr, "open", getOwnFolder() + product_.getText("IDO_LEGALNOTICEFILE"), nullptr, nullptr,
                SW_SHOW);
}

void VersionDlg::OnWebTuneUp() {
  constexpr WORD kUpdateItem = 4101;
  ActivityTracker().WriteData(kUpdateItem, serialNumber_);
  const CString folder = isWin9x() ? getOwnFolder() : getDriverFolder(product_);
  // With English texts the command ends in "vrkaweb.exe /u /L:english"; the language word comes
  // from the resources, not from the system.
  startProgram((folder + "vrkaweb.exe /u /L:" + getText(IDS_LANGUAGE)).GetString());
}

// ---- looks ------------------------------------------------------------------------------------------------

CRect VersionDlg::placeOf(int id) const {
  return placeInParent(*GetDlgItem(id));
}

BOOL VersionDlg::OnEraseBkgnd(CDC* dc) {
  CMemDC memory(dc);
  usePalette(memory, palette_);
  drawPanels(memory);
  picture_.DrawBmp(&memory);
  return FALSE;
}

void VersionDlg::drawPanels(CDC& dc) {
  const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW), light = GetSysColor(COLOR_BTNHIGHLIGHT);
  CRect whole;
  GetClientRect(whole);
  const CRect panel = placeOf(IDC_PANEL);
  dc.FillSolidRect(whole, shadow);
  dc.FillSolidRect(panel, GetSysColor(COLOR_BTNFACE));
  if (hasDetails_) {
    const CRect details = placeOf(IDC_DETAILS_PANEL);
    dc.FillSolidRect(details, shadow);
    drawEdge(dc, details, RGB(0, 0, 0), light);
  }
  drawEdge(dc, panel, light, RGB(0, 0, 0));
  // A line of shadow inside the black one. In a panel 100 wide and 50 high at 0, 0, black takes
  // column 99 and row 49, this shadow column 98 and row 48.
  dc.FillSolidRect(panel.right - 2, panel.top + 2, 1, panel.Height() - 3, shadow);
  dc.FillSolidRect(panel.left + 1, panel.bottom - 2, panel.Width() - 3, 1, shadow);

  // The groove lies halfway: with the button ending at 100 and the notice beginning at 120, shadow
  // goes to row 110 and light to 111, which looks engraved.
  const int middle = (placeOf(IDC_NOTICE).top + placeOf(IDC_DETAILS).bottom) / 2;
  dc.FillSolidRect(panel.left + 5, middle, panel.Width() - 10, 1, shadow);
  dc.FillSolidRect(panel.left + 5, middle + 1, panel.Width() - 10, 1, light);
}

void VersionDlg::OnPaletteChanged(CWnd* window) {
  // Realizing a palette can send this message again, so answering the one that this window caused
  // could go round in circles.
  if (window != this) realizePalette(*this, palette_);
}

BOOL VersionDlg::OnQueryNewPalette() {
  realizePalette(*this, palette_);
  return TRUE;
}

}  // namespace kiv
