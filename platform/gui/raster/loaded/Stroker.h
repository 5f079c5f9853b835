/*
 * Widens steps to the outline of their stroke; dashes must be cut beforehand.
 */
#pragma once
#include "platform/gui/raster/Loaded.h"

namespace platform::raster {

Typeface::Steps outlineOf(std::span<const Path::Step> steps, const Path::Stroke& stroke);

}  // namespace platform::raster
