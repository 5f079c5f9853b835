/*
 * Gathers the bytes of a picture while they still arrive, and takes samples from it in whatever
 * area, resolution and colour mode is wanted. The head is read once, as soon as enough bytes are
 * there or in finish; until the height is known, progress stays at 0 and nothing counts as
 * reached. Sampling picks the one source pixel under the middle of each target pixel, without
 * blending.
 */
#include "outside/scw/Glass.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>

#include "framework/base/Exception.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

constexpr int kGreyWidth = 64;
constexpr size_t kMostHead = 512;  // with comments

// Rounds to the nearest: 8.5 inches at 75 dpi are 637.5, which gives 638 pixels.
int countPixels(double inches, int dpi) {
  // What is too much for an int is too much for memory as well.
  return static_cast<int>(std::min(inches * dpi + 0.5, 1e9));
}

/// In the middle of the n-th pixel, from the edge of the glass.
double positionOf(int n, double begin, int dpi) {
  return begin + (n + 0.5) / dpi;
}

struct Head {
  int width, height, channels;
  size_t size;
};

/// The numbers behind "P5" or "P6", between blanks and comments. One blank ends them.
std::optional<Head> parseHead(const std::string& bytes) {
  if (!bytes.starts_with("P5") && !bytes.starts_with("P6")) return {};
  size_t at = 2;
  int numbers[3];
  for (int& number : numbers) {
    const size_t before = at;
    while (at < bytes.size() && (std::isspace(static_cast<BYTE>(bytes[at])) || bytes[at] == '#'))
      at = bytes[at] == '#' ? std::min(bytes.find('\n', at), bytes.size()) : at + 1;
    auto [end, error] = std::from_chars(bytes.data() + at, bytes.data() + bytes.size(), number);
    // An unmoved position means that no blank or comment stood before the number, so "P5850" is
    // refused.
    if (at == before || error != std::errc() || number <= 0) return {};
    at = static_cast<size_t>(end - bytes.data());
  }
  // Just one blank is skipped, since the next byte is already a pixel and may look like a blank
  // itself.
  if (at >= bytes.size() || !std::isspace(static_cast<BYTE>(bytes[at])) || numbers[2] != 255) return {};
  return Head{numbers[0], numbers[1], bytes[1] == '5' ? 1 : 3, at + 1};
}

}  // namespace

int Sampling::columns() const {
  return countPixels(area.width, xDpi);
}
int Sampling::rows() const {
  return countPixels(area.height, yDpi);
}

Image Sampling::makeImage(int rows) const {
  Image image = Image::make(columns(), rows,
                            mode == ScanInfo::kColour ? 24
                            : mode == ScanInfo::kGrey ? 8
                                                      : 1);
  // DIB headers count pixels per metre: 150 dpi become 5906.
  auto perMetre = [](int dpi) { return static_cast<LONG>(std::floor(dpi / 0.0254 + 0.5)); };
  ImageView view(image);
  view.header().biXPelsPerMeter = perMetre(xDpi);
  view.header().biYPelsPerMeter = perMetre(yDpi);
  return image;
}

void Glass::add(const std::string& bytes) {
  bytes_ += bytes;
  // Waits for 512 bytes, lest a head be parsed while half of it is missing. A shorter picture has
  // its head read in finish.
  if (!width_ && bytes_.size() >= kMostHead) readHead();
}

void Glass::readHead() {
  if (auto head = parseHead(bytes_.substr(0, kMostHead))) {
    width_ = head->width, height_ = head->height, channels_ = head->channels;
    begin_ = head->size;
  } else {
    // A width marks the head as settled. The height stays 0 until finish can work it out from the
    // size.
    width_ = kGreyWidth;
  }
}

void Glass::finish() {
  if (!width_) readHead();
  const size_t row = static_cast<size_t>(width_) * static_cast<size_t>(channels_),
               size = bytes_.size() - begin_;
  // Without a head, 6400 bytes make 100 rows of 64. 6410 bytes leave a remainder of 10 and are
  // refused below, as is an empty picture.
  if (!height_) height_ = static_cast<int>(size / row);
  // By division: the numbers of the head may be anything.
  if (height_ == 0 || size / row != static_cast<size_t>(height_) || size % row != 0)
    throw Exception("Glass::finish()", SCANCORE_DIB_ERROR);
}

int Glass::progress() const {
  if (!height_) return 0;
  const double all = static_cast<double>(width_) * height_ * channels_;
  return static_cast<int>(std::min(99.0, 99 * static_cast<double>(bytes_.size() - begin_) / all));
}

bool Glass::reaches(double inches) const {
  if (!height_) return false;
  const double rows = static_cast<double>(bytes_.size() - begin_) / width_ / channels_;
  // One row more than the inches need, but no more than there are: 5.5 inches of 1100 rows ask for
  // 551.
  return rows >= std::min(std::ceil(inches / kHeight * height_) + 1, static_cast<double>(height_));
}

// The row must have arrived, which reaches or finish tells. Pixels beyond the glass are left as
// they were, so the image must start out white.
void Glass::sample(const Sampling& sampling, int row, BYTE* pixels) const {
  const double y = std::floor(positionOf(row, sampling.area.y, sampling.yDpi) / kHeight * height_);
  if (!(y >= 0 && y < height_)) return;  // nor for a place that is no number
  const auto* source = reinterpret_cast<const BYTE*>(bytes_.data()) + begin_ +
                       static_cast<size_t>(y) * static_cast<size_t>(width_) * static_cast<size_t>(channels_);
  const int columns = sampling.columns();
  for (int column = 0; column < columns; ++column) {
    const double x = std::floor(positionOf(column, sampling.area.x, sampling.xDpi) / kWidth * width_);
    if (!(x >= 0 && x < width_)) continue;
    const BYTE* pixel = source + static_cast<size_t>(x) * static_cast<size_t>(channels_);
    // With three channels these are bytes 0, 1 and 2; with one channel all three are byte 0.
    const BYTE red = pixel[0], green = pixel[channels_ / 2], blue = pixel[channels_ - 1];
    const int grey = greyOf(red, green, blue);
    if (sampling.mode == ScanInfo::kColour) {
      pixels[3 * column] = blue, pixels[3 * column + 1] = green, pixels[3 * column + 2] = red;
    } else if (sampling.mode == ScanInfo::kGrey) {
      pixels[column] = static_cast<BYTE>(grey);
    } else if (grey < kWhiteFrom) {
      // Black clears a bit, the leftmost pixel being the highest: column 10 is bit 0x20 of byte 1.
      pixels[column / 8] &= static_cast<BYTE>(~(0x80 >> column % 8));
    }
  }
}

}  // namespace kiv
