/*
 * Paints the current picture and lays a rectangle over it that the mouse can change. The mouse
 * handlers share rect_, drag_ and mode_: a press records where the rectangle was hit, moves
 * replace rect_, and the release reports it in inches. While it is dragged its frame is drawn by
 * inverting pixels; at rest the timer draws a dotted outline instead. The two never draw at the
 * same time.
 */
#include "ui/scan/StaticEdit.h"

#include "ui/scan/ApplicationState.h"

namespace kiv {
namespace {

constexpr UINT_PTR kTimer = 1;
constexpr UINT kTick = 500;

/// For each Hit.
const LPCSTR kCursors[] = {IDC_CROSS,    IDC_SIZEWE,   IDC_SIZEWE,   IDC_SIZENS,   IDC_SIZENS,
                           IDC_SIZENWSE, IDC_SIZENESW, IDC_SIZENWSE, IDC_SIZENESW, IDC_SIZEALL};

}  // namespace

BEGIN_MESSAGE_MAP(StaticEdit, CEdit)
  ON_WM_PAINT()
  ON_WM_ERASEBKGND()
  ON_WM_LBUTTONDOWN()
  ON_WM_LBUTTONDBLCLK()
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONUP()
  ON_WM_TIMER()
  ON_WM_CONTEXTMENU()
  ON_WM_SETCURSOR()
END_MESSAGE_MAP()

CRect StaticEdit::frame() const {
  CRect area;
  GetWindowRect(&area);
  // The origin becomes the corner of the client area, so with a border of two pixels the result
  // begins at (-2, -2).
  ScreenToClient(&area);
  return area;
}

void StaticEdit::showRect(const CRect& rect) {
  rect_ = rect;
  isShown_ = true;
  // Setting a timer that already runs only restarts it, so repeated calls don't add up.
  SetTimer(kTimer, kTick);
}

void StaticEdit::hideRect() {
  rect_.SetRectEmpty();
  isShown_ = false;
  KillTimer(kTimer);
}

void StaticEdit::OnPaint() {
  // Comes first, because the control's own painting would otherwise cover the picture.
  Default();
  if (application().currentImage) application().canvas.DrawImage(application().currentImage.get());
}

// The picture comes with WM_PAINT, which always follows.
BOOL StaticEdit::OnEraseBkgnd(CDC*) {
  Default();
  return FALSE;
}

// None of these reaches the edit control, which would place its caret in the picture.

void StaticEdit::OnLButtonDown(UINT, CPoint point) {
  if (!isActive_) return;
  drag_ = {HitTest(rect_, point), point, point};
  mode_ = Mode::kPressed;
  // Moves and the release now arrive even when the pointer has left the control.
  SetCapture();
}

void StaticEdit::OnMouseMove(UINT, CPoint point) {
  if (!isActive_) return;
  if (mode_ == Mode::kIdle) {
    // Kept for OnSetCursor; a press tests the point anew.
    drag_.hit = HitTest(rect_, point);
    return;
  }
  // The first move only takes the rectangle up.
  const CPoint pointer = ClampToCanvas(mode_ == Mode::kPressed ? drag_.press : point, frame());
  const CRect moved = DragRect(rect_, drag_, pointer, frame());
  // The old frame has to go before rect_ changes, since only the same pixels inverted again give
  // the picture back. On the first move there is none yet.
  if (mode_ == Mode::kDragging) drawFrame();
  rect_ = moved;
  drawFrame();
  mode_ = Mode::kDragging;
  drag_.last = ClampToCanvas(point, frame());
}

void StaticEdit::OnLButtonUp(UINT, CPoint) {
  if (mode_ == Mode::kIdle) return;
  const bool wasDragged = mode_ == Mode::kDragging;
  mode_ = Mode::kIdle;
  drag_.hit = Hit::kOutside;
  ReleaseCapture();
  if (!wasDragged) return;
  drawFrame();
  Invalidate();
  onDragged(GetInches());
}

/// Two pixels wide. The second time it takes the first one away.
void StaticEdit::drawFrame() const {
  constexpr int kWidth = 2;
  CDC& context = *application().canvas.context();
  CRect inside = rect_;
  inside.DeflateRect(kWidth, kWidth);
  // Up to four pixels wide or high, nothing is left inside. The strips below would then overlap
  // and cancel each other out, so the whole is inverted once.
  if (inside.IsRectEmpty()) return context.InvertRect(rect_);
  context.InvertRect(CRect(rect_.left, rect_.top, rect_.right, inside.top));
  context.InvertRect(CRect(rect_.left, inside.bottom, rect_.right, rect_.bottom));
  // The sides leave out the corners, which the strips above and below have already inverted.
  context.InvertRect(CRect(rect_.left, inside.top, inside.left, inside.bottom));
  context.InvertRect(CRect(inside.right, inside.top, rect_.right, inside.bottom));
}

void StaticEdit::OnTimer(UINT_PTR id) {
  if (id != kTimer) return CEdit::OnTimer(id);
  if (mode_ != Mode::kIdle || !isShown_) return;
  constexpr COLORREF kBlack = RGB(0, 0, 0), kWhite = RGB(255, 255, 255);
  Canvas& canvas = application().canvas;
  CPen pen(PS_DOT, 1, isBlack_ ? kBlack : kWhite);
  canvas.context()->SelectObject(&pen);
  canvas.context()->SetBkColor(isBlack_ ? kWhite : kBlack);
  canvas.drawOutline(rect_);
  // The canvas keeps its context, so the pen must be out of it before it is destroyed.
  canvas.context()->SelectStockObject(BLACK_PEN);
  isBlack_ = !isBlack_;
}

BOOL StaticEdit::OnSetCursor(CWnd* window, UINT hit, UINT message) {
  if (hit != HTCLIENT) return CEdit::OnSetCursor(window, hit, message);
  ::SetCursor(::LoadCursorA(nullptr, kCursors[static_cast<int>(drag_.hit)]));
  return TRUE;
}

}  // namespace kiv
