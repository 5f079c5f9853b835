#pragma once
#include <filesystem>
#include <fstream>
#include <iterator>
#include <optional>

#include "platform/gui/raster/Png.h"

namespace platform {

/// A page that lies in a simulated printer's tray: see Pages.h. Its dots count from the corner of what can be printed
/// on.
class PrintedPage {
public:
  /// Nothing while the picture is being made: it comes a moment after the page.
  static std::optional<PrintedPage> read(const std::filesystem::path& file) {
    std::ifstream picture(file, std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(picture), {});
    constexpr uint64_t kMostPixels = 1'000'000'000;  // one of 1200 dpi has 120 million
    auto pixels = raster::fromPng(std::as_bytes(std::span(bytes)), kMostPixels);
    return pixels ? std::optional(PrintedPage(std::move(*pixels))) : std::nullopt;
  }

  /// 0xRRGGBB
  uint32_t at(int x, int y) const { return pixels_.at({x, y}); }

private:
  explicit PrintedPage(raster::Picture pixels) : pixels_(std::move(pixels)) {}

  raster::Picture pixels_;
};

}  // namespace platform
