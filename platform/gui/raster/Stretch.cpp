#include <algorithm>
#include <cmath>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Rows.h"

namespace platform::raster {

/// Pixels of the source, side by side.
struct Group {
  int begin;
  int end;
};

/// One direction of a stretch: the pixels from `begin` to `end` of a picture become `to` others.
class Axis {
public:
  Axis(int begin, int end, int to, int size)
      : begin_(std::min(begin, end)),
        from_(std::abs(int64_t{end} - begin)),
        to_(to),
        isMirrored_(end < begin),
        first_(std::max(-begin_, int64_t{0})),
        last_(std::min(size - begin_, from_)) {}

  bool has(int i) const { return from_ > 0 && first_ <= middle(i) && middle(i) < last_; }

  /// The one under the middle of the i-th pixel of the result.
  Group one(int i) const { return group(middle(i), middle(i) + 1); }

  /// All that fall together there. Each belongs to one pixel alone.
  Group all(int i) const {
    return from_ <= to_ ? one(i) : group(place(i) * from_ / to_, (place(i) + 1) * from_ / to_);
  }

  /// All that it touches, and how much each has of it: 1 together. One that grows lies between the middles of two.
  Group shares(int i, std::vector<float>& shares) const {
    const double scale = static_cast<double>(from_) / to_, middle = (place(i) + 0.5) * scale;
    const double reach = std::max(scale, 1.0) / 2;
    const double left = std::max<double>(middle - reach, first_),
                 right = std::min<double>(middle + reach, last_);
    const auto begin = static_cast<int64_t>(left), end = static_cast<int64_t>(std::ceil(right));
    for (int64_t pixel = begin; pixel < end; pixel++) {
      const double covered = std::min(right, pixel + 1.0) - std::max(left, pixel + 0.0);
      shares.push_back(static_cast<float>(covered / (right - left)));
    }
    return group(begin, end);
  }

private:
  int64_t place(int i) const { return isMirrored_ ? to_ - 1 - i : i; }
  int64_t middle(int i) const { return (2 * place(i) + 1) * from_ / (2 * to_); }
  Group group(int64_t begin, int64_t end) const {
    return {static_cast<int>(begin_ + std::max(begin, first_)),
            static_cast<int>(begin_ + std::min(end, last_))};
  }

  const int64_t begin_;
  const int64_t from_;
  const int64_t to_;
  const bool isMirrored_;
  /// The part that lies in the picture.
  const int64_t first_;
  const int64_t last_;
};

/// What a stretch reads and what shows of its result, both counted from the corner of the area.
struct Stretched {
  const Pixels& from;
  const Axis& columns;
  const Axis& rows;
  Rect visible;
};

/// Makes rows out of pixels as they are; those that fall together are united bit by bit, if at all.
class Picker {
public:
  Picker(const Stretched& stretched, Shrinking shrinking)
      : rows_(stretched.rows), source_(stretched.from), shrinking_(shrinking) {
    for (int x = stretched.visible.left; x < stretched.visible.right; x++) {
      columns_.push_back(pick(stretched.columns, x));
    }
    left_ = std::min(columns_.front().begin, columns_.back().begin);
    width_ = std::max(columns_.front().end, columns_.back().end) - left_;
  }

  void make(int i, Colour* row) {
    const Group group = pick(rows_, i);
    for (int y = group.begin; y < group.end; y++) {
      const Colour* source = source_.read({left_, y}, width_) - left_;
      for (size_t x = 0; x < columns_.size(); x++) {
        Colour colour = source[columns_[x].begin];
        for (int next = columns_[x].begin + 1; next < columns_[x].end; next++)
          colour = unite(colour, source[next]);
        row[x] = y == group.begin ? colour : unite(row[x], colour);
      }
    }
  }

private:
  Group pick(const Axis& axis, int i) const {
    return shrinking_ == Shrinking::kDrop ? axis.one(i) : axis.all(i);
  }
  Colour unite(Colour one, Colour other) const {
    return shrinking_ == Shrinking::kKeepBlack ? one & other : one | other;
  }

  const Axis& rows_;
  Rows source_;
  const Shrinking shrinking_;
  std::vector<Group> columns_;
  int left_;
  int width_;
};

/// Makes rows of mixed colours: first along each source row, then across them.
class Blender {
public:
  explicit Blender(const Stretched& stretched) : rows_(stretched.rows), source_(stretched.from) {
    for (int x = stretched.visible.left; x < stretched.visible.right; x++) {
      columns_.push_back(stretched.columns.shares(x, shares_));
    }
    left_ = std::min(columns_.front().begin, columns_.back().begin);
    width_ = std::max(columns_.front().end, columns_.back().end) - left_;
  }

