#include "platform/gui/windows/Pictures.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "platform/base/ThreadEnd.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/Tree.h"
#include "platform/sync/Wait.h"

namespace platform {
namespace {

using std::chrono::steady_clock;
constexpr auto kFrameTime = std::chrono::milliseconds(16);

std::atomic<bool> isStageChanged = false;

/// What the calling thread has painted in since it last rested. It goes with the thread's last step, later than the
/// thread's own objects: until then somebody may rest.
using Held = std::vector<std::shared_ptr<screen::WindowPicture>>;
thread_local Held* held = nullptr;
thread_local steady_clock::time_point lastShown;

bool hasPainted() {
  return held && !held->empty();
}

void letGo() {
  if (!hasPainted()) return;
  for (auto& picture : *held) picture->busy.unlock();
  held->clear();
}

// Whoever has to wait for one lets all others go meanwhile: so two threads that paint in each other's windows never
// stop each other for ever.
void hold(const std::shared_ptr<screen::WindowPicture>& picture) {
  if (!held) held = std::make_unique<Held>().release();
  if (std::ranges::find(*held, picture) != held->end()) return;
  if (!picture->busy.try_lock()) {
    letGo();
    picture->busy.lock();
  }
  held->push_back(picture);
}

const AtThreadEnd atThreadEnd([](DWORD) {
  showPictures();
  std::unique_ptr<Held>(std::exchange(held, nullptr));
});

class WindowSurface : public gdi::PictureSurface {
public:
  WindowSurface(HWND window, raster::Size size, std::weak_ptr<screen::WindowPicture> picture)
      : PictureSurface(raster::Picture(size)), window_(window), picture_(std::move(picture)) {}

  bool isInFront() const override {
    WindowsHold hold;
    return attention().active == window_;
  }
  void paletteChanged() override { tellOfPalette(window_); }

  void fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
            raster::Operation operation) override {
    take();
    PictureSurface::fill(clip, area, fill, operation);
  }
  void copy(const raster::Region& clip, const gdi::Copy& copy) override {
    take();
    PictureSurface::copy(clip, copy);
  }
  void draw(const raster::Region& clip, const gdi::Shape& shape) override {
    take();
    PictureSurface::draw(clip, shape);
  }
  void write(const raster::Region& clip, const gdi::TextRun& text) override {
    take();
    PictureSurface::write(clip, text);
  }

private:
  void take() {
    if (auto picture = picture_.lock()) hold(picture);
  }
  const HWND window_;
  const std::weak_ptr<screen::WindowPicture> picture_;
};

raster::Colour faceColour() {
  COLORREF face = GetSysColor(COLOR_BTNFACE);
  return raster::Colour{GetRValue(face)} << 16 | raster::Colour{GetGValue(face)} << 8 | GetBValue(face);
}

}  // namespace

void fitPicture(Window& top) {
  raster::Size size;
  std::shared_ptr<screen::WindowPicture> picture;
  {
    WindowsHold hold;
    size = {std::max(1, top.area.width()), std::max(1, top.area.height())};
    if (!top.top.picture) top.top.picture = std::make_shared<screen::WindowPicture>();
    picture = top.top.picture;
  }
  hold(picture);
  auto old = picture->surface;
  if (old && old->picture().size == size) return;
  auto surface = std::make_shared<WindowSurface>(top.handle, size, picture);
  const raster::Rect whole{0, 0, size.width, size.height};
  const raster::Region all(whole);
  surface->fill(all, whole, {.colour = faceColour()}, raster::Operation::kBrush);
  if (old) {
    const raster::Rect kept = old->picture().area();
    surface->copy(all, {.area = kept, .source = old->picture(), .part = kept});
  }
  WindowsHold hold;
  picture->surface = std::move(surface);
}

void showPictures() {
  const bool isPainted = hasPainted();
  letGo();
  if (!isStageChanged.exchange(false) && !isPainted) return;
  lastShown = steady_clock::now();
  screen::showChanges();
}

void showPicturesNowAndThen() {
  if (hasPainted() && steady_clock::now() - lastShown > kFrameTime) showPictures();
}

void stageHasChanged() {
  isStageChanged = true;
}

}  // namespace platform
