#pragma once
// A device context: a place on a surface, and all that programs set and select for it.

#include <algorithm>
#include <mutex>
#include <optional>
#include <utility>

#include "platform/gui/gdi/Objects.h"

namespace platform::gdi {

/// As paths count.
inline raster::Point middle(raster::Point pixel) {
  return {pixel.x * 16, pixel.y * 16};
}

/// What a context has selected, with the handle that SelectObject answers when another takes its place. The object
/// lives until then, even when it was deleted meanwhile.
template <class T>
struct Selected {
  HGDIOBJ handle;
  std::shared_ptr<T> object;

  const T* operator->() const { return object.get(); }
  const T& operator*() const { return *object; }
};

struct CollectedPath {
  raster::Path path;
  bool isOpen = true;
  /// The next line goes on where the last one has ended.
  bool isFigureOpen = false;
};

/// All that programs set and select, as a new context has it.
struct Tools {
  Tools();

  Selected<Pen> pen;
  Selected<Brush> brush;
  Selected<Font> font;
  Selected<Palette> palette;
  bool isPaletteInBackground = false;
  COLORREF textColour = 0;
  COLORREF paperColour = 0xFFFFFF;
  int paperMode = OPAQUE;
  UINT textAlign = TA_LEFT | TA_TOP;
  int stretchMode = BLACKONWHITE;
  std::optional<COLORADJUSTMENT> adjustment;
  int binaryOperation = R2_COPYPEN;
  int fillMode = ALTERNATE;
  FLOAT mitreLimit = 10;
  raster::Point windowOrigin;
  raster::Point brushOrigin;
  /// Where the next line begins, and how far it will have come in the pen's dashes.
  raster::Point position;
  int64_t walked = 0;

  /// Between BeginPath and EndPath, and from there until it is used.
  std::optional<CollectedPath> path;
};

/// Coordinates:
///
///   program's   - windowOrigin   context's, in which regions clip   + origin_   surface's
class State : public Tools {
public:
  State(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible);
  /// In memory.
  State();
  ~State();
  State(const State&) = delete;

  void place(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible);
  /// As a new context, but with the bitmap that it has.
  void restart();
  /// Within what is visible; nothing ends it.
  void clipTo(std::optional<raster::Region> region);
  /// The region in the surface's coordinates, combined as CombineRgn does it.
  void clipTo(const raster::Region& region, int how);
  /// False when the bitmap is selected elsewhere, or this context draws on something else.
  bool select(HGDIOBJ handle, std::shared_ptr<Bitmap> bitmap);

  const std::shared_ptr<Surface>& surface() const { return surface_; }
  /// In the surface's coordinates, like all that follows.
  const raster::Region& clip() const { return clip_; }
  raster::Point toSurface(int64_t x, int64_t y) const;
  raster::Rect toSurface(const RECT& rect) const;
  /// Nothing for a brush that draws nothing.
  std::optional<Fill> fillOf(const Brush& brush) const;

  bool isTwoColour() const { return bitmap && bitmap->object->isTwoColour(); }

  /// Without a colour, where the operation needs one, it does nothing.
  void fill(const raster::Rect& area, const Brush& brush,
            raster::Operation operation = raster::Operation::kBrush);
  void copy(const Copy& copy);
  /// By pen and brush, or with one of them alone. While a path is collected, it is added to that instead.
  void draw(const raster::Path& figure, bool isFilled, bool isOutlined = true);
  /// Level, the text would have its upper left corner so far from the place. Round that it is turned.
  void write(raster::Point place, raster::Point corner, std::u16string_view text, const raster::Region& clip,
             std::span<const int> advances = {});

  /// Of a context in memory.
  std::optional<Selected<Bitmap>> bitmap;

private:
  void fillTurned(raster::Point place, const raster::Rect& level, raster::Colour colour,
                  const raster::Region& clip);

  std::shared_ptr<Surface> surface_;
  raster::Point origin_;
  raster::Region visible_;
  std::optional<raster::Region> chosen_;
  raster::Region clip_;
};

class Context : public GdiObject {
public:
  template <class... Arguments>
  explicit Context(Arguments&&... arguments) : state_(std::forward<Arguments>(arguments)...) {}

private:
  friend class ContextInUse;
  Lock lock_;
  State state_ GUARDED_BY(lock_);
};

/// A context for the length of one call. False, with the last error 6, when the handle is none.
class ContextInUse {
public:
  explicit ContextInUse(HDC handle) : context_(find<Context>(handle)) {
    if (context_) lock_ = std::unique_lock(context_->lock_);
  }

  explicit operator bool() const { return context_ != nullptr; }
  State* operator->() const { return &**this; }
  State& operator*() const {
    context_->lock_.assertHeld();
    return context_->state_;
  }

private:
  std::shared_ptr<Context> context_;
  std::unique_lock<Lock> lock_;
};

/// Sets one of the context's values and answers the one before.
template <class Value>
Value exchange(HDC handle, Value Tools::*value, Value newOne, Value failed) {
  ContextInUse context(handle);
  return context ? std::exchange((*context).*value, newOne) : failed;
}

}  // namespace platform::gdi
