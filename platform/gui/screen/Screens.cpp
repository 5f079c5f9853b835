#include "platform/gui/screen/Screens.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <stdexcept>

#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/base/Sibling.h"
#include "platform/gui/screen/PngScreen.h"

namespace platform::screen {
namespace {

std::optional<raster::Size> wantedSize() {
  int width, height;
  if (sscanf(computerSetting("screen", "").c_str(), "%dx%d", &width, &height) != 2) return {};
  return width > 0 && height > 0 ? std::optional(raster::Size{width, height}) : std::nullopt;
}

raster::Size usualSize() {
  return wantedSize().value_or(raster::Size{1024, 768});
}

std::unique_ptr<Screen> openDisplay() try {
  auto open =
      reinterpret_cast<Screen* (*)(const raster::Size*)>(loadSibling("libplatform_x11.so", "openScreen"));
  const auto wanted = wantedSize();
  return std::unique_ptr<Screen>(open(wanted ? &*wanted : nullptr));
} catch (const std::runtime_error& missing) {
  std::cerr << missing.what() << "\n";
  return nullptr;
}

std::unique_ptr<Screen> openScreen(bool& isRefused) {
  const char* wish = std::getenv("WINSCREEN");
  const char* display = std::getenv("DISPLAY");
  const std::string name = wish ? wish : display && *display ? "x11" : "none";
  constexpr std::string_view kPictures = "png:";
  if (name.starts_with(kPictures))
    return std::make_unique<PngScreen>(usualSize(), name.substr(kPictures.size()));
  if (name != "x11") return nullptr;
  auto screen = openDisplay();
  isRefused = !screen;
  if (isRefused) std::cerr << "the display " << (display ? display : "") << " cannot be used\n";
  return screen;
}

struct Opened {
  bool isRefused = false;
  const std::unique_ptr<Screen> screen = openScreen(isRefused);
};

/// How far a point lies beyond a rectangle.
int64_t distance(const raster::Rect& area, raster::Point point) {
  const int64_t x = std::clamp(point.x, area.left, area.right - 1) - point.x,
                y = std::clamp(point.y, area.top, area.bottom - 1) - point.y;
  return x * x + y * y;
}

}  // namespace

Screen* ownScreen() {
  return immortal<Opened>().screen.get();
}

bool isDisplayRefused() {
  return immortal<Opened>().isRefused;
}

std::vector<Monitor> monitors() {
  if (const auto* screen = ownScreen()) return screen->monitors();
  const auto [width, height] = usualSize();
  const raster::Rect all{0, 0, width, height};
  return {{all, all}};
}

size_t nearestMonitor(const std::vector<Monitor>& all, raster::Point point) {
  const auto far = [point](const Monitor& monitor) { return distance(monitor.area, point); };
  return std::ranges::min_element(all, {}, far) - all.begin();
}

raster::Rect freeAreaAt(raster::Point point) {
  const auto all = monitors();
  return all[nearestMonitor(all, point)].free;
}

}  // namespace platform::screen
