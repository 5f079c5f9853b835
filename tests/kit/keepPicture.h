#pragma once
#include <filesystem>
#include <iostream>
#include <string>

#include "platform/computer/Computer.h"
#include "platform/computer/DeskWindow.h"

namespace kiv {

/// For people to look at: the window as a PNG file in the build's folder pictures/, whose path stands in the test's
/// output.
inline void keepPicture(platform::DeskWindow window, const std::string& name) {
  const auto file = platform::Computer::built("pictures/" + name + ".png");
  std::filesystem::create_directories(file.parent_path());
  window.picture(file);
  std::cout << "picture: " << file.string() << '\n';
}

}  // namespace kiv
