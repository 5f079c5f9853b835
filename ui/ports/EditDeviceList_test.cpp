// People keep the list of print servers of a laser product.

#include <winsplp.h>
#include <winuser.h>

#include <algorithm>

#include "platform/computer/Desk.h"
#include "platform/computer/Nonsense.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/LaserStory.h"
#include "tests/kit/keepPicture.h"
#include "ui/ports/resource.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class EditDeviceList : public LaserStory {
protected:
  EditDeviceList() {
    switchOn({{20, 'C', 3}, {21, 'D', 1}, {21, 'D', 3}});
    RegistryKey(kProduct + "Logger", true).setValue("All", DWORD{255});
    program_.emplace(computer().start(std::string("spool port new \"") + kMonitor + "\""));
    desk_.window("Add Port").click(IDC_FROM_LIST);
  }

  DeskWindow addPortDialog() { return desk_.window("Add Port"); }
  DeskWindow edit() {
    addPortDialog().click(IDC_EDIT_LIST);
    return desk_.window("Edit Device List");
  }
  /// There "OK" goes by its text: a part of an address has its number, too.
  DeskWindow askWhere(DeskWindow editor) {
    editor.click(IDC_DISCOVER);
    return desk_.window("Discover Devices");
  }
  void discover(const DeskWindow& editor, const std::string& host) {
    askWhere(editor).type(IDC_HOST, host).click(IDC_ADD).click("OK");
    waitForRow(editor, host);
  }
  /// The wait for it may not have begun yet, so its end alone tells nothing.
  void waitForRow(const DeskWindow& editor, const std::string& host) {
    desk_.until([&] {
      const auto rows = editor.rows(IDC_DEVICES);
      return std::ranges::find(rows, host) != rows.end() && !desk_.has("Discovery in Progress");
    });
  }
  void typeSubnet(DeskWindow& question, const std::string& address, const std::string& mask) {
    question.type(IDC_SUBNET, address).type(IDC_MASK, mask).click(IDC_ADD);
  }
  static std::string address(int last) { return computer().address(last); }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

TEST_F(EditDeviceList, FindsPrintServersWhereThePersonSays) {
  DeskWindow editor = edit();
  for (int id : {IDC_EXPORT, IDC_REMOVE, IDC_SELECT_ALL}) EXPECT_FALSE(editor.isEnabled(id)) << id;
  DeskWindow question = askWhere(editor);
  auto refuse = [&](const char* message) {
    DeskWindow error = desk_.window("Error");
    EXPECT_EQ(error.message(), message);
    error.click(IDOK);
  };
  question.type(IDC_HOST, "pr!nter").click(IDC_ADD);
  refuse("Invalid IP Address/Hostname");
  EXPECT_FALSE(question.isEnabled("OK"));
  question.type(address(20) + " ").click(IDC_ADD).click(IDC_ADD);
  refuse("Item Already Added");
  question.click(IDC_WHOLE_SUBNET);
  typeSubnet(question, address(0), "255.0.0.0");
  refuse("Invalid Subnet Address or Mask");
  typeSubnet(question, address(0), "255.255.255.0");
  EXPECT_THAT(question.rows(IDC_TARGETS), ElementsAre(address(20) + " | ", address(0) + " | 255.255.255.0"));
  question.click("OK");
  waitForRow(editor, address(21));

  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(20), address(21)));
  EXPECT_THAT(addPortDialog().rows(IDC_DEVICES), ElementsAre(address(20), address(21)));
  const std::string method = "<DiscoveryMethod>9200UnicastDiscoverer</DiscoveryMethod>",
                    log = computer().read("C:\\qm__.log");
  auto hosts = log.find("discover <Address>" + address(20) + "</Address>" + method +
                        "<ResolveAddresses>0</ResolveAddresses>"),
       subnets = log.find("discover " + method + "<ResolveAddresses>0</ResolveAddresses><Subnets>" +
                          address(0) + ":255.255.255.0</Subnets>");
  EXPECT_LT(hosts, subnets);
  EXPECT_LT(subnets, log.size());
}

TEST_F(EditDeviceList, GoesOnAtOnceWhenASearchIsCancelled) {
  DeskWindow editor = edit();
  DeskWindow question = askWhere(editor);
  question.click(IDC_WHOLE_SUBNET);
  // A second for each: far longer than anything here takes on a busy machine.
  for (int i = 1; i <= 30; ++i) typeSubnet(question, "127.9." + std::to_string(i) + ".0", "255.255.255.0");
  question.click("OK");
  DeskWindow wait = desk_.window("Discovery in Progress");
  auto isSearching = [] {
    return computer().read("C:\\qm__.log").find("discover <DiscoveryMethod>9200") != std::string::npos;
  };
  desk_.until(isSearching);
  auto begin = std::chrono::steady_clock::now();
  wait.key("Escape");
  desk_.until([&] { return wait.isGone(); });
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(10));
  discover(editor, address(20));
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(20)));
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(25))
      << "it waits for the first search";
  editor.click(IDCANCEL);
  addPortDialog().click(IDCANCEL);
  EXPECT_EQ(program_->wait(), 0u);
}

