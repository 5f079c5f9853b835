/*
 * Reads a print stream command by command and saves its pages as PNG pictures. What add gets is
 * gathered in arrived_ until takeCommand finds a whole command at the front; beginPage lays out a
 * white page, draw fills in rows, and endPage hands the pixels to a thread that saves them. The
 * first thing that makes no sense clears isReadable_ for good, and from then on add ignores what
 * comes.
 */
#include "platform/devices/functions/Pages.h"

#include <algorithm>

#include "platform/gui/raster/Png.h"

namespace platform {
namespace {

constexpr std::string_view kBegin("\x1B@", 2), kPage("\x1B*p\0", 4), kLine("\x1B*l\0", 4),
    kPageEnd("\x1B*e\0", 4), kEnd("\x1B*\x82\0\0\0\0\xAC", 8);
constexpr size_t kPixel = 3;
constexpr size_t kWidest = 1 << 16, kLargest = size_t{1} << 29;  // what no paper has is nonsense

size_t numberAt(std::string_view bytes, size_t at) {
  size_t number = 0;
  // The lowest byte comes first: 00 02 00 00 is 512.
  for (size_t i = 0; i < 4; ++i) number |= size_t{static_cast<uint8_t>(bytes[at + i])} << 8 * i;
  return number;
}

}  // namespace

void Pages::add(std::string_view bytes) {
  if (!isReadable_) return;
  arrived_ += bytes;
  std::string_view rest = arrived_;
  while (isReadable_ && takeCommand(rest)) {
  }
  arrived_.erase(0, isReadable_ ? arrived_.size() - rest.size() : arrived_.npos);
}

bool Pages::takeCommand(std::string_view& rest) {
  auto take = [&](size_t size) {
    rest.remove_prefix(size);
    return true;
  };
  // A command that has not come whole yet.
  for (std::string_view command : {kBegin, kPage, kLine, kPageEnd, kEnd})
    if (rest.size() < command.size() && command.starts_with(rest)) return false;

  if (rest.starts_with(kBegin)) return take(kBegin.size());
  if (rest.starts_with(kEnd)) return take(kEnd.size());
  if (rest.starts_with(kPage)) {
    constexpr size_t kSize = 4 + 6 * 4;
    if (rest.size() < kSize) return false;
    beginPage(numberAt(rest, 4), numberAt(rest, 8));
    return take(kSize);
  }
  if (rest.starts_with(kLine) && width_ > 0) {
    constexpr size_t kHead = 4 + 2 * 4;
    if (rest.size() < kHead) return false;
    const size_t number = numberAt(rest, 4), size = numberAt(rest, 8);
    // A run takes most room when it holds a single pixel, four bytes, so a row of 6 pixels has 24
    // at most. This is checked before the wait for the rest, or a nonsensical size would gather
    // data on and on.
    isReadable_ = size <= width_ * (kPixel + 1);
    if (!isReadable_ || rest.size() < kHead + size) return false;
    draw(number, rest.substr(kHead, size));
    return take(kHead + size);
  }
  if (rest.starts_with(kPageEnd) && width_ > 0) {
    endPage();
    return take(kPageEnd.size());
  }
  return isReadable_ = false;
}

void Pages::beginPage(size_t width, size_t height) {
  isReadable_ = width > 0 && width <= kWidest && width * height * kPixel <= kLargest;
  if (!isReadable_) return;
  width_ = width;
  pixels_.assign(width * height * kPixel, '\xFF');
}

// A banner goes on below the page's end.
void Pages::draw(size_t number, std::string_view runs) {
  const size_t rowSize = width_ * kPixel, begin = number * rowSize;
  isReadable_ = begin + rowSize <= kLargest;
  if (!isReadable_) return;
  if (pixels_.size() < begin + rowSize) pixels_.resize(begin + rowSize, '\xFF');
  for (size_t at = begin; !runs.empty();) {
    const size_t control = static_cast<uint8_t>(runs[0]);
    const bool isRepeated = control > 128;
    const size_t count = isRepeated ? 257 - control : control + 1,
                 size = isRepeated ? kPixel : count * kPixel;
    // The control byte counts in runs.size(), hence more than size. FF repeats one pixel 257 - 255
    // = 2 times, 0B copies 12 pixels as they are, and 128 stands for neither.
    isReadable_ = control != 128 && runs.size() > size && at + count * kPixel <= begin + rowSize;
    if (!isReadable_) return;
    for (size_t done = 0; done < count * kPixel; done += size)
      at = std::copy_n(&runs[1], size, pixels_.begin() + static_cast<ptrdiff_t>(at)) - pixels_.begin();
    runs.remove_prefix(1 + size);
  }
}

bool Pages::end() {
  // get comes first, so that the result is fetched even after an earlier failure. It leaves
  // picture_ invalid, and a second call only repeats the answer.
  if (picture_.valid()) areSaved_ = picture_.get() && areSaved_;
  return areSaved_;
}

void Pages::endPage() {
  const std::filesystem::path file =
      document_.parent_path() / (document_.stem().string() + "-page-" + std::to_string(++pages_) + ".png");
  // That takes seconds for a large one, and the next page is on its way.
  auto picture =
      std::async(std::launch::async, [file, width = width_, pixels = std::move(pixels_)]() mutable {
        return raster::savePng(
            {.top = reinterpret_cast<std::byte*>(pixels.data()),
             .pitch = static_cast<ptrdiff_t>(width * kPixel),
             .size = {static_cast<int>(width), static_cast<int>(pixels.size() / kPixel / width)},
             .format = raster::Format::k24RedFirst},
            file);
      });
  // Replacing the future would lose the result of the page before, so that is collected first.
  end();
  picture_ = std::move(picture);
  width_ = 0;
  pixels_.clear();
}

}  // namespace platform
