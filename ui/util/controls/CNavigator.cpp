#include "ui/util/controls/CNavigator.h"

#include <cctype>

namespace kiv {

void CNavigator::Init(const CString& emptyText) {
  items_ = {};
  count_ = 0;
  emptyText_ = emptyText;
}

void CNavigator::ConnectMenuItem(Cstatbk* item, HWND told, int number) {
  if (count_ == kMost || number < 0 || number >= kMost) return;
  items_[static_cast<size_t>(number)] = item;
  item->InitWnd(told);
  item->SetIDENT(number);
  item->InitIDSEmptyStr(emptyText_);
  ++count_;
}

CNavigator::NAV CNavigator::Navigate(const MSG* message) {
  lastKey_ = message->wParam;
  if (lastKey_ == VK_RETURN || lastKey_ == VK_SPACE) return {current_, kSelect};
  if (message->message == WM_COMMAND && lastKey_ == Cstatbk::kEntered) {
    current_ = wrapped(static_cast<int>(message->lParam));
    Recall();
    return {current_, kEntered};
  }
  if ((message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) || lastKey_ < VK_SPACE)
    return {current_, kNothing};
  switch (lastKey_) {
    case VK_UP:
    case VK_DOWN:
      current_ = wrapped(lastKey_ == VK_UP ? current_ - 1 : current_ + 1);
      Recall();
      return {current_, kMoved};
    case VK_RIGHT:
      return {current_, kRight};
    case VK_LEFT:
      return {current_, kLeft};
  }
  // The codes of the number block and of F1 to F11 are letters, too.
  return {current_, lastKey_ < 0x80 && std::isalnum(static_cast<int>(lastKey_)) ? kLetter : kNothing};
}

void CNavigator::Recall() {
  for (int tries = 0; tries <= kMost; ++tries) {
    if (current_ < 0 || current_ >= count_) return;
    Cstatbk* wanted = items_[static_cast<size_t>(current_)];
    for (Cstatbk* item : items_)
      if (item && item != wanted) item->Unhighlight();
    if (!wanted || wanted->Highlight()) return;
    if (lastKey_ != VK_UP && lastKey_ != VK_DOWN) return;
    current_ = wrapped(lastKey_ == VK_UP ? current_ - 1 : current_ + 1);
  }
}

}  // namespace kiv
