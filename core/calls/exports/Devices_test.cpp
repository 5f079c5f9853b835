// Clients find, share and use devices through the library's exports.

#include <gmock/gmock.h>

#include "core/standin/SystemFixture.h"
#include "framework/base/Guarded.h"
#include "framework/threads/Thread.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

using namespace api;
using testing::ElementsAre;
using testing::IsEmpty;
using Lines = StandIn::Lines;

// Several tests compare the stored record with this text as a whole, so the order of its tags is
// part of what they expect.
constexpr char kPrinter[] =
    "<Device>CpdPrinter</Device><Handle>4097</Handle><Portname>NET1</Portname><Transport>STB1</Transport>";
// Thirteen bytes: five of plain data, then an eight-byte sequence. ClientsCallWhileOthersClose
// skips the first five and sends only the sequence.
const std::string kLastBlock = parseBytes("48 45 4c 4c 4f 1b 2a 82 00 00 00 00 ac");

class DevicesTest : public SystemFixture {
protected:
  DevicesTest() {
    for (const char* name : {"TeojDuration", "CpdPrinterMwo"})
      RegistryKey(kProduct + "Settings", true).setValue(name, 0u);
    EXPECT_EQ(call<KivInitialize>(), 0);
  }
  // A destructor's body runs before the members go, so the library is still loaded and net_ still
  // exists while it shuts down.
  ~DevicesTest() override { EXPECT_EQ(call<KivUninitialize>(), 0); }

  template <class Call, class... Values>
  LONG call(Values... values) const {
    return library_.call<Call>(values...);
  }

  // Sends the bytes as client 7 and hands back only the code and the reply's length; the reply
  // itself is dropped. The request is a local string because the call gets a bare pointer into it.
  LONG exchange(const std::string& packet, LONG& length) const {
    std::string request = parseBytes(packet);
    BYTE reply[64];
    return call<KivExchangeNpaPrinter>(7, 4097u, bytes(request), size(request), reply, 64, &length);
  }
  static const BYTE* bytes(const std::string& text) { return reinterpret_cast<const BYTE*>(text.data()); }
  static LONG size(const std::string& text) { return static_cast<LONG>(text.size()); }

  // What the client's functions were called with since the last time.

  static Lines told() {
    // Reads and empties in one change, so a line told from another thread cannot fall between the
    // two steps. A second call right behind the first answers an empty list.
    return told_.change([](Lines& told) { return std::exchange(told, {}); });
  }
  static void tell(std::string line) {
    told_.change([&](Lines& told) { told.push_back(std::move(line)); });
  }
  static int onDevice(LONG clientId, DWORD handle) {
    tell(std::to_string(clientId) + " " + std::to_string(handle));
    return 0;
  }
  static int onWindowsPrinter(LONG clientId, const char* name, const char* port) {
    tell(std::to_string(clientId) + " " + name + " " + port);
    return 0;
  }
  // Checks what is the same in each call and records what differs. Data is added in hex only when
  // there is some, so a line is "4" without data and "8 2a 00" with two bytes.
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                            LONG clientId) {
    EXPECT_EQ(handle, 4097u);
    EXPECT_EQ(category, 1u);
    EXPECT_EQ(clientId, 7);
    tell(std::to_string(id) + (size ? " " + showBytes(data, size) : ""));
    return 0;
  }

  static int onReport(LONG clientId, DWORD, const BYTE* report, DWORD size) {
    tell(std::to_string(clientId) + " " + showBytes(report, size));
    return 0;
  }

  const SystemLibrary library_;
  StandIn net_{"STB1", "NETWORK_TRANSPORT"};

private:
  // Static because the callbacks are plain functions: they get a client id or a handle, but no
  // pointer to the test.
  static inline Guarded<Lines> told_;
};

