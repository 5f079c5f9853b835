/*
 * Creates the stock objects and does the selecting, describing and deleting of objects by handle.
 * StockObjects publishes one object for each number it knows and marks it as stock, so that
 * DeleteObject reports success and leaves it alone. SelectObject offers the object to each place
 * of the context in turn and returns the handle that was there before. Font turns its description
 * into letters when they are first needed.
 */
#include "platform/gui/gdi/Objects.h"

#include <array>
#include <cstring>

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/Context.h"
#include "platform/gui/gdi/DeviceContext.h"

namespace platform::gdi {
namespace {

LOGFONTA fontOfWindows(const char* face = "MS Shell Dlg", BYTE pitch = VARIABLE_PITCH | FF_SWISS) {
  LOGFONTA font{};
  // Negative means the size of the letters rather than the height of a line; Font::letters makes
  // it size 11.
  font.lfHeight = -11;
  font.lfWeight = FW_NORMAL;
  font.lfPitchAndFamily = pitch;
  // The name must be shorter than LF_FACESIZE, as nothing here checks its length.
  std::strcpy(font.lfFaceName, face);
  return font;
}

/// The colours that a screen with a palette always has.
std::vector<PALETTEENTRY> firstColours() {
  std::vector<PALETTEENTRY> entries;
  for (int i = 0; i < 16; ++i) {
    BYTE full = i < 8 ? 0x80 : 0xFF;
    // Bits 1, 2 and 4 of the number switch on red, green and blue: 3 is red and green at 0x80, 12
    // is blue at 0xFF.
    auto part = [&](int bit) { return i & bit ? full : BYTE{}; };
    entries.push_back({part(1), part(2), part(4), 0});
  }
  // By that rule 7 would be the darker grey and 8 a second black, so both are set by hand.
  entries[7] = {0xC0, 0xC0, 0xC0, 0};
  entries[8] = {0x80, 0x80, 0x80, 0};
  return entries;
}

/// Everybody has the same ones.
class StockObjects {
public:
  StockObjects() {
    for (int which : {OEM_FIXED_FONT, ANSI_FIXED_FONT, SYSTEM_FIXED_FONT})
      add<Font>(which, fontOfWindows("Courier New", FIXED_PITCH | FF_MODERN));
    for (int which : {ANSI_VAR_FONT, SYSTEM_FONT, DEVICE_DEFAULT_FONT, DEFAULT_GUI_FONT})
      add<Font>(which, fontOfWindows());
    const std::pair<int, COLORREF> brushes[] = {{WHITE_BRUSH, 0xFFFFFF},
                                                {LTGRAY_BRUSH, 0xC0C0C0},
                                                {GRAY_BRUSH, 0x808080},
                                                {DKGRAY_BRUSH, 0x404040},
                                                {BLACK_BRUSH, 0}};
    for (auto [which, colour] : brushes) add<Brush>(which, LOGBRUSH{BS_SOLID, colour, 0});
    add<Brush>(NULL_BRUSH, LOGBRUSH{BS_NULL, 0, 0});
    add<Pen>(WHITE_PEN, LOGPEN{PS_SOLID, {}, 0xFFFFFF});
    add<Pen>(BLACK_PEN, LOGPEN{PS_SOLID, {}, 0});
    add<Pen>(NULL_PEN, LOGPEN{PS_NULL, {}, 0});
    add<Palette>(DEFAULT_PALETTE, firstColours());
  }

  HGDIOBJ get(int which) const {
    // A number within the array that got no object, such as 9, gives null as well.
    return which < 0 || which >= static_cast<int>(handles_.size()) ? nullptr : handles_[which];
  }

private:
  template <class T, class Description>
  void add(int which, const Description& description) {
    auto object = std::make_shared<T>(description);
    // Marked before it is published, so nobody can find it by its handle and delete it first.
    object->isStock = true;
    handles_[which] = publish(object);
  }

