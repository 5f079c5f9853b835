#pragma once
// What a driver gets to see: the records of winddi.h, each the beginning of an object that knows all that the driver
// may ask. They live for one call. The driver's questions (PATHOBJ_bEnum ...) come back to them.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/gui/gdi/Surface.h"
#include "platform/include/winddi.h"

namespace platform::printing {

constexpr RECTL recordOf(const raster::Rect& rect) {
  return {rect.left, rect.top, rect.right, rect.bottom};
}
constexpr raster::Rect areaOf(const RECTL& rect) {
  return {rect.left, rect.top, rect.right, rect.bottom};
}

class PLATFORM_INNER PathObject : public PATHOBJ {
public:
  explicit PathObject(raster::Path path);

  const raster::Path& path() const { return path_; }
  void start() { next_ = 0; }
  /// Lines and curves that follow each other, as far as they are of one kind.
  bool next(PATHDATA& data);

private:
  struct Part {
    FLONG flags;
    size_t first, count;
  };
  const raster::Path path_;
  std::vector<POINTFIX> points_;
  std::vector<Part> parts_;
  size_t next_ = 0;
};

class PLATFORM_INNER ClipObject : public CLIPOBJ {
public:
  /// Nothing is cut off on that page.
  explicit ClipObject(const raster::Rect& page);
  /// `id` names a region of several rectangles, and is never 0.
  ClipObject(raster::Region region, ULONG id);

  const raster::Region& region() const { return region_; }

private:
  const raster::Region region_;
};

/// From the colours of a picture to those of the target: an index where that has two colours, else a COLORREF.
class PLATFORM_INNER ColourObject : public XLATEOBJ {
public:
  ColourObject(const raster::Pixels& source, ULONG targetFormat);

  ULONG translate(ULONG colour) const;
  /// The source's colour table.
  const std::vector<ULONG>& sourceColours() const { return colours_; }

private:
  const raster::Format source_;
  const bool isTargetTwoColour_;
  std::vector<ULONG> colours_;
  std::vector<ULONG> table_;
};

class PLATFORM_INNER BrushObject : public BRUSHOBJ {
public:
  /// `target` and the driver's function are for brushes that the driver has to make something of.
  BrushObject(const gdi::Fill& fill, SURFOBJ* target, PFN_DrvRealizeBrush* realize);

  const gdi::Fill& fill() const { return fill_; }
  void* allocate(ULONG size);
  void* realized();

private:
  const gdi::Fill fill_;
  SURFOBJ* const target_;
  PFN_DrvRealizeBrush* const realize_;
  std::unique_ptr<std::byte[]> memory_;
};

/// BMF_
std::optional<raster::Format> formatOf(ULONG format);
/// A picture in memory as a driver sees it; valid as long as the pixels.
PLATFORM_INNER SURFOBJ recordOf(const raster::Pixels& pixels);
/// And back. Empty for a surface without bits.
raster::Pixels pixelsOf(const SURFOBJ& record, std::span<const raster::Colour> colours);

struct TransformObject : XFORMOBJ {
  /// Without a matrix nothing changes.
  explicit TransformObject(const XFORML& matrix = {1, 0, 0, 1, 0, 0}) : XFORMOBJ{}, matrix(matrix) {}
  const XFORML matrix;
};

/// A letter's handle is its character.
class PLATFORM_INNER FontObject : public FONTOBJ {
public:
  explicit FontObject(std::shared_ptr<const gdi::Font> font);
  ~FontObject();

  const std::shared_ptr<const gdi::Font>& font() const { return font_; }
  IFIMETRICS* metrics() { return reinterpret_cast<IFIMETRICS*>(metrics_.data()); }
  /// From the units that letters are designed in, upwards, to pixels, which count downwards.
  XFORMOBJ* transform() { return &transform_; }
  ULONG glyphs(ULONG mode, ULONG count, const HGLYPH* handles, void** glyphs);

private:
  struct Glyph;
  const std::shared_ptr<const gdi::Font> font_;
  std::vector<std::max_align_t> metrics_;
  TransformObject transform_;
  std::vector<std::unique_ptr<Glyph>> glyphs_;
};

class PLATFORM_INNER TextObject : public STROBJ {
public:
  /// `places` has the place of each character on the line that they stand on.
  TextObject(std::u16string_view characters, std::span<const raster::Point> places, const RECTL& background);

  void start() { isRead_ = false; }
  bool next(ULONG& count, GLYPHPOS*& glyphs);

private:
  std::u16string characters_;
  std::vector<GLYPHPOS> glyphs_;
  bool isRead_ = false;
};

}  // namespace platform::printing
