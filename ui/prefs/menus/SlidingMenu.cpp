/*
 * Runs a menu that slides open at a button, in a dialog that is moved, grown and clipped step by
 * step. open makes the window when there is none, and SlideOpen unrolls it. Keys, commands and the
 * navigator choose through run, which destroys the window before the entry's work starts.
 * Cancelling or losing the activity only hides it, so the next open finds it again. An entry's
 * index in entries_ is also its index in items_, and both ways of leaving raise button_ again.
 */
#include "ui/prefs/menus/SlidingMenu.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/drawEdge.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/controls/freeAreaOf.h"
#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {
namespace {

constexpr int kStep = 20, kSmallStep = 5;  // pixels
constexpr DWORD kOpeningPause = 20;        // milliseconds
constexpr DWORD kPause = 7, kRest = 95;

}  // namespace

BEGIN_MESSAGE_MAP(SlidingMenu, CDialog)
  ON_WM_ERASEBKGND()
  ON_WM_CTLCOLOR()
  ON_WM_ACTIVATE()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

// ---- what is in it --------------------------------------------------------------------------------------------

BOOL SlidingMenu::OnInitDialog() {
  CDialog::OnInitDialog();
  palette_.CreatePalette256(PIC_PALETTE);
  // The window can be made again after a choice, and the old wrappers must not be kept for its new
  // controls.
  items_.clear();
  pictures_.clear();
  navigator_.Init(getText(TXT_EMPTY_SLOT));
  navigator_.Reset();
  entries_ = makeEntries();
  for (const Entry& entry : entries_) prepare(entry);

  close_.SubclassDlgItem(IDCANCEL, this);
  close_.ModifyStyle(WS_TABSTOP, 0);  // Enter runs an item, wherever the focus is
  close_.SetWindowText(getText(TXT_CLOSE_ITEM));
  close_.SetFont(font_.GetFont());
  close_.Initialize(PIC_MENU_BUTTON_HOT, PIC_MENU_BUTTON_DOWN, kTransparent, 0);
  close_.SetUpColor(Cstatbk::kGround);
  close_.SetHoverColor(Cstatbk::kGround);
  close_.SetDownColor(Cstatbk::kGround);
  return TRUE;
}

void SlidingMenu::prepare(const Entry& entry) {
  Cstatbk& item = *items_.emplace_back(std::make_unique<Cstatbk>());
  item.SubclassDlgItem(static_cast<UINT>(entry.control), this);
  item.SetWindowText(entry.text);
  item.SetFont(font_.GetFont());
  item.EnableWindow(entry.isEnabled);
  // The index is the one in entries_, which PreTranslateMessage looks up later, so no entry may be
  // left out of items_.
  navigator_.ConnectMenuItem(&item, m_hWnd, static_cast<int>(items_.size()) - 1);

  if (!entry.pictureControl) return;
  CGUIButton& picture = *pictures_.emplace_back(std::make_unique<CGUIButton>());
  picture.SubclassDlgItem(static_cast<UINT>(entry.pictureControl), this);
  picture.Initialize(entry.picture, entry.picture, kTransparent, 0);
  if (entry.disabledPicture) picture.SetDisabledBitmap(entry.disabledPicture, kTransparent);
  picture.EnableWindow(entry.isEnabled);
}

// ---- opening and closing --------------------------------------------------------------------------------------

void SlidingMenu::open(CMenuButton& button) {
  button_ = &button;
  button.LowerButton(1);
  button.Invalidate();
  if (!m_hWnd && !Create(MAKEINTRESOURCEA(template_), button.GetParent())) return button.RaiseButton(1);
  CRect place, area;
  button.GetWindowRect(place);
  GetWindowRect(area);
  const CRect free = freeAreaOf(&button);
  // Kept on the screen: with the button at 900, a free area up to 1000 and a width of 300, the
  // menu starts at 700.
  CPoint corner(std::min<LONG>(place.left, free.right - area.Width()), place.bottom);
  // Low on the screen it opens above the button.
  if (corner.y + area.Height() > free.bottom) corner.y = std::max(place.top - area.Height(), free.top);
  SlideOpen(corner);
}