  // Has room up to DEFAULT_GUI_FONT; a stock object with a higher number needs a larger array.
  std::array<HGDIOBJ, DEFAULT_GUI_FONT + 1> handles_{};
};

/// Null when the object is of another kind, or the context has no place for it.
template <class T>
HGDIOBJ select(Selected<T>& place, HGDIOBJ handle, const std::shared_ptr<Tool>& object) {
  auto chosen = std::dynamic_pointer_cast<T>(object);
  // Handle and object are replaced together, so the context shares ownership of what is selected
  // in it.
  return chosen ? std::exchange(place, {handle, chosen}).handle : nullptr;
}

HGDIOBJ selectBitmap(State& context, HGDIOBJ handle, const std::shared_ptr<Tool>& object) {
  auto bitmap = std::dynamic_pointer_cast<Bitmap>(object);
  // Read first, because a successful select replaces it.
  HGDIOBJ previous = context.bitmap ? context.bitmap->handle : nullptr;
  return bitmap && context.select(handle, bitmap) ? previous : nullptr;
}

}  // namespace

std::atomic<long> GdiObject::count_;
std::atomic<ULONG> Font::lastId_;

int Font::describe(int size, void* to) const {
  return describeBy(description, size, to);
}
int Palette::describe(int size, void* to) const {
  return describeBy(static_cast<WORD>(entries.size()), size, to);
}

int Bitmap::describe(int size, void* to) const {
  const auto& picture = pixels();
  const auto rowBytes = static_cast<LONG>(raster::rowBytes(picture.size.width, picture.format));
  BITMAP bitmap{0,
                picture.size.width,
                picture.size.height,
                rowBytes,
                1,
                static_cast<WORD>(raster::bitsOf(picture.format)),
                nullptr};
  if (!section) return describeBy(bitmap, size, to);
  // The first row in memory is the top or the bottom one, depending on how the picture is stored;
  // the lower address is where the bits begin.
  bitmap.bmBits = std::min(picture.row(0), picture.row(picture.size.height - 1));
  // A DIBSECTION begins with a BITMAP, so a caller with less room gets just that part.
  if (!to || size < static_cast<int>(sizeof(DIBSECTION))) return describeBy(bitmap, size, to);
  return describeBy(DIBSECTION{bitmap, *section, {}, nullptr, 0}, size, to);
}

static std::string faceOf(const LOGFONTA& description) {
  // A face that fills all LF_FACESIZE letters has no zero behind it, hence the bounded length.
  return {description.lfFaceName, strnlen(description.lfFaceName, LF_FACESIZE)};
}

std::string Font::family() const {
  return raster::Font::faceOf(faceOf(description));
}

const raster::Font& Font::letters() const {
  // Runs once even when several threads ask at the same time. Later changes to the description
  // would not reach the letters.
  std::call_once(isRead_, [this] {
    raster::FontName name;
    name.face = faceOf(description);
    // The limit is (400 + 700) / 2 = 550: a weight of 600 is bold, 500 is not.
    name.bold = description.lfWeight > (FW_NORMAL + FW_BOLD) / 2;
    name.italic = description.lfItalic != 0;
    name.angle = description.lfEscapement % 3600;
    // The limits also keep the negation below from overflowing. A height of 0 leaves the size that
    // FontName starts with.
    const int height = std::clamp(description.lfHeight, -10000, 10000);
    if (height < 0) name.size = -height;
    letters_ = height > 0 ? raster::Font::withHeight(name, height) : raster::Font::get(name);
  });
  return *letters_;
}

void makeStock(HGDIOBJ handle) {
  if (auto object = find<GdiObject>(handle)) object->isStock = true;
}

long countObjects() {
  return GdiObject::count();
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

HGDIOBJ WINAPI GetStockObject(int which) {
  return immortal<StockObjects>().get(which);
}

HGDIOBJ WINAPI SelectObject(HDC handle, HGDIOBJ objectHandle) {
  auto object = find<Tool>(objectHandle);
  if (!object) return nullptr;
  // A region becomes the clip region, and the result is its kind as a number, not a handle to
  // select back later.
  if (std::dynamic_pointer_cast<RegionObject>(object))
    return reinterpret_cast<HGDIOBJ>(
        static_cast<ULONG_PTR>(SelectClipRgn(handle, static_cast<HRGN>(objectHandle))));
  ContextInUse context(handle);
  if (!context) return nullptr;
  for (HGDIOBJ previous :
       {select(context->brush, objectHandle, object), select(context->font, objectHandle, object),
        select(context->pen, objectHandle, object), selectBitmap(*context, objectHandle, object)})
    if (previous) return previous;
  return fail<HGDIOBJ>(ERROR_INVALID_PARAMETER);
}

BOOL WINAPI DeleteObject(HGDIOBJ handle) {
  auto object = find<Tool>(handle);
  // A stock object answers TRUE and stays usable.
  return object && (object->isStock || withdraw(handle));
}

int WINAPI GetObjectA(HGDIOBJ handle, int size, LPVOID description) {
  auto object = find<Tool>(handle);
  return object ? object->describe(size, description) : 0;
}
