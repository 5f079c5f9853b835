#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/ClientList.h"
#include "core/device/Connection.h"
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Gets the alerts from the printer that any of its clients wants, and calls each client for those of its
/// mask. Lives as long as the printer; attached to it while there are clients.
///
/// A registration with the printer keeps its connection.
class PrinterAlertTask : public Task, public Observer {
public:
  using Client = ClientCallback<AlertCallback>;

  explicit PrinterAlertTask(Printer& printer) : printer_(printer) {}

  /// A client has one registration; a new one takes its place, unless it fails. Answers 87 for an empty mask,
  /// and 1 when the printer would not have it.
  int registerClient(const Client& client);
  /// Answers 1 when the client was not registered.
  int unregisterClient(LONG clientId);
  /// For the printer's last close: nobody is called any more, and what belongs to the transport is given
  /// back. The printer itself is not asked. May be called under the state lock.
  void forgetClients();

  using Observer::update;
  void update(Data& block) override;

  /// The code of an alert in the clients' masks; 0 when it has none.
  static DWORD getAlertType(const Data& alert);

protected:
  /// The printer has forgotten which alerts it was asked for. The next client to register tells it anew.
  void setRegistrationNeeded() { registrationNeeded_ = true; }

private:
  DWORD getMask() const;
  void listen();
  /// Answers whether the printer has taken one of the commands, at least.
  bool askFor(DWORD oldMask, DWORD newMask);
  void keep(LONG clientId, Connection& bidi);
  /// The step takes clients away. When nobody is left, it ends the listening.
  template <std::invocable Step>
  void withdraw(Step step);
  void dispatchAlert(const Data& alert);

  Printer& printer_;
  ClientList<Client> clients_;
  std::atomic<bool> registrationNeeded_ = true;
  CriticalSection registrationLock_;  // one change at a time, with its exchanges
  CriticalSection lock_;              // guards what follows, and who takes clients away
  bool isListening_ GUARDED_BY(lock_) = false;
  Connection held_ GUARDED_BY(lock_);  // as long as the printer is registered with
};

}  // namespace kiv
