#pragma once
#include <array>

#include "ui/util/controls/Cstatbk.h"

namespace kiv {

/// Leads the keyboard through the items of a menu. Its window offers it messages in PreTranslateMessage, and does what
/// the answer says.
class CNavigator {
public:
  enum Action {
    kMoved,  // the highlight, to the item
    kRight,  // the arrow
    kLeft,
    kSelect,   // Enter or Space, in any message
    kLetter,   // or a digit
    kEntered,  // the mouse has come to the item
    kNothing,
  };
  struct NAV {
    int item;
    int action;
    bool operator==(const NAV&) const = default;
  };
  /// No item is the current one.
  static constexpr int kNone = 1000;

  /// Forgets the items, but not which is the current one. Items with this text are empty.
  void Init(const CString& emptyText);
  /// In the order of their numbers, from 0 on; the window is told when the mouse comes to the item. 20 at most.
  void ConnectMenuItem(Cstatbk* item, HWND told, int number);
  NAV Navigate(const MSG* message);
  /// Highlights the current item, or after an arrow key the next one that can be highlighted.
  void Recall();
  void Reset() { current_ = kNone; }

private:
  int wrapped(int number) const { return number < 0 ? count_ - 1 : number < count_ ? number : 0; }

  static constexpr int kMost = 20;
  std::array<Cstatbk*, kMost> items_{};
  int count_ = 0;
  int current_ = kNone;
  WPARAM lastKey_ = 0;
  CString emptyText_;
};

}  // namespace kiv
