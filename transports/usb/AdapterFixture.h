#pragma once
// For tests of what stands below a device.

#include "framework/ProductFixture.h"
#include "protocols/Notification.h"
#include "transports/common/ConnectionStack.h"
#include "transports/usb/PlayedPrinter.h"
#include "transports/usb/Usb1DiscovererManager.h"
#include "transports/usb/Usb1FamilyAuthorizations.h"
#include "transports/usb/UsbDevices.h"

namespace kiv {

/// Connections to one interface of an all-in-one, whose client remembers what it is told. The clock runs fast.
class AdapterFixture : public ProductFixture {
protected:
  explicit AdapterFixture(const std::string& path) : finder_(device_, path) {
    platform::Computer::own().setClockSpeed(10);
    device_.setDevice("CpdPrinter");
    device_.setHandle(8193);
    device_.setSerialNumber("AB12");
    device_.setPortNumber(1);
    device_.setReadPacketSize(64);
    device_.setDevicePath(path);
  }
  ~AdapterFixture() override {
    stack_.reset();
    client_.reset();
    UsbDevices::destroyInstance();
  }

  template <class Adapter>
  Adapter& connect() {
    auto adapter = std::make_unique<Adapter>(device_);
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
    finder_.path.set(path);
  }
  void unplug() {
    finder_.path.set("");
    printer_.device.unplug();
  }

  class Client : public PrintAdapter, public std::enable_shared_from_this<Client> {
  public:
    using PrintAdapter::doAccept;
    std::shared_ptr<void> hold() override { return weak_from_this().lock(); }
    void doAccept(Data& data) override { tell({reinterpret_cast<const char*>(data.data()), data.size()}); }
    int doHook(Notification& notice) override {
      tell("notice " + std::to_string(notice.category) + " " + std::to_string(notice.id));
      return ERROR_SUCCESS;
    }

    /// All that it was told until now, once that ends so.
    std::vector<std::string> waitFor(const std::string& last) {
      std::unique_lock lock(lock_);
      EXPECT_TRUE(changed_.wait_for(lock, platform::kSoon, [&] {
        return !told_.empty() && told_.back() == last;
      })) << last;
      return std::exchange(told_, {});
    }

    Guarded<std::function<void(const std::string& told)>> callback{[](const std::string&) {}};

  private:
    void tell(const std::string& what) {
      callback.get()(what);
      std::scoped_lock lock(lock_);
      told_.push_back(what);
      changed_.notify_all();
    }

    std::mutex lock_;  // guards what follows
    std::condition_variable changed_;
    std::vector<std::string> told_;
  };

  /// Finds the one interface, when it is plugged in.
  class Finder : public UsbDiscoverer {
  public:
    Finder(const UsbDevice& device, const std::string& path)
        : UsbDiscoverer("Finder", {"CpdPrinter", "CpdHid"}), path(path), device_(device) {}

    Guarded<std::string> path;

  private:
    std::vector<UsbDevice> enumerate(const std::string&) override {
      UsbDevice found = device_;
      found.setDevicePath(path.get());
      if (found.getDevicePath().empty()) return {};
      return {found};
    }

    const UsbDevice& device_;
    const Usb1DiscovererManager::Place place_{*this};
  };

  PlayedPrinter printer_;
  UsbDevice device_;
  Usb1CpdPrinterAuthorization filter_;
  Finder finder_;
  std::shared_ptr<Client> client_ = std::make_shared<Client>();
  std::shared_ptr<ConnectionStack> stack_;
};

}  // namespace kiv
