#include "platform/gui/screen/Screens.h"

#include <dlfcn.h>

#include <cstdlib>
#include <iostream>

#include "platform/gui/screen/PngScreen.h"

namespace platform::screen {
namespace {

/// A library of its own: with the display's libraries every program would start later, also one without windows.
std::unique_ptr<Screen> openDisplay(raster::Size wanted) {
  void* library = dlopen("libplatform_x11.so", RTLD_NOW | RTLD_LOCAL);
  auto open = library ? reinterpret_cast<Screen* (*)(raster::Size)>(dlsym(library, "openScreen")) : nullptr;
  return std::unique_ptr<Screen>(open ? open(wanted) : nullptr);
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
