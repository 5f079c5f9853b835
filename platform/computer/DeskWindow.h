#pragma once
#include <cstdint>
#include <ostream>
#include <string>
#include <vector>

namespace platform {

namespace raster {
struct Point;
}
namespace screen {
struct Input;
struct Seen;
}  // namespace screen

/// A rectangle in a window, from its own upper left corner.
struct Area {
  int x, y, width, height;
  bool operator==(const Area&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Area& area);

/// A control as a person names it: by its number, or by the text it bears, without the & of its underlined letter. The
/// one that can be seen comes before others of that name, wherever it lies among the window's children.
class ControlName {
public:
  ControlName(int id) : id_(id) {}
  ControlName(std::string text) : text_(std::move(text)), isText_(true) {}
  ControlName(const char* text) : ControlName(std::string(text)) {}

  bool isText() const { return isText_; }
  int id() const { return id_; }
  const std::string& text() const { return text_; }

private:
  int id_ = 0;
  std::string text_;
  bool isText_ = false;
};

/// A window that Desk has found. It stays the same one, also when another of its title comes.
class DeskWindow {
public:
  std::string title() const;
  /// What a message box says.
  std::string message() const;
  std::string text(const ControlName& control) const;
  /// Of a list, a combo box or a tab control, as it is; columns with " | " between them.
  std::vector<std::string> rows(const ControlName& control) const;
  /// Of these the chosen one, or else nothing.
  std::string chosen(const ControlName& control) const;
  bool isChecked(const ControlName& control) const;
  bool isEnabled(const ControlName& control) const;
  bool isVisible(const ControlName& control) const;
  bool hasFocus(const ControlName& control) const;
  bool has(const ControlName& control) const;
  Area area(const ControlName& control) const;
  /// Of the window: (0, 0) and its size; and what its frame leaves.
  Area area() const;
  Area inside() const;
  /// Where its corner lies on the computer's screen.
  int left() const;
  int top() const;
  /// "D4D0C8": red, green and blue.
  std::string colour(int x, int y) const;
  /// What a person would find untidy, a line for each: a text that is cut off, a control that lies over another or
  /// beyond the window's edge, two buttons or labels with the same letter. Pictures prove the rest.
  std::string flaws() const;
  bool isActive() const;
  /// Hidden counts, too. Does not fail when it is.
  bool isGone() const;

  /// In the middle of the control. Two clicks are never taken for a double one.
  DeskWindow& click(const ControlName& control);
  DeskWindow& doubleClick(const ControlName& control);
  DeskWindow& rightClick(const ControlName& control);
  /// The same without waiting for the window's thread, for one that works and looks at its messages now and then.
  DeskWindow& clickNow(const ControlName& control);
  DeskWindow& clickAt(int x, int y);
  DeskWindow& press(int x, int y);
  DeskWindow& release(int x, int y);
  DeskWindow& hover(const ControlName& control);
  DeskWindow& hoverAt(int x, int y);

  /// Replaces what a field holds: clicks it, selects all of it and types.
  DeskWindow& type(const ControlName& control, const std::string& text);
  /// Where the focus is. Characters of code page 1252.
  DeskWindow& type(const std::string& text);
  /// "Enter", "Alt+D", "Ctrl+Shift+Tab", "F1", "a"
  DeskWindow& key(const std::string& name);
  /// A row by its text, or by that of its first column.
  DeskWindow& choose(const ControlName& control, const std::string& row);
  /// By its close box.
  DeskWindow& close();

  /// As PNG, without what lies above it.
  DeskWindow& picture(const std::string& file);

private:
  friend class Desk;
  DeskWindow(uint64_t handle, std::string name) : handle_(handle), name_(std::move(name)) {}

  // Each fails when there is none.
  screen::Seen look() const;
  screen::Seen find(const ControlName& control) const;
  screen::Seen find(const screen::Seen& window, const ControlName& control) const;
  screen::Seen findToTouch(const ControlName& control) const;
  screen::Seen openList() const;

  void expectInSight(raster::Point at) const;
  raster::Point onScreen(int x, int y) const;
  void act(const std::vector<screen::Input>& inputs);
  /// Waits until its thread rests, or the window has gone.
  void settle() const;

  uint64_t handle_;
  std::string name_;  // the title by which it was found
};

}  // namespace platform
