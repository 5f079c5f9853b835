// Message boxes: dialogs made in memory, as large as their text.

#include <algorithm>

#include "platform/base/LastError.h"
#include "platform/gui/dialogs/Dialog.h"
#include "platform/gui/look/Look.h"

namespace platform {
namespace {

// Each mask cuts one hexadecimal digit out of the type.
constexpr UINT kButtons = 0xF, kIcon = 0xF0, kDefault = 0xF00;

struct Answer {
  int id;
  const char* text;
};

// The order here is the order on the screen, and the one by which the type picks its default
// button. An empty list marks a set of buttons that MessageBoxA refuses.
std::vector<Answer> answersOf(UINT type) {
  switch (type & kButtons) {
    case MB_OK:
      return {{IDOK, "OK"}};
    case MB_OKCANCEL:
      return {{IDOK, "OK"}, {IDCANCEL, "Cancel"}};
    case MB_YESNO:
      return {{IDYES, "&Yes"}, {IDNO, "&No"}};
    default:
      return {};
  }
}

// The box first works out its plan, then serves as the state of the running dialog, whose
// procedure finds it through DWLP_USER. It must therefore outlive runDialog.
class MessageBox {
public:
  MessageBox(UINT type, std::vector<Answer> answers) : type_(type), answers_(std::move(answers)) {}

  DialogPlan plan(const char* text, const char* caption) const;
  int defaultAnswer() const {
    // The quotient is an index from zero: MB_DEFBUTTON2 gives 1. A number past the last button
    // means the last one. The list must not be empty, or size() - 1 would wrap round.
    return answers_[std::min<size_t>((type_ & kDefault) / MB_DEFBUTTON2, answers_.size() - 1)].id;
  }
  /// What Escape and the close box mean; 0: nothing, there is only the question.
  int escape() const { return answers_.size() == 1 ? answers_[0].id : type_ & MB_OKCANCEL ? IDCANCEL : 0; }

  static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

private:
  // In pixels.
  static constexpr int kMargin = 12, kIconSize = 32, kGap = 6;
  static constexpr SIZE kButton = {75, 23};
  /// Longer lines are hard to read.
  static constexpr int kWidestText = 420;

  INT_PTR begin(HWND window) const;
  void paintIcon(HWND window) const;

