#pragma once
#include <xcb/xcb.h>

#include <memory>
#include <string>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/threads/Child.h"

namespace platform {

/// A display that nobody sees, for the programs that start from now on. Its keyboard and mouse are moved from outside,
/// as a person's would be.
class TestDisplay {
public:
  TestDisplay();
  ~TestDisplay();

  void clickAt(int x, int y);
  /// In one go, faster than any program can follow.
  void drag(int x, int y, int right, int down);
  /// "ctrl+Tab", "udiaeresis"
  void key(const std::string& name);
  void type(const std::string& text);
  /// "D4D0C8", of what really shows there.
  std::string colourAt(int x, int y) const;
  /// What lies behind all windows.
  void paintBackground(uint32_t colour);

private:
  void act(std::vector<std::string> words);

  Descriptor number_;
  std::unique_ptr<Child> server_;
  xcb_connection_t* connection_ = nullptr;
  xcb_window_t root_ = 0;
};

}  // namespace platform