/// As the system's own dialogs call it.
TEST_PROGRAM(print_folder) {
  HMODULE library = LoadLibraryA("qm__ruzi.dll");
  HWND window = CreateWindowExA(0, "STATIC", "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  auto add = reinterpret_cast<decltype(MONITORUI::pfnAddPortUI)>(GetProcAddress(library, "addPortUi"));
  if (!add(nullptr, window, u"Quenlor L200 Port", nullptr)) return 1;
  FreeLibrary(library);
  puts(GetModuleHandleA("qm__ruzi.dll") ? "searches" : "has found");
  while (GetModuleHandleA("qm__ruzi.dll")) Sleep(20);
  puts("is free");
  return 0;
}

TEST_F(EditDeviceList, LetsItsCallerFreeTheLibraryUnderASearch) {
  addPortDialog().click(IDCANCEL);
  program_.emplace(computer().start("print_folder"));
  addPortDialog().click(IDC_FROM_LIST);
  DeskWindow editor = edit(), question = askWhere(editor);
  question.click(IDC_WHOLE_SUBNET);
  for (const char* subnet : {"127.9.1.0", "127.9.2.0", "127.9.3.0"})
    typeSubnet(question, subnet, "255.255.255.0");
  question.click("OK");
  DeskWindow wait = desk_.window("Discovery in Progress");
  wait.click(IDCANCEL);
  desk_.until([&] { return wait.isGone(); });
  editor.click(IDCANCEL);
  addPortDialog().click(IDCANCEL);
  EXPECT_EQ(program_->wait(), 0u);
  EXPECT_EQ(program_->output(), "searches\nis free\n");
}

TEST_F(EditDeviceList, RemovesPrintersThatHaveNoPort) {
  DeskWindow editor = edit();
  discover(editor, address(20));
  discover(editor, address(21));
  editor.choose(IDC_DEVICES, address(20)).click(IDC_REMOVE);
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(21)));
  discover(editor, address(20));
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(20), address(21)));
  editor.click(IDOK);
  EXPECT_THAT(addPortDialog().rows(IDC_DEVICES), ElementsAre(address(20), address(21)))
      << "it was found again";

  addPort("Lab", 20);
  editor = edit();
  editor.click(IDC_SELECT_ALL).click(IDC_REMOVE);
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre());
  EXPECT_TRUE(editor.hasFocus(IDOK));
  editor.click(IDOK);
  DeskWindow error = desk_.window("Error");
  EXPECT_THAT(error.message(), HasSubstr("has a port assigned and can not be removed"));
  error.click(IDOK);
  EXPECT_THAT(addPortDialog().rows(IDC_DEVICES), ElementsAre(address(20)));
  EXPECT_THAT(getRecord(6145), HasSubstr("<Portname>Lab</Portname>"));
  EXPECT_EQ(getRecord(6146), "");
  EXPECT_EQ(getRecord(6147), "");
  EXPECT_THAT(computer().read("C:\\qm__.log"), AllOf(HasSubstr(" IP Address/Hostname: " + address(20)),
                                                     HasSubstr(" Associated Portname: Lab")));
}

