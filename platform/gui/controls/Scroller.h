#pragma once
#include <optional>

#include "platform/gui/look/Look.h"

namespace platform {

/// The scroll bar of a list: inside the list's own area, along its right side, and only there while not all rows can be
/// seen. The list gives it each message first.
class Scroller {
public:
  /// Rows can also be scrolled without a bar, by the list itself.
  void set(int count, int visible, bool hasBar = true);
  /// The first row that can be seen.
  int first() const { return first_; }
  void moveTo(int first);
  void show(int row);

  /// What it leaves of the list.
  RECT rest(RECT area) const;
  void paint(HDC dc, const RECT& area) const;
  /// True when the message was for it alone.
  bool take(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

private:
  enum Part { kNone, kLineUp, kPageUp, kThumb, kPageDown, kLineDown };
  struct Parts {
    RECT lineUp, pageUp, thumb, pageDown, lineDown;
  };

  bool isThere() const { return hasBar_ && count_ > visible_; }
  Parts parts(const RECT& area) const;
  static Part partAt(const Parts& parts, POINT point);
  void press(HWND window, POINT point);
  void drag(const RECT& area, int y);
  void step();

  int count_ = 0, visible_ = 1, first_ = 0;
  bool hasBar_ = true;
  Part pressed_ = kNone;
  POINT pointer_{};
  int grip_ = 0;  // where the thumb was taken, from its top
};

/// Where an arrow, Home, End or a page leads from a row of any list. Nothing for other keys, and when there are no
/// rows.
std::optional<int> rowByKey(int key, int from, int count, int page);

}  // namespace platform
