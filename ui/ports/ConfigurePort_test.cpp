// People look at the ports of a laser product, and change them.

#include <winuser.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/LaserStory.h"
#include "ui/ports/resource.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAre;
using testing::EndsWith;

TEST_PROGRAM(iexplore) {
  std::ofstream(platform::Computer::own().file("C:\\web.txt")) << words[1];
  return 0;
}

class ConfigurePort : public LaserStory {
protected:
  ConfigurePort() {
    switchOn({{20, 'C', 3}});
    addPort("Office7", 20);
  }

  DeskWindow open() {
    program_.emplace(computer().start("spool port configure Office7"));
    DeskWindow dialog = desk_.window("Office7 Properties");
    waitForStatus(dialog, "Active");
    return dialog;
  }
  void waitForStatus(const DeskWindow& dialog, const std::string& status) {
    desk_.until([&] {
      auto rows = dialog.rows(IDC_PROPERTIES);
      return !rows.empty() && rows.back() == "Communication Status | " + status;
    });
  }
  void accept(DeskWindow& dialog) {
    dialog.click(IDOK);
    EXPECT_EQ(program_->wait(), 0u);
  }

  static void setTimeout(DWORD minutes) {
    RegistryKey(kShared + "Ip1\\Settings", true).setValue("TeojTimeout", minutes);
  }
  static DWORD getTimeout() {
    DWORD minutes = 0;
    RegistryKey(kShared + "Ip1\\Settings").getValue("TeojTimeout", minutes);
    return minutes;
  }
  static std::string getKeepsJobs() {
    std::string record = getRecord(6145);
    return record.substr(record.find("<TrueEndOfJob>"));
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

TEST_F(ConfigurePort, ShowsThePrintServerAndWhetherItAnswers) {
  DeskWindow dialog = open();
  EXPECT_THAT(dialog.rows(IDC_PROPERTIES),
              ElementsAre("Port Name | Office7", "IP Address/Hostname | " + computer().address(20),
                          "Print Server Model | Simulated print server", "Print Server Port | IPv4",
                          "MAC Address | 0200001A2B3C", "Communication Status | Active"));

  servers_->order("1: off");
  dialog.click(IDC_REFRESH);
  EXPECT_THAT(dialog.rows(IDC_PROPERTIES).back(), EndsWith("Retrieving Status..."));
  dialog.key("Escape").close();
  EXPECT_FALSE(dialog.isGone()) << "it ends under its worker";
  waitForStatus(dialog, "Inactive");

  platform::TestProgram::install("C:\\Program Files\\Internet Explorer\\iexplore.exe");
  dialog.click(IDC_SERVER_PAGE);
  desk_.until([&] { return computer().read("C:\\web.txt") == "http://" + computer().address(20); });
  dialog.key("Escape");
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(ConfigurePort, KeepsItsJobsForAsLongAsThePersonSays) {
  setTimeout(5);
  DeskWindow dialog = open();
  EXPECT_TRUE(dialog.isChecked(IDC_KEEP_JOBS));
  EXPECT_TRUE(dialog.isChecked(IDC_HAS_TIMEOUT));
  EXPECT_EQ(dialog.text(IDC_MINUTES), "5");
  dialog.click(IDC_HAS_TIMEOUT);
  accept(dialog);
  EXPECT_EQ(getTimeout(), 0xFFFFFFFF);
  EXPECT_EQ(getKeepsJobs(), "<TrueEndOfJob>1</TrueEndOfJob>");

  dialog = open();
  EXPECT_EQ(dialog.text(IDC_MINUTES), "");
  dialog.click(IDC_KEEP_JOBS);
  accept(dialog);
  EXPECT_EQ(getKeepsJobs(), "<TrueEndOfJob>0</TrueEndOfJob>");

  dialog = open();
  auto wait30 = [&] { dialog.click(IDC_KEEP_JOBS).click(IDC_HAS_TIMEOUT).type(IDC_MINUTES, "30"); };
  wait30();
  dialog.click(IDC_REFRESH);
  waitForStatus(dialog, "Active");
  for (int id : {IDC_KEEP_JOBS, IDC_HAS_TIMEOUT}) EXPECT_FALSE(dialog.isChecked(id)) << id;
  for (int id : {IDC_HAS_TIMEOUT, IDC_MINUTES}) EXPECT_FALSE(dialog.isEnabled(id)) << id;
  wait30();
  accept(dialog);
  EXPECT_EQ(getTimeout(), 30u);
  EXPECT_EQ(getKeepsJobs(), "<TrueEndOfJob>1</TrueEndOfJob>");
}

TEST_F(ConfigurePort, ChangesNothingWhenItCannotChangeAll) {
  DeskWindow dialog = open();
  EXPECT_EQ(dialog.text(IDC_MINUTES), "0");
  dialog.click(IDOK);
  desk_.window("Error").click(IDOK);
  EXPECT_TRUE(dialog.hasFocus(IDC_MINUTES));

  EXPECT_EQ(spool("port delete Office7"), "");
  dialog.type("7").click(IDC_KEEP_JOBS).click(IDOK);
  desk_.window("Error").click(IDOK);
  dialog.click(IDCANCEL);
  EXPECT_EQ(program_->wait(), 0u);
}

}  // namespace
}  // namespace kiv
