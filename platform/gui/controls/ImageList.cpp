// Small pictures. Each is kept as a mask, white where one sees through, and a picture that is black there.

#include <algorithm>
#include <vector>

#include "platform/base/Lock.h"
#include "platform/base/Object.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

// Keeps lists of equally sized pictures behind handles and draws them. The exported functions look
// the list up by its handle and then work on the shared object. New images go through put, which
// paints them before it takes the lock and stores them under it, so slow painting holds up nobody
// who counts or draws. Drawing and removing hold the lock throughout, since the bitmaps in the
// vector are bare handles that must not be deleted while in use.
constexpr DWORD kOnlyWhereBlack = 0x00220326;  // there & ~source

/// A context in memory with a bitmap in it, while it lasts.
class Canvas {
public:
  // dc_ must stay declared before old_, because members are set in that order and SelectObject
  // needs the finished context.
  explicit Canvas(HBITMAP bitmap) : dc_(CreateCompatibleDC(nullptr)), old_(SelectObject(dc_, bitmap)) {}
  ~Canvas() {
    // The earlier bitmap goes back first, so that the caller's bitmap is free of the context and
    // can be deleted or selected elsewhere.
    SelectObject(dc_, old_);
    DeleteDC(dc_);
  }
  Canvas(const Canvas&) = delete;
  operator HDC() const { return dc_; }

private:
  HDC dc_;
  HGDIOBJ old_;
};

class ImageList : public Object {
public:
  explicit ImageList(SIZE size) : size(size) {}
  ~ImageList() override {
    for (auto& image : images_) forget(image);
  }
  bool hasOwnEnd() const override { return true; }

  // It is const, so it can be read without the lock.
  const SIZE size;

  int count() {
    LockHold hold(lock_);
    return static_cast<int>(images_.size());
  }

  /// `paint` gets the canvas of an image, black at first, and that of its mask. A number beyond them adds one.
  template <class Paint>
  int put(int number, Paint paint) {
    Image image{makeBitmap(32), makeBitmap(1)};
    {
      // The inner block ends both canvases before the image is stored. Otherwise another thread
      // could draw from bitmaps that are still selected here.
      Canvas picture(image.picture), mask(image.mask);
      paint(picture, mask);
      // Makes the picture black wherever the mask is white, which draw needs for its OR: 0x123456
      // & ~0xFFFFFF is 0, while under a black mask the colour stays.
      BitBlt(picture, 0, 0, size.cx, size.cy, mask, 0, 0, kOnlyWhereBlack);
    }
    LockHold hold(lock_);
    // With three images, -1 and 3 both append and give back 3, whereas 1 replaces the second
    // image.
    if (number < 0 || number >= static_cast<int>(images_.size())) {
      images_.push_back(image);
      return static_cast<int>(images_.size()) - 1;
    }
    // After the swap the local image holds the old bitmaps, and these are what forget deletes.
    std::swap(images_[static_cast<size_t>(number)], image);
    forget(image);
    return number;
  }

  bool remove(int number) {
    LockHold hold(lock_);
    // A negative number empties the list and succeeds even when nothing is in it. A number at or
    // beyond the count fails.
    if (number >= static_cast<int>(images_.size())) return false;
    auto first = number < 0 ? images_.begin() : images_.begin() + number;
    auto end = number < 0 ? images_.end() : first + 1;
    // Image has no destructor, so the bitmaps must be deleted before their handles are erased.
    std::for_each(first, end, forget);
    images_.erase(first, end);
    return true;
  }

  bool draw(int number, HDC dc, int x, int y, bool isSeenThrough) {
    LockHold hold(lock_);
    if (number < 0 || number >= static_cast<int>(images_.size())) return false;
    auto& image = images_[static_cast<size_t>(number)];
    // A one-bit mask is painted in the text colour for 0 and the background colour for 1. The
    // program's own colours would tint it, so black and white stand in and the old ones are put
    // back below.
    COLORREF oldText = SetTextColor(dc, RGB(0, 0, 0)), oldBack = SetBkColor(dc, RGB(255, 255, 255));
    // AND with white keeps what is there and AND with black clears it. The picture is then ORed
    // in, and being black in the see-through places it changes nothing there.
    if (isSeenThrough) BitBlt(dc, x, y, size.cx, size.cy, Canvas(image.mask), 0, 0, SRCAND);
    BitBlt(dc, x, y, size.cx, size.cy, Canvas(image.picture), 0, 0, isSeenThrough ? SRCPAINT : SRCCOPY);
    SetBkColor(dc, oldBack);
    SetTextColor(dc, oldText);
    return true;
  }

private:
  struct Image {
    HBITMAP picture, mask;
  };
  static void forget(const Image& image) {
    DeleteObject(image.picture);
    DeleteObject(image.mask);
  }
  HBITMAP makeBitmap(UINT bits) const { return CreateBitmap(size.cx, size.cy, 1, bits, nullptr); }

