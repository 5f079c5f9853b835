#pragma once
#include "core/device/BidiTask.h"
#include "core/device/Connection.h"
#include "core/printing/Printer.h"
#include "framework/devices/TransportNames.h"

namespace kiv {

/// The least that is a printer: for tests of what all devices have in common. It prints straight to its
/// connection and hands its clients every block that the printer sends, as an alert.
class PlainPrinter : public Printer {
public:
  static constexpr char kName[] = "PlainPrinter";

  PlainPrinter() { ++alive_; }
  ~PlainPrinter() override { --alive_; }
  static int countAlive() { return alive_; }

  int doOpen() override;
  int doClose() override;
  using Printer::notify;

protected:
  int doStartJob(const PrintJobInfo& job) override;
  int doPrint(Data& data) override;
  int doEndJob() override;
  int doCancelPrint() override;
  int doExchangeNpa(Data& request, Data& reply) override;
  int doGetCurrentState(LONG& state) override;
  int doRegisterForAlerts(const ClientCallback<AlertCallback>& client) override;

private:
  /// A long-lived task.
  class Alerts : public Observer {
  public:
    explicit Alerts(Printer& printer) : printer_(printer) {}
    void registerClient(const ClientCallback<AlertCallback>& client) {
      clients_.change([&](auto& all) { all.push_back(client); });
    }
    void forgetClients() { clients_.set({}); }
    using Observer::update;
    void update(Data& block) override;

  private:
    Printer& printer_;
    Guarded<std::vector<ClientCallback<AlertCallback>>> clients_;
  };

  static inline std::atomic<int> alive_ = 0;

  CriticalSection stateLock_;
  int openCount_ = 0;
  bool isPrinting_ = false;
  Connection bidi_;
  Alerts alerts_{*this};
};

}  // namespace kiv
