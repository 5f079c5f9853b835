#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "driver/journal/Bitmap.h"
#include "driver/journal/Brush.h"
#include "driver/journal/Output.h"
#include "driver/journal/Pen.h"

namespace kiv::journal {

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
  void setMiterLimit(float limit);
  void setColourAdjustment(const COLORADJUSTMENT& adjustment) { write(kSetColourAdjustment, adjustment); }
  /// How pictures are stretched, whatever it was before.
  void restateStretchMode(DWORD mode) { write(kSetStretchMode, stretchMode_ = mode); }
  void restateBrushOrigin(POINT origin) { write(kSetBrushOrigin, brushOrigin_ = origin); }

  void selectBrush(const Brush& brush);
  /// A thin one of one colour.
  void selectPen(LONG width, COLORREF colour);
  void selectPen(const Pen& pen, const Brush& brush);
  /// `describe` answers what describeFont does.
  template <class Describe>
  void selectFont(DWORD id, Describe describe) {
    select(font_, 1, 0, id, [&](DWORD index) { write(kCreateFont, index, std::string_view(describe())); });
  }

  // Records of a path, between begin and end.

  void beginPath() { write(kBeginPath); }
  void moveTo(POINT point) { write(kMoveTo, point); }
  void lineTo(std::span<const POINT> points) { addPoints(kPolyLineTo, points); }
  void curveTo(std::span<const POINT> points) { addPoints(kPolyBezierTo, points); }
  void closeFigure() { write(kCloseFigure); }
  void endPath() { write(kEndPath); }
  /// kFillPath, kStrokePath or kStrokeAndFillPath
  void drawPath(Type how, Content content = kGraphics);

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
  void draw(Bitmap bitmap, const RECT& to, DWORD operation, bool mayPack);
  /// `fromX`: where it begins in each row, and `width` how far it goes.
  void stretch(Bitmap bitmap, LONG fromX, LONG width, const RECT& to, DWORD operation, bool mayPack);
  /// `advances`: from each character's place to the next one's. `paper` is filled first, when there is one.
  void drawText(std::u16string_view text, std::span<const DWORD> advances, POINT at, const RECT* paper);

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
  void noteOperation(DWORD operation);
  /// Selects the object, and writes its record first when it is new.
  template <class Make>
  void select(Objects& objects, size_t most, DWORD kind, DWORD key, Make make) {
    auto object = std::ranges::find_if(
        objects, [=](const Object& known) { return known.kind == kind && known.key == key; });
    if (object == objects.end()) {
      if (objects.size() == most) {
        write(kDeleteObject, objects.back().index);
        objects.pop_back();
      }
      make(nextObject_);
      object = objects.insert(objects.end(), {kind, key, nextObject_++});
    }
    std::rotate(objects.begin(), object, object + 1);
    write(kSelectObject, objects.front().index);
  }

  Output& output_;
  DWORD nextObject_ = 1;  // for the whole document
  DWORD content_ = 0;
  DWORD backgroundMode_ = 0, rasterOperation_ = 0, fillMode_ = 0, stretchMode_ = 0;
  COLORREF backColour_ = 0, textColour_ = 0;
  POINT brushOrigin_{};
  Clip clip_{};
  float miterLimit_ = 0;
  Objects brushes_, pens_, font_;
};

}  // namespace kiv::journal
