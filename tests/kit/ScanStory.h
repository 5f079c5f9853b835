#pragma once
#include "tests/kit/SystemStory.h"

namespace kiv {

/// The scan test application and its scan core are installed, the host runs, and an all-in-one can be plugged in.
class ScanStory : public SystemStory {
protected:
  ScanStory() {
    installProduct({"scan"});
    run("VR__duze.exe -resume");
  }
  /// For the next test of the same process the clock goes, and there is nothing of this one: devices, calls, answers.
  ~ScanStory() override {
    computer().setClockSpeed(1);
    for (const char* file : {kCalls, kAnswers}) std::filesystem::remove(computer().file(file));
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
  }

  void plugIn() {
    device_.emplace(computer().start("allinone"));
    device_->waitForOutput("plugged into port");
  }

  /// A square of 200 pixels.
  struct Patch {
    int left, top;
    std::string colour;  // its red, green and blue
  };
  inline static const Patch kRed{200, 800, {'\xC8', '\x28', '\0'}}, kBlue{500, 100, {'\0', '\x5A', '\xC8'}};

  /// Lays a white page on the glass.
  void lay(const std::vector<Patch>& patches, int width = 850, int height = 1100) {
    constexpr int kSize = 200;
    std::string page(static_cast<size_t>(width * height * 3), '\xFF');
    for (const Patch& patch : patches)
      for (int y = patch.top; y < patch.top + kSize; ++y)
        for (int x = patch.left; x < patch.left + kSize; ++x)
          page.replace(static_cast<size_t>(y * width + x) * 3, 3, patch.colour);
    std::ofstream(computer().file("C:\\page.ppm"), std::ios::binary) << "P6\n"
                                                                     << width << ' ' << height << "\n255\n"
                                                                     << page;
    device_->order("scan C:\\page.ppm");
  }

  /// What was asked of the scan core.
  static std::vector<std::string> getCalls() {
    std::istringstream text(computer().read(kCalls));
    std::vector<std::string> calls;
    for (std::string line; std::getline(text, line);) calls.push_back(line.substr(0, line.find('\r')));
    return calls;
  }
  /// What it answers from now on, a line each.
  static void setAnswers(const std::string& lines) {
    std::ofstream(computer().file(kAnswers), std::ios::binary) << lines << '\n';
  }

  std::optional<platform::Program> device_;

private:
  static constexpr char kCalls[] = "C:\\scw.log", kAnswers[] = "C:\\scw.txt";
};

}  // namespace kiv
