/*
 * Keeps what is drawn on a page and draws it again for one band at a time. fill, copy, draw and
 * write wrap their arguments in a function that owns copies of what the caller may not hold for
 * long. keep stores it with its clip region and the area it can touch; play runs those that touch
 * the band, in the order of drawing, so that later ones cover earlier ones. Everything is kept in
 * page coordinates and moved by the band's corner during play.
 */
#include "platform/gui/printing/KeptPage.h"

#include <climits>
#include <cstring>

#include "platform/gui/gdi/Objects.h"

namespace platform::printing {
namespace {

// The origin goes along with the drawing, so that a pattern runs on unbroken from one band to the
// next.
gdi::Fill moved(gdi::Fill fill, raster::Point by) {
  fill.origin = fill.origin + by;
  return fill;
}

/// The part's rows, and where the part lies in them: pixels of less than a byte stay where they are in theirs.
struct KeptPixels {
  KeptPixels(const raster::Pixels& from, const raster::Rect& wanted) : picture({1, 1}) {
    const auto part = wanted & from.area();
    if (part.isEmpty()) return;
    // Pixels in a byte: 8 at one bit, 2 at four bits, else 1. With one bit and part.left 13 the
    // corner is at 8, so copying begins at byte 1 and pixel 13 becomes pixel 5 of the copy.
    const int perByte = std::max(1, 8 / raster::bitsOf(from.format));
    corner = {part.left / perByte * perByte, part.top};
    const raster::Size size{part.right - corner.x, part.height()};
    picture = raster::Picture(size, from.format, {from.colours.begin(), from.colours.end()});
    const size_t begin = static_cast<size_t>(corner.x) * raster::bitsOf(from.format) / 8;
    const size_t bytes = (static_cast<size_t>(size.width) * raster::bitsOf(from.format) + 7) / 8;
    for (int y = 0; y < size.height; ++y)
      std::memcpy(picture.pixels().row(y), from.row(corner.y + y) + begin, bytes);
  }

  raster::Picture picture;
  raster::Point corner;
};

// Points are in sixteenths of a pixel, and the shift rounds down below zero too. The 2 makes up
// for that rounding and for right and bottom lying outside: x = 35 gives 2, and with margin 1 the
// box goes from 1 to 5.
raster::Rect around(const raster::Path& path, int margin) {
  raster::Rect box{INT_MAX, INT_MAX, INT_MIN, INT_MIN};
  for (const auto& [kind, point] : path.steps()) {
    if (kind == raster::Path::Kind::kClose) continue;
    const int x = point.x >> 4, y = point.y >> 4;
    box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x), std::max(box.bottom, y)};
  }
  // Without a point the box is still inside out; the empty one makes keep drop the call.
  if (box.left > box.right) return {};
  return {box.left - margin, box.top - margin, box.right + margin + 2, box.bottom + margin + 2};
}

}  // namespace

void KeptPage::keep(const raster::Region& clip, const raster::Rect& area, Play play) {
  const auto seen = area & clip.bounds();
  if (seen.isEmpty()) return;
  // Compared with the last call alone: a row of calls under one clip shares one region, and play
  // sees by the pointer that it need not move it again.
  const bool isSameClip = !calls_.empty() && *calls_.back().clip == clip;
  calls_.push_back(
      {isSameClip ? calls_.back().clip : std::make_shared<raster::Region>(clip), seen, std::move(play)});
}

void KeptPage::play(gdi::Surface& to, const raster::Rect& band) const {
  // A band that begins at y = 1000 gives -1000: what lies at 1040 on the page is drawn at 40.
  const raster::Point by = raster::Point{} - band.corner();
  const raster::Region* last = nullptr;
  raster::Region clip;
  for (const auto& call : calls_) {
    if ((call.area & band).isEmpty()) continue;
    if (call.clip.get() != last) clip = *(last = call.clip.get()) + by;
    call.play(to, clip, by);
  }
}

void KeptPage::fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
                    raster::Operation operation) {
  keep(clip, area, [=](gdi::Surface& to, const raster::Region& clip, raster::Point by) {
    to.fill(clip, area + by, moved(fill, by), operation);
  });
}

