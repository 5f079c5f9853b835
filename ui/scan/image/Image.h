#pragma once
// Pictures as the scan core and its programs hand them to each other: each in a block of global memory, in one piece.
//
//   BITMAPINFOHEADER   2 or 256 colours, for 1 or 8 bits a pixel   rows of whole DWORDs, the lowest one first
//
// The resolution stands in the header, in pixels per metre. Whoever has the handle owns the block.

#include <heapapi.h>
#include <wingdi.h>

#include <span>
#include <utility>

namespace kiv {

/// Owns a picture, or none.
class Image {
public:
  Image() = default;
  explicit Image(HGLOBAL handle) : handle_(handle) {}
  Image(Image&& other) noexcept : handle_(other.release()) {}
  Image& operator=(Image&& other) noexcept {
    reset(other.release());
    return *this;
  }
  ~Image() { reset(); }

  /// White, without a resolution. Throws an Exception with SCANCORE_NOTENOUGHMEMORY.
  static Image make(int width, int height, int bitCount);

  explicit operator bool() const { return handle_ != nullptr; }
  HGLOBAL get() const { return handle_; }
  HGLOBAL release() { return std::exchange(handle_, nullptr); }
  void reset(HGLOBAL handle = nullptr) {
    if (HGLOBAL before = std::exchange(handle_, handle)) GlobalFree(before);
  }
  /// For functions that free or replace what is there themselves.
  HGLOBAL* address() { return &handle_; }

private:
  HGLOBAL handle_ = nullptr;
};

/// Looks into a picture. The block may come from anywhere, so ask first how much of it is there.
class ImageView {
public:
  explicit ImageView(HGLOBAL image);
  explicit ImageView(const Image& image) : ImageView(image.get()) {}
  ~ImageView() { GlobalUnlock(image_); }
  ImageView(const ImageView&) = delete;

  /// Whether there is a header.
  bool hasHeader() const { return block_.size() >= sizeof(BITMAPINFOHEADER); }
  /// Whether pixels have 1, 8 or 24 bits.
  bool isKnown() const { return hasHeader() && colourCount() >= 0; }
  /// Whether all is there that the header promises.
  bool isWhole() const;

  BITMAPINFOHEADER& header() const { return *reinterpret_cast<BITMAPINFOHEADER*>(block_.data()); }
  const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(block_.data()); }
  std::span<const BYTE> block() const { return block_; }

  // Of a known one.

  /// Header and colours.
  size_t headSize() const {
    return sizeof(BITMAPINFOHEADER) + sizeof(RGBQUAD) * static_cast<size_t>(colourCount());
  }
  RGBQUAD* colours() const { return reinterpret_cast<RGBQUAD*>(block_.data() + sizeof(BITMAPINFOHEADER)); }
  size_t rowSize() const;
  BYTE* rows() const { return block_.data() + headSize(); }

  // Of a whole one.

  int width() const { return header().biWidth; }
  int height() const { return header().biHeight < 0 ? -header().biHeight : header().biHeight; }
  /// From the top.
  BYTE* row(int y) const {
    return rows() + rowSize() * static_cast<size_t>(isTopDown() ? y : height() - 1 - y);
  }
  RGBQUAD pixel(int x, int y) const;

private:
  bool isTopDown() const { return header().biHeight < 0; }
  /// -1 for other bit counts.
  int colourCount() const;

  const HGLOBAL image_;
  const std::span<BYTE> block_;
};

}  // namespace kiv
