// What the GUI is shown and may ask for, and what the installer learns of it.

#include "platform/computer/RegistryFault.h"
#include "tools/VR__cfg/ConfigStory.h"

namespace kiv {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Every byte has its space in front: zeros(2) gives " 00 00".
std::string zeros(int count) {
  std::string text;
  while (count-- > 0) text += " 00";
  return text;
}

class Printers : public ConfigStory {
protected:
  // One printer is on before a test begins; the tests know it by the handle 18433.
  Printers() { switchOn({}); }

  static std::string stored(const char* handle = "18433") {
    return getText(kShared + "PrinterStore", handle);
  }
  static std::string search() { return getText(kShared + "Vud3\\Settings", "Search"); }
  static void setSearch(const std::string& subnets) {
    RegistryKey(kShared + "Vud3\\Settings", true)
        .setValue("Search", "<LocalSubnet>0</LocalSubnet><RemoteSubnets>" + subnets + "</RemoteSubnets>");
  }
};

TEST_F(Printers, NewOnesReachTheInstaller) {
  log("CfgUtil", 8);
  // Under a clock that can be set, no wait rests for longer than 5 ms.
  std::filesystem::remove(computer().root() / "run/clock");
  EXPECT_THAT(start("/install /n C:\\HAND.INI"), ElementsAre("CUInit null 0 null 0 1", "CUUpdateStatus 1",
                                                             "CURefresh array 1 null 0", "CUUpdateStatus 0"));
  // The zeros fill the texts up to the size of their fields: 18 and 14 bytes make 32, 12 and 4
  // make 16, 8 and 24 make 32, 12 and 20 make 32. Three numbers of four bytes follow.
  EXPECT_THAT(records_,
              ElementsAre("44 65 6D 6F 5F 31 30 30 5F 31 41 32 42 33 43 5F 50 31" + zeros(14) +
                          " 31 39 32 2E 31 36 38 2E 31 2E 35 30" + zeros(4) + " 44 65 6D 6F 5F 31 30 30" +
                          zeros(24) + " 30 32 30 30 30 30 31 61 32 62 33 63" + zeros(20) +
                          " 01 48 00 00 01 00 00 00 01 00 00 00"));
  switchOnThreeMore();
  // Four printers are on now, but one is of another model, so the array has three.
  EXPECT_THAT(perform("refresh"),
              ElementsAre("CUUpdateStatus 1", "CUUpdateStatus 0", "CURefresh array 3 null 0", "refresh = 1"));
  // The last number is isConfigured. Zero means that this printer has no port either, so the
  // installer's file below gets a line for the second printer alone.
  EXPECT_THAT(records_.at(2), EndsWith("03 48 00 00 01 00 00 00 00 00 00 00"));

  // Far less than a thread that asks again and again would take, and enough for slow machines and sanitizers.
  const auto before = utility_->processorTime();
  Sleep(5000);
  EXPECT_LT(utility_->processorTime() - before, std::chrono::milliseconds(500));
  // 170 is ERROR_BUSY: the first copy still holds the named event that main.cpp creates.
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 170u);

  EXPECT_THAT(perform("close"), ElementsAre("CUTerminate", "close = 1"));
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_EQ(readFile("C:\\hand.ini"), "[PORTS]\r\nPort0=Demo_100_1A2B3D_P1\r\n");
  // One discovery belongs to the start and one to the refresh; the second copy has left before it
  // could search.
  EXPECT_THAT(readLog(),
              AllOf(Contains("Zez discovery").Times(2), Contains("ConfigUtility already running.  Exiting"),
                    Contains("This device is vidPid=12ab0001 but looking for vidPid=12ab3456, skipping")));
}

TEST_F(Printers, OfAllModelsAreShownUnlessTheyCannotBeRead) {
  RegistryKey(kProduct + "Runtime").setValue("DefaultModelName", std::string(31, 'm') + "more");
  // This one can be read in full, though its model is unknown and its port is empty, so it must be
  // listed.
  switchOn({18434, 3232235827, "0200001A2B3D", "", 1});
  // Seven bytes, where add() has room for the six of a MAC address.
  switchOn({18435, 3232235828, "0200001A2B3E00", "Demo_P1"});
  // With its final zero this needs 261 bytes, and the buffer in add() has MAX_PATH, which is 260.
  switchOn({18436, 3232235829, "0200001A2B3F", std::string(260, 'p')});
  // An entry with no properties beyond handle and transport, so reading the first number already
  // fails.
  addLine("C:\\vud3.txt", "<Device>CpdPrinter</Device><Handle>18437</Handle><Transport>VUD3</Transport>");
  EXPECT_THAT(start(), Contains("CUInit null 0 null 0 0"));
  // The three failures leave no gap and do not end the enumeration, as each has its own line in
  // the log. The test stops here if the count is wrong, because the next lines index the records.
  ASSERT_THAT(handles(), ElementsAre(18433, 18434));
  EXPECT_EQ(getField(record(0).modelName), std::string(31, 'm'));
  EXPECT_THAT(records_[1], EndsWith("02 48 00 00 00 00 00 00 01 00 00 00"))
      << "no model, no port, but its network";
  EXPECT_THAT(readLog(), AllOf(Contains("enumCallback::getByteArrayPrinter() error=122"),
                               Contains("enumCallback::getStringPrinter() error=122"),
                               Contains(StartsWith("enumCallback::getLongPrinter() error="))));
  EXPECT_EQ(end(), 0u);
}