void KeptPage::copy(const raster::Region& clip, const gdi::Copy& copy) {
  // part may run backwards. The pixels are kept by its sorted corners, while part itself keeps its
  // direction for the replay.
  const auto& part = copy.part;
  const auto pixels = std::make_shared<KeptPixels>(
      copy.source, raster::Rect{std::min(part.left, part.right), std::min(part.top, part.bottom),
                                std::max(part.left, part.right), std::max(part.top, part.bottom)});
  const auto adjustment = copy.adjustment ? std::optional(*copy.adjustment) : std::nullopt;
  keep(clip, copy.area,
       [pixels, adjustment, area = copy.area, part, shrinking = copy.shrinking, operation = copy.operation,
        fill = copy.fill](gdi::Surface& to, const raster::Region& clip, raster::Point by) {
         to.copy(clip, {.area = area + by,
                        .source = pixels->picture.pixels(),
                        .part = part + (raster::Point{} - pixels->corner),
                        .shrinking = shrinking,
                        .operation = operation,
                        .fill = moved(fill, by),
                        .adjustment = adjustment ? &*adjustment : nullptr});
       });
}

void KeptPage::draw(const raster::Region& clip, const gdi::Shape& shape) {
  // The outline is built on dashes and walked of this same record, so the record must stay where
  // it is, even when the function that holds it is copied.
  struct Kept {
    raster::Path path;
    std::optional<gdi::Fill> inside;
    std::vector<int> dashes;
    int64_t walked = 0;
    std::optional<gdi::Stroke> outline;
  };
  const auto kept = std::make_shared<Kept>();
  kept->path = shape.path;
  if (shape.inside) kept->inside = *shape.inside;
  int margin = 1;
  if (const auto* line = shape.outline) {
    kept->dashes.assign(line->dashes.begin(), line->dashes.end());
    kept->walked = line->walked;
    kept->outline.emplace(gdi::Stroke{line->fill, line->width, kept->dashes, line->gaps, kept->walked,
                                      line->isGeometric, line->end, line->corner, line->mitreLimit});
    // Sharp corners can reach beyond the line by the mitre limit: width 4 and limit 10 give a
    // margin of 41.
    margin += static_cast<int>(line->width * std::max(1.0, line->mitreLimit));
    if (!line->dashes.empty()) gdi::walk(shape);
  }
  keep(clip, around(shape.path, margin),
       [kept, filling = shape.filling, operation = shape.operation, isTransparent = shape.isTransparent](
           gdi::Surface& to, const raster::Region& clip, raster::Point by) {
         raster::Path path;
         path.add(kept->path, {16 * by.x, 16 * by.y});
         gdi::Fill inside;
         if (kept->inside) inside = moved(*kept->inside, by);
         const int64_t walked = kept->walked;  // each band begins anew
         // A fresh copy for each band; moving the kept one would add up the shifts.
         auto outline = kept->outline;
         if (outline) outline->fill = moved(outline->fill, by);
         to.draw(clip, {path, filling, kept->inside ? &inside : nullptr, outline ? &*outline : nullptr,
                        operation, isTransparent});
         kept->walked = walked;
       });
}

void KeptPage::write(const raster::Region& clip, const gdi::TextRun& text) {
  raster::Rect area = gdi::around(text);
  if (text.paper)
    area = {std::min(area.left, text.paper->area.left), std::min(area.top, text.paper->area.top),
            std::max(area.right, text.paper->area.right), std::max(area.bottom, text.paper->area.bottom)};
  keep(clip, area,
       [text, characters = std::u16string(text.characters),
        advances = std::vector<int>(text.advances.begin(), text.advances.end())](
           gdi::Surface& to, const raster::Region& clip, raster::Point by) {
         // The run is pointed to the kept texts here and not in keep, since these may move along
         // with the function until then.
         auto run = text;
         run.characters = characters;
         run.advances = advances;
         run.start = run.start + by;
         if (run.paper) run.paper->area = run.paper->area + by;
         to.write(clip, run);
       });
}

}  // namespace platform::printing
