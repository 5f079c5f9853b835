// Shows a clip: a resource of type "AVI" that names bitmaps of the same module, 16 bits each.

#include <algorithm>
#include <cstring>

#include "platform/gui/controls/Control.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

// Milliseconds that each picture stays, as the period of the timer: ten pictures a second.
constexpr UINT kEach = 100;
// As a number of rounds: next() does not count it down, so the clip runs until it is stopped.
constexpr int kForEver = -1;

/// What a clip's pictures show in their corner is not part of them.
COLORREF cornerOf(HBITMAP picture) {
  HDC dc = CreateCompatibleDC(nullptr);
  HGDIOBJ old = SelectObject(dc, picture);
  BITMAPINFO one{};
  // One pixel of 32 bits; the height of -1 makes the rows run from the top.
  one.bmiHeader = {sizeof(BITMAPINFOHEADER), 1, -1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
  void* bits = nullptr;
  HBITMAP pixel = CreateDIBSection(dc, &one, DIB_RGB_COLORS, &bits, nullptr, 0);
  HDC copy = CreateCompatibleDC(nullptr);
  HGDIOBJ oldPixel = SelectObject(copy, pixel);
  // The copy converts from whatever depth the picture has, so the colour can be read as an
  // RGBQUAD.
  BitBlt(copy, 0, 0, 1, 1, dc, 0, 0, SRCCOPY);
  RGBQUAD corner = *static_cast<RGBQUAD*>(bits);
  // Both bitmaps are taken out of their contexts before these are deleted: the pixel is deleted
  // here, and the caller goes on to use the picture, which must not be selected anywhere then.
  SelectObject(copy, oldPixel);
  SelectObject(dc, old);
  DeleteDC(copy);
  DeleteDC(dc);
  DeleteObject(pixel);
  return RGB(corner.rgbRed, corner.rgbGreen, corner.rgbBlue);
}

class Animation : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case WM_DESTROY:
        close();
        return 0;
      case WM_NCHITTEST:
        // Mouse input goes to the window beneath.
        return HTTRANSPARENT;
      case WM_TIMER:
        next();
        return 0;
      case ACM_OPENA:
        return open(reinterpret_cast<HMODULE>(wParam), reinterpret_cast<LPCSTR>(lParam));
      case ACM_PLAY: {
        auto range = static_cast<uintptr_t>(lParam);
        // The low word is the first picture, the high word the last. It is read with its sign, so
        // 0xFFFF becomes -1, which play takes as the end of the clip.
        play(static_cast<int>(wParam), LOWORD(range), static_cast<SHORT>(HIWORD(range)));
        return TRUE;
      }
      case ACM_STOP:
        stop();
        return TRUE;
    }
    return Control::answer(message, wParam, lParam);
  }

  bool open(HMODULE module, LPCSTR name) {
    close();
    repaint();
    HRSRC found = name ? FindResourceA(module, name, "AVI") : nullptr;
    // A null name just closes the old clip and counts as success; a name that is not found is a
    // failure.
    if (!found) return !name;
    auto* numbers = static_cast<const BYTE*>(LockResource(LoadResource(module, found)));
    // The resource is a row of 16-bit numbers, each the id of a bitmap. The bound leaves an odd
    // byte at the end unread: of 5 bytes, those at 0 and 2 begin a number.
    for (DWORD i = 0; i + 1 < SizeofResource(module, found); i += 2) {
      WORD number;
      memcpy(&number, numbers + i, sizeof number);
      HBITMAP picture = LoadBitmapA(module, MAKEINTRESOURCEA(number));
      if (!picture) continue;
      BITMAP size{};
      GetObjectA(picture, sizeof size, &size);
      // The first bitmap that loads sets the size for all; ones that do not load are passed over.
      if (!pictures_) {
        size_ = {size.bmWidth, size.bmHeight};
        pictures_ = ImageList_Create(size_.cx, size_.cy, ILC_COLOR32 | ILC_MASK, 0, 1);
      }
      ImageList_AddMasked(pictures_, picture, cornerOf(picture));
      DeleteObject(picture);
    }
    if (!pictures_) return false;
    if (!has(ACS_CENTER))
      SetWindowPos(window_, nullptr, 0, 0, size_.cx, size_.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    if (has(ACS_AUTOPLAY)) play(kForEver, 0, -1);
    return true;
  }

  void close() {
    // Comes first, so that the timer is off and the end reported before the pictures go.
    stop();
    if (pictures_) ImageList_Destroy(pictures_);
    pictures_ = nullptr;
  }

  void play(int times, int from, int to) {
    int count = ImageList_GetImageCount(pictures_);
    if (!count || !times) return;
    // Both ends are forced into the clip: of 5 pictures, a start of 9 becomes 4 and an end of -1
    // becomes 4. The end cannot lie before the start.
    first_ = shown_ = std::clamp(from, 0, count - 1);
    last_ = to < 0 ? count - 1 : std::clamp(to, first_, count - 1);
    left_ = times;
    repaint();
    // A new range during playback is not reported as another start, and SetTimer with the same id
    // replaces the running timer.
    if (!isPlaying_) report(ACN_START);
    isPlaying_ = true;
    SetTimer(window_, 1, kEach, nullptr);
  }

  void next() {
    if (shown_ < last_) {
      ++shown_;
    } else {
      // times counts whole rounds: 2 rounds of pictures 0 to 2 show 0 1 2 0 1 2 and stop with
      // picture 2 standing.
      if (left_ != kForEver && --left_ <= 0) return stop();
      shown_ = first_;
    }
    repaint();
  }

  void stop() {
    KillTimer(window_, 1);
    // The flag is cleared before the report, so stopping a clip that stands still reports nothing,
    // even from within the parent's handler.
    if (std::exchange(isPlaying_, false)) report(ACN_STOP);
  }

  void paint(HDC dc, const RECT& area) override {
    bool isCentred = has(ACS_CENTER);
    // An area 100 wide and a picture 40 wide give x = 30.
    int x = isCentred ? (area.right - size_.cx) / 2 : 0, y = isCentred ? (area.bottom - size_.cy) / 2 : 0;
    if (pictures_) ImageList_Draw(pictures_, shown_, dc, x, y, ILD_TRANSPARENT);
  }

  HIMAGELIST pictures_ = nullptr;
  SIZE size_{};
  int first_ = 0, last_ = 0, shown_ = 0, left_ = 0;
  bool isPlaying_ = false;
};

}  // namespace

std::shared_ptr<Control> makeAnimation() {
  return std::make_shared<Animation>();
}

}  // namespace platform