TEST_F(EditDeviceList, TakesPrintServersToOtherComputersInAFile) {
  addPort("Office7", 20);
  DeskWindow editor = edit();
  discover(editor, address(21));
  auto choose = [&](int button, const std::string& title, const std::string& file) {
    constexpr int kName = 103;
    editor.click(button);
    desk_.window(title).type(kName, file).key("Enter");
  };
  auto record = [](int last, const std::string& hardware, const std::string& type, const std::string& port,
                   int keepsJobs) {
    return "<Address>" + address(last) + "</Address><MacAddress>0200001A2B" + hardware +
           "</MacAddress><PortType>" + type + "</PortType><Portname>" + port + "</Portname><TrueEndOfJob>" +
           std::to_string(keepsJobs) + "</TrueEndOfJob>";
  };

  choose(IDC_EXPORT, "Export To", "C:\\a");
  desk_.until([&] { return editor.isEnabled(IDOK); });
  EXPECT_EQ(computer().read("C:\\a.lst"), record(20, "3C", "Usb1", "Office7", 1) + "\r\n" +
                                              record(21, "3D", "Lpt1", "", 0) + "\r\n" +
                                              record(21, "3D", "Usb1", "", 0) + "\r\n");
  editor.choose(IDC_DEVICES, address(21)).click(IDC_REMOVE);
  choose(IDC_EXPORT, "Export To", "C:\\c");
  desk_.until([&] { return editor.isEnabled(IDOK); });
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(20))) << "what was removed is back";
  choose(IDC_EXPORT, "Export To", "C:\\nowhere\\a.lst");
  desk_.window("Export To").key("Enter");  // there is no such folder
  desk_.window("Export To").click(IDCANCEL);
  std::filesystem::create_symlink("/dev/full", computer().file("C:\\full.lst"));
  choose(IDC_EXPORT, "Export To", "C:\\full");
  DeskWindow error = desk_.window("Error");
  EXPECT_EQ(error.message(), "Cannot create File") << "the disk is full";
  error.click(IDOK);

  std::ofstream(computer().file("C:\\b.lst"))
      << record(40, "40", "Usb2", "Office7", 1) << " " << record(21, "3D", "Lpt1", "Room 12", 1) << "\n"
      << "<Address>" << address(41) << "</Address>\n<PortType>Lpt1 \n"
      << record(20, "3C", "Usb1", "Other", 0) << "\n"
      << record(42, "42", "Lpt1", std::string(1023, 'x'), 0) << "\n"
      << "<Address>" << address(43) << ":Lpt1;" << address(44) << "</Address><PortType>Lpt1</PortType>\n"
      << record(21, "3D", "Usb1", std::string(90, 'y'), 0);
  choose(IDC_IMPORT, "Select Import File", "C:\\b.lst");
  desk_.until([&] { return editor.isEnabled(IDOK); });
  EXPECT_THAT(editor.rows(IDC_DEVICES), ElementsAre(address(20), address(21), address(40)));
  EXPECT_THAT(addPortDialog().rows(IDC_DEVICES), ElementsAre(address(20), address(21), address(40)));
  EXPECT_THAT(getRecord(6146),
              AllOf(HasSubstr("<Portname>Room 12</Portname>"), HasSubstr("<TrueEndOfJob>1</TrueEndOfJob>")));
  EXPECT_THAT(getRecord(6147), HasSubstr("<Portname>" + std::string(79, 'y') + "</Portname>"));
  EXPECT_THAT(getRecord(6148), AllOf(HasSubstr("<MacAddress>0200001A2B40</MacAddress>"),
                                     HasSubstr("<Portname>Office7_1</Portname>"),
                                     HasSubstr("<TrueEndOfJob>1</TrueEndOfJob>")));
  EXPECT_EQ(getRecord(6149), "");
  EXPECT_THAT(spool("ports"), AllOf(HasSubstr("Office7 "), HasSubstr("Office7_1 "), HasSubstr("Room 12 "),
                                    Not(HasSubstr("Other"))));
}

/// Nobody knows then which names are free.
TEST_F(EditDeviceList, GivesNoPortNamesWithoutTheSpooler) {
  DeskWindow editor = edit();
  std::ofstream(computer().file("C:\\a.lst"))
      << "<Address>" << address(40) << "</Address><PortType>Usb1</PortType><Portname>Office</Portname>\n"
      << "<Address>" << address(41) << "</Address><PortType>Usb1</PortType><Portname>Office</Portname>\n";
  editor.click(IDC_IMPORT);
  DeskWindow question = desk_.window("Select Import File");
  spooler_->kill();
  constexpr int kName = 103;
  question.type(kName, "C:\\a.lst").key("Enter");
  DeskWindow error = desk_.window("Error");
  EXPECT_THAT(error.message(), testing::StartsWith("The print service does not answer"));
  keepPicture(error, "ports-import-without-spooler");
  error.click(IDOK);
  EXPECT_THAT(getRecord(6145), Not(HasSubstr("Portname")));
  EXPECT_THAT(getRecord(6146), Not(HasSubstr("Portname")));
}

/// A child plays with the keyboard, while programs behind the dialogs die.
TEST_F(EditDeviceList, EndsInOrderWhateverHappens) {
  const char* const kKeys[] = {"Tab",   "Tab",   "Enter", "Space", "Down", "Alt+D", "Alt+I", "Alt+E",
                               "Alt+A", "Alt+R", "Alt+S", "1",     "2",    ".",     "Escape"};
  auto kill = [](const std::string& name) {
    for (const auto& [process, program] : computer().getProcesses())
      if (program.find(name) != std::string::npos) computer().kill(process);
  };
  auto press = [&](const char* key) {
    try {
      desk_.window().key(key);
    } catch (const platform::Desk::Missing&) {  // it has closed just now
    }
  };
  const int rounds = getenv("TEST_LONG") ? 500 : 5;

  for (int round = 0; round < rounds; ++round) {
    if (round > 0) {
      program_.emplace(computer().start(std::string("spool port new \"") + kMonitor + "\""));
      addPortDialog().click(IDC_FROM_LIST);
    }
    edit();
    const uint32_t keys = 20 + platform::dice(20), death = platform::dice(2 * keys);
    for (uint32_t i = 0; i < keys && desk_.has("Add Port"); ++i) {
      if (i == death) kill(platform::dice(2) ? "duze" : "spoolsv");
      press(kKeys[platform::dice(std::size(kKeys))]);
    }
    for (DWORD end = GetTickCount() + 30'000; desk_.has("Add Port");) {
      ASSERT_LT(GetTickCount(), end) << "round " << round << "\n" << desk_.list();
      press("Escape");
    }
    ASSERT_LE(program_->wait(), 1u) << "round " << round << ": " << program_->output();
    if (!spooler_->isRunning()) startSpooler();
  }
}

}  // namespace
}  // namespace kiv
