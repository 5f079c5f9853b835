#pragma once
#include <vector>

#include "driver/device/Pdev.h"
#include "driver/render/BandLines.h"

namespace kiv {

/// What the pages of a device are drawn on: a bitmap that holds one band at a time, as large as the free memory allows.
class BandSurface final : public DeviceSurface {
public:
  /// Raises when memory is too short for one line.
  explicit BandSurface(const PDEV& device);

  HSURF handle() const { return handle_.get(); }
  const PageArea& page() const { return page_; }

  /// The first band of a white page.
  void beginPage();
  /// The next one, white, too. False behind the last.
  bool advance();
  bool isFirst() const { return band_ == 0; }
  POINT origin() const { return bands_.origin(page_, band_); }

  int lineCount() const { return bands_.linesOf(page_, std::min(band_, bands_.count - 1)); }
  /// In the engine's order. Empty for a white one; else good until the next call.
  std::span<const unsigned char> readLine(int index) { return lines_.read(*bitmap_, index, lineCount()); }

private:
  struct Deleter {
    void operator()(HSURF surface) const { EngDeleteSurface(surface); }
  };
  using Handle = std::unique_ptr<void, Deleter>;
  struct Unlocker {
    void operator()(SURFOBJ* surface) const { EngUnlockSurface(surface); }
  };

  static Handle create(const PageArea& page, SIZE size);
  static Bands findBands(const PageArea& page);
  void whiten();

  const PageArea page_;
  const Bands bands_ = findBands(page_);
  const Handle handle_ = create(page_, bands_.bitmapSize(page_));
  std::unique_ptr<SURFOBJ, Unlocker> bitmap_;
  BandLines lines_{page_};
  int band_ = 0;
};

}  // namespace kiv
