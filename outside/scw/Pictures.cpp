/*
 * Reads and writes BMP files, converts pictures and finds what is printed on them. Pictures in
 * memory are opened through WholeView, so a broken one ends in an exception with
 * SCANCORE_DIB_ERROR before its pixels are touched. Processing builds a new image and leaves the
 * given one alone. Both searches first turn the picture into Marks, one flag for each pixel, and
 * then work on these alone.
 */
#include "outside/scw/Pictures.h"

#include <algorithm>
#include <cstring>
#include <functional>

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "outside/scw/Glass.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

#pragma pack(push, 2)
// Packed to two bytes because the size follows the type at offset 2 in the file. With natural
// alignment it would move to offset 4 and the head would grow to 16 bytes.
struct FileHead {
  char type[2] = {'B', 'M'};
  DWORD size;
  DWORD reserved = 0;
  DWORD rowsAt;
};
#pragma pack(pop)
static_assert(sizeof(FileHead) == 14);

constexpr LONG kPixelsPerMetre = 2953;  // 75 dpi

[[noreturn]] void refuse() {
  throw Exception("This is no picture", SCANCORE_DIB_ERROR);
}

/// Of a whole picture, or none.
struct WholeView : ImageView {
  explicit WholeView(HGLOBAL image) : ImageView(image) {
    if (!isWhole()) refuse();
  }
};

std::string readFile(const std::string& path) {
  Handle file(CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING,
                          FILE_ATTRIBUTE_NORMAL, nullptr));
  if (!file) refuse();
  std::string bytes;
  char block[65536];
  // A failed read ends the loop like the end of the file; loadPicture then refuses a picture whose
  // rows are cut short.
  for (DWORD size; ReadFile(file.get(), block, sizeof block, &size, nullptr) && size > 0;)
    bytes.append(block, size);
  return bytes;
}

// Judged by the weakest channel, so that bright colours are not taken for white: yellow (255, 255,
// 0) has a grey of 226, but its darkest is 0.
BYTE darkest(const RGBQUAD& pixel) {
  return std::min({pixel.rgbRed, pixel.rgbGreen, pixel.rgbBlue});
}

int greyOf(const RGBQUAD& pixel) {
  return kiv::greyOf(pixel.rgbRed, pixel.rgbGreen, pixel.rgbBlue);
}

void invert(std::span<BYTE> bytes) {
  for (BYTE& byte : bytes) byte = static_cast<BYTE>(~byte);
}

}  // namespace

Image loadPicture(const std::string& path) {
  const std::string bytes = readFile(path);
  FileHead file;
  BITMAPINFOHEADER header;
  if (bytes.size() < sizeof file + sizeof header) refuse();
  std::memcpy(&file, bytes.data(), sizeof file);
  std::memcpy(&header, bytes.data() + sizeof file, sizeof header);
  const bool isKnown = header.biBitCount == 1 || header.biBitCount == 8 || header.biBitCount == 24;
  // INT_MIN is refused because std::abs has no positive int for it. The limit on rowsAt keeps the
  // subtraction from the file's size further down from wrapping.
  if (std::memcmp(file.type, "BM", 2) != 0 || header.biSize < sizeof header ||
      header.biCompression != BI_RGB || !isKnown || header.biWidth <= 0 || header.biHeight == 0 ||
      header.biHeight == INT_MIN || file.rowsAt > bytes.size())
    refuse();

  Image image = Image::make(header.biWidth, std::abs(header.biHeight), header.biBitCount);
  ImageView view(image);
  const size_t size = view.rowSize() * static_cast<size_t>(view.height());
  if (bytes.size() - file.rowsAt < size) refuse();
  for (int y = 0; y < view.height(); ++y) {
    // A positive height means that the file begins with the bottom row: of 100 rows, the top one
    // is read from place 99. A negative height means top to bottom.
    const int place = header.biHeight < 0 ? y : view.height() - 1 - y;
    std::memcpy(view.row(y), bytes.data() + file.rowsAt + view.rowSize() * static_cast<size_t>(place),
                view.rowSize());
  }
  view.header().biXPelsPerMeter = header.biXPelsPerMeter > 0 ? header.biXPelsPerMeter : kPixelsPerMetre;
  view.header().biYPelsPerMeter = header.biYPelsPerMeter > 0 ? header.biYPelsPerMeter : kPixelsPerMetre;

  // Its own colours; those that it has not are black.
  const size_t colours = (view.headSize() - sizeof header) / sizeof(RGBQUAD),
               coloursAt = sizeof file + header.biSize;
  if (colours > 0 && coloursAt <= file.rowsAt) {
    std::memset(view.colours(), 0, colours * sizeof(RGBQUAD));
    // Whatever lies between the start of the table and the rows is taken, up to a full table: 64
    // bytes there give 16 colours.
    const size_t own = std::min(colours * sizeof(RGBQUAD), file.rowsAt - coloursAt);
    std::memcpy(view.colours(), bytes.data() + coloursAt, own);
  }
  return image;
}