// From the plug-in's installation to the printer's end.
TEST_F(DevicesTest, AClientUsesAPrinterThatComesAndGoes) {
  const std::string transports = kProduct + "Transports\\Network";
  // The value has to be missing here. Otherwise the checks below could not tell whether
  // KivAddTransport wrote it.
  RegistryKey(transports).deleteValue("STB1");
  net_.findDevice(kPrinter, false);

  // A name with a path in it is refused with 87, and the check behind it shows that nothing was
  // registered on the way.
  EXPECT_EQ(call<KivAddTransport>("..\\vr__stb1.dll"), 87);
  std::string fileName;
  EXPECT_FALSE(RegistryKey(transports).getValue("STB1", fileName));
  EXPECT_EQ(call<KivAddTransport>("vr__stb1.dll"), 0);
  EXPECT_TRUE(RegistryKey(transports).getValue("STB1", fileName));
  EXPECT_EQ(fileName, "vr__stb1.dll");
  // Adding the plug-in is enough to start one search. The printer that it finds is stored at once,
  // so the enumeration below can list it.
  EXPECT_THAT(net_.searched(), ElementsAre("discover"));
  EXPECT_EQ(getRecord("PrinterStore", 4097), kPrinter);
  EXPECT_EQ(call<KivEnumPrinters>(7, "NETWORK_TRANSPORT", nullptr, onDevice), 0);
  EXPECT_THAT(told(), ElementsAre("7 4097"));

  // Three results serve two opens. The first open ends at once with 170 and does not search. The
  // second gets 6, searches for this very device by its record, tries again and gets 0.
  net_.setResults("open", {170, 6, 0});
  EXPECT_EQ(call<KivOpenPrinter>(7, 4097u), 170);
  EXPECT_THAT(net_.searched(), IsEmpty());
  EXPECT_EQ(call<KivOpenPrinter>(7, 4097u), 0);
  EXPECT_THAT(net_.searched(), ElementsAre(std::string("discoverSpecific ") + kPrinter));
  // Client 9 never opened the printer, so he has nothing to close. He cannot delete it either: 170
  // as long as client 7 has it open.
  EXPECT_EQ(call<KivClosePrinter>(9, 4097u), 1);
  EXPECT_EQ(call<KivDeletePrinter>(9, 4097u), 170);

  LONG length = 0;
  // The first two requests are refused with 5, the code that ExportFrame leaves out of the trace.
  // The third differs from the second in its third byte and one more zero at the end, and it
  // passes.
  EXPECT_EQ(exchange("a5 00 06 50 05 00 00 00 00", length), 5);
  EXPECT_EQ(exchange("a5 00 06 50 e0 73 01 00 00", length), 5);
  EXPECT_EQ(exchange("a5 00 07 50 e0 73 01 00 00 00", length), 0);
  EXPECT_EQ(length, 10);
  // A failure of the transport comes through as it is, and the length falls from the 10 of the
  // last exchange to 0, so no client takes old bytes for a reply.
  net_.setResults("npaDataVisitor", {1});
  EXPECT_EQ(exchange("a5 00 02 50 05", length), 1);
  EXPECT_EQ(length, 0);
  char port[5] = "old";
  // Reading a property needs no open: client 9 has none. "NET1" takes 5 bytes with its terminator,
  // so 4 are too few, and the length tells how many are needed in both cases.
  EXPECT_EQ(call<KivGetStringPrinter>(9, 4097u, property::kPortname, port, 4, &length), 122);
  EXPECT_EQ(length, 5);
  EXPECT_EQ(call<KivGetStringPrinter>(9, 4097u, property::kPortname, port, 5, &length), 0);
  EXPECT_STREQ(port, "NET1");
  EXPECT_EQ(length, 5);

  // The client sees that the transport failed to close, but the device counts as closed all the
  // same: the delete that answered 170 before now succeeds.
  net_.setResults("close", {1});
  EXPECT_EQ(call<KivClosePrinter>(7, 4097u), 1);
  EXPECT_EQ(call<KivDeletePrinter>(9, 4097u), 0);
  EXPECT_EQ(getRecord("PrinterStore", 4097), "");
  // Empties the list, so that the check below speaks of the next open alone. Without a record
  // there is nothing to search for, and the open ends with 6.
  net_.searched();
  EXPECT_EQ(call<KivOpenPrinter>(7, 4097u), 6);
  EXPECT_THAT(net_.searched(), IsEmpty());
}

