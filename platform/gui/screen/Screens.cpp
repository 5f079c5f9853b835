#include "platform/gui/screen/Screens.h"

#include <cstdlib>
#include <iostream>
#include <stdexcept>

#include "platform/base/Sibling.h"
#include "platform/gui/screen/PngScreen.h"

namespace platform::screen {
namespace {

std::unique_ptr<Screen> openDisplay(raster::Size wanted) try {
  auto open = reinterpret_cast<Screen* (*)(raster::Size)>(loadSibling("libplatform_x11.so", "openScreen"));
  return std::unique_ptr<Screen>(open(wanted));
} catch (const std::runtime_error& missing) {
  std::cerr << missing.what() << "\n";
  return nullptr;
}

}  // namespace

std::unique_ptr<Screen> openScreen(raster::Size wanted) {
  const char* wish = std::getenv("WINSCREEN");
  const char* display = std::getenv("DISPLAY");
  const std::string name = wish ? wish : display && *display ? "x11" : "none";
  constexpr std::string_view kPictures = "png:";
  if (name.starts_with(kPictures)) return std::make_unique<PngScreen>(wanted, name.substr(kPictures.size()));
  if (name != "x11") return nullptr;
  auto screen = openDisplay(wanted);
  if (!screen && wish) std::cerr << "the display " << (display ? display : "") << " cannot be used\n";
  return screen;
}

}  // namespace platform::screen
