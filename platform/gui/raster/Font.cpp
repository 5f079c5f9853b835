/*
 * Finds a font file for a name, keeps the level fonts made from it and writes text with their
 * letters. Font::get() picks file and size and makes the Font under one lock, which also guards
 * all work with typefaces. Letters then draws each character when it is first asked for and
 * publishes it through atomic pointers, so later readers need no lock. write() stamps the masks of
 * these letters with a single Filler and moves the pen by their advances.
 */
#include "platform/gui/raster/Font.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <cstring>
#include <deque>
#include <map>
#include <numbers>
#include <numeric>
#include <utility>

#include "platform/base/Immortal.h"
#include "platform/base/Lock.h"
#include "platform/gui/raster/Filler.h"
#include "platform/gui/raster/Loaded.h"

namespace platform::raster {
namespace {

constexpr char kFolder[] = "/usr/share/fonts/truetype/liberation/";

/// Faces and the files that have their widths. Those without a mark are only other names.
struct Face {
  const char* name;
  const char* file;
  bool isListed = false;
};
// The first entry serves all unknown names. Each file needs one listed entry, because faceOf()
// uses what it finds without checking for the end.
constexpr Face kFaces[] = {
    {"Arial", "LiberationSans", true},       {"Arial Narrow", "LiberationSansNarrow", true},
    {"Courier New", "LiberationMono", true}, {"Times New Roman", "LiberationSerif", true},
    {"Courier", "LiberationMono"},           {"Fixedsys", "LiberationMono"},
    {"Lucida Console", "LiberationMono"},    {"Terminal", "LiberationMono"},
    {"MS Serif", "LiberationSerif"},         {"Times", "LiberationSerif"},
};

const Face& find(const std::string& name) {
  const auto* face = std::find_if(std::begin(kFaces), std::end(kFaces), [&name](const Face& face) {
    return strcasecmp(face.name, name.c_str()) == 0;
  });
  return face == std::end(kFaces) ? kFaces[0] : *face;
}

std::string fileOf(const FontName& name) {
  constexpr const char* kStyles[] = {"-Regular.ttf", "-Bold.ttf", "-Italic.ttf", "-BoldItalic.ttf"};
  // Bold counts 1 and italic 2, so both together give 3, the last style.
  return kFolder + std::string(find(name.face).file) + kStyles[name.bold + 2 * name.italic];
}

struct Fonts {
  Lock lock;  // also for all that FreeType does
  // By file and size, so that names with the same file, such as "Courier" and "Courier New", share
  // one font.
  std::map<std::pair<std::string, int>, std::shared_ptr<const Font>> made GUARDED_BY(lock);
};

}  // namespace

/// The letters drawn so far. Who asks for one that is there takes no lock.
class Font::Letters {
public:
  // Takes no lock itself: Font::get() already holds it while a font is made.
  explicit Letters(std::unique_ptr<Typeface> typeface)
      : typeface_(std::move(typeface)), metrics_(typeface_->metrics()) {}
  ~Letters() {
    const LockHold held(immortal<Fonts>().lock);
    // Released here because members are destroyed only after this body, when the lock is no longer
    // held.
    typeface_.reset();
  }

  const Metrics& metrics() const { return metrics_; }

  const Letter& get(char16_t character) {
    // Acquiring pairs with the stores in draw(): who sees a pointer also sees what was written
    // before it was stored. If either pointer is still null, draw() makes what is lacking.
    if (const Page* page = pages_[character >> 8].load(std::memory_order_acquire)) {
      const Letter* letter = (*page)[character & 0xFF].load(std::memory_order_acquire);
      if (letter) return *letter;
    }
    return draw(character);
  }

  Path outline(char16_t character) {
    const LockHold held(immortal<Fonts>().lock);
    return Path(typeface_->outline(character));
  }

private:
  using Page = std::array<std::atomic<const Letter*>, 256>;

  const Letter& draw(char16_t character) {
    const LockHold held(immortal<Fonts>().lock);
    std::atomic<Page*>& page = pages_[character >> 8];
    if (!page) page = &pagesMade_.emplace_back();
    std::atomic<const Letter*>& place = (*page)[character & 0xFF];
    // Checked again under the lock, since another thread may have drawn the letter in the
    // meantime.
    if (!place) {
      Typeface::Drawn& drawn = drawn_.emplace_back(typeface_->draw(character));
      // The bits get their address only once the letter lies in its final place. The pointer to it
      // is stored last, since readers without the lock may use it at once.
      drawn.letter.mask.bits = drawn.bits.data();
      place = &drawn.letter;
    }
    return *place;
  }