TEST_F(DevicesTest, AClientPrints) {
  addRecord("PrinterStore", 4097, kPrinter);
  net_.answer("a5 00 06 50 05 00 00 00 00", {"a5 00 06 50 05 00 00 01 23"});
  LONG written = 0;
  // The count goes to the shared variable, so it can be checked after each write.
  auto write = [&] { return call<KivWritePrinter>(7, 4097u, bytes(kLastBlock), size(kLastBlock), &written); };
  EXPECT_EQ(call<KivOpenPrinter>(7, 4097u), 0);
  // Registered before the job starts; otherwise the first notifications of the job would be
  // missing from the list below.
  EXPECT_EQ(call<KivRegisterForNotificationsPrinter>(7, 4097u, 1, onNotification), 0);
  EXPECT_EQ(call<KivStartJobPrinter>(7, 4097u, 42, "Office", "PC1", "doc", "ann"), 0);
  EXPECT_EQ(write(), 0);
  EXPECT_EQ(written, 13);
  EXPECT_EQ(call<KivEndJobPrinter>(7, 4097u), 0);
  // Nothing waits before this check, so all six must have been delivered when KivEndJobPrinter
  // returns. The two bytes behind the 8 agree with job number 42, which is 2a in hex.
  EXPECT_THAT(told(), ElementsAre("4", "1", "5", "6", "8 2a 00", "3"));

  // A cancel of anybody is carried out after the next write, and a stranger's end does not forget it.
  EXPECT_EQ(call<KivStartJobPrinter>(7, 4097u, 43, "", "", "", ""), 0);
  EXPECT_EQ(call<KivCancelJobPrinter>(9, 4097u), 0);
  EXPECT_EQ(call<KivEndJobPrinter>(9, 4097u), 5);
  net_.heard(4097);
  EXPECT_EQ(write(), 0);
  EXPECT_THAT(net_.heard(4097), testing::Contains("flushPrintBufferVisitor"));
  // The write that carried out the cancel still answered 0; only this next one fails. The count
  // reads 13 after both, so a client must go by the code.
  EXPECT_EQ(write(), 1);
  EXPECT_EQ(written, 13);
  call<KivEndJobPrinter>(7, 4097u);
  // A new job starts clean: the cancel of job 43 does not reach job 44. The close below comes
  // while job 44 is still running, and it succeeds.
  EXPECT_EQ(call<KivStartJobPrinter>(7, 4097u, 44, "", "", "", ""), 0);
  EXPECT_EQ(write(), 0);
  EXPECT_EQ(call<KivClosePrinter>(7, 4097u), 0);
}

TEST_F(DevicesTest, PropertiesComeInTheClientsForm) {
  // The port's name holds one byte above 127, which has to become a single UTF-16 unit. The number
  // is the largest that fits in 32 bits without a sign.
  addRecord("PrinterStore", 4097,
            "<Handle>4097</Handle><MacAddress>00FF7F</MacAddress><Portname>B\xFCro</"
            "Portname><Vid>4294967295</Vid>");
  LONG length = 0, value = 0;
  char16_t wide[5];
  // Lengths count bytes, not characters: four characters and the terminator make 5 units of 2
  // bytes, so 10 are needed and 9 are too few.
  EXPECT_EQ(call<KivGetWideStringPrinter>(7, 4097u, property::kPortname, wide, 9, &length), 122);
  EXPECT_EQ(length, 10);
  EXPECT_EQ(call<KivGetWideStringPrinter>(7, 4097u, property::kPortname, wide, 10, &length), 0);
  EXPECT_EQ(wide, std::u16string(u"B\u00FCro"));
  BYTE address[3];
  // Binary values have no terminator: three bytes fit exactly in a buffer of 3.
  EXPECT_EQ(call<KivGetByteArrayPrinter>(7, 4097u, property::kMacAddress, address, 2, &length), 122);
  EXPECT_EQ(call<KivGetByteArrayPrinter>(7, 4097u, property::kMacAddress, address, 3, &length), 0);
  EXPECT_EQ(showBytes(address, length), "00 ff 7f");
  EXPECT_EQ(call<KivGetLongPrinter>(7, 4097u, property::kVid, &value), 0);
  // 4294967295 has all 32 bits set, which a signed LONG reads as -1.
  EXPECT_EQ(value, -1);
  // A property of another type answers 1629, while one that the record lacks answers 1168 and sets
  // the value to 0.
  EXPECT_EQ(call<KivGetLongPrinter>(7, 4097u, property::kPortname, &value), 1629);
  EXPECT_EQ(call<KivGetLongPrinter>(7, 4097u, property::kPid, &value), 1168);
  EXPECT_EQ(value, 0);
}

