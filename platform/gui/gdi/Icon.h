#pragma once
#include <functional>

#include "platform/gui/gdi/Objects.h"

namespace platform::gdi {

/// An icon, or a module's cursor. The system's own cursors are none: their handles are their numbers.
class Icon : public GdiObject {
public:
  /// The mask is black where the icon is, white elsewhere.
  Icon(const raster::Pixels& picture, const raster::Pixels& mask);

  raster::Size size() const { return picture_.pixels().size; }
  const raster::Pixels& picture() const { return picture_.pixels(); }
  const raster::Pixels& mask() const { return mask_.pixels(); }
  /// Where it is when it is drawn in that size.
  raster::Region shape(raster::Size size) const;

private:
  raster::Picture picture_;
  raster::Picture mask_;
};

/// One that is painted: what `paint` leaves out is seen through.
HICON paintIcon(raster::Size size, const std::function<void(HDC)>& paint);

/// All that names one: by LoadIconA, LoadCursorA, or LoadImageA with LR_SHARED. Everybody gets the same one, which goes
/// some time after its module. Null, with the last error, when there is none.
HICON shareIcon(HINSTANCE module, LPCSTR name, bool isCursor);
/// A new one, of the image that fits the size best; 0: of the first.
HICON loadIcon(HINSTANCE module, LPCSTR name, bool isCursor, raster::Size size);

}  // namespace platform::gdi
