#pragma once
#include <filesystem>
#include <optional>
#include <span>
#include <vector>

#include "platform/gui/raster/Pixels.h"

namespace platform::raster {

/// The picture as a PNG file has it, always in full colours.
PLATFORM_INNER std::vector<std::byte> toPng(const Pixels& pixels);
/// As its head says. Nothing when it has none.
PLATFORM_INNER std::optional<Size> sizeOfPng(std::span<const std::byte> file);
/// Of strangers' pictures. A telephone's photo has 50 million.
inline constexpr uint64_t kMostPixels = 64'000'000;
/// Nothing when it is no such picture, a damaged one, or one of more pixels.
PLATFORM_INNER std::optional<Picture> fromPng(std::span<const std::byte> file,
                                              uint64_t mostPixels = kMostPixels);

/// Replaces the file at once: who looks at it always sees a whole picture. False when it cannot be written.
PLATFORM_INNER bool savePng(const Pixels& pixels, const std::filesystem::path& file);

}  // namespace platform::raster