  UINT type_;
  std::vector<Answer> answers_;
};

/// What has no blanks, a long path say, is broken anywhere.
SIZE measure(const char* text, bool isBold, int widest) {
  HDC dc = CreateCompatibleDC(nullptr);
  HGDIOBJ before = SelectObject(dc, look::font(isBold));
  // DT_CALCRECT draws nothing: it takes the width as the limit for breaking lines and puts the
  // size that the text needs into right and bottom.
  RECT area = {0, 0, widest, 0};
  DrawTextA(dc, text, -1, &area, DT_CALCRECT | DT_WORDBREAK | DT_EDITCONTROL | DT_NOPREFIX);
  // A font should not be selected in a context that is being deleted. The font itself is not
  // deleted here.
  SelectObject(dc, before);
  DeleteDC(dc);
  return {area.right, area.bottom};
}

DialogPlan MessageBox::plan(const char* text, const char* caption) const {
  DialogPlan plan;
  plan.title = caption;
  plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
  if (type_ & (MB_SYSTEMMODAL | MB_TOPMOST)) plan.extendedStyle |= WS_EX_TOPMOST;

  SIZE words = measure(text, false, kWidestText);
  // The text starts at 12 without an icon and at 12 + 32 + 12 = 56 with one.
  int left = kMargin + (type_ & kIcon ? kIconSize + kMargin : 0);
  int height = std::max<int>(words.cy, type_ & kIcon ? kIconSize : 0);
  // The gap after the last button does not count: two buttons take 2 * 81 - 6 = 156 pixels.
  int row = static_cast<int>(answers_.size()) * (kButton.cx + kGap) - kGap;
  int closeBox = GetSystemMetrics(SM_CXSIZE) + 2 * kGap;
  // The widest of text, buttons and caption decides. With two buttons the box is at least 156 + 24
  // = 180 wide.
  plan.size.cx = std::max(
      {left + words.cx + kMargin, row + 2 * kMargin, measure(caption, true, kWidestText).cx + closeBox});
  plan.size.cy = kMargin + height + kMargin + kButton.cy + kMargin;

  ControlPlan& label = plan.controls.emplace_back();
  label.className = "Static";
  label.title = text;
  // These styles have to match the flags in measure, or the label would break its lines elsewhere
  // than was measured and might not fit its place.
  label.style |= SS_NOPREFIX | SS_EDITCONTROL | (type_ & MB_RIGHT ? SS_RIGHT : SS_LEFT);
  // Centres a text lower than the icon beside it: 13 pixels against 32 start at 12 + 19 / 2 = 21.
  label.place = {left, kMargin + (height - words.cy) / 2};
  label.size = {plan.size.cx - kMargin - left, words.cy};
  // Modal.cpp finds the text by this number when nobody is there to answer.
  label.id = kMessageText;

  POINT place = {(plan.size.cx - row) / 2, kMargin + height + kMargin};
  for (const Answer& answer : answers_) {
    DWORD kind = answer.id == defaultAnswer() ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON;
    // Adding a control may move the others in memory, so label must not be used from here on.
    ControlPlan& button = plan.controls.emplace_back();
    // button.style on the right is still the default of the new entry, which keeps WS_CHILD and
    // WS_VISIBLE.
    button = {"Button", answer.text, button.style | WS_TABSTOP | kind, 0, place, kButton, answer.id};
    place.x += kButton.cx + kGap;
  }
  return plan;
}

INT_PTR MessageBox::begin(HWND window) const {
  // With Yes and No there is no answer that closing could stand for, so the close box is greyed.
  if (!escape()) EnableMenuItem(GetSystemMenu(window, FALSE), SC_CLOSE, MF_BYCOMMAND | MF_GRAYED);
  focusControl(GetDlgItem(window, defaultAnswer()));
  // The focus is already set; FALSE asks that it be left there.
  return FALSE;
}

void MessageBox::paintIcon(HWND window) const {
  // Needed without an icon, too: BeginPaint marks the area as painted, and otherwise WM_PAINT
  // would keep coming.
  PAINTSTRUCT paint;
  HDC dc = BeginPaint(window, &paint);
  if (type_ & kIcon) look::messageIcon(dc, {kMargin, kMargin}, type_ & kIcon);
  EndPaint(window, &paint);
}

INT_PTR CALLBACK MessageBox::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_INITDIALOG) SetWindowLongPtrA(window, DWLP_USER, lParam);
  auto box = reinterpret_cast<const MessageBox*>(GetWindowLongPtrA(window, DWLP_USER));
  // Messages that come before WM_INITDIALOG find no box yet.
  if (!box) return FALSE;
  switch (message) {
    case WM_INITDIALOG:
      return box->begin(window);
    case WM_PAINT:
      box->paintIcon(window);
      return TRUE;
    case WM_COMMAND:
      // IDCANCEL is translated by escape(): it becomes IDOK when OK is the only button, and 0 with
      // Yes and No, which leaves the box open.
      if (int answer = LOWORD(wParam) == IDCANCEL ? box->escape() : LOWORD(wParam)) EndDialog(window, answer);
      return TRUE;
    default:
      return FALSE;
  }
}

}  // namespace
}  // namespace platform

using namespace platform;

int WINAPI MessageBoxA(HWND owner, LPCSTR text, LPCSTR caption, UINT type) {
  if (owner && !IsWindow(owner)) return fail<int>(ERROR_INVALID_WINDOW_HANDLE);
  auto answers = answersOf(type);
  if (answers.empty()) return fail<int>(ERROR_INVALID_PARAMETER);
  MessageBox box(type, std::move(answers));
  // The default answer goes along as the one to give when nobody is there. If no window can be
  // made, the result is 0.
  HWND window = buildDialog(box.plan(text ? text : "", caption ? caption : "Error"), nullptr, owner,
                            MessageBox::procedure);
  return window
             ? static_cast<int>(runDialog(window, owner, reinterpret_cast<LPARAM>(&box), box.defaultAnswer()))
             : 0;
}
