#pragma once
#include "ui/scan/ScanCore.h"
#include "ui/scan/ScanPage.h"
#include "ui/scan/image/Image.h"

namespace kiv {

class CScanTestDlg;

/// Sends a picture to one place or more: the current one, a file, or a new scan for each.
class CDataDirectorPage : public ScanPage {
public:
  explicit CDataDirectorPage(CScanTestDlg& main) : main_(main) {}

  /// In place of the printer.
  void sendToApplication();

private:
  struct Destination;
  static const Destination kDestinations[];

  BOOL OnInitDialog() override;
  /// A destination takes the place of all others, but for the wallpaper, which goes with one of them.
  void OnDestination(UINT box);
  void OnApplicationChange();
  void OnBrowseApplication();
  void OnBrowseFile();
  void OnLoadImage();
  void OnPrinterSettings();
  void OnOutputSettings();

  void OnSend();
  void takeScanSettings();
  /// The scan core's result.
  int send(const Destination& destination);
  int acquire(SCSendInfo::Destination destination);
  void preparePrinter();
  void prepareApplication();
  void prepareFile();
  void forgetFastPath(bool isSent);
  void forgetOcr(bool isSent);

  CScanTestDlg& main_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
