/*
 * Lets programs select a palette into a context and then realize it on the screen. Selecting only
 * notes the palette and whether it is for the background; realizing compares it with the one the
 * screen has, and tells the surface when the colours have changed. The screen's entries are shared
 * by all threads, under a lock.
 */
#include "platform/gui/gdi/Palettes.h"

#include <cstring>

#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/gui/gdi/Context.h"

namespace platform::gdi {
namespace {

class Screen {
public:
  /// False when it has that one already.
  bool take(const Palette& palette) {
    // Flags do not count, so a palette that differs in nothing else changes nothing.
    auto isSame = [](const PALETTEENTRY& one, const PALETTEENTRY& other) {
      return one.peRed == other.peRed && one.peGreen == other.peGreen && one.peBlue == other.peBlue;
    };
    // Comparing and replacing under one lock lets just one of two threads with the same palette
    // report a change.
    LockHold hold(lock_);
    if (std::ranges::equal(entries_, palette.entries, isSame)) return false;
    entries_ = palette.entries;
    return true;
  }

private:
  Lock lock_;
  std::vector<PALETTEENTRY> entries_ GUARDED_BY(lock_);
};

}  // namespace

bool screenHasPalette() {
  // Read once: another setting counts from the next start of the process.
  static const bool has = computerSetting("colours", "") == "256";
  return has;
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

HPALETTE WINAPI CreatePalette(const LOGPALETTE* description) {
  if (!description || description->palVersion != 0x300 || description->palNumEntries == 0)
    return fail<HPALETTE>(ERROR_INVALID_PARAMETER);
  const auto* first = description->palPalEntry;
  return make<HPALETTE, Palette>(std::vector(first, first + description->palNumEntries));
}

HPALETTE WINAPI SelectPalette(HDC handle, HPALETTE paletteHandle, BOOL inBackground) {
  auto palette = find<Palette>(paletteHandle);
  ContextInUse context(handle);
  if (!palette || !context) return nullptr;
  context->isPaletteInBackground = inBackground;
  return static_cast<HPALETTE>(std::exchange(context->palette, {paletteHandle, palette}).handle);
}

UINT WINAPI RealizePalette(HDC handle) {
  std::shared_ptr<Surface> surface;
  std::shared_ptr<Palette> palette;
  // The context is given back at the end of this block, before the surface tells of the change;
  // the shared pointers keep what is needed until then. A background palette stays null and ends
  // in 0.
  if (ContextInUse context(handle); context) {
    surface = context->surface();
    if (!context->isPaletteInBackground) palette = context->palette.object;
  }
  if (!palette || !screenHasPalette() || palette->isStock || !surface->isInFront()) return 0;
  if (!immortal<Screen>().take(*palette)) return 0;
  surface->paletteChanged();
  return static_cast<UINT>(palette->entries.size());
}