TEST_F(Printers, GetAnAddress) {
  start();
  std::string record = stored();
  // Among these, 300 is too large for a byte, and 65540 is 65536 + 4, which would pass for 4 if it
  // were cut to 16 bits.
  for (const char* typed : {"10.0.0.300", "0.0.0.0", "1.2.3", "255.255.255.255", "1.2.3.4.5", "1.2.3.4x",
                            "1.-2.3.4", "1..3.4", "1.2.3.65540"})
    EXPECT_THAT(perform(std::string("address 18433 ") + typed), ElementsAre(EndsWith(" = 2")));
  // The transport has logged no visit, so the answer 2 was given before the printer was asked.
  EXPECT_FALSE(exists("C:\\vud3.log"));

  for (auto [result, answer] :
       {std::pair("1232", "1"), {"487", "2"}, {"1227", "2"}, {"1241", "2"}, {"170", "4"}, {"5", "0"}}) {
    // The line makes one visit fail with this code. It does not outlast that visit, as the try
    // after the loop succeeds without a line of its own.
    addLine("C:\\vud3.rc", result);
    EXPECT_EQ(answerTo("address 18433 192.168.1.60"), answer) << result;
    // After a failure the store must still have the old address.
    EXPECT_EQ(stored(), record) << result;
  }
  EXPECT_THAT(perform("address 18433 192.168.1.60"),
              ElementsAre("CUUpdateStatus 1", "CUUpdateStatus 0", EndsWith(" = 1")));
  record.replace(record.find("3232235826"), 10, "3232235836");
  EXPECT_EQ(stored(), record);
  // Six failed visits and the one that succeeded, all with the new address in the record.
  EXPECT_EQ(readLines("C:\\vud3.log"), Lines(7, "visit " + record));
  EXPECT_EQ(end(), 0u);
}

TEST_F(Printers, AreSearchedInRemoteSubnetsWithTheBestMaskKnown) {
  computer().set("interface", "127.7.0.1/255.255.255.0");
  // This network is reached through the interface above, so its addresses get that interface's
  // mask instead of the one of their class.
  computer().add("route", "11.0.0.0/255.0.0.0 127.7.0.1");
  start();
  EXPECT_THAT(perform("subnets 192.168.5.7 172.16.3.4 127.7.0.9"), ElementsAre(EndsWith(" = 1")));
  // The first two masks are those of the classes C and B. The third is the interface's, as class A
  // would give 255.0.0.0.
  EXPECT_EQ(search(),
            "<LocalSubnet>1</LocalSubnet><RemoteSubnets>192.168.5.7:255.255.255.0;172.16.3.4:255.255.0.0;"
            "127.7.0.9:255.255.255.0;</RemoteSubnets>");
  perform("refresh");
  // The GUI gets the addresses back without their masks.
  EXPECT_THAT(subnets_, ElementsAre("192.168.5.7", "172.16.3.4", "127.7.0.9"));
  perform("subnets 10.1.2.3 11.1.2.3 224.0.0.1 <Ranges>");
  EXPECT_THAT(search(),
              HasSubstr(">10.1.2.3:255.0.0.0;11.1.2.3:255.255.255.0;224.0.0.1:0.0.0.0;_Ranges>:0.0.0.0;<"));
  perform("subnets");
  EXPECT_EQ(search(), "<LocalSubnet>1</LocalSubnet><RemoteSubnets></RemoteSubnets>");
  EXPECT_EQ(end(), 0u);
}

TEST_F(Printers, AreShownWhateverSubnetsAnybodyHasSaved) {
  Lines expected = {"192.168.100.200", "10.0.0.1"};
  // The first address has 15 characters and just fits; the second has 16 and is left out, like the
  // 5000 digits. An address without a mask is taken.
  std::string saved =
      "192.168.100.200:255.0.0.0;192.168.100.2000:255.0.0.0;10.0.0.1;" + std::string(5000, '7') + ":0;";
  for (int i = 100; i < 160; ++i)
    saved += expected.emplace_back("172.16." + std::to_string(i) + ".1") + ":255.255.0.0;";
  // The last entry has no semicolon behind it, so listRemoteSubnets() does not see it: 62
  // addresses are expected, not 63.
  setSearch(saved + "10.9.9.9:255.0.0.0");
  start();
  EXPECT_EQ(subnets_, expected);
  EXPECT_EQ(end(), 0u);
}

