/*
 * Makes icons and cursors, shares those asked for by name, and draws them. An image comes either
 * from a module's resource group through loadIcon or from a paint function through paintIcon; both
 * end in an Icon with a picture of 32 bits and a mask of one bit a pixel, and drawing turns the
 * mask into a clip region. Shared icons are marked as stock, so destroying one succeeds but leaves
 * it in place until its module is gone. Handles that are mere numbers bypass all of this.
 */
#include <cstring>
#include <map>
#include <tuple>

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/Context.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/gdi/Icon.h"
#include "platform/gui/gdi/PackedDib.h"
#include "platform/gui/look/Look.h"
#include "platform/modules/ModuleTable.h"

using namespace platform;
using namespace platform::gdi;

namespace {

const std::vector<raster::Colour> kMaskColours{0x000000, 0xFFFFFF};

raster::Picture copyOf(const raster::Pixels& from, raster::Size size, raster::Format format) {
  // One bit a pixel needs a colour table, with black as 0 and white as 1. The stretch also
  // converts between formats, so it runs even when the sizes are equal.
  raster::Picture to(size, format,
                     format == raster::Format::k1 ? kMaskColours : std::vector<raster::Colour>());
  raster::stretch({to.pixels(), raster::Region(to.pixels().area())}, to.pixels().area(), from, from.area());
  return to;
}

/// One image of an icon. Sizes are bytes, but WORDs for cursors, whose height counts the mask, too.
struct Entry {
  raster::Size size;
  WORD number;
};
std::vector<Entry> imagesOf(std::string_view group, bool isCursor) {
  struct {
    WORD head[3];
  } start;
  struct {
    BYTE size[4];
    WORD facts[4];
    WORD number;
  } raw;
  std::vector<Entry> images;
  if (group.size() < sizeof start) return images;
  // The number of images follows from the length of the data: 6 bytes of head, then 14 for each
  // image. An incomplete entry at the end is ignored.
  for (group.remove_prefix(sizeof start); group.size() >= sizeof raw; group.remove_prefix(sizeof raw)) {
    std::memcpy(&raw, group.data(), sizeof raw);
    auto [width, height, more, most] = raw.size;
    // Cursor bytes 32, 0, 64, 0 give 32 by 64 / 2 = 32. For icons a byte of 0 stands for 256,
    // which a byte cannot hold.
    images.push_back({isCursor ? raster::Size{width | height << 8, (more | most << 8) / 2}
                               : raster::Size{width ? width : 256, height ? height : 256},
                      raw.number});
  }
  return images;
}

/// Icons that belong to everybody.
class SharedIcons {
public:
  HICON get(HINSTANCE module, LPCSTR name, bool isCursor) {
    // Comes before the lookup, so that an icon still in the map is not handed out once its module
    // is gone.
    if (module && !modules().resources(module)) return nullptr;
    // Held while the icon is loaded or painted, so two threads that ask for the same name get one
    // icon. Painting must therefore not ask for a shared icon itself: the mutex cannot be locked
    // twice by one thread.
    std::lock_guard lock(mutex_);
    const Key key{module, isCursor, name};
    auto found = icons_.find(key);
    if (found != icons_.end()) return found->second;
    dropThoseWithoutModule();
    HICON icon = module ? loadIcon(module, name, isCursor, {}) : paint(name);
    // A failure is not remembered; the next call tries again.
    if (icon) find<Icon>(icon)->isStock = true, icons_[key] = icon;
    return icon;
  }

private:
  using Key = std::tuple<HINSTANCE, bool, ResourceName>;

  // No handle of a module ever comes back.
  void dropThoseWithoutModule() {
    const DWORD before = GetLastError();
    std::erase_if(icons_, [](auto& icon) {
      HINSTANCE module = std::get<HINSTANCE>(icon.first);
      // An icon that cannot be withdrawn stays in the map and is tried again at the next miss.
      // Those without a module stay for good.
      return module && !modules().resources(module) && withdraw(icon.second);
    });
    SetLastError(before);
  }

  // The system's own: the signs of message boxes, by the numbers behind IDI_APPLICATION.
  static HICON paint(LPCSTR name) {
    constexpr UINT kSigns[] = {MB_ICONERROR, MB_ICONQUESTION, MB_ICONWARNING, MB_ICONINFORMATION};
    // Unsigned, so one comparison refuses names on either side: IDI_ERROR + 1 picks the question
    // mark, while IDI_APPLICATION, one below IDI_ERROR, wraps to a huge number and fails.
    const auto which = reinterpret_cast<ULONG_PTR>(name) - reinterpret_cast<ULONG_PTR>(IDI_ERROR);
    if (which >= std::size(kSigns)) return fail<HICON>(ERROR_RESOURCE_NAME_NOT_FOUND);
    return paintIcon({32, 32}, [&](HDC dc) { look::messageIcon(dc, {0, 0}, kSigns[which]); });
  }

  std::mutex mutex_;  // guards the icons
  std::map<Key, HICON> icons_;
};

/// The system's cursors are their numbers.
bool isNumber(HICON icon) {
  // True for values that fit into 16 bits, null among them.
  return IS_INTRESOURCE(icon);
}

}  // namespace