void SlidingMenu::SlideOpen(CPoint corner) {
  CRect area;
  GetWindowRect(area);
  // Nothing of it may be seen before the first step, so it is cut to nothing before it is shown.
  cut(0);
  ShowWindow(SW_SHOWNORMAL);
  const Rest rest = getRest();
  // 0 means that there is no height to rest at; the slide then keeps to kStep until the end.
  const int restsAt = (rest.above + rest.below) / 2;
  for (int height = 0; height < area.Height();) {
    const bool isPastRest = restsAt && height >= restsAt;
    height = std::min(height + (isPastRest ? kSmallStep : kStep), area.Height());
    // With a rest from 90 to 120, restsAt is 105: the heights go 20, 40, 60, 80, 100, the last is
    // moved to 105, the slide stops for kRest and goes on in small steps, 110, 115 and so on.
    const bool rests = !isPastRest && height > rest.above && height < rest.below;
    if (rests) height = restsAt;
    MoveWindow(corner.x, corner.y, area.Width(), height, FALSE);
    cut(height);
    UpdateWindow();
    Sleep(restsAt ? kPause : kOpeningPause);
    if (rests) Sleep(kRest);
  }
  navigator_.Recall();
}

/// Hiding takes the activity away, which closes.
void SlidingMenu::SlideClosed() {
  // Hiding at the end makes OnActivate call this again, which must do nothing then.
  if (isSliding_ || !IsWindowVisible()) return;
  isSliding_ = true;
  CRect area;
  GetWindowRect(area);
  for (int height = area.Height(); height > 0; height -= kStep) {
    cut(height);
    Sleep(kPause);
  }
  ShowWindow(SW_HIDE);
  isSliding_ = false;
}

/// Shows that much of it, from the top.
void SlidingMenu::cut(int height) {
  CRect area;
  GetWindowRect(area);
  const HRGN visible = CreateRectRgn(0, 0, area.Width(), height);  // the window's from now on
  // A menu with an outline of its own keeps to it while it slides; SetWindowRgn gets the common
  // part.
  if (shape_.m_hObject) CombineRgn(visible, visible, shape_, RGN_AND);
  SetWindowRgn(visible, TRUE);
}

void SlidingMenu::OnCancel() {
  SlideClosed();
  button_->RaiseButton(1);
}

void SlidingMenu::OnActivate(UINT state, CWnd*, BOOL) {
  if (state != WA_INACTIVE) return;
  // The window is only hidden, so a highlight left on would be there at the next opening.
  for (auto& item : items_) item->Unhighlight();
  button_->RaiseButton(1);
  SlideClosed();
}

// ---- choosing -------------------------------------------------------------------------------------------------

BOOL SlidingMenu::PreTranslateMessage(MSG* message) {
  const bool isKey = message->message == WM_KEYDOWN || message->message == WM_SYSKEYDOWN;
  // A WM_COMMAND comes by here only when it was posted; sent ones go straight to OnCommand.
  if (!isKey && message->message != WM_COMMAND) return CDialog::PreTranslateMessage(message);
  const auto [item, action] = navigator_.Navigate(message);
  switch (action) {
    case CNavigator::kSelect:
      if (item >= 0 && item < std::ssize(entries_)) run(entries_[static_cast<size_t>(item)]);
      return TRUE;
    case CNavigator::kLetter: {
      const auto key = static_cast<char>(message->wParam);
      // Entries go before the closing item, so an enabled one with the same letter wins.
      if (const Entry* entry = findByKey(key)) return run(*entry), TRUE;
      if (key == letterOf(getText(TXT_CLOSE_ITEM))) return OnCancel(), TRUE;
      return FALSE;
    }
    case CNavigator::kMoved:
      // The focus follows the highlight, so that Tab goes on from there.
      if (const int picture = entries_[static_cast<size_t>(item)].pictureControl)
        GetDlgItem(picture)->SetFocus();
      return FALSE;
    case CNavigator::kLeft:
    case CNavigator::kRight:
      return FALSE;
    default:
      if (!CDialog::PreTranslateMessage(message)) return FALSE;
      if (message->wParam == VK_TAB) highlightFocused();
      return TRUE;
  }
}

