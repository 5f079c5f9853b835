/*
 * Opens a font file as a Typeface; the angle counts in tenths of a degree, against the clock.
 */
#pragma once
#include <memory>

#include "platform/gui/raster/Loaded.h"

namespace platform::raster {

std::unique_ptr<Typeface> openTypeface(const char* file, int size, int angle);

}  // namespace platform::raster