namespace platform::gdi {

Icon::Icon(const raster::Pixels& picture, const raster::Pixels& mask)
    : picture_(copyOf(picture, picture.size, raster::Format::k32)),
      mask_(copyOf(mask, mask.size, raster::Format::k1)) {}

raster::Region Icon::shape(raster::Size size) const {
  // The black pixels of the mask are the shape. For another size the mask is scaled first and the
  // region taken from the result.
  if (size == this->size()) return raster::Region::without(0xFFFFFF, mask_.pixels());
  return raster::Region::without(0xFFFFFF, copyOf(mask_.pixels(), size, raster::Format::k1).pixels());
}

HICON paintIcon(raster::Size size, const std::function<void(HDC)>& paint) {
  // What keeps this colour becomes transparent, so `paint` must not use it for anything that
  // should show.
  constexpr raster::Colour kKey = 0xFF00FE;
  auto surface = std::make_shared<PictureSurface>(raster::Picture(size));
  const raster::Region all(surface->picture().area());
  surface->fill(all, surface->picture().area(), {.colour = kKey}, raster::Operation::kBrush);
  HDC context = openContext(surface, {}, all);
  paint(context);
  closeContext(context);
  raster::Picture mask(size, raster::Format::k1, kMaskColours);
  // The mask begins all white, which is transparent; then the pixels that no longer have the key
  // colour turn black.
  raster::fill({mask.pixels(), all}, mask.pixels().area(), 0xFFFFFF);
  raster::fill({mask.pixels(), raster::Region::without(kKey, surface->picture())}, mask.pixels().area(),
               0x000000);
  return make<HICON, Icon>(surface->picture(), mask.pixels());
}

HICON shareIcon(HINSTANCE module, LPCSTR name, bool isCursor) {
  return immortal<SharedIcons>().get(module, name, isCursor);
}

HICON loadIcon(HINSTANCE module, LPCSTR name, bool isCursor, raster::Size size) {
  const Resources* resources = modules().resources(module);
  if (!resources) return nullptr;
  const auto* group = resources->find(isCursor ? RT_GROUP_CURSOR : RT_GROUP_ICON, name);
  auto images = group ? imagesOf(group->data(), isCursor) : std::vector<Entry>();
  // Widths alone are compared, and the first of equals wins: for 40, images of 16, 32 and 48
  // differ by 24, 8 and 8, so 32 is taken. Without a width all differ by 0, which picks the first.
  auto difference = [&](auto& image) { return size.width ? std::abs(image.size.width - size.width) : 0; };
  auto best = std::ranges::min_element(images, {}, difference);
  const auto* image =
      best == images.end() ? nullptr : resources->find(isCursor ? RT_CURSOR : RT_ICON, best->number);
  if (!image) return fail<HICON>(ERROR_RESOURCE_NAME_NOT_FOUND);
  // A cursor begins with the point where it points.
  std::string_view bytes = image->data();
  bytes.remove_prefix(std::min<size_t>(bytes.size(), isCursor ? 4 : 0));
  auto packed = PackedDib::read(bytes, true);
  if (!packed) return nullptr;
  const raster::Pixels picture = packed->pixels();
  // Width and height are filled in separately: asking for 32 by 0 of a 48 by 48 image gives 32 by
  // 48.
  if (size.width == 0) size.width = picture.size.width;
  if (size.height == 0) size.height = picture.size.height;
  return make<HICON, Icon>(copyOf(picture, size, raster::Format::k32).pixels(),
                           copyOf(packed->mask(), size, raster::Format::k1).pixels());
}

}  // namespace platform::gdi

HICON WINAPI LoadIconA(HINSTANCE module, LPCSTR name) {
  return shareIcon(module, name, false);
}

HCURSOR WINAPI LoadCursorA(HINSTANCE module, LPCSTR name) {
  // Without a module nothing is looked up, and the number passed as the name is the handle.
  return module ? shareIcon(module, name, true) : reinterpret_cast<HCURSOR>(const_cast<LPSTR>(name));
}

HICON WINAPI CopyIcon(HICON handle) {
  if (isNumber(handle)) return handle;
  auto icon = find<Icon>(handle);
  return icon ? make<HICON, Icon>(icon->picture(), icon->mask()) : nullptr;
}

BOOL WINAPI DestroyIcon(HICON handle) {
  // A system cursor has nothing to free, so this succeeds for all numbers but null.
  if (isNumber(handle)) return handle != nullptr;
  auto icon = find<Icon>(handle);
  return icon && (icon->isStock || withdraw(handle));
}

BOOL WINAPI DestroyCursor(HCURSOR cursor) {
  return DestroyIcon(cursor);
}

BOOL WINAPI DrawIconEx(HDC handle, int x, int y, HICON iconHandle, int width, int height, UINT, HBRUSH,
                       UINT what) {
  auto icon = find<Icon>(iconHandle);
  ContextInUse context(handle);
  if (!icon || !context) return FALSE;
  const raster::Size size{width ? width : icon->size().width, height ? height : icon->size().height};
  // Multiplied in 64 bits, and limited so that 4 bytes a pixel still fit an int: 20000 by 20000
  // passes, 30000 by 30000 does not.
  if (size.width < 0 || size.height < 0 || int64_t{size.width} * size.height > INT_MAX / 4)
    return fail(ERROR_INVALID_PARAMETER);
  const auto corner = context->toSurface(x, y);
  const raster::Rect area = raster::Rect{0, 0, size.width, size.height} + corner;
  const raster::Region clip = (icon->shape(size) + corner) & context->clip();
  if (what & DI_IMAGE) {
    context->surface()->copy(clip, {.area = area, .source = icon->picture(), .part = icon->picture().area()});
  } else {
    // Without DI_IMAGE the mask itself is shown: a white box, then the icon's shape in black.
    context->surface()->fill(context->clip(), area, {.colour = 0xFFFFFF}, raster::Operation::kBrush);
    context->surface()->fill(clip, area, {.colour = 0x000000}, raster::Operation::kBrush);
  }
  return TRUE;
}
