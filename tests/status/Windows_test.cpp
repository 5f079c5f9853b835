// The status program with its windows: what happens at the printer shows by itself.

#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"
#include "tests/status/StatusStory.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

class StatusWindows : public StatusStory {
protected:
  static constexpr char kMain[] = "Vorn Printer Status - Office";

  platform::DeskWindow open() {
    program_.emplace(startStatus());
    return desk_.window(kMain);
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

TEST_F(StatusWindows, Experiment) {
  plugIn();
  platform::DeskWindow window = open();
  std::cout << desk_.list();
  keepPicture(window, "status-story");
  device_->order("paper out");
  Sleep(1000);
  std::cout << desk_.list();
  device_->order("cartridge 2 71");
  Sleep(3000);
  std::cout << desk_.list();
}

}  // namespace
}  // namespace kiv
