// People add ports to a laser product, in the dialogs of its print monitor.

#include <winuser.h>

#include "framework/base/Exception.h"
#include "platform/computer/Desk.h"
#include "tests/kit/LaserStory.h"
#include "ui/ports/resource.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

class AddPort : public LaserStory {
protected:
  AddPort() { switchOn({{20, 'C', 3}, {21, 'D', 1}, {21, 'D', 3}}); }

  /// Opens the dialog, as a program of its own.
  DeskWindow open() {
    program_.emplace(computer().start(std::string("spool port new \"") + kMonitor + "\""));
    return desk_.window("Add Port");
  }
  /// Whether it has ended well.
  bool hasEnded() { return program_->wait() == 0; }
  static std::string address(int last) { return computer().address(last); }
  static DWORD getTimeout() {
    DWORD minutes = 0;
    RegistryKey(kShared + "Ip1\\Settings").getValue("TeojTimeout", minutes);
    return minutes;
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

TEST_F(AddPort, AsksForANameAndAnAddress) {
  DeskWindow dialog = open();
  EXPECT_TRUE(dialog.isChecked(IDC_ONE_ADDRESS));
  EXPECT_TRUE(dialog.hasFocus(IDC_PORT_NAME));
  EXPECT_FALSE(dialog.isChecked(IDC_KEEP_JOBS));
  for (int id : {IDOK, IDC_HAS_TIMEOUT, IDC_MINUTES, IDC_MINUTES_ARROWS, IDC_DEVICES})
    EXPECT_FALSE(dialog.isEnabled(id)) << id;

  dialog.type(IDC_PORT_NAME, "Office7");
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.type(IDC_ADDRESS, address(20) + " ");
  EXPECT_TRUE(dialog.isEnabled(IDOK));
  dialog.click(IDC_KEEP_JOBS);
  EXPECT_TRUE(dialog.isChecked(IDC_HAS_TIMEOUT));
  EXPECT_TRUE(dialog.isEnabled(IDC_MINUTES));
  EXPECT_EQ(dialog.text(IDC_MINUTES), "0");

  dialog.click(IDOK);
  DeskWindow error = desk_.window("Error");
  EXPECT_EQ(error.message(), "Invalid Timeout Value");
  error.click(IDOK);
  EXPECT_TRUE(dialog.hasFocus(IDC_MINUTES));
  dialog.type("5").click(IDOK);
  EXPECT_TRUE(hasEnded());
  EXPECT_THAT(getRecord(6145), AllOf(HasSubstr("<PortType>Usb1</PortType><Portname>Office7</Portname>"),
                                     EndsWith("<Transport>IPv4</Transport><TrueEndOfJob>1</TrueEndOfJob>")));
  EXPECT_EQ(getTimeout(), 5u);

  run("spool printer add Office --port Office7");
  const std::string letter("a letter\r\n\x1B\x00\xFF\f", 14), path = computer().root() / "letter.prn";
  std::ofstream(path, std::ios::binary) << letter;
  EXPECT_THAT(spool("print Office " + path + " --wait"), EndsWith("printed\n")) << servers_->output();
  EXPECT_TRUE(getDocument('C') == letter) << servers_->output();
}

TEST_F(AddPort, AsksWhichPortOfAServerIsMeant) {
  auto begin = [&](const std::string& name) {
    DeskWindow dialog = open();
    dialog.type(IDC_PORT_NAME, name).type(IDC_ADDRESS, address(21)).click(IDOK);
    return desk_.window("Select Port");
  };
  DeskWindow sheet = begin("Lab");
  EXPECT_THAT(sheet.rows(IDC_PORT_TYPE), ElementsAre("Parallel 1", "Usb 1"));
  EXPECT_EQ(sheet.chosen(IDC_PORT_TYPE), "Parallel 1");
  EXPECT_FALSE(sheet.has("Apply"));
  sheet.key("Down").click(IDOK);
  EXPECT_TRUE(hasEnded());
  EXPECT_THAT(getRecord(6145), AllOf(HasSubstr("<PortType>Lpt1</PortType>"), Not(HasSubstr("Portname"))));
  EXPECT_THAT(getRecord(6146), AllOf(HasSubstr("<PortType>Usb1</PortType><Portname>Lab</Portname>"),
                                     EndsWith("<TrueEndOfJob>0</TrueEndOfJob>")));

  begin("Lab2").choose(IDC_PORT_TYPE, "Usb 1").click(IDOK);
  DeskWindow refusal = desk_.window("Port is already defined");
  EXPECT_EQ(refusal.message(), "The print server already has a port defined");
  refusal.click(IDOK);
  EXPECT_TRUE(hasEnded());
  EXPECT_THAT(spool("ports"), AllOf(HasSubstr("Lab "), Not(HasSubstr("Lab2"))));
}

TEST_F(AddPort, TakesAPrintServerFromTheList) {
  addPort("Office7", 20);
  spool("xcv \"XcvMonitor " + std::string(kMonitor) + "\" DiscoverPrintServer <Address>" + address(21) +
        "</Address>");
  DeskWindow dialog = open();
  dialog.type(IDC_PORT_NAME, "Lab").type(IDC_ADDRESS, "nobody").click(IDC_FROM_LIST);
  EXPECT_FALSE(dialog.isEnabled(IDC_ADDRESS));
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  EXPECT_THAT(dialog.rows(IDC_DEVICES), ElementsAre(address(20), address(21)));
  dialog.choose(IDC_DEVICES, address(21));
  EXPECT_TRUE(dialog.isEnabled(IDOK));
  dialog.click(IDOK);
  desk_.window("Select Port").click(IDOK);
  EXPECT_TRUE(hasEnded());
  EXPECT_THAT(getRecord(6146), HasSubstr("<PortType>Lpt1</PortType><Portname>Lab</Portname>"));
}

TEST_F(AddPort, SaysWhatIsWrongAndWhere) {
  addPort("Office7", 20);
  const std::string before = getRecord(6145);
  DeskWindow dialog = open();
  const struct {
    std::string name, address, caption, message;
    int focus;
  } kCases[] = {
      {"-x", address(20), "Error", "Invalid Input", IDC_PORT_NAME},
      {"Hall", "10.0.0.1/24", "Error", "Invalid Input", IDC_ADDRESS},
      {"office7", address(20), "Duplicate Logical Port Name", "Duplicate Logical Port Name. Please Re-enter.",
       IDC_PORT_NAME},
      {"Hall", address(99), "Print Server Not Found", "Failed to locate the printer you specified.",
       IDC_ADDRESS},
      {"Hall", address(20), "Port is already defined", "The print server already has a port defined",
       IDC_ADDRESS},
  };
  for (const auto& c : kCases) {
    dialog.type(IDC_PORT_NAME, c.name).type(IDC_ADDRESS, c.address).click(IDOK);
    DeskWindow refusal = desk_.window(c.caption);
    EXPECT_EQ(refusal.message(), c.message) << c.name;
    refusal.click(IDOK);
    EXPECT_TRUE(dialog.hasFocus(c.focus)) << c.name;
    dialog.type("z");  // in place of all that is selected
    EXPECT_EQ(dialog.text(c.focus), "z") << c.name;
  }

  spooler_->kill();
  dialog.type(IDC_PORT_NAME, "Hall").click(IDOK);
  DeskWindow refusal = desk_.window("Error");
  EXPECT_EQ(refusal.message(), getSystemMessage(RPC_S_CALL_FAILED));
  refusal.click(IDOK);
  dialog.click(IDCANCEL);
  EXPECT_TRUE(hasEnded());
  EXPECT_EQ(getRecord(6145), before);
  EXPECT_EQ(getRecord(6146), "");
}

}  // namespace
}  // namespace kiv