/// Tab leads from picture to picture, and Enter runs the item that is highlighted.
void SlidingMenu::highlightFocused() {
  const int focused = ::GetDlgCtrlID(::GetFocus());
  const auto found = std::ranges::find(entries_, focused, &Entry::pictureControl);
  // Without the test for 0, a control without a number would match an entry that has no picture.
  if (!focused || found == entries_.end()) return;  // there are items without a picture
  // Plays the message of an item that is entered, with its index, so the navigator treats Tab like
  // that.
  const MSG entered{m_hWnd, WM_COMMAND, Cstatbk::kEntered, found - entries_.begin(), 0, {}};
  navigator_.Navigate(&entered);
}

const SlidingMenu::Entry* SlidingMenu::findByKey(char key) const {
  const auto found = std::ranges::find_if(entries_, [&](const Entry& entry) {
    return entry.isEnabled && key == (entry.key ? entry.key : letterOf(entry.text));
  });
  return found == entries_.end() ? nullptr : &*found;
}

BOOL SlidingMenu::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int control = LOWORD(wParam);
  for (const Entry& entry : entries_)
    if (control == entry.control || control == entry.pictureControl) return run(entry), TRUE;
  return CDialog::OnCommand(wParam, lParam);
}

void SlidingMenu::run(const Entry& entry) {
  if (entry.isEnabled) leaveFor(entry.run);
}

// By value: the work may open the menu again, which replaces entries_, and the function must
// outlive that.
void SlidingMenu::leaveFor(std::function<void()> work) {
  DestroyWindow();
  button_->RaiseButton(1);
  work();
}

// ---- painting -------------------------------------------------------------------------------------------------

BOOL SlidingMenu::OnEraseBkgnd(CDC* target) {
  if (isSliding_) return FALSE;
  CMemDC dc(target);
  usePalette(dc, palette_);
  CRect area;
  GetClientRect(area);
  dc.FillSolidRect(area, Cstatbk::kGround);
  CFont* previous = dc.SelectObject(font_.GetFont());
  // Everything goes into one memory picture, the controls too, so that it reaches the screen at
  // once.
  for (auto& picture : pictures_) picture->DrawButton(&dc);
  for (auto& item : items_)
    if (item->GetStyle() & WS_VISIBLE) item->DrawControl(&dc);
  dc.SelectObject(previous);
  drawOn(dc);
  drawFrames(dc);
  return FALSE;
}

void SlidingMenu::drawLineBetween(CDC& dc, int upper, int lower) {
  CRect area;
  GetClientRect(area);
  // Leaves out the four rings, one pixel each, that drawFrame puts at either side.
  area.DeflateRect(4, 0);
  // Half way: 40 and 50 give 45.
  const int y = (placeInParent(*GetDlgItem(upper)).bottom + placeInParent(*GetDlgItem(lower)).top) / 2;
  dc.FillSolidRect(area.left, y, area.Width(), 1, GetSysColor(COLOR_BTNSHADOW));
}

void SlidingMenu::drawFrames(CDC& dc) {
  CRect area;
  GetClientRect(area);
  drawFrame(dc, area);
}

/// A black line, a raised edge, a black line and once more a raised one, from the outside to the inside.
void SlidingMenu::drawFrame(CDC& dc, CRect area) {
  const COLORREF black = 0, light = GetSysColor(COLOR_BTNHIGHLIGHT), dark = GetSysColor(COLOR_BTNSHADOW);
  const struct {
    COLORREF topAndLeft, bottomAndRight;
  } rings[] = {{black, black}, {Cstatbk::kGround, black}, {light, dark}, {light, dark}};
  for (auto [topAndLeft, bottomAndRight] : rings) {
    drawEdge(dc, area, topAndLeft, bottomAndRight);
    area.DeflateRect(1, 1);
  }
}

HBRUSH SlidingMenu::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
  if (kind != CTLCOLOR_STATIC || control->IsKindOf(RUNTIME_CLASS(Cstatbk)))
    return CDialog::OnCtlColor(dc, control, kind);
  dc->SetBkMode(TRANSPARENT);
  return ground_;
}

void SlidingMenu::OnSysColorChange() {
  realizePalette(*this, palette_);
}

}  // namespace kiv
