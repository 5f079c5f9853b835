// The plug-in for USB devices, called as the system library calls it.

#include "framework/devices/Attachment.h"
#include "framework/devices/ConnectionManager.h"
#include "framework/devices/ConnectionOwner.h"
#include "framework/devices/Discoverer.h"
#include "framework/devices/TransportNames.h"
#include "framework/devices/VisitorManager.h"
#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {
namespace {

class PlugIn {
public:
  PlugIn() : module_(LoadLibraryA("VR__usb1.dll")) {}
  ~PlugIn() { FreeLibrary(module_); }
  PlugIn(const PlugIn&) = delete;

  template <class Result, class... Arguments>
  Result call(const char* name, Arguments... arguments) {
    auto function = reinterpret_cast<void*>(GetProcAddress(module_, name));
    return reinterpret_cast<Result (*)(Arguments...)>(function)(arguments...);
  }
  int start() { return call<int>("TransportInitialize"); }
  int end() { return call<int>("TransportUninitialize"); }
  ConnectionManager& connections() { return *call<ConnectionManager*>("TransportGetConnectionManager"); }
  VisitorManager& visitors() { return *call<VisitorManager*>("TransportGetVisitorManager"); }
  Discoverer& discoverer() { return *call<Discoverer*>("TransportGetDiscoverer"); }

private:
  const HMODULE module_;
};

/// Remembers what it is told.
class Device : public ConnectionOwner, public std::enable_shared_from_this<Device> {
public:
  using ConnectionOwner::doAccept;
  void doAccept(Data&) override {}
  void doSetProperties(const std::string&) override {}
  int doUpdate() override { return ERROR_SUCCESS; }
  std::shared_ptr<void> hold() override { return weak_from_this().lock(); }
};

class PlugInTest : public KivFixture {
protected:
  PlugInTest() : KivFixture({"USB1BpdPrinter"}) {}
  PlugIn plugIn_;
};

TEST_F(PlugInTest, TellsItsNameAndKind) {
  for (auto [name, text] :
       {std::pair("TransportGetName", "USB1"),
        {"TransportGetInfo", "<Transport>USB1</Transport><TransportType>LOCAL_TRANSPORT</TransportType>"}}) {
    const DWORD size = static_cast<DWORD>(strlen(text)) + 1;
    std::string buffer(size, '?');
    DWORD needed = 0;
    EXPECT_EQ(plugIn_.call<int>(name, buffer.data(), size - 1, &needed), 122);
    EXPECT_EQ(needed, size);
    EXPECT_EQ(buffer, std::string(size, '?'));
    EXPECT_EQ(plugIn_.call<int>(name, buffer.data(), size, &needed), 0);
    EXPECT_STREQ(buffer.c_str(), text);
  }
}

TEST_F(PlugInTest, HasInertManagersBeforeItsStartAndAfterItsEnd) {
  auto expectInert = [&] {
    Device device;
    Data data("page");
    Connectable* connection =
        plugIn_.connections().doGet(&device, "<Device>BpdPrinter</Device><Handle>8195</Handle>", "print");
    connection->doWrite(data);
    EXPECT_EQ(data.getStatus(), 6);
    plugIn_.connections().doRelease(connection);
    Visitor* visitor = plugIn_.visitors().doGet(visitor::kNpaData);
    connection->accept(*visitor);
    EXPECT_EQ(visitor->getResult(), 1);
    plugIn_.visitors().doRelease(visitor);
    EXPECT_EQ(plugIn_.discoverer().doDiscover(""), 0);
  };
  expectInert();
  EXPECT_EQ(plugIn_.end(), 0);
  EXPECT_EQ(plugIn_.start(), 0);
  EXPECT_EQ(plugIn_.start(), 0);
  EXPECT_EQ(plugIn_.end(), 0);
  expectInert();
  EXPECT_EQ(plugIn_.end(), 0);
}

// A name stands for all families that begin with it.
TEST_F(PlugInTest, HasTheOperationsOfTheSupportedFamilies) {
  const struct {
    const char* supported;
    DWORD value;
    const char* visitor;
    bool isKnown;
  } kCases[] = {
      {"USB1CpdPrinter", 1, visitor::kNpaData, true},
      {"USB1CpdPrinter", 1, visitor::kGetNpaMode, false},
      {"USB1CpdPrinter", 0, visitor::kNpaData, false},
      {"USB1CpdPrinters", 1, visitor::kNpaData, false},
      {"USB1bpdprinter", 1, visitor::kGetNpaMode, true},
      {"USB1Cpd", 1, visitor::kEscCommand, true},
      {"USB1Cpd", 1, visitor::kObjectStoreData, false},
      {"USB1", 1, visitor::kObjectStoreData, true},
      {"USB1CpdHid", 1, visitor::kFlushPrintBuffer, false},
  };
  for (const auto& test : kCases) {
    RegistryKey::recurseDeleteKey(kRoot + "Local\\vr__\\Runtime");
    set("Runtime\\SupportedDevices", test.supported, test.value);
    EXPECT_EQ(plugIn_.start(), 0);
    Visitor* visitor = plugIn_.visitors().doGet(test.visitor);
    Connectable anyComponent;
    visitor->doAtPrintProtocol(anyComponent, nullptr);
    EXPECT_EQ(visitor->getResult(), test.isKnown ? 0 : 1) << test.supported << " " << test.visitor;
    plugIn_.visitors().doRelease(visitor);
    EXPECT_EQ(plugIn_.end(), 0);
  }
}

/// A printer on port 3 that takes its data in packets, and answers as the test says.
class WrappedPrintTest : public PlugInTest {
protected:
  WrappedPrintTest() {
    platform::Computer::own().setClockSpeed(10);
    set("Usb1\\Settings", "Usb1DevelopmentBpdSerialNumber", std::string("BP1"));
    auto description = platform::kAllInOne;
    description.port = 3;
    description.interfaces[0].text = "MFG:Vorn;CMD:NPA;";
    printer_.device.plug(description);
    for (int i = 0; i < 10000; ++i) page_ += static_cast<char>(i % 251);
    EXPECT_EQ(plugIn_.start(), 0);
    open();
  }
  ~WrappedPrintTest() override {
    EXPECT_EQ(connection_->release(), 0);
    plugIn_.connections().doRelease(connection_);
    EXPECT_EQ(plugIn_.end(), 0);
  }