  Lock lock_;
  std::vector<Image> images_ GUARDED_BY(lock_);
};

std::shared_ptr<ImageList> listOf(HIMAGELIST list) {
  return find<ImageList>(reinterpret_cast<HANDLE>(list));
}

/// One image of each piece of the bitmap; `mask` makes the masks.
template <class Mask>
int add(HIMAGELIST handle, HBITMAP pictures, Mask mask) {
  auto list = listOf(handle);
  BITMAP bitmap{};
  // Also ends here for a bitmap whose size cannot be had, as the loop below depends on its width.
  if (!list || !GetObjectA(pictures, sizeof bitmap, &bitmap)) return -1;
  Canvas source(pictures);
  auto [width, height] = list->size;
  int first = -1;
  // A strip 50 wide in a list of width 16 gives images at 0, 16 and 32. The last two columns are
  // too narrow for another and are left out.
  for (int x = 0; x + width <= bitmap.bmWidth; x += width) {
    int added = list->put(-1, [&](HDC picture, HDC seenThrough) {
      BitBlt(picture, 0, 0, width, height, source, x, 0, SRCCOPY);
      mask(seenThrough, source, x);
    });
    // The caller gets the number of the first new image, or -1 if the bitmap is narrower than one.
    if (first < 0) first = added;
  }
  return first;
}

}  // namespace
}  // namespace platform

using namespace platform;

HIMAGELIST WINAPI ImageList_Create(int width, int height, UINT, int, int) {
  // A width of 0 would also keep the loop in add from ever moving on.
  if (width <= 0 || height <= 0) return fail<HIMAGELIST>(ERROR_INVALID_PARAMETER);
  return reinterpret_cast<HIMAGELIST>(publish(std::make_shared<ImageList>(SIZE{width, height})));
}

BOOL WINAPI ImageList_Destroy(HIMAGELIST list) {
  // The lookup comes first, so a handle that is not found as an image list does not reach
  // withdraw.
  return list && listOf(list) && withdraw(reinterpret_cast<HANDLE>(list));
}

int WINAPI ImageList_Add(HIMAGELIST list, HBITMAP pictures, HBITMAP mask) {
  return add(list, pictures, [&](HDC seenThrough, HDC, int x) {
    auto [width, height] = listOf(list)->size;
    // The mask is read at the same x as the pictures, so both strips must be laid out alike.
    if (mask) BitBlt(seenThrough, 0, 0, width, height, Canvas(mask), x, 0, SRCCOPY);
  });
}

int WINAPI ImageList_AddMasked(HIMAGELIST list, HBITMAP pictures, COLORREF transparent) {
  return add(list, pictures, [&](HDC seenThrough, HDC source, int x) {
    auto [width, height] = listOf(list)->size;
    // Copying from colour to one bit turns pixels of the source's background colour white and the
    // others black. This makes the transparent colour the see-through part, so it must be set
    // before the copy.
    SetBkColor(source, transparent);
    BitBlt(seenThrough, 0, 0, width, height, source, x, 0, SRCCOPY);
  });
}

int WINAPI ImageList_ReplaceIcon(HIMAGELIST handle, int number, HICON icon) {
  auto list = listOf(handle);
  if (!list) return -1;
  auto [width, height] = list->size;
  return list->put(number, [&](HDC picture, HDC mask) {
    DrawIconEx(picture, 0, 0, icon, width, height, 0, nullptr, DI_NORMAL);
    // The mask starts out white, that is see-through, before the icon's own mask is drawn on it.
    PatBlt(mask, 0, 0, width, height, WHITENESS);
    DrawIconEx(mask, 0, 0, icon, width, height, 0, nullptr, DI_MASK);
  });
}

BOOL WINAPI ImageList_Remove(HIMAGELIST handle, int number) {
  auto list = listOf(handle);
  return list && list->remove(number);
}

int WINAPI ImageList_GetImageCount(HIMAGELIST handle) {
  auto list = listOf(handle);
  return list ? list->count() : 0;
}

BOOL WINAPI ImageList_GetIconSize(HIMAGELIST handle, int* width, int* height) {
  auto list = listOf(handle);
  if (!list) return FALSE;
  *width = list->size.cx;
  *height = list->size.cy;
  return TRUE;
}

BOOL WINAPI ImageList_Draw(HIMAGELIST handle, int number, HDC dc, int x, int y, UINT flags) {
  auto list = listOf(handle);
  // Of the flags just ILD_TRANSPARENT counts; without it the picture is copied whole, its
  // see-through parts in black.
  return list && list->draw(number, dc, x, y, flags & ILD_TRANSPARENT);
}