TEST_F(DevicesTest, ClientsChangeOnlyWhatTheyMay) {
  addRecord("PrinterStore", 4097, kPrinter);
  // Answers the code together with the whole record, so each check also shows that a refused
  // change left no trace in the store.
  auto set = [&](const char* key, const std::string& value, LONG length) {
    LONG code = call<KivSetStringPrinter>(7, 4097u, key, value.c_str(), length);
    return std::to_string(code) + " " + getRecord("PrinterStore", 4097);
  };
  const std::string unchanged = std::string("87 ") + kPrinter;
  // The value would put a tag's opening sign into the record.
  EXPECT_EQ(set(property::kPortname, "A<B", 3), unchanged);
  EXPECT_EQ(set(property::kTransport, "USB1", 4), unchanged);
  // The key is a descriptor that the client passes as text, so he can write one himself. That it
  // calls itself writeable is not enough, and a name that would smuggle in a tag is refused too.
  EXPECT_EQ(set("<Name>My port</Name><Type>String</Type><Access>Writeable</Access>", "x", 1), unchanged);
  EXPECT_EQ(set("<Name>Handle>1</Name><Type>String</Type><Access>Writeable</Access>", "x", 1), unchanged);
  std::string renamed = std::string("0 ") + kPrinter;
  renamed.replace(renamed.find("NET1"), 4, "LAN");
  // The length decides how much is taken: 3 of "LANGUAGE" gives "LAN". A length of 0 is accepted
  // as well, and the name is still "LAN" afterwards.
  EXPECT_EQ(set(property::kPortname, "LANGUAGE", 3), renamed);
  EXPECT_EQ(set(property::kPortname, "LAN", 0), renamed);
}

TEST_F(DevicesTest, ClientsCallWhileOthersClose) {
  addRecord("PrinterStore", 4097, kPrinter);
  // Which of these comes depends on how the two threads meet, so each call may answer any of the
  // four. Any other code fails the test.
  auto isExpected = [](LONG code) { return code == 0 || code == 1 || code == 5 || code == 6; };
  Thread jobs([&](ThreadRun& run) -> DWORD {
    while (!run.isStopping()) {
      LONG written = 0;
      EXPECT_PRED1(isExpected, call<KivStartJobPrinter>(7, 4097u, 1, "q", "h", "d", "u"));
      EXPECT_PRED1(isExpected, call<KivWritePrinter>(7, 4097u, bytes(kLastBlock) + 5, 8, &written));
      EXPECT_PRED1(isExpected, call<KivEndJobPrinter>(7, 4097u));
    }
    return 0;
  });
  jobs.start();
  for (int round = 0; round < 300; ++round) {
    EXPECT_PRED1(isExpected, call<KivOpenPrinter>(7, 4097u));
    EXPECT_PRED1(isExpected, call<KivClosePrinter>(7, 4097u));
  }
  // The thread uses this fixture and the locals above, so it has to end before they go and before
  // the destructor shuts the library down.
  jobs.stop(INFINITE);
}

/// Devices of all kinds on two transports, and the spooler's printers.
class EnumerationTest : public DevicesTest {
protected:
  // The base class has already started the library, so these records appear while it runs. The
  // model id holds both numbers that record() writes: 0x12AB is 4779, the Vid, and 0x3456 is
  // 13398, the Pid.
  EnumerationTest() {
    RegistryKey(kProduct + "Runtime", true).setValue("DefaultModelId", 0x12AB3456u);
    add("CpdPrinter", 8193, "USB001", "USB1");
    add("CpdPrinter", 4097, "NET1", "STB1");
    add("CpdScanner", 8593, "USB001", "USB1");
    add("CpdHid", 8993, "USB001", "USB1");
    addWindowsPrinter("Ours", "USB001", "Laser");
    addWindowsPrinter("Other", "LPT1:", "");
  }