// Writes under a second name first, so that a failed write leaves the old picture in place. A
// failure on the way removes the new file and throws.
void savePicture(HGLOBAL image, const std::string& path) {
  const WholeView view(image);
  const FileHead head{.size = static_cast<DWORD>(sizeof head + view.block().size()),
                      .rowsAt = static_cast<DWORD>(sizeof head + view.headSize())};
  const std::string written = path + ".new";
  DeleteFileA(written.c_str());  // in an open folder it may be a stranger's, and would stay his
  // CREATE_NEW fails if the name is still taken, so nothing is written into a file that could not
  // be deleted.
  Handle file(
      CreateFileA(written.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr));
  auto write = [&](const void* bytes, size_t size) {
    DWORD count = 0;
    return WriteFile(file.get(), bytes, static_cast<DWORD>(size), &count, nullptr) && count == size;
  };
  if (!file) refuse();
  const bool isWhole = write(&head, sizeof head) && write(view.block().data(), view.block().size());
  // The file was opened without sharing, so it has to be closed before it can be moved.
  file.close();
  // MoveFileA does not replace an existing file, so the old one has to go first.
  if (isWhole) DeleteFileA(path.c_str());
  if (isWhole && MoveFileA(written.c_str(), path.c_str())) return;
  DeleteFileA(written.c_str());
  refuse();
}

Image process(HGLOBAL image, const Processing& processing, Progress& progress) {
  const WholeView from(image);
  const int before = from.header().biBitCount;
  // Modes other than grey and black and white keep the depth of the source.
  const int wanted = processing.colourMode == ImgInfo::kGrey            ? 8
                     : processing.colourMode == ImgInfo::kBlackAndWhite ? 1
                                                                        : before;
  Image processed = Image::make(from.width(), from.height(), wanted);
  const ImageView to(processed);
  to.header().biXPelsPerMeter = from.header().biXPelsPerMeter;
  to.header().biYPelsPerMeter = from.header().biYPelsPerMeter;
  // Rows of the same depth are copied as they are, and their indices mean the right colours only
  // with the same table.
  if (wanted == before) std::memcpy(to.colours(), from.colours(), from.headSize() - sizeof(BITMAPINFOHEADER));

  for (int y = 0; y < from.height(); ++y) {
    progress.report(99 * y / from.height());
    BYTE* row = to.row(y);
    if (wanted == before) {
      std::memcpy(row, from.row(y), from.rowSize());
      continue;
    }
    for (int x = 0; x < from.width(); ++x) {
      // The pixel is asked for as a colour, so this works for each source depth, with or without a
      // colour table.
      const int grey = greyOf(from.pixel(x, y));
      if (wanted == 8)
        row[x] = static_cast<BYTE>(grey);
      else if (grey < kWhiteFrom)
        row[x / 8] &= static_cast<BYTE>(~(0x80 >> x % 8));
    }
  }
  if (processing.isInverted) {
    // With a colour table it is enough to invert the table, and the rows keep their indices. A
    // picture without one has its colours in the rows, so those are inverted.
    const size_t colours = to.headSize() - sizeof(BITMAPINFOHEADER);
    if (colours > 0)
      invert({reinterpret_cast<BYTE*>(to.colours()), colours});
    else
      invert({to.rows(), to.rowSize() * static_cast<size_t>(to.height())});
  }
  return processed;
}

