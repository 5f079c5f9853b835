#include "platform/gui/windows/Pictures.h"

#include <algorithm>
#include <chrono>

#include "platform/base/ThreadEnd.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Tree.h"
#include "platform/sync/Wait.h"

namespace platform {
namespace {

using std::chrono::steady_clock;
constexpr auto kFrameTime = std::chrono::milliseconds(16);

std::atomic<bool> isStageChanged = false;

/// What the calling thread has painted in since it last rested.
thread_local std::vector<std::shared_ptr<screen::WindowPicture>> held;
thread_local steady_clock::time_point lastShown;

void letGo() {
  for (auto& picture : held) picture->busy.unlock();
  held.clear();
}

// Whoever has to wait for one lets all others go meanwhile: so two threads that paint in each other's windows never
// stop each other for ever.
void hold(const std::shared_ptr<screen::WindowPicture>& picture) {
  if (std::ranges::find(held, picture) != held.end()) return;
  if (!picture->busy.try_lock()) {
    letGo();
    picture->busy.lock();
  }
  held.push_back(picture);
}

const AtThreadEnd atThreadEnd([](DWORD) { showPictures(); });

class WindowSurface : public gdi::PictureSurface {
public:
  WindowSurface(raster::Picture pixels, std::weak_ptr<screen::WindowPicture> picture)
      : PictureSurface(std::move(pixels)), picture_(std::move(picture)) {}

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
  auto surface = std::make_shared<WindowSurface>(raster::Picture(size), picture);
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
  const bool hasPainted = !held.empty();
  letGo();
  if (!isStageChanged.exchange(false) && !hasPainted) return;
  lastShown = steady_clock::now();
  screen::showChanges();
}

void showPicturesNowAndThen() {
  if (!held.empty() && steady_clock::now() - lastShown > kFrameTime) showPictures();
}

void stageHasChanged() {
  isStageChanged = true;
}

}  // namespace platform
