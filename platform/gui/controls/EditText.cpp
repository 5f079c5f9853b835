/*
 * Changes the text while keeping anchor and caret within it. replace() records what it overwrites,
 * and undo() swaps that with what stands there now, so a second undo() restores it. set() forgets
 * the step.
 */
#include "platform/gui/controls/EditText.h"

#include <algorithm>
#include <utility>

namespace platform {

void EditText::select(size_t anchor, size_t caret) {
  anchor_ = std::min(anchor, text_.size());
  caret_ = std::min(caret, text_.size());
}

size_t EditText::wordFrom(size_t index, bool toRight) const {
  auto isBlank = [&](size_t i) { return text_[i] == ' ' || text_[i] == '\n' || text_[i] == '\r'; };
  if (toRight) {
    while (index < text_.size() && !isBlank(index)) ++index;
    while (index < text_.size() && isBlank(index)) ++index;
  } else {
    while (index > 0 && isBlank(index - 1)) --index;
    while (index > 0 && !isBlank(index - 1)) --index;
  }
  return index;
}

void EditText::set(std::string_view text) {
  text_ = text;
  anchor_ = caret_ = 0;
  forgetUndo();
}

void EditText::replace(std::string_view with, bool canUndo) {
  size_t at = begin();
  bool isTyped = with.size() == 1;
  // Typing "new" over "old" records "old" with the first letter; the next two only lengthen the
  // step to 3, as long as each lands right behind the last.
  bool goesOn = isTyping_ && isTyped && !hasSelection() && at == changedAt_ + changedLength_;
  isTyping_ = isTyped && canUndo;
  if (!canUndo) {
    forgetUndo();
  } else if (goesOn) {
    ++changedLength_;
  } else {
    hasUndo_ = true;
    changedAt_ = at;
    changedLength_ = with.size();
    // Copied before the text changes, because selected() is only a view into it.
    before_ = selected();
  }
  text_.replace(at, end() - at, with);
  anchor_ = caret_ = at + with.size();
}

void EditText::undo() {
  if (!hasUndo_) return;
  isTyping_ = false;
  std::string now = text_.substr(changedAt_, changedLength_);
  text_.replace(changedAt_, changedLength_, before_);
  changedLength_ = before_.size();
  before_ = std::move(now);
  select(changedAt_, changedAt_ + changedLength_);
}

}  // namespace platform
