#pragma once
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/dialogs/JobWindowSettings.h"
#include "ui/util/dialogs/SkinList.h"
#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/links/CGUIUrlLink.h"

namespace kiv {

/// How the job status window behaves for one printer: whether it shows, whether there are sounds, and which skin it
/// wears. It is a window of another program; this dialog edits its settings in the printer's registry key.
///
///   WVTOptionsDlg options;
///   options.Init(serialNumber);
///   options.InitModal("Office", folderOfMyResources);
///   options.DoModal();
///
/// Template and texts come from the resources that are current then. The same object can run again.
class WVTOptionsDlg : public CDialog {
  DECLARE_DYNAMIC(WVTOptionsDlg)
public:
  WVTOptionsDlg();

  /// Up to 31 characters.
  void Init(const char* serialNumber);
  /// The folder ends in "\"; skins and the help file lie in it.
  void InitModal(const CString& printer, const CString& folder);
  /// Opens it modeless. Without a title it bears the printer's name. In variant 2 the template has other controls in
  /// place of those for showing and sounds.
  void Init(const CString& printer, const CString& folder, const CString* title, DWORD variant, const CRect*);

  /// Both buttons end a modal dialog with 1.
  void OnCancel() override;

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnOk();
  void OnClose();
  void OnAlwaysShow() { settings_.show = settings_.kAlways; }
  void OnShowMinimized() { settings_.show = settings_.kMinimized; }
  void OnNeverShow() { settings_.show = settings_.kNever; }
  void OnSound() { settings_.hasSound = !settings_.hasSound; }
  void OnNext() { step(1); }
  void OnPrevious() { step(-1); }
  void OnLink();
  BOOL OnEraseBkgnd(CDC* dc);
  BOOL OnHelpInfo(HELPINFO* info);
  void OnContextMenu(CWnd* window, CPoint point);
  void OnPaletteChanged(CWnd* window);
  BOOL OnQueryNewPalette();

  /// Null for controls that this variant does not have.
  CWnd* control(int id) const;
  void showSettings();
  void prepareLink();
  void hideWhatIsOff();
  CString readSkin();
  CString helpFile() const { return folder_ + "vrkatsa.hlp"; }

  /// Shows that one of the list, unless it has gone.
  void step(int by);
  void showPreview(const CString& path, const char* textWhenMissing, const char* caption);
  void enableSteps();
  void end();

  QnlProduct product_;
  CString printer_, folder_, title_, serialNumber_;
  DWORD variant_ = 0;
  bool isModal_ = false;
  HINSTANCE callersResources_ = nullptr;

  JobWindowSettings settings_;
  SkinList skins_;
  int skin_ = 1;
  bool isSkinChanged_ = false;

  CTransStaticBmp preview_;
  CPalette256 palette_;
  CGUIUrlLink link_;
  CGUIFont font_;
};

}  // namespace kiv
