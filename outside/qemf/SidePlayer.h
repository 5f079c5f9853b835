#pragma once
#include <windows.h>

#include <vector>

#include "driver/journal/Reader.h"
#include "outside/qemf/LastPicture.h"
#include "outside/qemf/Placement.h"
#include "outside/qemf/Sides.h"

namespace kiv {

/// Of that page. Throws Damaged when they are not this driver's.
DriverDevMode getSettings(const journal::Reader& journal, size_t page);

/// Draws what the printer prints at once: a page, or several smaller ones, or a part of a large one. Keeps no more than
/// one page in memory.
class SidePlayer {
public:
  /// The context is the printer's, and asks its driver.
  SidePlayer(HDC context, const journal::Reader& journal) : context_(context), journal_(journal) {}

  /// All that is to be printed, in its order.
  std::vector<Side> arrange() const;
  /// For a side of several pages: what all of them need.
  DriverDevMode settingsOf(const Side& side) const;
  void play(const Side& side, const RECT& band);

private:
  /// Whether a side of several pages has such ones.
  bool hasLandscapePages(const Side& side) const;
  void playPage(size_t page, const RECT& band, const Placement& placement);
  void playPart(const Side& side, const RECT& band);
  void playPlace(size_t page, int place, Layout::Grid grid, const RECT& band);
  void fill(LONG x, LONG y, LONG width, LONG height);
  void drawFrame(const RECT& page);
  void drawCropMarks();

  const HDC context_;
  const journal::Reader& journal_;
  const Layout layout_{journal_};
  struct Page {
    size_t number;
    journal::Reader::Drawing drawing;
    LastPicture picture;  // of that drawing
  };
  std::optional<Page> page_;  // that is in memory
};

}  // namespace kiv