  std::unique_ptr<Typeface> typeface_;
  const Metrics metrics_;
  std::array<std::atomic<Page*>, 256> pages_ = {};
  // Deques, because adding at their end moves no element: get() hands out references, and pages_
  // holds pointers.
  std::deque<Page> pagesMade_;
  std::deque<Typeface::Drawn> drawn_;
};

Font::Font(const std::string& file, int size, int angle)
    : angle_(angle),
      cosine_(std::cos(angle * std::numbers::pi / 1800)),
      sine_(std::sin(angle * std::numbers::pi / 1800)),
      letters_(std::make_unique<Letters>(Loaded::library().open(file.c_str(), size, angle))) {}
Font::~Font() = default;

// Rows count downwards, so turning against the clock leads up: at an angle of 900, (10, 0) becomes
// (0, -10), and along() makes 10 of that again.
Point Font::turn(Point way) const {
  return {static_cast<int>(std::lround(way.x * cosine_ + way.y * sine_)),
          static_cast<int>(std::lround(way.y * cosine_ - way.x * sine_))};
}

int Font::along(Point way) const {
  return static_cast<int>(std::lround(way.x * cosine_ - way.y * sine_));
}

std::shared_ptr<const Font> Font::get(const FontName& name) {
  const std::string file = fileOf(name);
  const int size = std::clamp(name.size, 1, kGreatestSize);
  auto& fonts = immortal<Fonts>();
  const LockHold held(fonts.lock);
  // Whole turns count as level: 3600 leaves 0. Turned fonts are not entered in the map and go with
  // their last owner.
  if (const int angle = name.angle % 3600) return std::shared_ptr<const Font>(new Font(file, size, angle));
  std::shared_ptr<const Font>& font = fonts.made[{file, size}];
  // If this throws, the entry stays empty and the next call tries again.
  if (!font) font.reset(new Font(file, size, 0));
  return font;
}

std::shared_ptr<const Font> Font::withHeight(FontName name, int height) {
  const int angle = std::exchange(name.angle, 0);
  name.size = kGreatestSize;
  // Estimates from the greatest size, where rounding matters least, and adds 1 for the fraction
  // cut off; the loop then steps down until the lines fit or the size is 1. Were they 4700 high at
  // size 4096, a height of 13 would begin at 12. The angle is put aside so that the fonts tried
  // are those kept in the map.
  name.size = 1 + static_cast<int>(int64_t{height} * kGreatestSize / get(name)->metrics().height());
  while (name.size > 1 && get(name)->metrics().height() > height) name.size--;
  name.angle = angle;
  return get(name);
}

std::vector<std::string> Font::faces() {
  std::vector<std::string> names;
  for (const Face& face : kFaces) {
    if (face.isListed) names.emplace_back(face.name);
  }
  return names;
}

std::string Font::faceOf(const std::string& name) {
  const std::string_view file = find(name).file;
  return std::ranges::find_if(kFaces, [file](const Face& face) { return face.isListed && face.file == file; })
      ->name;
}

const Font::Metrics& Font::metrics() const {
  return letters_->metrics();
}

const Font::Letter& Font::letter(char16_t character) const {
  return letters_->get(character);
}

Path Font::outline(char16_t character) const {
  return letters_->outline(character);
}

int Font::width(std::u16string_view text) const {
  return std::accumulate(text.begin(), text.end(), 0,
                         [this](int sum, char16_t character) { return sum + letter(character).advance; });
}

size_t Font::fitting(std::u16string_view text, int width) const {
  // The letter that brings the rest below zero is not counted; one that uses it up exactly is. Two
  // letters of 6 pixels fit into 12, but only one into 11.
  size_t count = 0;
  while (count < text.size() && (width -= letter(text[count]).advance) >= 0) count++;
  return count;
}

int write(const Canvas& to, Point pen, const Font& font, std::u16string_view text, const TextStyle& style) {
  int gone = 0;
  Filler filler(to, style.brush, Operation::kBrush);
  for (size_t i = 0; i < text.size(); i++) {
    const Font::Letter& letter = font.letter(text[i]);
    // Turns the whole way gone so far, not each advance, so that rounding errors do not add up
    // along the line.
    filler.stamp(pen + font.turned({gone, 0}) + letter.offset, letter.mask);
    // Letters beyond the end of the given advances move the pen by their own.
    gone += i < style.advances.size() ? style.advances[i] : letter.advance;
  }
  const Font::Metrics& metrics = font.metrics();
  const auto drawLine = [&](int below) {
    filler.fill({pen.x, pen.y + below, pen.x + gone, pen.y + below + metrics.lineThickness});
  };
  if (style.underlined) drawLine(metrics.underline);
  if (style.struckOut) drawLine(metrics.strikeOut);
  return gone;
}

}  // namespace platform::raster
