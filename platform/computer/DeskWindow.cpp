/*
 * Answers questions about one window, known by its handle. Those about controls take a fresh
 * snapshot: look waits until the window's thread rests, find searches the tree of children, and
 * the answer is copied out, so nothing is kept between calls. A wait that runs out, a window that
 * has gone or a control that is missing ends in failAtDesk, which throws. isGone, colour and
 * picture settle first and then ask doors themselves, and flaws examines the whole tree for faults
 * of layout.
 */
#include "platform/computer/DeskWindow.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <ranges>
#include <stdexcept>

#include "platform/computer/DeskDoors.h"
#include "platform/computer/DeskFailure.h"
#include "platform/gui/raster/Png.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

using screen::Seen;
using screen::State;

std::string nameOf(const ControlName& control) {
  return control.isText() ? '"' + control.text() + '"' : std::to_string(control.id());
}

/// As people read it: without the mark of the underlined letter.
std::string plain(const std::string& text) {
  // A "&" is dropped unless another stands right before it, so "Sto&p && &go" becomes "Stop & go".
  std::string shown;
  for (size_t i = 0; i < text.size(); ++i)
    if (text[i] != '&' || (i > 0 && text[i - 1] == '&')) shown += text[i];
  return shown;
}

// A text may be given with or without its mark: both "Go" and "&Go" name a button with the text
// "&Go".
bool isNamed(const Seen& seen, const ControlName& control) {
  if (control.isText()) return plain(seen.text) == control.text() || seen.text == control.text();
  return static_cast<int>(seen.id) == control.id();
}

/// One that can be seen comes first: pages of a sheet have the same numbers.
const Seen* findIn(const Seen& parent, const ControlName& control) {
  // Remembers the first match that is hidden, in case no visible one follows. The parent itself is
  // not compared, and a child that matches is not searched further.
  const Seen* hidden = nullptr;
  for (auto& child : parent.children) {
    const Seen* found = isNamed(child, control) ? &child : findIn(child, control);
    if (found && found->is(Seen::kVisible)) return found;
    if (!hidden) hidden = found;
  }
  return hidden;
}

// Adds a line to flaws for each fault. A hidden child is passed over with all that it contains;
// the areas compared are those of siblings, or of a child and its direct parent.
void findFlaws(const Seen& parent, std::string& flaws) {
  auto name = [](const Seen& seen) {
    return std::to_string(static_cast<int>(seen.id)) + " \"" + seen.text + '"';
  };
  const auto& children = parent.children;
  for (size_t i = 0; i < children.size(); ++i) {
    const Seen& child = children[i];
    if (!child.is(Seen::kVisible)) continue;
    if (child.is(Seen::kCut)) flaws += name(child) + " is cut off\n";
    if ((child.area & parent.inside) != child.area) flaws += name(child) + " lies beyond the edge\n";
    // Starting behind i compares each pair of siblings once, so an overlap is reported a single
    // time.
    for (size_t j = i + 1; j < children.size(); ++j) {
      const Seen& other = children[j];
      const raster::Rect both = child.area & other.area;
      // Neighbours may share a row: a dialog's units are no whole pixels.
      if (!other.is(Seen::kVisible) || both.width() <= 1 || both.height() <= 1) continue;
      // A ground, such as a group box, may have others on it, but they must lie on it entirely:
      // the overlap then equals the other's whole area. One that sticks out is still reported.
      const bool isGround =
          (child.is(Seen::kGround) && both == other.area) || (other.is(Seen::kGround) && both == child.area);
      if (!isGround) flaws += name(child) + " and " + name(other) + " lie on each other\n";
    }
    findFlaws(child, flaws);
  }
}

/// Behind the first single "&"; empty when there is none.
std::string letterOf(const std::string& text) {
  // The inner step moves past the second "&" of a pair, so "Save && &go" yields "g" and not a
  // blank. A "&" at the very end marks nothing.
  for (size_t i = 0; i + 1 < text.size(); ++i)
    if (text[i] == '&' && text[++i] != '&') return foldCase(text.substr(i, 1));
  return "";
}

/// Whoever presses a letter that two buttons or labels have only gets to the next of them.
void findSharedLetters(const Seen& parent, std::map<std::string, std::string>& owners, std::string& flaws) {
  for (auto& child : parent.children) {
    if (!child.is(Seen::kVisible)) continue;
    const std::string letter = letterOf(child.text);
    if (!letter.empty() && (foldCase(child.className) == "button" || foldCase(child.className) == "static")) {
      // The first owner of a letter stays in the map, so a third control with that letter is
      // reported against the first. The map is shared by all levels, since a letter works
      // throughout the window.
      auto [owner, isFirst] = owners.try_emplace(letter, child.text);
      if (!isFirst) flaws += '"' + owner->second + "\" and \"" + child.text + "\" have the same letter\n";
    }
    findSharedLetters(child, owners, flaws);
  }
}

Area from(raster::Point corner, const raster::Rect& rect) {
  return {rect.left - corner.x, rect.top - corner.y, rect.width(), rect.height()};
}

}  // namespace

