#pragma once
#include <windows.h>

#include <memory>
#include <span>
#include <unordered_map>

#include "driver/journal/Reader.h"
#include "outside/qemf/LastPicture.h"
#include "outside/qemf/Placement.h"

namespace kiv {

/// Draws what a journal says of a page. The device context is in its first state before and after, and nothing is left
/// of the page's objects. Records that it does not know mean nothing.
class PagePlayer {
public:
  /// `band` is the part of the page that can be seen: pictures elsewhere are not even unpacked. `picture` goes from
  /// band to band, as long as the page's records stay where they are.
  PagePlayer(HDC context, const RECT& band, LastPicture& picture, const Placement& placement = {})
      : context_(context), band_(band), picture_(picture), place_(placement) {}
  ~PagePlayer();
  PagePlayer(const PagePlayer&) = delete;
  PagePlayer& operator=(const PagePlayer&) = delete;

  void play(std::span<const journal::Reader::RecordView> records);

private:
  struct Deleter {
    void operator()(HGDIOBJ object) const { DeleteObject(object); }
  };
  using Object = std::unique_ptr<std::remove_pointer_t<HGDIOBJ>, Deleter>;

  void play(const journal::Reader::RecordView& record);
  // These answer whether the record was one of theirs.
  bool setState(DWORD type, Fields fields);
  bool playPath(DWORD type, Fields fields);
  bool changeObjects(DWORD type, Fields fields);

  using Part = Placement::Part;
  HGDIOBJ createPen(Fields fields) const;
  HGDIOBJ createExtendedPen(Fields fields) const;
  HGDIOBJ createFont(Fields fields) const;
  void keepWithinLimits();
  void drawBitmap(Fields fields, bool isPacked);
  void drawStretched(Fields fields, bool isPacked);
  void draw(const Picture* picture, const Part& to, LONG left, SIZE from, DWORD operation);
  void drawText(Fields fields);

  const HDC context_;
  const RECT band_;
  LastPicture& picture_;
  const Placement place_;
  std::unordered_map<DWORD, Object> objects_;
};

}  // namespace kiv