namespace {

bool isEmpty(const RECT& area) {
  return area.left >= area.right || area.top >= area.bottom;
}

/// Which pixels are not white, so that rows and columns can be asked for quickly.
class Marks {
public:
  // A pixel at the limit itself is white: with 245, a darkest channel of 244 makes a mark and 245
  // does not. The image is not needed after this.
  Marks(HGLOBAL image, int white) {
    const WholeView view(image);
    width_ = view.width(), height_ = view.height();
    marks_.resize(static_cast<size_t>(width_) * static_cast<size_t>(height_));
    auto mark = marks_.begin();
    for (int y = 0; y < height_; ++y)
      for (int x = 0; x < width_; ++x) *mark++ = darkest(view.pixel(x, y)) < white;
  }

  RECT all() const { return {0, 0, width_, height_}; }
  bool hasInRow(const RECT& area, LONG y) const {
    for (LONG x = area.left; x < area.right; ++x)
      if (at(x, y)) return true;
    return false;
  }
  bool hasInColumn(const RECT& area, LONG x) const {
    for (LONG y = area.top; y < area.bottom; ++y)
      if (at(x, y)) return true;
    return false;
  }
  /// Without the white edges.
  RECT trim(RECT area) const {
    while (!isEmpty(area) && !hasInRow(area, area.top)) ++area.top;
    while (!isEmpty(area) && !hasInRow(area, area.bottom - 1)) --area.bottom;
    while (!isEmpty(area) && !hasInColumn(area, area.left)) ++area.left;
    while (!isEmpty(area) && !hasInColumn(area, area.right - 1)) --area.right;
    // An area without marks gives four zeros, wherever it lay.
    return isEmpty(area) ? RECT{} : area;
  }

private:
  bool at(LONG x, LONG y) const {
    return marks_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)];
  }

  int width_, height_;
  std::vector<bool> marks_;
};

/// Cuts along the first white row or column, and goes on with both halves.
void cut(const Marks& marks, const RECT& area, std::vector<RECT>& parts) {
  // Trimming leaves a mark in each outer row and column, so a white line found below lies strictly
  // inside. Both halves are then smaller and hold marks, which ends the recursion.
  const RECT part = marks.trim(area);
  if (isEmpty(part)) return;
  for (LONG y = part.top; y < part.bottom; ++y) {
    if (marks.hasInRow(part, y)) continue;
    cut(marks, {part.left, part.top, part.right, y}, parts);
    // The white row stays with the lower half, whose trimming removes it. With marks in rows 2 to
    // 4 and 8 to 9, the cut is at 5 and the lower part shrinks to 8 to 9.
    return cut(marks, {part.left, y, part.right, part.bottom}, parts);
  }
  for (LONG x = part.left; x < part.right; ++x) {
    if (marks.hasInColumn(part, x)) continue;
    cut(marks, {part.left, part.top, x, part.bottom}, parts);
    return cut(marks, {x, part.top, part.right, part.bottom}, parts);
  }
  // No white line crosses this part. Two shapes whose rows and columns both overlap or touch
  // therefore stay together, even with white between them.
  parts.push_back(part);
}

}  // namespace

RECT findCrop(HGLOBAL image, int tolerance) {
  // Tolerance 0 trims pure white alone; 10 also trims pixels whose channels are all at least 245.
  const Marks marks(image, 255 - tolerance);
  return marks.trim(marks.all());
}

std::vector<RECT> findParts(HGLOBAL image, int white) {
  const Marks marks(image, white);
  std::vector<RECT> parts;
  cut(marks, marks.all(), parts);
  // Cutting yields a left column with all its parts before the right one, so tops such as 0, 50,
  // 10 have to be sorted. Being stable, the sort keeps parts with the same top from left to right.
  std::ranges::stable_sort(parts, {}, &RECT::top);
  return parts;
}

}  // namespace kiv
