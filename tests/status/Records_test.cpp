// What the status program knows of a printer. Without the library that has the windows it prints that.

#include "tests/status/StatusStory.h"

namespace kiv {
namespace {

class PrintedStatus : public StatusStory {
protected:
  PrintedStatus() { std::filesystem::remove(computer().file(kFolder + std::string("vrkatsa.dll"))); }

  /// The last value of that name: "(int)1".
  std::string last(const std::string& name) {
    const std::string said = program_->output();
    const size_t at = said.rfind('\t' + name + '(');
    if (at == said.npos) return "";
    const size_t begin = at + 1 + name.size();
    return said.substr(begin, said.find('\n', begin) - begin);
  }
  void expect(const std::string& status, const std::string& alert = "") {
    for (int look = 0; look < 3000; ++look, Sleep(20))
      if (last("iStatus") == "(int)" + status &&
          last("lpStatusError->lpAlertStatusBytes") == "(LPBYTE)" + alert)
        return;
    ADD_FAILURE() << "not " << status << " " << alert << " but:\n" << program_->output();
  }

  std::optional<platform::Program> program_;
};

TEST_F(PrintedStatus, Experiment) {
  plugIn();
  program_.emplace(startStatus());
  auto t0 = std::chrono::steady_clock::now();
  auto step = [&](const char* what, const std::string& status, const std::string& alert = "") {
    auto t = std::chrono::steady_clock::now();
    expect(status, alert);
    std::cout << what << " " << (std::chrono::steady_clock::now() - t).count() / 1000000 << " ms, at "
              << (std::chrono::steady_clock::now() - t0).count() / 1000000 << std::endl;
  };
  step("start", "1");
  device_->order("ink 70 40 30 35");
  device_->order("paper out");
  step("paper out", "4", "80  1  ");
  Sleep(6000);
  step("paper out later", "4", "80  1  ");
  device_->order("paper in");
  step("paper in", "1");
  device_->order("unplug");
  step("unplug", "0");
  device_->order("plug");
  step("plug", "1");
  device_->order("jam 3000000");
  print(5'000'000);
  step("jam", "2");
  device_->order("trouble 80 02");
  step("trouble", "4", "80  2  ");
  device_->order("trouble 00 00");
  step("stands", "4", "1  2  ");
  device_->order("unplug");
  step("unplug", "0");
  device_->order("plug");
  device_->order("jam 0");
  step("goes on", "2");
  step("done", "1");
  std::cout << last("InkPercent1") << last("InkPercent2") << std::endl;
  std::cout << spool("jobs") << device_->output();
}

}  // namespace
}  // namespace kiv
