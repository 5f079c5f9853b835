// Cables are pulled, hosts die and people change their minds at any moment of a scan: the program scans again.

#include <chrono>
#include <random>

#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

enum Trouble { kCable, kHost, kCancel };

class ScanTrouble : public ScanProgramFixture {
protected:
  static constexpr char kProgress[] = "Progress. . . .";

  /// Whatever the program has to say about it.
  void closeMessages(const DeskWindow& window) {
    for (window.title(); !isInFront(); window.title()) {
    }
  }
  /// Unless the scan is quicker.
  void cancel() try {
    if (desk_.has(kProgress)) desk_.window(kProgress).clickNow(IDC_PROGRESS_CANCEL);
  } catch (const platform::Desk::Missing&) {
  }

private:
  /// Whether the main window is. What lies before it gets an Enter, unless it goes by itself.
  bool isInFront() try {
    DeskWindow front = desk_.window();
    if (front.has(IDC_CANVAS)) return true;
    front.key("Enter");
    return false;
  } catch (const platform::Desk::Missing&) {
    return false;
  }
};

TEST_F(ScanTrouble, LeavesAProgramThatScansAgain) {
  using Clock = std::chrono::steady_clock;
  const int rounds = getenv("TEST_LONG") ? 200 : 6;
  const unsigned seed = std::random_device{}();
  SCOPED_TRACE(seed);
  std::minstd_rand random(seed);

  plugIn();
  lay({kRed});
  DeskWindow window = open();
  window.click(IDC_AUTO_CROP);  // so that all scans are of the whole page
  const auto begin = Clock::now();
  window.click(IDC_SCAN);
  const auto length = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - begin).count();

  for (int round = 0; round < rounds; ++round) {
    const int trouble = round % 3;
    const int button = trouble != kCancel && random() % 2 ? IDC_PREVIEW : IDC_SCAN;
    SCOPED_TRACE("round " + std::to_string(round) + (button == IDC_SCAN ? ", scan" : ", preview"));
    window.clickNow(button);
    Sleep(static_cast<DWORD>(random() % static_cast<unsigned>(length)));
    if (trouble == kCable) device_->order("unplug");
    if (trouble == kHost) killHost();
    if (trouble == kCancel) cancel();
    closeMessages(window);
    if (trouble == kCable) device_->order("plug");

    window.click(IDC_SCAN);
    desk_.until([&] { return !desk_.has(kProgress); });
    ASSERT_TRUE(desk_.window().has(IDC_CANVAS)) << desk_.window().message() << '\n' << device_->output();
    ASSERT_EQ(window.text(IDC_STATUS), "READY");
    ASSERT_EQ(colourAt(window, 162, 486), "C82800");
  }
}

}  // namespace
}  // namespace kiv
