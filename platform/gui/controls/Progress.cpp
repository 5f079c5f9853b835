/*
 * Keeps a position within a range and draws it as a progress bar. Setting, moving and stepping all
 * go through set(), which clamps the position, repaints only if it changed and returns the
 * previous one.
 */
#include <algorithm>

#include "platform/gui/controls/Control.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

class Progress : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    auto pair = static_cast<uintptr_t>(lParam);
    switch (message) {
      case PBM_SETRANGE:
        return setRange(LOWORD(pair), HIWORD(pair));
      case PBM_SETRANGE32:
        return setRange(static_cast<int>(wParam), static_cast<int>(lParam));
      case PBM_GETRANGE:
        // The pointer may be null; wParam alone decides which end is returned.
        if (auto* range = reinterpret_cast<PBRANGE*>(lParam)) *range = {first_, last_};
        return wParam ? first_ : last_;
      case PBM_SETPOS:
        return set(static_cast<int>(wParam));
      case PBM_DELTAPOS:
        return set(at_ + static_cast<int>(wParam));
      case PBM_GETPOS:
        return at_;
      case PBM_SETSTEP:
        return std::exchange(step_, static_cast<int>(wParam));
      case PBM_STEPIT: {
        // In a range of 0 to 10, a step of 4 from 8 gives 12, and 12 - 10 leaves 2. The divisor is
        // at least 1, so an empty range does not divide by zero.
        int next = at_ + step_;
        // A step beyond the end begins again at the start.
        return set(next > last_ ? first_ + (next - last_) % std::max(last_ - first_, 1) : next);
      }
    }
    return Control::answer(message, wParam, lParam);
  }

  LRESULT setRange(int first, int last) {
    // The old ends are packed before they are overwritten.
    auto previous = static_cast<DWORD>(MAKELONG(first_, last_));
    first_ = first;
    // The end is never below the start, as std::clamp in set() requires.
    last_ = std::max(first, last);
    set(at_);
    return previous;
  }

  LRESULT set(int at) {
    int previous = std::exchange(at_, std::clamp(at, first_, last_));
    if (at_ != previous) repaint();
    return previous;
  }

  Frame frame() const override { return Frame::kOwn; }
  void paint(HDC dc, const RECT& area) override {
    // The product is formed in 64 bits, because 500 pixels times a position of 10000000 would
    // overflow an int.
    int64_t length = area.right - 2;  // between its edges
    look::progressBar(dc, area,
                      last_ > first_ ? static_cast<int>(length * (at_ - first_) / (last_ - first_)) : 0);
  }

  int first_ = 0, last_ = 100, at_ = 0, step_ = 10;
};

}  // namespace

std::shared_ptr<Control> makeProgress() {
  return std::make_shared<Progress>();
}

}  // namespace platform