TEST_F(Printers, KeepTheirWholePortNames) {
  const std::string stem = "Vorn_Photo_AIO_Printer_580_1A2B3";
  switchOn({18434, 3232235827, "0200001A2B3D", stem + "D_P1"});
  start("/n C:\\hand.ini");
  // The whole name has 36 characters, of which the field shows the last 31.
  EXPECT_EQ(getField(record(1).portName), "Photo_AIO_Printer_580_1A2B3D_P1");
  switchOn({18435, 3232235828, "0200001A2B3E", stem + "E_P1"});
  // Its last 31 characters are the same as those of 18434, which makes the shown name of both
  // ambiguous.
  switchOn({18436, 3232235829, "0200001A2B3F", "Big_" + stem + "D_P1"});
  perform("refresh");
  EXPECT_EQ(end("install 18435"), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), stem + "E_P1");
  // 18434 is missing here because its port was already listed at the start.
  EXPECT_THAT(readLines("C:\\hand.ini"),
              ElementsAre("[PORTS]", "Port0=" + stem + "E_P1", "Port1=Big_" + stem + "D_P1"));

  // Now both printers with the same end are listed, so getWholePortName() finds two candidates and
  // answers the shown name unchanged.
  start();
  EXPECT_EQ(end("install 18434"), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "Photo_AIO_Printer_580_1A2B3D_P1") << "two end so";
}

TEST_F(Printers, AddNothingButTheirPortsToTheInstallersFile) {
  addLine("C:\\hand.ini", "[Setup]\r\nRun=setup.exe");
  start("/n C:\\hand.ini");
  // Written as it is, this port name would add a second [Setup] section with a command of its own.
  RegistryKey(kShared + "PrinterStore")
      .setValue("18434", NetworkPrinter{18434, 1, "0200001A2B3D", "x\r\n[Setup]\r\nRun=evil.exe"}.text());
  switchOn({18435, 2, "0200001A2B3E", "tab\tbed"});
  switchOn({18436, 3, "0200001A2B3F", ""});
  // The letter lies above 0x7F and is no control character, so this is the one port that may be
  // written, and it gets the number 0.
  switchOn({18437, 4, "0200001A2B40", "B\xFCro"});
  perform("refresh");
  // The GUI still shows all five; the names are sifted only for the installer's file.
  EXPECT_EQ(handles().size(), 5u);
  EXPECT_EQ(end(), 0u);
  EXPECT_THAT(readLines("C:\\hand.ini"), ElementsAre("[Setup]", "Run=setup.exe", "[PORTS]", "Port0=B\xFCro"));
}

TEST_F(Printers, AreWrittenNowhereWithoutAFileName) {
  auto listFiles = [] {
    std::set<std::filesystem::path> files;
    for (auto& file : std::filesystem::recursive_directory_iterator(computer().file("C:\\")))
      files.insert(file);
    // The two logs change in every run and would hide what the comparison looks for.
    files.erase(computer().file("C:\\cu.txt"));
    files.erase(computer().file("C:\\vr__.log"));
    return files;
  };
  start("/n");
  const auto before = listFiles();
  switchOnThreeMore();
  perform("refresh");
  EXPECT_EQ(end(), 0u);
  EXPECT_EQ(listFiles(), before);
  EXPECT_THAT(readLog(), Not(Contains(StartsWith("Unable"))));
}

TEST_F(Printers, AreMissedByAnInstallerWhoseFileCannotBeWritten) {
  start("/n C:\\nowhere\\hand.ini");
  switchOn({18434, 3232235827, "0200001A2B3D", "New"});
  perform("refresh");
  // The directory is missing, and the utility passes that failure on as its exit code.
  EXPECT_EQ(end(), ERROR_PATH_NOT_FOUND);
}

TEST_F(Printers, AChoiceThatIsLostIsTheExitCode) {
  // While this object lives, the chosen port cannot be stored in the registry.
  const platform::RegistryFault fault("InstallToPort");
  start("/n C:\\hand.ini");
  switchOn({18434, 3232235827, "0200001A2B3D", "New"});
  perform("refresh");
  // The GUI hears of success nevertheless; the failure shows up in the exit code, 1016, and the
  // ports are still written.
  EXPECT_THAT(perform("install 18433"), ElementsAre("CUTerminate", "install 18433 = 1"));
  EXPECT_EQ(utility_->wait(), 1016u);
  EXPECT_THAT(readLines("C:\\hand.ini"), Contains("Port0=New"));
}

}  // namespace
}  // namespace kiv
