#pragma once
#include <atomic>
#include <concepts>
#include <functional>
#include <optional>
#include <string>

#include "client/loader/KivClient.h"
#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "outside/rlqx/PrinterFacts.h"

namespace kiv {

/// Asks a printer how it is, on a thread of its own, and listens to what it says by itself. There is one in a process,
/// and it lives as long: a question may wait for the printer, and the program ends without it.
///
///   every 4 s      a question; on the network, where it takes a connection, every 60 s
///   every second   while a document is printed, or somebody works at the printer
///   at once        after whatever the system tells
class PrinterWatch {
public:
  /// `tell` is called on several threads when there may be something new, and returns at once.
  PrinterWatch(const std::string& printer, const std::string& port, std::function<void()> tell);
  PrinterWatch(const PrinterWatch&) = delete;

  PrinterFacts getFacts() const { return facts_.get(); }
  /// Whether by then it was known how the printer is.
  bool waitForFirst(DWORD milliseconds) { return first_.wait(milliseconds); }

  /// Somebody works at the printer, and wants to see at once what becomes of it.
  void askOften(bool isWanted);
  /// A person has seen which cartridges are new: the printer may forget it, as soon as it listens.
  void forgetChanges();

private:
  static int onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG clientId);
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                            LONG clientId);
  void hear(std::invocable<PrinterFacts&> auto step);

  DWORD run();
  void begin();
  /// How long it may rest then.
  DWORD look();
  int find();
  void fail(int code);
  bool isDue(bool isOnNetwork, bool hasChanged);
  bool isSearchDue(int code);
  int listen();
  int ask(bool isOnNetwork, Data& answer);
  void tellThatChangesAreSeen();
  int exchange(const Data& request, Data& reply);
  void take(int code, const Data& answer, DWORD heard);
  std::string getText(const char* property);

  static inline PrinterWatch* own_ = nullptr;  // the system's callbacks bring nothing else

  const std::string printer_, port_;
  const std::function<void()> tell_;
  Guarded<PrinterFacts> facts_;
  Event wake_{false}, first_;
  std::atomic<DWORD> heard_ = 0;  // alerts and notifications
  std::atomic<bool> asksOften_ = false, mustForget_ = false, isRegistered_ = false;

  // What only the thread uses.

  std::optional<KivClient> client_;
  DWORD device_ = 0;
  bool isOpen_ = false;
  DWORD askedAt_ = 0;
  unsigned misses_ = 0;  // of a printer on the network, one after the other

  Thread thread_;
};

}  // namespace kiv
