/*
 * Times drawing on a picture of 1024 × 768 pixels against plainer work: copying and filling
 * against memcpy and std::fill, letters against changing their pixels, a region against sorting
 * its runs. Each Bench object pairs two such functions under a name. Screen, pattern, text and
 * runs are made by the first call that asks for them and then shared, so a drawing finds the
 * target as the one before left it.
 */
#include <algorithm>
#include <cstring>
#include <random>

#include "measure/Bench.h"
#include "platform/gui/raster/Font.h"

namespace platform::raster {
namespace {

constexpr int kWidth = 1024, kHeight = 768;

/// Two pictures as large as the screen.
struct Screen {
  Picture source{{kWidth, kHeight}};
  Picture target{{kWidth, kHeight}};
  // Takes its area from target and so must be declared after it: members are made in the order of
  // their declaration.
  Region clip{target.pixels().area()};

  Rect area() const { return target.pixels().area(); }
  Canvas canvas() const { return {target.pixels(), clip}; }
  Colour* colours() const { return reinterpret_cast<Colour*>(target.pixels().top); }
};

Screen& screen() {
  static Screen screen;
  return screen;
}

void copyMemory() {
  std::memcpy(screen().target.pixels().top, screen().source.pixels().top, sizeof(Colour) * kWidth * kHeight);
}

void copyWith(Operation operation, const Brush& brush) {
  copy(screen().canvas(), screen().area(), screen().source.pixels(), {}, operation, brush);
}

const Brush& pattern() {
  static const Brush brush = [] {
    Brush::Pattern pattern;
    // No two entries are alike, so the brush cannot pass for a single colour.
    for (size_t i = 0; i < pattern.size(); i++) pattern[i] = static_cast<Colour>(i * 0x030405);
    return Brush(pattern);
  }();
  return brush;
}

const std::u16string& line() {
  static const std::u16string text = [] {
    std::u16string text;
    while (text.size() < 100) text += u"Enter a single IP address or hostname. ";
    return text.substr(0, 100);
  }();
  return text;
}

Bench copying(
    "windows/copy", "copy a screen", [] { copyWith(Operation::kSource, {}); }, "memcpy", copyMemory);

Bench mixing(
    "windows/operation", "copy it by another raster operation", [] { copyWith(Operation(0xB8), 0x123456); },
    "memcpy", copyMemory);

Bench mixingPattern(
    "windows/pattern", "the same with a pattern brush", [] { copyWith(Operation(0xB8), pattern()); },
    "memcpy", copyMemory);

Bench filling(
    "windows/fill", "fill a screen", [] { fill(screen().canvas(), screen().area(), 0x123456); }, "std::fill",
    [] { std::fill_n(screen().colours(), kWidth * kHeight, Colour{0x123456}); });

void writeLine() {
  write(screen().canvas(), {5, 50}, *Font::get({}), line(), {.brush = 0xFF});
}

// The first line also loads the font.
Bench letters(
    "windows/letters", "write a line of 100 letters", writeLine, "change each of its pixels",
    [] {
      static const int width = Font::get({})->width(line());
      // The pen stands on row 50. With an ascent of 10 and a descent of 3 the text covers rows 40
      // to 52.
      for (int y = 40; y < 53; y++) {
        Colour* row = screen().colours() + y * kWidth + 5;
        for (int x = 0; x < width; x++) row[x] ^= 0xFF;
      }
    },
    writeLine);

/// A plate with holes, such as a button's picture has: 300 × 200 pixels in some 5400 runs, in any order.
const std::vector<Rect>& runs() {
  static const std::vector<Rect> runs = [] {
    std::vector<Rect> runs;
    for (int y = 0; y < 200; y++) {
      // 27 runs in each of 200 rows make 5400. A run is 5 to 8 wide and the next begins 11 further
      // on, so those of one row never touch.
      for (int x = y % 3; x + 9 < 300; x += 11) runs.push_back({x, y, x + 5 + (x + y) % 4, y + 1});
    }
    // The fixed seed gives the same order in every run of the program.
    std::shuffle(runs.begin(), runs.end(), std::mt19937(1));
    return runs;
  }();
  return runs;
}

/// As programs hand them over: 2000 at once.
Region regionOfRuns() {
  constexpr size_t kAtOnce = 2000;
  Region region;
  // Takes 2000, 2000 and 1400; std::min keeps the last step from going past the end.
  for (std::span<const Rect> left = runs(); !left.empty();
       left = left.subspan(std::min(kAtOnce, left.size()))) {
    region |= Region::of(left.first(std::min(kAtOnce, left.size())));
  }
  return region;
}

Bench region(
    "windows/region", "make a region of 5400 runs, cut it to a rectangle",
    [] {
      regionOfRuns() &= Region({10, 10, 280, 190});
    },
    "sort the runs",
    [] {
      std::vector<Rect> sorted = runs();
      std::sort(sorted.begin(), sorted.end(), [](const Rect& one, const Rect& other) {
        return one.top != other.top ? one.top < other.top : one.left < other.left;
      });
    });

}  // namespace
}  // namespace platform::raster