  void open() {
    struct Library : Observer {
      using Observer::update;
      void update(const std::string& properties) override { found += properties; }
      std::string found;
    } library;
    {
      Attachment attachment(library, plugIn_.discoverer());
      EXPECT_EQ(plugIn_.discoverer().doDiscover(""), 0);
    }
    EXPECT_NE(library.found.find("<Handle>8195</Handle>"), std::string::npos) << library.found;
    connection_ = plugIn_.connections().doGet(device_.get(), library.found, connection::kPrint);
    ASSERT_EQ(connection_->open(), 0);
  }

  /// The packet for that part of the page.
  std::string packet(const char* head, size_t from, size_t count) {
    return parse(head) + page_.substr(from, count);
  }
  Data write() {
    Data data(page_);
    connection_->doWrite(data);
    return data;
  }
  std::vector<std::string> taken(size_t count) {
    std::vector<std::string> bytes;
    for (const auto& write : printer_.waitForWrites(count)) bytes.push_back(write.bytes);
    return bytes;
  }

  const std::string accepted_ = parse("A5 00 02 00 00"), rejected_ = parse("A5 00 02 80 00");
  PlayedPrinter printer_;
  std::shared_ptr<Device> device_ = std::make_shared<Device>();
  Connectable* connection_ = nullptr;
  std::string page_;
  // Assigned here and not above, where the page is still empty.
  std::string first() { return packet("A5 0F FD 10 00", 0, 4091); }
  std::string second() { return packet("A5 0F FD 10 00", 4091, 4091); }
  std::string third() { return packet("A5 07 1C 10 00", 8182, 1818); }
};

TEST_F(WrappedPrintTest, PrintsInPackets) {
  for (const std::string& packet : {first(), second(), third()}) printer_.answer(packet, accepted_);
  Data data = write();
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 10000);
  EXPECT_EQ(taken(3), (std::vector{first(), second(), third()}));
}

TEST_F(WrappedPrintTest, SendsARefusedPacketAgain) {
  for (const std::string& packet : {first(), third()}) printer_.answer(packet, accepted_);
  printer_.answer(second(), rejected_);
  Thread changesItsMind([&](ThreadRun&) {
    printer_.waitForWrites(2);
    printer_.answer(second(), accepted_);
    return ERROR_SUCCESS;
  });
  changesItsMind.start();
  Data data = write();
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 10000);
  EXPECT_EQ(taken(4), (std::vector{first(), second(), second(), third()}));
}

TEST_F(WrappedPrintTest, TellsHowMuchASilentPrinterHasTaken) {
  printer_.answer(first(), accepted_);
  Data data = write();
  EXPECT_EQ(data.getStatus(), 1460);
  EXPECT_EQ(data.getAttribute(), 4091);
  EXPECT_EQ(data.size(), 5909u);
}

}  // namespace
}  // namespace kiv
