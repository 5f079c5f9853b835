#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Path.h"

namespace platform::raster {

/// What a font is asked for by.
struct FontName {
  /// In any capitals. "Arial", "Times New Roman", "Courier New" and their like have a face of the same widths; every
  /// other name gets the one of "Arial", which is also that of the windows.
  std::string face = "MS Shell Dlg";
  /// Pixels from the highest to the lowest point of the square that the letters are designed in: 11 in windows.
  int size = 11;
  bool bold = false;
  bool italic = false;
  /// By which the text is turned against the clock, in tenths of a degree.
  int angle = 0;
};

/// The letters of one face in one size, without grey pixels: colours stay exact, and a text drawn over itself does not
/// grow bolder. All sizes are in pixels.
class PLATFORM_INNER Font {
public:
  static constexpr int kGreatestSize = 4096;

  /// Made when first asked for and kept from then on, for all threads; but turned ones live as long as somebody has
  /// them. Throws std::runtime_error on a machine without the fonts.
  static std::shared_ptr<const Font> get(const FontName& name);
  /// The same face, so large that ascent and descent together are `height`.
  static std::shared_ptr<const Font> withHeight(FontName name, int height);
  /// The faces there are, for lists of fonts.
  static std::vector<std::string> faces();
  /// Which of them stands in for this name.
  static std::string faceOf(const std::string& name);

  struct Metrics {
    int size = 0;
    /// Above and below the line on which letters stand. A line of text is as high as both.
    int ascent = 0;
    int descent = 0;
    /// What the ascent has beyond the size, for accents.
    int internalLeading = 0;
    /// Space that the designer wants between two lines.
    int externalLeading = 0;
    int meanWidth = 0;
    int greatestWidth = 0;
    int weight = 400;
    bool italic = false;
    bool fixedWidth = false;
    /// How far below the line of the letters the underline begins, and how thick it is; the same for striking out.
    int underline = 0;
    int strikeOut = 0;
    int lineThickness = 1;
    /// Of the font's own file: 1.07.
    double revision = 0;
    char16_t first = 0;
    char16_t last = 0;

    int height() const { return ascent + descent; }
  };
  const Metrics& metrics() const;

  /// Sizes and widths are those of a level text. What lies so far from the pen in one lies there in this.
  Point turned(Point way) const { return angle_ == 0 ? way : turn(way); }
  /// And back: how far such a way goes along the line.
  int along(Point way) const;
  bool isTurned() const { return angle_ != 0; }

  struct Letter {
    Mask mask;
    /// From the pen's place on the line to the mask's upper left corner.
    Point offset;
    int advance = 0;
  };
  /// What the font lacks is an empty box. Valid as long as the font.
  const Letter& letter(char16_t character) const;
  int width(std::u16string_view text) const;
  /// How many letters fit into so many pixels.
  size_t fitting(std::u16string_view text, int width) const;
  /// The letter's outline, drawn from the pen's place on the line. Fill it by winding.
  Path outline(char16_t character) const;

  ~Font();

private:
  class Letters;
  Font(const std::string& file, int size, int angle);
  Point turn(Point way) const;

  const int angle_;
  const double cosine_, sine_;
  std::unique_ptr<Letters> letters_;
};

struct TextStyle {
  Brush brush;
  /// These lines are level.
  bool underlined = false;
  bool struckOut = false;
  /// How far the pen goes after each letter, instead of the letters' own widths.
  std::span<const int> advances = {};
};

/// Writes from the pen's place on the line on which the letters stand; the upper border of a text is metrics().ascent
/// above it. Returns how far the pen has gone. Paints no background.
PLATFORM_INNER int write(const Canvas& to, Point pen, const Font& font, std::u16string_view text,
                         const TextStyle& style);

}  // namespace platform::raster
