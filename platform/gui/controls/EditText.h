#pragma once
// What stands in a field: its text, the selection, and one step back. Knows neither windows nor letters' widths.

#include <algorithm>
#include <string>
#include <string_view>

namespace platform {

class EditText {
public:
  const std::string& text() const { return text_; }
  std::string shown(char password) const { return password ? std::string(text_.size(), password) : text_; }

  /// The caret stands at one end of the selection.
  size_t caret() const { return caret_; }
  size_t begin() const { return std::min(anchor_, caret_); }
  size_t end() const { return std::max(anchor_, caret_); }
  bool hasSelection() const { return anchor_ != caret_; }
  std::string_view selected() const { return std::string_view(text_).substr(begin(), end() - begin()); }
  void select(size_t anchor, size_t caret);
  void moveTo(size_t caret, bool extends) { select(extends ? anchor_ : caret, caret); }
  /// Where the word to the left or right begins.
  size_t wordFrom(size_t index, bool toRight) const;

  /// By the program: nothing can be taken back.
  void set(std::string_view text);
  /// The selection becomes that text, with the caret behind it. What is typed in one go is one step back.
  void replace(std::string_view with, bool canUndo = true);
  bool canUndo() const { return hasUndo_; }
  /// Also takes itself back.
  void undo();
  void forgetUndo() { hasUndo_ = isTyping_ = false; }

private:
  std::string text_;
  size_t anchor_ = 0, caret_ = 0;

  // The step back: these letters from there on were those before.
  bool hasUndo_ = false;
  bool isTyping_ = false;  // the next letter belongs to it, too
  size_t changedAt_ = 0, changedLength_ = 0;
  std::string before_;
};

}  // namespace platform
