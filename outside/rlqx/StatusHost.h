#pragma once
#include <memory>
#include <string>

#include "outside/rlqx/Centre.h"
#include "outside/rlqx/PrinterQueue.h"
#include "outside/rlqx/PrinterWatch.h"
#include "outside/rlqx/SettingsKey.h"

namespace kiv {

/// Brings the windows of one printer together with the printer. There is one in a process; all of it runs on the thread
/// that has the windows. A window that nobody sees gets what others want:
///
///   another start of this program ---- a topic ----> |        | --> the centre
///   PrinterWatch -------------- something is new --> | window |
///
/// The centre's dialogs have loops of their own, in which these messages arrive, too.
class StatusHost {
public:
  StatusHost(const SpoolerPrinter& printer, const Centre& centre);
  StatusHost(const StatusHost&) = delete;

  /// Shows the topic, and returns when the last window is closed, or at once when another process does this for the
  /// printer.
  void run(int topic);

private:
  static LRESULT CALLBACK receive(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  static int answer(int code, void* data, int first, int second);
  int obey(int code, void* data, int first);

  /// False when another process has taken the topic.
  bool enter(int topic);
  /// False when somebody wants another window.
  bool leave();
  bool remind();
  void show(int topic);
  void refresh();
  void update();

  static inline StatusHost* own_ = nullptr;  // the centre's callback brings nothing else

  const SpoolerPrinter printer_;
  const std::string title_;
  const Centre& centre_;
  const SettingsKey settings_;
  HWND window_ = nullptr;
  std::unique_ptr<PrinterWatch> watch_;
  PrinterReport report_, shown_{};
  bool isShowing_ = false, isClosed_ = false;
  size_t reminders_ = 0;  // that had their turn
};

}  // namespace kiv
