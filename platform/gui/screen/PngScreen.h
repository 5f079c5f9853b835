#pragma once
#include <filesystem>

#include "platform/gui/screen/Screen.h"

namespace platform::screen {

/// Pictures of what a person would see, for machines without a display: one file for each title, so that a message box
/// that has come and gone can still be looked at. Nobody can answer there.
class PngScreen : public Screen {
public:
  PngScreen(raster::Size size, std::filesystem::path folder);

  std::vector<Monitor> monitors() const override {
    return {{canvas_.pixels().area(), canvas_.pixels().area()}};
  }
  void show(const Scene& scene) override;
  void setPointer(Pointer) override {}
  bool hasPerson() const override { return false; }
  std::optional<Input> next() override { return std::nullopt; }

private:
  raster::Picture canvas_;
  raster::Region outline_;
  const std::filesystem::path folder_;
};

}  // namespace platform::screen
