#pragma once
#include <wingdi.h>

#include "platform/computer/Desk.h"
#include "platform/devices/functions/PrintedPage.h"
#include "tests/kit/PrintStory.h"

namespace kiv {

/// The printer Office has its model's driver, in an American office whose computer has 64 MB to spare.
class DriverStory : public PrintStory {
protected:
  static constexpr char kModel[] = "Vorn X100 Series";
  /// sha256() of what the printer gets for the two pages of drawsTwoPages, however they came there.
  static constexpr char kPages[] = "b787c8ef01fb6dd1a9da717d3af105b5bd2690d6e1b823a21febfd417d2f0855";

  DriverStory() {
    installProduct({"driver", "office"});
    setMemory("67108864");
    RegistryKey user("Control Panel\\International", true, HKEY_CURRENT_USER);
    user.setValue("iCountry", std::string("1"));
    user.setValue("Locale", std::string("00000409"));
    run("spool printer delete Office");
    run("spool driver add \"" + std::string(kModel) + "\" vr__dr5c.dll vr__ui5c.dll");
    run("spool printer add Office --port USB001 --monitor \"" + std::string(kMonitor) + "\" --driver \"" +
        kModel + '"');
  }

  /// For the programs that start from now on.
  static void setMemory(const std::string& bytes) { computer().set("memory", bytes); }

  /// Runs a program that draws, and answers what it said.
  static std::string draw(const std::string& program) {
    platform::Program drawing = computer().start(program);
    EXPECT_EQ(drawing.wait(), 0u) << program << drawing.output();
    return drawing.output();
  }
  /// For documents to come, in the printing preferences. The printer can say what lies in its tray. Who wants the
  /// task menu opens it.
  template <class Clicks>
  static void choose(Clicks clicks) {
    const std::string printer = "Software\\VornInkJet\\IJPrtSettings\\OFN1";
    RegistryKey(printer).setValue("PortType", 3);
    RegistryKey(printer + "\\GUI\\WANTTOMENU", true).setValue("Show On Startup", DWORD{0});
    platform::Desk desk;
    platform::Program program = computer().start("spool preferences Office");
    platform::DeskWindow preferences = desk.window("Office");
    clicks(desk, preferences);
    EXPECT_EQ(program.wait(), 0u);
    EXPECT_EQ(program.output(), "saved\n");
  }

  /// Draws, and waits until it is on paper. Answers what the printer has received.
  std::string print(const std::string& program) {
    const size_t before = getDocuments().size();
    draw(program);
    waitForEnd(++jobs_);
    return getDocument(before + 1);
  }
  /// For documents that wait for the printer: the spooler looks for it every 10 seconds.
  void plugInAtLast() {
    plugIn();
    computer().jumpClock(std::chrono::seconds(10));
  }

  /// "printed", "cancelled" or "error".
  std::string waitForEnd(int job) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(4);
    while (std::chrono::steady_clock::now() < end) {
      const std::string state = stateOf(job);
      for (const char* last : {"printed", "cancelled", "error"})
        if (state.starts_with(last)) return last;
      Sleep(100);
    }
    ADD_FAILURE() << spool("jobs") << (device_ ? device_->output() : "");
    return "";
  }
  /// What the queue says of it, behind its names and size.
  static std::string stateOf(int job) {
    constexpr size_t kState = 73;
    std::istringstream jobs(spool("jobs"));
    for (std::string line; std::getline(jobs, line);)
      if (line.starts_with(std::to_string(job) + ' ') && line.size() > kState) return line.substr(kState);
    return "";
  }

  /// What the spooler keeps of a document that is not printed yet.
  static std::string getSpooled(int job = 1) {
    const std::string digits = std::to_string(job);
    std::ifstream data(
        computer().root() / "spool" / (std::string(10 - digits.size(), '0') + digits + ".data"),
        std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(data), {});
  }

  /// Once it is in the printer's tray.
  static platform::PrintedPage getPage(int number, int document = 1) {
    const auto file = getPicture(number, document);
    for (int look = 0; look < 600; ++look, Sleep(50))
      if (auto page = platform::PrintedPage::read(file)) return std::move(*page);
    throw std::runtime_error("there is no page " + std::to_string(number));
  }
  static std::filesystem::path getPicture(int number, int document = 1) {
    return computer().file("C:\\allinone\\AB12\\document-" + std::to_string(document) + "-page-" +
                           std::to_string(number) + ".png");
  }

  int jobs_ = 0;
};

}  // namespace kiv
