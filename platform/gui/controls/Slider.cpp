// A thumb on a channel. "Along" is the way that the thumb goes, "across" the other:
//
//                 |<- thumb ->|
//     ============|           |==============   the channel
//                  \_________/
//       |     |     |     |     |     |     |   ticks

#include <algorithm>

#include "platform/gui/controls/Control.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

constexpr UINT_PTR kTimer = 0x5C03;
constexpr int kThumbWidth = 11, kPointedLength = 21, kPlainLength = 19;
constexpr int kMargin = 8, kTop = 2;  // of the channel's ends, and above the thumb
constexpr int kChannel = 4, kToChannel = 7;

class Slider : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (auto result = answerForInput(message, wParam, lParam)) return *result;
    if (auto result = answerForPosition(message, lParam)) return *result;
    switch (message) {
      case WM_GETDLGCODE:
        return DLGC_WANTARROWS;
      case TBM_SETTICFREQ:
        tickEach_ = std::max(static_cast<int>(wParam), 1);
        repaint();
        return 0;
      case TBM_GETTHUMBRECT:
        *reinterpret_cast<RECT*>(lParam) = thumb();
        return 0;
      case TBM_GETCHANNELRECT:
        *reinterpret_cast<RECT*>(lParam) = channel();
        return 0;
    }
    return Control::answer(message, wParam, lParam);
  }

  // ---- position -----------------------------------------------------------------------------------------------

  Answer answerForPosition(UINT message, LPARAM lParam) {
    auto number = static_cast<int>(lParam);
    auto pair = static_cast<uintptr_t>(lParam);
    switch (message) {
      case TBM_GETPOS:
        return at_;
      case TBM_SETPOS:
        set(number);
        return 0;
      case TBM_GETRANGEMIN:
        return first_;
      case TBM_GETRANGEMAX:
        return last_;
      case TBM_SETRANGE:
        setRange(static_cast<SHORT>(LOWORD(pair)), static_cast<SHORT>(HIWORD(pair)));
        return 0;
      case TBM_SETRANGEMIN:
        setRange(number, last_);
        return 0;
      case TBM_SETRANGEMAX:
        setRange(first_, number);
        return 0;
      case TBM_GETLINESIZE:
        return line_;
      case TBM_SETLINESIZE:
        return std::exchange(line_, number);
      case TBM_GETPAGESIZE:
        return pageSize();
      case TBM_SETPAGESIZE: {
        int previous = pageSize();
        page_ = number;
        return previous;
      }
    }
    return std::nullopt;
  }

  int pageSize() const { return page_ ? page_ : std::max((last_ - first_) / 5, 1); }

  void setRange(int first, int last) {
    first_ = first;
    last_ = std::max(first, last);
    set(at_);
    repaint();
  }
  bool set(int at) {
    int previous = std::exchange(at_, std::clamp(at, first_, last_));
    if (at_ != previous) repaint();
    return at_ != previous;
  }
  /// As people do it: readable before the parent hears of it.
  void moveTo(int at, WORD how) {
    if (set(at) || how != TB_THUMBTRACK) tell(how);
  }
  void tell(WORD how) const {
    bool hasPosition = how == TB_THUMBPOSITION || how == TB_THUMBTRACK;
    SendMessageA(parent(), has(TBS_VERT) ? WM_VSCROLL : WM_HSCROLL,
                 static_cast<DWORD>(MAKELONG(how, hasPosition ? static_cast<WORD>(at_) : 0)),
                 reinterpret_cast<LPARAM>(window_));
  }

  // ---- what people do -----------------------------------------------------------------------------------------

  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        press(pointOf(lParam));
        return 0;
      case WM_MOUSEMOVE:
        if (drag_ == kThumb) moveTo(positionAt(along(pointOf(lParam)) - grip_), TB_THUMBTRACK);
        pointer_ = along(pointOf(lParam));
        return 0;
      case WM_LBUTTONUP:
        if (drag_ == kNot) return 0;
        if (drag_ == kThumb) tell(TB_THUMBPOSITION);
        ReleaseCapture();
        tell(TB_ENDTRACK);
        return 0;
      case WM_CAPTURECHANGED:
        drag_ = kNot;
        KillTimer(window_, kTimer);
        repaint();
        return 0;
      case WM_TIMER:
        SetTimer(window_, kTimer, kNextRepeat, nullptr);
        page();
        return 0;
      case WM_KEYDOWN:
        key(static_cast<int>(wParam));
        break;
      case WM_KEYUP:
        if (wayOf(static_cast<int>(wParam))) tell(TB_ENDTRACK);
        return 0;
      case WM_MOUSEWHEEL: {
        int notches = static_cast<SHORT>(HIWORD(wParam)) / WHEEL_DELTA;
        moveTo(at_ - notches * line_, notches > 0 ? TB_LINEUP : TB_LINEDOWN);
        return 0;
      }
    }
    return std::nullopt;
  }

  static int wayOf(int key) {
    switch (key) {
      case VK_LEFT:
      case VK_UP:
      case VK_PRIOR:
      case VK_HOME:
        return -1;
      case VK_RIGHT:
      case VK_DOWN:
      case VK_NEXT:
      case VK_END:
        return 1;
      default:
        return 0;
    }
  }
  void key(int key) {
    int way = wayOf(key);
    if (!way) return;
    if (key == VK_HOME || key == VK_END)
      moveTo(way < 0 ? first_ : last_, way < 0 ? TB_TOP : TB_BOTTOM);
    else if (key == VK_PRIOR || key == VK_NEXT)
      moveTo(at_ + way * pageSize(), way < 0 ? TB_PAGEUP : TB_PAGEDOWN);
    else
      moveTo(at_ + way * line_, way < 0 ? TB_LINEUP : TB_LINEDOWN);
  }

  void press(POINT point) {
    if (!hasFocus()) SetFocus(window_);
    SetCapture(window_);
    pointer_ = along(point);
    grip_ = pointer_ - middle(at_);
    drag_ = contains(thumb(), point) ? kThumb : kChannelPart;
    if (drag_ == kThumb) return repaint();
    SetTimer(window_, kTimer, kFirstRepeat, nullptr);
    page();
  }
  /// Towards the pointer, until the thumb is there.
  void page() {
    if (pointer_ < middle(at_) - kThumbWidth / 2) moveTo(at_ - pageSize(), TB_PAGEUP);
    if (pointer_ > middle(at_) + kThumbWidth / 2) moveTo(at_ + pageSize(), TB_PAGEDOWN);
  }

  // ---- place --------------------------------------------------------------------------------------------------

  int along(POINT point) const { return has(TBS_VERT) ? point.y : point.x; }
  int length() const { return along({area().right, area().bottom}); }
  RECT lay(int alongFrom, int acrossFrom, int alongTo, int acrossTo) const {
    return has(TBS_VERT) ? RECT{acrossFrom, alongFrom, acrossTo, alongTo}
                         : RECT{alongFrom, acrossFrom, alongTo, acrossTo};
  }
  int way() const { return std::max(length() - 2 * kMargin - kThumbWidth, 1); }
  int middle(int position) const {
    int64_t range = std::max(last_ - first_, 1);
    return kMargin + kThumbWidth / 2 +
           static_cast<int>((int64_t{position - first_} * way() + range / 2) / range);
  }
  int positionAt(int along) const {
    int64_t offset = int64_t{along - kMargin - kThumbWidth / 2} * (last_ - first_) + way() / 2;
    return first_ + static_cast<int>(offset < 0 ? -1 : offset / way());
  }
  RECT channel() const {
    return lay(kMargin, kTop + kToChannel, length() - kMargin, kTop + kToChannel + kChannel);
  }
  int thumbLength() const { return has(TBS_NOTICKS) ? kPlainLength : kPointedLength; }
  RECT thumb() const {
    int from = middle(at_) - kThumbWidth / 2;
    return lay(from, kTop, from + kThumbWidth, kTop + thumbLength());
  }

  void paint(HDC dc, const RECT& area) override {
    bool isUpright = has(TBS_VERT), isPlain = has(TBS_NOTICKS);
    look::sliderChannel(dc, channel());
    auto tick = [&](int position) {
      RECT place = lay(middle(position), kTop + thumbLength() + 1, 0, 0);
      look::sliderTick(dc, {place.left, place.top}, isUpright);
    };
    for (int64_t at = first_; !isPlain && has(TBS_AUTOTICKS) && at < last_; at += tickEach_)
      tick(static_cast<int>(at));
    if (!isPlain) tick(first_), tick(last_);
    look::States states = lookStates();
    if (isPlain)
      look::button(dc, thumb(), states & look::kDisabled);
    else
      look::sliderThumb(dc, thumb(), isUpright, states);
    if (states & look::kFocused) look::focus(dc, area);
  }

  int first_ = 0, last_ = 100, at_ = 0;
  int line_ = 1, page_ = 0, tickEach_ = 1;
  enum { kNot, kThumb, kChannelPart } drag_ = kNot;
  int grip_ = 0, pointer_ = 0;
};

}  // namespace

std::shared_ptr<Control> makeSlider() {
  return std::make_shared<Slider>();
}

}  // namespace platform
