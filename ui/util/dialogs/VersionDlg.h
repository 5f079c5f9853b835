#pragma once
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// Tells the version of the product and, when asked, those of its parts. From here people also come to the legal notice
/// and to newer software.
///
///   VersionDlg about;
///   about.Init(serialNumber);
///   about.DoModal();
///
/// Template and texts come from the resources that are current then.
class VersionDlg : public CDialog {
  DECLARE_DYNAMIC(VersionDlg)
public:
  VersionDlg();

  /// Up to 95 characters.
  void Init(const char* serialNumber);

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  /// Of all software on the computer, as its installation has written it down. May be empty.
  CString GetDriverVersion();
  /// Of a file beside the driver; "Unknown" when it does not tell.
  CString GetFileVersion(const CString& name);
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnEraseBkgnd(CDC* dc);
  void OnDetails();
  void OnLegal();
  void OnWebTuneUp();
  void OnPaletteChanged(CWnd* window);
  BOOL OnQueryNewPalette();
  void OnSysColorChange() { realizePalette(*this, palette_); }

  CString productVersion();
  void fillDetails();
  void showDetails(bool areShown);
  CRect placeOf(int id) const;
  void drawPanels(CDC& dc);

  // Five names, each with its version behind it.
  static constexpr int kDetails = 10;

  QnlProduct product_;
  CSpy spy_;
  CString serialNumber_;
  bool hasDetails_ = false;
  transbkstatic details_[kDetails], version_, versionCaption_, updateNote_, notice_;
  CTransStaticBmp picture_;
  CPalette256 palette_;
  CGUIFont font_;
};

}  // namespace kiv
