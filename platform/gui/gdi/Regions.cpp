/*
 * Keeps regions behind handles and answers the calls that make, combine, move and ask them.
 * Reading a region copies it under its lock, and set and move change it under the same lock. A
 * calculation thus works on copies, and no two regions are locked at once.
 */
#include <cstring>
#include <vector>

#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/gdi/Objects.h"

namespace platform::gdi {

// None of these kinds is 0, which is ERROR, so callers can tell an empty region from a failure.
int kindOf(const raster::Region& region) {
  return region.isEmpty() ? NULLREGION : region.isRectangle() ? SIMPLEREGION : COMPLEXREGION;
}

int RegionObject::set(raster::Region region) {
  LockHold hold(lock_);
  region_ = std::move(region);
  return kindOf(region_);
}

int RegionObject::move(raster::Point distance) {
  LockHold hold(lock_);
  region_ = region_ + distance;
  return kindOf(region_);
}

std::optional<raster::Region> regionOf(HRGN handle) {
  auto region = find<RegionObject>(handle);
  // Nothing for a handle without a region, as distinct from a region that is empty.
  return region ? std::optional(region->get()) : std::nullopt;
}

HRGN makeRegion(raster::Region region) {
  return make<HRGN, RegionObject>(std::move(region));
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

HRGN WINAPI CreateRectRgn(int left, int top, int right, int bottom) {
  // Corners may come in any order: 5, 5, 1, 1 gives the same region as 1, 1, 5, 5.
  return makeRegion(raster::Region(raster::Rect{std::min(left, right), std::min(top, bottom),
                                                std::max(left, right), std::max(top, bottom)}));
}

HRGN WINAPI ExtCreateRegion(const XFORM* transformation, DWORD size, const RGNDATA* data) {
  constexpr size_t kHeader = sizeof(RGNDATAHEADER);
  if (transformation) return fail<HRGN>(ERROR_NOT_SUPPORTED);
  // The size is compared with the header first, since the subtraction would wrap round below it.
  // Dividing the rest avoids a product that could overflow: 72 bytes less a header of 32 leave
  // room for 2 rectangles of 16.
  if (!data || size < kHeader || data->rdh.dwSize != kHeader || data->rdh.iType != RDH_RECTANGLES ||
      data->rdh.nCount > (size - kHeader) / sizeof(RECT))
    return fail<HRGN>(ERROR_INVALID_PARAMETER);
  std::vector<raster::Rect> rects(data->rdh.nCount);
  static_assert(sizeof(raster::Rect) == sizeof(RECT));
  // Without rectangles data() may be null, which memcpy must not get; the region is then made of
  // none.
  if (!rects.empty()) std::memcpy(rects.data(), data->Buffer, rects.size() * sizeof(RECT));
  return makeRegion(raster::Region::of(rects));
}

int WINAPI CombineRgn(HRGN resultHandle, HRGN firstHandle, HRGN secondHandle, int how) {
  // The result must exist already, and its former content is replaced. It may be one of the two
  // sources as well, for these are copied before it is set.
  auto result = find<RegionObject>(resultHandle);
  auto first = regionOf(firstHandle);
  if (!result || !first) return ERROR;
  // The second handle is not looked at for a copy, so it may be null.
  if (how == RGN_COPY) return result->set(std::move(*first));
  auto second = regionOf(secondHandle);
  if (!second) return ERROR;
  switch (how) {
    case RGN_AND:
      return result->set(*first & *second);
    case RGN_OR:
      return result->set(*first | *second);
    case RGN_XOR:
      return result->set(*first ^ *second);
    case RGN_DIFF:
      return result->set(*first - *second);
    default:
      // A wrong mode leaves the result as it was.
      return fail(ERROR_INVALID_PARAMETER, ERROR);
  }
}

int WINAPI OffsetRgn(HRGN handle, int x, int y) {
  auto region = find<RegionObject>(handle);
  return region ? region->move({x, y}) : ERROR;
}

int WINAPI GetRgnBox(HRGN handle, LPRECT box) {
  auto region = regionOf(handle);
  // Without a box to write to, the call fails even for a good region.
  if (!region || !box) return ERROR;
  const auto [left, top, right, bottom] = region->bounds();
  *box = {left, top, right, bottom};
  return kindOf(*region);
}

BOOL WINAPI PtInRegion(HRGN handle, int x, int y) {
  auto region = regionOf(handle);
  // A handle without a region answers FALSE, just as a point outside does.
  return region && region->contains({x, y});
}
