#pragma once
#include <span>
#include <vector>

#include "driver/journal/Output.h"

namespace kiv::journal {

/// A bitmap as it stands in a journal: rows of whole 32 bits.
struct Bitmap {
  LONG width;   // with what fills the rows up
  LONG height;  // below 0 when the first row is the upper one
  WORD bitCount;
  std::vector<DWORD> colours;
  std::string bits;

  size_t rowSize() const { return static_cast<size_t>(width) * bitCount / 8; }
  /// With its colours; 24 bits have one of no meaning.
  std::string header() const;
};

/// Records what is drawn on a page, and with what. States and objects are only written when they are not there already.
/// Points are the printer's dots.
class Drawing {
public:
  explicit Drawing(Output& output) : output_(output) {}

  /// Everything is as on a new page.
  void begin();
  DWORD content() const { return content_; }
  void add(DWORD content) { content_ |= content; }

  void setBackgroundMode(DWORD mode) { set(kSetBackgroundMode, backgroundMode_, mode); }
  void setRasterOperation(DWORD operation);
  void setFillMode(DWORD mode) { set(kSetFillMode, fillMode_, mode); }
  void setStretchMode(DWORD mode) { set(kSetStretchMode, stretchMode_, mode); }
  void setBackColour(COLORREF colour);
  void setTextColour(COLORREF colour);
  void setBrushOrigin(POINT origin);

  void selectBrush(COLORREF colour);
  void selectPen(LONG width, COLORREF colour);

  // Records of a path, between begin and end.

  void beginPath() { write(kBeginPath); }
  void moveTo(POINT point) { write(kMoveTo, point); }
  void lineTo(std::span<const POINT> points) { addPoints(kPolyLineTo, points); }
  void curveTo(std::span<const POINT> points) { addPoints(kPolyBezierTo, points); }
  void closeFigure() { write(kCloseFigure); }
  void endPath() { write(kEndPath); }
  /// kFillPath, kStrokePath or kStrokeAndFillPath
  void drawPath(Type how);

  void clipTo(const RECT& rect);
  /// Draws the region's path, unless it is the clip already.
  template <class DrawPath>
  void clipTo(DWORD regionId, DrawPath draw) {
    if (clip_.kind == Clip::kRegion && clip_.regionId == regionId) return;
    draw();
    write(kSelectClipPath, kCopy);
    clip_ = {Clip::kRegion, regionId, {}};
  }
  void removeClip();

  void fill(const RECT& rect, DWORD operation);
  /// In its own size.
  void draw(const Bitmap& bitmap, const RECT& to, DWORD operation, bool mayPack);

private:
  static constexpr DWORD kCopy = 5;

  /// The objects that were made last, the latest first.
  struct Object {
    DWORD kind, key, index;
  };
  using Objects = std::vector<Object>;

  struct Clip {
    enum { kNone, kRect, kRegion } kind;
    DWORD regionId;
    RECT rect;
  };

  template <class... Fields>
  void write(DWORD type, const Fields&... fields) {
    Record record(type);
    static_cast<void>((record << ... << fields));
    output_.add(record);
  }
  void set(Type type, DWORD& now, DWORD value);
  void addPoints(Type type, std::span<const POINT> points);
  void noteColour(COLORREF colour);
  void noteOperation(DWORD operation);
  /// Selects the object, and writes its record first when it is new.
  template <class Make>
  void select(Objects& objects, DWORD kind, DWORD key, Make make);

  Output& output_;
  DWORD nextObject_ = 1;  // for the whole document
  DWORD content_ = 0;
  DWORD backgroundMode_ = 0, rasterOperation_ = 0, fillMode_ = 0, stretchMode_ = 0;
  COLORREF backColour_ = 0, textColour_ = 0;
  POINT brushOrigin_{};
  Clip clip_{};
  Objects brushes_, pens_;
};

}  // namespace kiv::journal
