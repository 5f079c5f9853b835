/*
 * Translates the system's mixes, brushes, lines, clips and paths into calls on a Drawing. Brushes
 * and pens share withBrush, which picks the one colour or the driver's own brush; a clip that is
 * neither trivial nor a rectangle goes through the path method.
 */
#include "driver/journal/Recorder.h"

#include <memory>

#include "framework/base/Exception.h"

namespace kiv::journal {
namespace {

/// Lets `use` have what the driver has made of it, or its one colour.
template <class Use>
bool withBrush(BRUSHOBJ* brush, Use use) {
  if (brush->iSolidColor != kNoSolidColor) {
    use(Brush{.kind = Brush::kSolid, .colour = brush->iSolidColor});
    return true;
  }
  // Without a made brush `use` is not called, so the drawing's brush and pen stay untouched.
  const Brush* made = Brush::of(brush);
  if (made) use(*made);
  return made;
}

}  // namespace

void Recorder::setMix(MIX mix) {
  // The second byte is the background's operation: 0B0D has R2_NOP there, which makes it
  // transparent, and R2_COPYPEN for the foreground.
  drawing_.setBackgroundMode((mix >> 8 & 0xFF) == R2_NOP ? TRANSPARENT : OPAQUE);
  drawing_.setRasterOperation(mix & 0xFF);
}

bool Recorder::selectBrush(BRUSHOBJ* brush) {
  return withBrush(brush, [this](const Brush& made) { drawing_.selectBrush(made); });
}

bool Recorder::selectPen(const LINEATTRS& line, XFORMOBJ* transform, BRUSHOBJ* brush) {
  // A plain cosmetic line in one colour needs no Pen; a pattern, a style or a geometric width
  // takes the longer way.
  const bool isThin = !(line.fl & (LA_GEOMETRIC | LA_ALTERNATE)) && !line.pstyle;
  if (isThin && brush->iSolidColor != kNoSolidColor) {
    drawing_.selectPen(line.elWidth.l, brush->iSolidColor);
    return true;
  }
  return withBrush(brush, [&](const Brush& made) {
    if (line.fl & LA_GEOMETRIC) drawing_.setMiterLimit(line.eMiterLimit);
    drawing_.selectPen(Pen::of(line, transform), made);
  });
}

void Recorder::DrvDoClipQEMF(CLIPOBJ* clip) {
  if (!clip || clip->iDComplexity == DC_TRIVIAL) return drawing_.removeClip();
  if (clip->iDComplexity == DC_RECT) return drawing_.clipTo(clip->rclBounds);
  drawing_.clipTo(clip->iUniq, [&] {
    // The path is ours to delete, which also happens when a call below throws.
    const std::unique_ptr<PATHOBJ, decltype(&EngDeletePath)> path(CLIPOBJ_ppoGetPath(clip), EngDeletePath);
    if (!path) throwLastError("no path of a region");
    drawing_.setFillMode(ALTERNATE);
    DrvCommonPathQEMF(path.get());
  });
}

void Recorder::DrvCommonPathQEMF(PATHOBJ* path, POINT offset) {
  constexpr int kFraction = 4;
  drawing_.beginPath();
  PATHOBJ_vEnumStart(path);
  std::vector<POINT> points;
  PATHDATA part;
  bool isMore;
  do {
    // The part that comes with false still counts, so the loop asks at its end.
    isMore = PATHOBJ_bEnum(path, &part);
    points.clear();
    // Coordinates have four bits of fraction and are rounded down: 24 (1.5) becomes 1, and -8
    // (-0.5) becomes -1.
    for (const POINTFIX& point : std::span(part.pptfx, part.count))
      points.push_back({(point.x >> kFraction) + offset.x, (point.y >> kFraction) + offset.y});
    std::span<const POINT> rest = points;
    if (part.flags & PD_BEGINSUBPATH && !rest.empty()) {
      drawing_.moveTo(rest[0]);
      rest = rest.subspan(1);
    }
    const bool isCurve = part.flags & PD_BEZIERS;
    // A curve takes two control points and an end. It starts at the point before them, which is
    // why a subpath's first point is taken off above.
    if (isCurve && rest.size() % 3 != 0)
      throw Win32Exception("a curve without an end", ERROR_INVALID_PARAMETER);
    if (!rest.empty()) isCurve ? drawing_.curveTo(rest) : drawing_.lineTo(rest);
    if (part.flags & PD_CLOSEFIGURE) drawing_.closeFigure();
  } while (isMore);
  drawing_.endPath();
}

}  // namespace kiv::journal
