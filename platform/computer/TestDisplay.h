#pragma once
#include <xcb/xcb.h>

#include <memory>
#include <string>
#include <vector>

#include "platform/threads/Child.h"

namespace platform {

/// A display that nobody sees, for the programs that start from now on. Its keyboard and mouse are moved from outside,
/// as a person's would be.
class TestDisplay {
public:
  /// Width, height and depth.
  explicit TestDisplay(const std::string& size = "1024x768x24");
  ~TestDisplay();

  /// From now on a window manager has a say in where windows are.
  void startManager();
  /// As a desktop has it whose panels leave no more.
  void setFreeArea(std::vector<uint32_t> leftTopWidthHeight);
  /// "de". A letter that has no key is lent one for a moment, and a busy program asks too late what it means.
  void setKeyboard(const std::string& country);
  /// The display becomes several monitors, side by side.
  void setMonitors(std::vector<int> widths);
  /// As when its owner logs out. Nothing can be asked of it afterwards.
  void end();

  void moveMouse(int x, int y);
  void clickAt(int x, int y);
  /// In one go, faster than any program can follow.
  void drag(int x, int y, int right, int down);
  /// As a person does it with a manager's help: not by the window's own caption.
  void moveWindow(const std::string& title, int x, int y);
  /// Until the manager knows a window that has the keys.
  void waitForActiveWindow() const;
  /// "ctrl+Tab", "udiaeresis"
  void key(const std::string& name);
  void type(const std::string& text);
  /// "D4D0C8", of what really shows there.
  std::string colourAt(int x, int y) const;
  /// What lies behind all windows.
  void paintBackground(uint32_t colour);

private:
  void act(std::vector<std::string> words);

  std::string startServer(const std::string& size);
  xcb_atom_t atom(const char* name) const;
  std::vector<uint32_t> numbersOf(xcb_window_t window, const char* property) const;

  std::unique_ptr<Child> server_, manager_;
  xcb_connection_t* connection_ = nullptr;
  const xcb_screen_t* screen_ = nullptr;
  const xcb_visualtype_t* visual_ = nullptr;
  xcb_window_t root_ = 0;
};

}  // namespace platform
