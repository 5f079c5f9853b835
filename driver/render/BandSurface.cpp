/*
 * Keeps one bitmap and uses it for band after band: beginPage starts a page, its lines are read,
 * and advance moves on until it answers false. The order of the members matters: the band size is
 * found before the bitmap is made, and bitmap_ is unlocked before handle_ is deleted.
 */
#include "driver/render/BandSurface.h"

#include <cstring>

#include "framework/base/Exception.h"

namespace kiv {

BandSurface::Handle BandSurface::create(const PageArea& page, SIZE size) {
  const auto rowSize = static_cast<LONG>(page.rowSize(size.cx));
  return Handle(
      EngCreateBitmap(size, rowSize, page.bitCount == 1 ? BMF_1BPP : BMF_24BPP, BMF_TOPDOWN, nullptr));
}

Bands BandSurface::findBands(const PageArea& page) {
  constexpr int64_t kForOthers = 0x50000;
  MEMORYSTATUS memory;
  GlobalMemoryStatus(&memory);
  // The difference may be negative, and find then answers nothing. A trial bitmap is deleted again
  // at once.
  const auto bands = Bands::find(page, static_cast<int64_t>(memory.dwAvailPhys) - kForOthers,
                                 [&](SIZE size) { return create(page, size) != nullptr; });
  if (!bands) throw Win32Exception("no memory for a line of the page", ERROR_NOT_ENOUGH_MEMORY);
  return *bands;
}

BandSurface::BandSurface(const PDEV& device) : page_(device.setup) {
  if (!handle_ || !EngAssociateSurface(handle(), device.handle, HOOK_TEXTOUT))
    throwLastError("no surface for the page");
  bitmap_.reset(EngLockSurface(handle()));
  if (!bitmap_ || !EngMarkBandingSurface(handle())) throwLastError("no surface for the page");
}

void BandSurface::beginPage() {
  band_ = 0;
  whiten();
}

bool BandSurface::advance() {
  // Behind the last band its bits stay as they are, and lineCount still answers for it.
  if (++band_ >= bands_.count) return false;
  whiten();
  return true;
}

void BandSurface::whiten() {
  std::memset(bitmap_->pvBits, 0xFF, bitmap_->cjBits);
}

}  // namespace kiv
