#include "platform/gui/screen/Stage.h"

#include <atomic>
#include <chrono>
#include <map>
#include <thread>

#include "platform/base/Immortal.h"
#include "platform/base/Lock.h"
#include "platform/gui/screen/Front.h"
#include "platform/gui/screen/Presence.h"
#include "platform/gui/screen/Screens.h"
#include "platform/text/CodePage.h"

namespace platform::screen {
namespace {

/// What stands on the screen.
struct Stage {
  /// A window's part of it: where its picture can be seen as it was when its thread last rested.
  struct Part {
    raster::Point corner;
    std::shared_ptr<const gdi::PictureSurface> surface;
    raster::Region right;
  };

  Lock lock;
  Screen* screen GUARDED_BY(lock) = nullptr;
  bool isChosen GUARDED_BY(lock) = false;
  std::map<HWND, Part> parts GUARDED_BY(lock);
  raster::Region outline GUARDED_BY(lock);
  std::string title GUARDED_BY(lock);
  Pointer pointer GUARDED_BY(lock) = Pointer::kArrow;
  std::atomic<bool> hasPerson = false, hasGone = false;
  std::atomic<bool> isEmpty = true;

  Screen* open() NEEDS_LOCK(lock);
  void show(const std::vector<Shown>& windows) NEEDS_LOCK(lock);
  /// Adds to the pieces what shall be shown anew of a window. Its picture stays locked by `held`.
  void update(const Shown& window, const raster::Region& visible, std::vector<Piece>& pieces,
              std::vector<std::unique_lock<std::mutex>>& held) NEEDS_LOCK(lock);
};

Stage& stage() {
  return immortal<Stage>();
}

// Whoever could close the windows has gone. Some are still at work, and others open later.
void closeAll() {
  for (constexpr auto kNextTry = std::chrono::milliseconds(500);; std::this_thread::sleep_for(kNextTry)) {
    stage().isEmpty.wait(true);
    closeWindows();
  }
}

void read(Screen* screen) {
  while (auto input = screen->next()) {
    noteFront(*input);
    takeInput(*input);
  }
  stage().hasGone = true;
  stage().hasPerson = false;
  closeAll();
}

Screen* Stage::open() {
  if (!isChosen) {
    isChosen = true;
    screen = ownScreen();
    if (screen) screen->setPointer(pointer);
    if (screen && screen->hasPerson()) {
      hasPerson = true;
      std::thread(read, screen).detach();
    } else if (isDisplayRefused()) {
      hasGone = true;
      std::thread(closeAll).detach();
    }
  }
  return screen;
}

void Stage::update(const Shown& window, const raster::Region& visible, std::vector<Piece>& pieces,
                   std::vector<std::unique_lock<std::mutex>>& held) {
  Part& part = parts[window.window];
  if (part.corner != window.corner) part.right = {};
  part.corner = window.corner;
  std::unique_lock picture(window.picture->busy, std::try_to_lock);
  // Its own thread brings the rest when it rests.
  if (!picture) {
    part.right &= visible;
    return;
  }
  auto& surface = *window.picture->surface;
  if (part.surface.get() != &surface) part.right = {};
  part.surface = window.picture->surface;
  part.right -= raster::Region(surface.takeDrawn() + window.corner);
  const raster::Region wrong = visible - part.right;
  const auto& pixels = surface.picture();
  wrong.within(pixels.area() + window.corner, [&](const raster::Rect& run) {
    pieces.push_back({run.corner(), cut(pixels, run + (raster::Point{} - window.corner))});
  });
  part.right = visible;
  held.push_back(std::move(picture));
}

void Stage::show(const std::vector<Shown>& windows) {
  raster::Region all;
  std::string front;
  std::vector<Piece> pieces;
  std::vector<std::unique_lock<std::mutex>> held;
  const raster::Region area(around(monitors()));
  std::erase_if(parts, [&](auto& part) {
    return std::ranges::none_of(windows, [&](auto& window) { return window.window == part.first; });
  });
  for (auto& window : windows) {
    const raster::Region place = (window.outline + window.corner) & area;
    update(window, place - all, pieces, held);
    all |= place;
    if (front.empty()) front = toUtf8(window.title);
  }
  if (pieces.empty() && all == outline && front == title) return;
  outline = all;
  title = front;
  screen->show({pieces, outline, title});
}

}  // namespace

void showChanges() {
  LockHold hold(stage().lock);
  const auto windows = shownWindows();
  stage().isEmpty = windows.empty();
  stage().isEmpty.notify_all();
  // Programs that show nothing never meet the display.
  if ((stage().isChosen || !windows.empty()) && stage().open()) stage().show(windows);
}

void setPointer(Pointer pointer) {
  LockHold hold(stage().lock);
  if (std::exchange(stage().pointer, pointer) != pointer && stage().screen)
    stage().screen->setPointer(pointer);
}

void rise() {
  LockHold hold(stage().lock);
  if (stage().screen) stage().screen->rise();
}

void takeKeys() {
  LockHold hold(stage().lock);
  if (stage().screen) stage().screen->takeKeys();
}

bool hasDisplay() {
  LockHold hold(stage().lock);
  stage().open();
  return stage().hasPerson;
}

bool isAnybodyThere() {
  return hasDisplay() || (!hasDisplayGone() && isSomebodyPresent());
}

bool hasDisplayGone() {
  return stage().hasGone;
}

}  // namespace platform::screen
