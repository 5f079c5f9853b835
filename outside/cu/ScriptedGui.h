#pragma once
// The configuration utility's GUI for tests, without windows. It takes its steps from C:\cu.txt as that file grows;
// without the file it closes at once, for its starter waits without limit.
//
//   refresh      address HANDLE A.B.C.D      subnets A.B.C.D ...      install HANDLE      close
//   busy STEP    keeps the step for the next time that the program says it is busy, as a click that was on its way
//
// C:\cu.log has a line for each call, for each record and subnet with its bytes, and for each step with its answer.

#include <atomic>
#include <deque>
#include <span>

#include "framework/base/Guarded.h"
#include "framework/threads/Thread.h"
#include "outside/script/Script.h"
#include "ui/network/GuiInterface.h"

namespace kiv {

/// Its operations are the library's exports, on the program's one thread.
class ScriptedGui {
public:
  void init(std::span<GuiPrinterRecord> printers, std::span<GuiSubnet> subnets, bool isInstalling,
            GuiMessageHandler* handler);
  bool filter(const MSG& message);
  void updateStatus(bool isBusy);
  void refresh(std::span<GuiPrinterRecord> printers, std::span<GuiSubnet> subnets);
  void terminate();

private:
  using Step = std::vector<std::string>;

  void keep(const std::string& call, std::span<GuiPrinterRecord> printers, std::span<GuiSubnet> subnets);
  DWORD announceSteps(ThreadRun& run, DWORD guiThread);
  Step peekScript();
  Step takeStep();
  void perform(const Step& step);
  std::optional<LONG> send(const Step& step);
  GuiPrinterRecord* findPrinter(const std::string& handle) const;

  const TextFile log_{"C:\\cu.log"};
  Guarded<Script> script_{Script("C:\\cu.txt")};
  bool hasScript_ = false;
  GuiMessageHandler* handler_ = nullptr;
  std::span<GuiPrinterRecord> printers_;  // the program's
  std::deque<Step> whenBusy_;
  std::atomic<bool> isAtWork_ = false;
  std::unique_ptr<Thread> announcer_;  // from the end of the program's start
};

}  // namespace kiv