  static std::string record(const std::string& type, DWORD handle, const std::string& port,
                            const std::string& transport) {
    return "<Device>" + type + "</Device><Handle>" + std::to_string(handle) +
           "</Handle><Pid>13398</Pid><Portname>" + port + "</Portname><Transport>" + transport +
           "</Transport><Vid>4779</Vid>";
  }
  static void add(const std::string& type, DWORD handle, const std::string& port,
                  const std::string& transport) {
    // Cuts the first three letters off the type to get the store: "CpdPrinter" goes to
    // "PrinterStore".
    addRecord(type.substr(3) + "Store", handle, record(type, handle, port, transport));
  }
  static void addWindowsPrinter(const std::string& name, const std::string& port, const std::string& share) {
    RegistryKey printer("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\" + name, true);
    printer.setValue("Port", port);
    printer.setValue("Share Name", share);
  }
  /// What a call of that kind tells its callback; "NETWORK_TRANSPORT" has the name "STB1".
  template <class Call, class... Values>
  Lines enumerate(Values... values) const {
    EXPECT_EQ(call<Call>(7, values...), 0);
    return told();
  }
  template <class Call>
  std::string find(const char* name) const {
    // Starts at 1, so a 0 in the answer proves that the call itself cleared the handle.
    DWORD handle = 1;
    LONG code = call<Call>(7, name, &handle);
    return std::to_string(code) + " " + std::to_string(handle);
  }
};

TEST_F(EnumerationTest, ListsDevicesOfATransport) {
  // Transport names must match in case, but the port in a filter need not. An empty filter works
  // like none, and a filter on a property that no record has lets nothing through.
  EXPECT_THAT(enumerate<KivEnumPrinters>("USB1", nullptr, onDevice), ElementsAre("7 8193"));
  EXPECT_THAT(enumerate<KivEnumPrinters>("NETWORK_TRANSPORT", "", onDevice), ElementsAre("7 4097"));
  EXPECT_THAT(enumerate<KivEnumPrinters>("usb1", nullptr, onDevice), IsEmpty());
  EXPECT_THAT(enumerate<KivEnumPrinters>("USB1", "<Portname>usb001</Portname>", onDevice),
              ElementsAre("7 8193"));
  EXPECT_THAT(enumerate<KivEnumPrinters>("USB1", "<Portname>USB002</Portname>", onDevice), IsEmpty());
  EXPECT_THAT(enumerate<KivEnumPrinters>("USB1", "<Address>1.2.3.4</Address>", onDevice), IsEmpty());
  EXPECT_THAT(enumerate<KivEnumScanners>("USB1", nullptr, onDevice), ElementsAre("7 8593"));
  EXPECT_THAT(enumerate<KivEnumHids>("USB1", nullptr, onDevice), ElementsAre("7 8993"));
}

TEST_F(EnumerationTest, FindsDevicesOnAPort) {
  EXPECT_EQ(find<KivEnumSpecificPrinter>("usb001"), "0 8193");
  // A share name leads to the Windows printer "Ours", from there to its port USB001, and so to the
  // device. An empty share name must not match "Other", which has none. Panels are found by port
  // only.
  EXPECT_EQ(find<KivEnumSpecificPrinter>("\\\\PC1\\LASER"), "0 8193");
  EXPECT_EQ(find<KivEnumSpecificPrinter>("\\\\PC1\\"), "1796 0");
  EXPECT_EQ(find<KivEnumSpecificScanner>("\\\\PC1\\laser"), "0 8593");
  EXPECT_EQ(find<KivEnumSpecificHid>("\\\\PC1\\laser"), "1796 0");
  EXPECT_EQ(find<KivEnumSpecificHid>("USB001"), "0 8993");
  // 52 means that the name is taken. Unlike the finds above, this compares the case, so "usb001"
  // is still free.
  EXPECT_EQ(call<KivValidatePortName>(7, "USB001"), 52);
  EXPECT_EQ(call<KivValidatePortName>(7, "usb001"), 0);

  // No record has this port, so the device can only come from a search of the new transport.
  StandIn local("SIM1");
  local.findDevice(record("CpdPrinter", 8194, "USB002", "SIM1"));
  EXPECT_EQ(find<KivEnumSpecificPrinter>("USB002"), "0 8194");
}

/// A transport refuses to search for two at once.
TEST_F(EnumerationTest, FindsADeviceAlsoWhileSomebodyElseSearches) {
  StandIn local("SIM1");
  local.setResults("discover", {ERROR_BUSY, 0});
  // The device turns up only once a search has been refused, so the handle below can come from no
  // search but a later one.
  local.onCall([&](StandInCall& call) {
    if (call.result == ERROR_BUSY) local.findDevice(record("CpdPrinter", 8194, "USB002", "SIM1"));
  });
  EXPECT_EQ(find<KivEnumSpecificPrinter>("USB002"), "0 8194");

  local.setResults("discover", {ERROR_BUSY});
  // Lets the computer's clock run faster while the library meets a busy transport. The clock is
  // shared, so it is set back below.
  platform::Computer::own().setClockSpeed(100);
  EXPECT_EQ(find<KivEnumSpecificPrinter>("USB003"), "170 0") << "nobody knows whether it is there";
  platform::Computer::own().setClockSpeed(1);
}

TEST_F(EnumerationTest, ListsWindowsPrintersWhoseDeviceScans) {
  EXPECT_THAT(enumerate<KivEnumWindowsScanners>("LOCAL_TRANSPORT", onWindowsPrinter),
              ElementsAre("7 Ours USB001"));
  // The case of the transport's name does not matter here, unlike in KivEnumPrinters. "Other" is
  // never listed, as no device is on its port.
  EXPECT_THAT(enumerate<KivEnumWindowsHids>("usb1", onWindowsPrinter), ElementsAre("7 Ours USB001"));
  EXPECT_THAT(enumerate<KivEnumWindowsHids>("NETWORK_TRANSPORT", onWindowsPrinter), IsEmpty());

  // Their scanners are not known yet: one search for both.
  add("CpdPrinter", 4098, "NET2", "STB1");
  addWindowsPrinter("Network 1", "NET1", "");
  addWindowsPrinter("Network 2", "NET2", "");
  // Only one of the two ports gets a scanner, so "Network 2" must stay out of the list although
  // its printer is known.
  net_.findDevice(record("CpdScanner", 4497, "NET1", "STB1"));
  EXPECT_THAT(enumerate<KivEnumWindowsScanners>("STB1", onWindowsPrinter), ElementsAre("7 Network 1 NET1"));
  EXPECT_THAT(net_.searched(), ElementsAre("discover"));
}

TEST_F(DevicesTest, ButtonsGoToWhoeverRegisters) {
  constexpr DWORD kHandle = 4897;
  addRecord("HidStore", kHandle, "<Device>CpdHid</Device><Handle>4897</Handle><Transport>STB1</Transport>");
  EXPECT_EQ(call<KivRegisterForReportsHid>(9, kHandle, onReport), 6);
  // Four results serve three opens: 52 and 170 end theirs without a search, while 31 leads to one
  // search and a second try, which gets the 0.
  net_.setResults("open", {52, 170, 31, 0});
  EXPECT_EQ(call<KivOpenHid>(7, kHandle), 52);
  EXPECT_EQ(call<KivOpenHid>(7, kHandle), 170);
  EXPECT_THAT(net_.searched(), IsEmpty());
  EXPECT_EQ(call<KivOpenHid>(7, kHandle), 0);
  EXPECT_EQ(net_.searched().size(), 1u);

  EXPECT_EQ(call<KivRegisterForReportsHid>(7, kHandle, onReport), 0);
  EXPECT_TRUE(net_.say(kHandle, "02 01"));
  EXPECT_THAT(told(), ElementsAre("7 02 01"));
  EXPECT_EQ(call<KivUnregisterForReportsHid>(7, kHandle), 0);
  // The panel is still open and the report is still taken, but the client no longer hears of it.
  EXPECT_TRUE(net_.say(kHandle, "02 01"));
  EXPECT_THAT(told(), IsEmpty());
  // Even the client who has the panel open must close it before he can delete it.
  EXPECT_EQ(call<KivDeleteHid>(7, kHandle), 170);
  EXPECT_EQ(call<KivCloseHid>(7, kHandle), 0);
  EXPECT_EQ(call<KivDeleteHid>(7, kHandle), 0);
  EXPECT_EQ(getRecord("HidStore", kHandle), "");
}

TEST_F(DevicesTest, SettingsGoToTheScanner) {
  addRecord("ScannerStore", 4497,
            "<Device>CpdScanner</Device><Handle>4497</Handle><Transport>STB1</Transport>");
  EXPECT_EQ(call<KivOpenScanner>(7, 4497u), 0);
  net_.heard(4497);
  call<KivSetJobLongScanner>(7, 4497u, "Scan.Param.Resolution", 300);
  EXPECT_EQ(call<KivSetJobStringScanner>(7, 4497u, "Scan.Param.Resolution", "<1>"), 87);
  // Exactly one message: the number went out as text between tags, and the refused string, which
  // looks like such a tag, was never sent.
  EXPECT_THAT(net_.heard(4497), ElementsAre(testing::HasSubstr("<0>Scan.Param.Resolution</0><1>300</1>")));
  EXPECT_EQ(call<KivCloseScanner>(7, 4497u), 0);
}

}  // namespace
}  // namespace kiv
