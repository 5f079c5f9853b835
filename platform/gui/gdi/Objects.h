#pragma once
// What can be selected in a device context. All but regions never change after they were made, so any thread may use
// them.

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/base/Lock.h"
#include "platform/base/Object.h"
#include "platform/gui/gdi/PictureSurface.h"
#include "platform/gui/raster/Font.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

/// Contexts and objects: counted, and ended by DeleteDC and DeleteObject alone.
class GdiObject : public Object {
public:
  GdiObject() { ++count_; }
  ~GdiObject() override { --count_; }
  static long count() { return count_; }

  bool hasOwnEnd() const final { return true; }

  /// Nobody deletes it.
  std::atomic<bool> isStock = false;

private:
  static std::atomic<long> count_;
};

/// What SelectObject, DeleteObject and GetObjectA take.
class Tool : public GdiObject {
public:
  /// Answers GetObjectA.
  virtual int describe(int size, void* description) const = 0;
};

class Brush : public Tool {
public:
  explicit Brush(const LOGBRUSH& description);
  /// Of two colours: it holds 0 and 1, and the context has the colours.
  Brush(const raster::Brush::Pattern& pattern, bool isTwoColour)
      : description{BS_PATTERN, 0, 0},
        pattern(std::make_shared<raster::Brush::Pattern>(pattern)),
        isTwoColour(isTwoColour) {}
  explicit Brush(std::shared_ptr<const raster::Picture> picture);
  int describe(int size, void* description) const override;

  const LOGBRUSH description;
  /// Of a hatch 1 where its lines are.
  const std::shared_ptr<const raster::Brush::Pattern> pattern;
  const bool isTwoColour = false;
  const std::shared_ptr<const raster::Picture> picture;
};

class Pen : public Tool {
public:
  explicit Pen(const LOGPEN& description);
  /// By the style of ExtCreatePen.
  Pen(DWORD style, int width, std::shared_ptr<const Brush> brush, std::span<const DWORD> lengths);
  int describe(int size, void* description) const override;

  const LOGPEN description;
  const std::shared_ptr<const Brush> brush;
  /// Drawn and left out in turn: in dots of the surface, for geometric lines in pixels.
  const std::vector<int> dashes;
  const bool isGeometric;
  const raster::Path::End end = raster::Path::End::kRound;
  const raster::Path::Corner corner = raster::Path::Corner::kRound;
};

class Font : public Tool {
public:
  explicit Font(const LOGFONTA& description) : description(description) {}
  int describe(int size, void* description) const override;

  /// The face that stands in for the one of the description.
  std::string family() const;

  /// Read from their file when first needed: many contexts never write.
  const raster::Font& letters() const;

  const LOGFONTA description;
  /// No other one's, and never 0: printer drivers keep what they made of it.
  const ULONG id = ++lastId_;

private:
  static std::atomic<ULONG> lastId_;
  mutable std::once_flag isRead_;
  mutable std::shared_ptr<const raster::Font> letters_;
};

class Palette : public Tool {
public:
  explicit Palette(std::vector<PALETTEENTRY> entries) : entries(std::move(entries)) {}
  int describe(int size, void* description) const override;

  const std::vector<PALETTEENTRY> entries;
};

class Bitmap : public Tool {
public:
  explicit Bitmap(std::shared_ptr<PictureSurface> surface) : surface(std::move(surface)) {}
  /// A DIB section, whose bits the program has, too.
  Bitmap(std::shared_ptr<PictureSurface> surface, const BITMAPINFOHEADER& header)
      : surface(std::move(surface)), section(header) {}
  int describe(int size, void* description) const override;

  const raster::Pixels& pixels() const { return surface->picture(); }
  /// Its 0 and 1 have the colours of the context that it is copied to.
  bool isTwoColour() const { return !section && pixels().format == raster::Format::k1; }

  const std::shared_ptr<PictureSurface> surface;
  const std::optional<BITMAPINFOHEADER> section;
  std::atomic<bool> isSelected = false;
};

class RegionObject : public Tool {
public:
  explicit RegionObject(raster::Region region) : region_(std::move(region)) {}
  /// Regions have no description.
  int describe(int, void*) const override { return 0; }

  raster::Region get() const {
    LockHold hold(lock_);
    return region_;
  }
  /// Both answer its kind.
  int set(raster::Region region);
  int move(raster::Point distance);

private:
  mutable Lock lock_;
  raster::Region region_ GUARDED_BY(lock_);
};

/// Answers GetObjectA: how many bytes it has written, or needs.
template <class Description>
int describeBy(const Description& description, int size, void* to) {
  if (!to) return sizeof(Description);
  size = std::clamp<int>(size, 0, sizeof(Description));
  std::memcpy(to, &description, size);
  return size;
}

int kindOf(const raster::Region& region);

/// Null, with the last error, when there is no such brush.
std::shared_ptr<Brush> brushOf(const LOGBRUSH& description);

/// Eight rows of eight bits, set where the lines of a hatch (HS_) are.
std::array<uint8_t, 8> linesOf(int hatch);

inline raster::Colour colourOf(COLORREF colour) {
  return static_cast<raster::Colour>(GetRValue(colour) << 16 | GetGValue(colour) << 8 | GetBValue(colour));
}

/// Puts a new object behind a handle.
template <class Handle, class T, class... Arguments>
Handle make(Arguments&&... arguments) {
  return static_cast<Handle>(publish(std::make_shared<T>(std::forward<Arguments>(arguments)...)));
}

}  // namespace platform::gdi