  void make(int i, Colour* row) {
    std::vector<float> shares;
    const Group group = rows_.shares(i, shares);
    std::vector<Light> sum(columns_.size());
    for (int y = group.begin; y < group.end; y++) {
      const std::vector<Light>& narrow = along(y);
      for (size_t x = 0; x < sum.size(); x++) sum[x].add(narrow[x], shares[y - group.begin]);
    }
    std::transform(sum.begin(), sum.end(), row, [](const Light& light) { return light.colour(); });
  }

private:
  struct Light {
    float red = 0, green = 0, blue = 0;

    static Light of(Colour colour) {
      return {static_cast<float>(colour >> 16 & 0xFF), static_cast<float>(colour >> 8 & 0xFF),
              static_cast<float>(colour & 0xFF)};
    }
    void add(const Light& other, float share) {
      red += other.red * share;
      green += other.green * share;
      blue += other.blue * share;
    }
    Colour colour() const {
      return static_cast<Colour>(red + 0.5F) << 16 | static_cast<Colour>(green + 0.5F) << 8 |
             static_cast<Colour>(blue + 0.5F);
    }
  };

  /// A source row in the result's width. Neighbours of the result share the last one or two.
  const std::vector<Light>& along(int y) {
    Narrow& narrow = last_[y % 2];
    if (narrow.y == y) return narrow.row;
    narrow = {y, std::vector<Light>(columns_.size())};
    const Colour* source = source_.read({left_, y}, width_) - left_;
    const float* share = shares_.data();
    for (size_t x = 0; x < columns_.size(); x++) {
      for (int from = columns_[x].begin; from < columns_[x].end; from++) {
        narrow.row[x].add(Light::of(source[from]), *share++);
      }
    }
    return narrow.row;
  }

  struct Narrow {
    int y = -1;
    std::vector<Light> row;
  };

  const Axis& rows_;
  Rows source_;
  std::vector<Group> columns_;
  std::vector<float> shares_;
  int left_;
  int width_;
  Narrow last_[2];
};

/// Takes away what the source has no pixels for.
static Rect reached(Rect visible, const Axis& columns, const Axis& rows) {
  while (!visible.isEmpty() && !columns.has(visible.left)) visible.left++;
  while (!visible.isEmpty() && !columns.has(visible.right - 1)) visible.right--;
  while (!visible.isEmpty() && !rows.has(visible.top)) visible.top++;
  while (!visible.isEmpty() && !rows.has(visible.bottom - 1)) visible.bottom--;
  return visible;
}

void stretch(const Canvas& to, const Rect& area, const Pixels& from, const Rect& part, Shrinking shrinking,
             Operation operation, const Brush& brush) {
  if (area.isEmpty()) return;
  const Axis columns(part.left, part.right, area.width(), from.size.width);
  const Axis rows(part.top, part.bottom, area.height(), from.size.height);
  const Rect drawn = area & to.pixels.area() & to.clip.bounds();
  const Rect visible = reached(drawn + (Point{} - area.corner()), columns, rows);
  if (visible.isEmpty()) return;

  // Some rows at a time stay in the processor's cache. But a picture that is stretched into itself must be read to the
  // end first.
  const int height = overlap(to.pixels, visible + area.corner(), from, from.area()) ? visible.height() : 32;
  Picture strip({visible.width(), std::min(height, visible.height())});
  const auto draw = [&](auto maker) {
    for (int top = visible.top; top < visible.bottom; top += height) {
      const Rect rest = {visible.left, top, visible.right, std::min(top + height, visible.bottom)};
      for (int y = rest.top; y < rest.bottom; y++) {
        maker.make(y, reinterpret_cast<Colour*>(strip.pixels().row(y - top)));
      }
      copy(to, rest + area.corner(), strip.pixels(), {}, operation, brush);
    }
  };
  const Stretched stretched = {from, columns, rows, visible};
  if (shrinking == Shrinking::kMix) {
    draw(Blender(stretched));
  } else {
    draw(Picker(stretched, from.format == Format::k1 ? shrinking : Shrinking::kDrop));
  }
}

}  // namespace platform::raster
