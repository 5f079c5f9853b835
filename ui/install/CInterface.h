#pragma once
// vrkbins, the dialogs of the installation. A program that installs or removes the product shows them one after the
// other and learns how each has ended; what a dialog wants to know meanwhile, it asks that program. InstallDialogs.h
// has both.
//
//   Exports               kinds of dialogs and messages
//     CInterface          what all of them share, from Initialize to Terminate
//     FrontDialog         comes up in front of all windows, and asks its caller
//       PaintedDialog     has pictures and labels on white
//         CInstallDialog  leads through the installation, by buttons that are pictures
//         ProgressDlg     shows how far it is
//
// All texts, templates and pictures come from two libraries without code: insr/ and insb/.

#include <memory>
#include <optional>

#include "framework/libraries/OutsideLibrary.h"
#include "ui/install/InstallDialogs.h"
#include "ui/util/dialogs/getText.h"
#include "ui/util/options/QnlProduct.h"

namespace kiv {

class ProgressDlg;

class CInterface : public CObject {
public:
  CInterface();
  /// Closes the progress window first: it is made of the libraries that go.
  ~CInterface() override;

  /// Loads what is not there yet. False without the library of texts.
  bool initialize();
  /// Every question of a dialog passes here. Without a callback the answer is 0.
  int MakeCallback(dialog::Callback* callback, int question, void* item, int number);
  /// Answers the window that was shown or advanced, or null.
  HWND runProgress(int action, int type);

  QnlProduct product;
  CSpy spy;
  /// Where the last step of the installation stood; the next one takes its place.
  std::optional<CPoint> place;

private:
  bool loadTexts();
  void loadPictures();
  HWND showProgress(int type);

  OutsideLibrary texts_, pictures_;
  ProgressDlg* progress_ = nullptr;  // deletes itself with its window
};

/// There is one while a dialog lives.
extern std::unique_ptr<CInterface> installation;

}  // namespace kiv
