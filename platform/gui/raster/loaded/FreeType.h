#pragma once
#include <ft2build.h>
#include FT_OUTLINE_H

#include <stdexcept>
#include <string>
#include <vector>

#include "platform/gui/raster/Path.h"

namespace platform::raster {

/// FreeType, set up once and never taken down: fonts live as long as the process.
FT_Library freeType();

inline void check(FT_Error error, const std::string& what) {
  if (error) throw std::runtime_error(what + ": FreeType's error " + std::to_string(error));
}

/// FreeType counts in 64ths of a pixel, this room in 16ths.
constexpr int kFiner = 4;

/// The outline's steps, each point as `place` has it.
std::vector<Path::Step> stepsOf(FT_Outline& outline, Point (*place)(const FT_Vector& point));

}  // namespace platform::raster