std::ostream& operator<<(std::ostream& out, const Area& area) {
  return out << area.width << " x " << area.height << " at (" << area.x << ", " << area.y << ")";
}

Seen DeskWindow::look() const {
  doors::Look now;
  // Each try stores its result in now, so the snapshot returned is the very one that ended the
  // wait. A window that has gone ends it too, and is told apart afterwards.
  const bool isReady = doors::waitUntil([&] { return (now = doors::look(handle_)).state != State::kWorks; });
  if (!isReady) failAtDesk("the thread of \"" + name_ + "\" does not come to rest");
  if (now.state == State::kGone) failAtDesk("\"" + name_ + "\" has gone");
  return now.window;
}

// Unlike look, accepts a window that has gone, so that an action which closes the window can
// return normally.
void DeskWindow::settle() const {
  if (!doors::waitUntil([&] { return doors::look(handle_).state != State::kWorks; }))
    failAtDesk("the thread of \"" + name_ + "\" does not come to rest");
}

Seen DeskWindow::find(const ControlName& control) const {
  return find(look(), control);
}

Seen DeskWindow::find(const Seen& window, const ControlName& control) const {
  const Seen* found = findIn(window, control);
  if (!found) failAtDesk("\"" + name_ + "\" has no " + nameOf(control));
  return *found;
}

std::string DeskWindow::title() const {
  return look().text;
}

std::string DeskWindow::message() const {
  std::string message;
  // Takes direct children only. Labels without text, such as one that holds an icon, add no empty
  // line.
  for (auto& child : look().children)
    if (foldCase(child.className) == "static" && !child.text.empty())
      message += (message.empty() ? "" : "\n") + child.text;
  return message;
}

std::string DeskWindow::text(const ControlName& control) const {
  return find(control).text;
}

std::vector<std::string> DeskWindow::rows(const ControlName& control) const {
  std::vector<std::string> rows;
  // The loop's range is a member of the temporary that find returns, which keeps the whole
  // snapshot alive until the loop ends.
  for (auto& row : find(control).rows) rows.push_back(row.text);
  return rows;
}

std::string DeskWindow::chosen(const ControlName& control) const {
  for (auto& row : find(control).rows)
    if (row.isChosen) return row.text;
  return "";
}

bool DeskWindow::isChecked(const ControlName& control) const {
  return find(control).is(Seen::kChecked);
}

bool DeskWindow::isEnabled(const ControlName& control) const {
  return find(control).is(Seen::kEnabled);
}

bool DeskWindow::isVisible(const ControlName& control) const {
  return find(control).is(Seen::kVisible);
}

bool DeskWindow::hasFocus(const ControlName& control) const {
  return find(control).is(Seen::kFocused);
}

// Uses findIn, as find would throw for a missing control. A hidden control counts as present; a
// window that has gone still fails in look.
bool DeskWindow::has(const ControlName& control) const {
  return findIn(look(), control) != nullptr;
}

Area DeskWindow::area(const ControlName& control) const {
  // Corner and control come from the same snapshot. With two, a window that moved in between would
  // give a wrong distance.
  const Seen window = look();
  return from(window.area.corner(), find(window, control).area);
}

Area DeskWindow::area() const {
  const Seen window = look();
  return from(window.area.corner(), window.area);
}

Area DeskWindow::inside() const {
  const Seen window = look();
  return from(window.area.corner(), window.inside);
}

int DeskWindow::left() const {
  return look().area.left;
}

int DeskWindow::top() const {
  return look().area.top;
}

std::string DeskWindow::flaws() const {
  std::string flaws;
  const Seen window = look();
  findFlaws(window, flaws);
  std::map<std::string, std::string> letters;
  findSharedLetters(window, letters, flaws);
  return flaws;
}

bool DeskWindow::isActive() const {
  return look().is(Seen::kActive);
}

// Asks doors rather than look, which would throw for the very case that this has to report.
bool DeskWindow::isGone() const {
  settle();
  const auto now = doors::look(handle_);
  return now.state == State::kGone || !now.window.is(Seen::kVisible);
}

std::string DeskWindow::colour(int x, int y) const {
  settle();
  std::optional<raster::Picture> picture;
  // A window can be at rest before it has a picture, so this waits for one separately.
  if (!doors::waitUntil([&] { return (picture = doors::picture(handle_)).has_value(); }))
    failAtDesk("\"" + name_ + "\" shows no picture");
  if (!picture->pixels().area().contains({x, y})) failAtDesk("\"" + name_ + "\" is not so large");
  // Six digits and the closing zero. The mask drops the bits above red, which could otherwise make
  // the number longer.
  char text[7];
  snprintf(text, sizeof text, "%06X", picture->at({x, y}) & 0xFFFFFF);
  return text;
}

DeskWindow& DeskWindow::picture(const std::string& file) {
  settle();
  std::optional<raster::Picture> picture;
  if (!doors::waitUntil([&] { return (picture = doors::picture(handle_)).has_value(); }))
    failAtDesk("\"" + name_ + "\" shows no picture");
  if (!raster::savePng(picture->pixels(), file)) throw std::runtime_error("cannot write " + file);
  return *this;
}

}  // namespace platform
