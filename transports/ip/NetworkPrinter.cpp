#include "transports/ip/NetworkPrinter.h"

#include "framework/devices/ConnectionOwner.h"
#include "framework/devices/Visitor.h"
#include "protocols/bytes/ByteWriter.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// Brings a device that was found at another address its new property text.
class MovedVisitor : public Visitor {
public:
  explicit MovedVisitor(const std::string& properties) : properties_(properties) {}
  void doAtDevice(Connectable& component, Connectable*) override {
    auto& device = static_cast<ConnectionOwner&>(component);
    device.doSetProperties(properties_);
    setResult(device.doUpdate());
  }

private:
  const std::string& properties_;
};

/// One look where the printer is by now.
void follow(std::string& properties, ReaderRun& run, const RecoverySteps& steps) {
  std::string printer;
  std::optional<DWORD> address;
  if (run.whileOwned([&] { printer = properties; }) && !run.isStopping())
    run.attempt([&] { address = steps.locate(printer); });
  if (!address) return;
  run.deliver([&](Connectable& above) {
    if (setLongProperty(printer, property::kIpAddress, *address); printer != properties) {
      MovedVisitor moved(properties = printer);
      above.doAccept(moved);
    }
    steps.setAddress(*address);
  });
}

}  // namespace

Data wrapPrinterCache(const Data& cache) {
  constexpr size_t kUnused = 5;
  if (cache.size() <= kUnused) return {};
  Data content(cache);
  content.consume(kUnused, false);
  ByteWriter packet;
  packet.byte(0xA5).big16(static_cast<WORD>(cache.size())).big32(0x50E08100).byte(0xFF).bytes(content);
  return packet.data();
}

int recoverPrinter(RecoverableLink& link, std::string& properties, ReaderRun& run,
                   const RecoverySteps& steps) {
  constexpr DWORD kRetryInterval = 1000;
  link.closeLost(run);
  int code = ERROR_CANCELLED;
  while (!run.isStopping() && (code = link.reopen(run)) != ERROR_SUCCESS) {
    follow(properties, run, steps);
    run.sleep(kRetryInterval);
  }
  if (code != ERROR_SUCCESS || run.isStopping()) return code;
  Data alert = ByteWriter().byte(0xA5).big32(0x000540FF).byte(1).zeros(2).data();
  steps.beforeAlert(alert);
  run.deliver(alert);
  return code;
}

}  // namespace kiv
