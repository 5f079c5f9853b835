#pragma once
// For tests of what stands below a device.

#include "framework/base/Guarded.h"
#include "framework/devices/ConnectionOwner.h"
#include "protocols/bytes/Notification.h"
#include "transports/common/ConnectionStack.h"
#include "transports/usb/PlayedPrinter.h"
#include "transports/usb/UsbFixture.h"

namespace kiv {

/// Connections to one interface of an all-in-one, whose client remembers what it is told. The clock runs fast.
class AdapterFixture : public UsbFixture {
protected:
  AdapterFixture() { platform::Computer::own().setClockSpeed(10); }
  ~AdapterFixture() override { stack_.reset(); }

  template <class Adapter>
  Adapter& connect(DWORD handle) {
    auto adapter = std::make_unique<Adapter>(*UsbDevices::getInstance().get(handle));
    Adapter& connected = *adapter;
    stack_ = ConnectionStack::make(std::move(adapter));
    connected.setSide(0, client_.get());
    return connected;
  }

  /// Plugs the device in again, with the interface at another path.
  void plugAt(size_t interface, const std::string& path) {
    auto description = platform::kAllInOne;
    description.interfaces[interface].path = path;
    printer_.device.plug(description);
  }
  void unplug() { printer_.device.unplug(); }

  class Client : public ConnectionOwner, public std::enable_shared_from_this<Client> {
  public:
    using ConnectionOwner::doAccept;
    std::shared_ptr<void> hold() override { return weak_from_this().lock(); }
    void doAccept(Data& data) override { tell({reinterpret_cast<const char*>(data.data()), data.size()}); }
    int doHook(Notification& notice) override {
      tell("notice " + std::to_string(notice.category) + " " + std::to_string(notice.id));
      return ERROR_SUCCESS;
    }
    int doOnConnectionLost() override {
      tell("lost");
      return ERROR_SUCCESS;
    }
    void doSetProperties(const std::string&) override {}
    int doUpdate() override { return ERROR_SUCCESS; }

    /// All that it was told until now, once that ends so.
    std::vector<std::string> waitFor(const std::string& last) {
      auto told = told_.waitUntil([&](auto& told) { return !told.empty() && told.back() == last; },
                                  [](auto& told) { return std::exchange(told, {}); });
      EXPECT_TRUE(!told.empty() && told.back() == last) << last;
      return told;
    }

    Guarded<std::function<void(const std::string& told)>> callback{[](const std::string&) {}};

  private:
    void tell(const std::string& what) {
      callback.get()(what);
      told_.change([&](auto& told) { told.push_back(what); });
    }

    Watched<std::vector<std::string>> told_;
  };

  PlayedPrinter printer_;
  std::shared_ptr<Client> client_ = std::make_shared<Client>();
  std::shared_ptr<ConnectionStack> stack_;
};

}  // namespace kiv
