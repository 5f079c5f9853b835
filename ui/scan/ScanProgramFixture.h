#pragma once
// For tests: a person at the scan test application.

#include <winuser.h>

#include "platform/computer/Desk.h"
#include "tests/kit/ScanStory.h"
#include "ui/scan/resource.h"

namespace kiv {

class ScanProgramFixture : public ScanStory {
protected:
  using DeskWindow = platform::DeskWindow;

  void start(const std::string& arguments = "") {
    program_.emplace(computer().start("Tultest " + arguments));
  }
  DeskWindow open() {
    start();
    return desk_.window("Tultest");
  }
  /// Waits for a message box, reads it and closes it.
  std::string answer() {
    std::string text;
    desk_.until([&] {
      DeskWindow front = desk_.window();
      try {
        if (front.title() != "Tultest" || front.has(IDC_CANVAS)) return false;
        text = front.message();
        front.key("Enter");
        return true;
      } catch (const platform::Desk::Missing&) {
        return false;  // it has just gone
      }
    });
    return text;
  }
  /// Where a pixel of the canvas is in the main window.
  static platform::Area onCanvas(const DeskWindow& window, int x, int y) {
    constexpr int kFrame = 2;
    const platform::Area canvas = window.area(IDC_CANVAS);
    return {canvas.x + kFrame + x, canvas.y + kFrame + y, 1, 1};
  }
  static std::string colourAt(const DeskWindow& window, int x, int y) {
    const platform::Area place = onCanvas(window, x, y);
    return window.colour(place.x, place.y);
  }
  /// Presses the button at the first place, and lets it go at the last.
  static void drag(DeskWindow& window, const std::vector<std::pair<int, int>>& places) {
    platform::Area place{};
    for (size_t i = 0; i < places.size(); ++i) {
      place = onCanvas(window, places[i].first, places[i].second);
      window.hoverAt(place.x, place.y);
      if (i == 0) window.press(place.x, place.y);
    }
    window.release(place.x, place.y);
  }
  static std::string readArea(const DeskWindow& window) {
    return window.text(IDC_LEFT) + ' ' + window.text(IDC_TOP) + ' ' + window.text(IDC_WIDTH) + ' ' +
           window.text(IDC_HEIGHT);
  }
  /// Sends the current picture, or a new scan, into a file.
  std::string sendToFile(DeskWindow& window, const std::string& path) {
    window.choose(IDC_TABS, "Data Director").click(IDC_TO_FILE).type(IDC_FILE_NAME, path).click(IDC_SEND);
    window.choose(IDC_TABS, "Scan Processing");
    return computer().read(path);
  }
  /// How often the device has said so.
  size_t countTold(const std::string& line) {
    size_t count = 0;
    const std::string told = device_->output();
    for (size_t at = 0; (at = told.find(line, at)) != told.npos; ++at) ++count;
    return count;
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

}  // namespace kiv
