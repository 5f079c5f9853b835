#include "platform/computer/TestDisplay.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/mman.h>
#include <unistd.h>
#include <xcb/randr.h>
#include <xcb/xcbext.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <thread>
#include <utility>

#include "platform/base/Descriptor.h"

namespace platform {

/// Answers its name once it serves. Servers that look for a free number themselves take each other's, now and then.
std::string TestDisplay::startServer(const std::string& size) {
  constexpr int kMostTries = 100;
  static int next = 1000 + getpid() % 50000;
  for (int i = 0; i < kMostTries; ++i) {
    const std::string name = ":" + std::to_string(next++);
    const Descriptor ready(memfd_create("display", 0));
    // Without -noreset it would forget its keyboard with the first program that leaves.
    const std::vector<std::string> words{"Xvfb", name, "-displayfd", std::to_string(ready), "-screen",
                                         "0",    size, "-noreset",   "-nolisten",           "tcp"};
    server_ = std::make_unique<Child>("/usr/bin/Xvfb", words, Child::Surroundings{.files = {ready}});
    while (!server_->waitForEnd(std::chrono::milliseconds(5)))
      if (char byte; pread(ready, &byte, 1, 0) == 1) return name;
  }
  throw std::runtime_error("Xvfb does not start");
}

TestDisplay::TestDisplay(const std::string& size) {
  const std::string name = startServer(size);
  setenv("DISPLAY", name.c_str(), 1);
  setenv("WINSCREEN", "x11", 1);
  connection_ = xcb_connect(name.c_str(), nullptr);
  screen_ = xcb_setup_roots_iterator(xcb_get_setup(connection_)).data;
  root_ = screen_->root;
  for (auto depth = xcb_screen_allowed_depths_iterator(screen_); depth.rem; xcb_depth_next(&depth))
    for (auto next = xcb_depth_visuals_iterator(depth.data); next.rem; xcb_visualtype_next(&next))
      if (next.data->visual_id == screen_->root_visual) visual_ = next.data;
}

TestDisplay::~TestDisplay() {
  end();
  unsetenv("DISPLAY");
  setenv("WINSCREEN", "none", 1);
}

void TestDisplay::end() {
  if (!connection_) return;
  xcb_disconnect(std::exchange(connection_, nullptr));
  // Killed it would leave its lock and socket.
  ::kill(static_cast<pid_t>(server_->id()), SIGTERM);
  server_->waitForEnd(std::chrono::seconds(10));
  if (manager_) manager_->waitForEnd(std::chrono::seconds(10));
}

xcb_atom_t TestDisplay::atom(const char* name) const {
  std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> answer(
      xcb_intern_atom_reply(connection_,
                            xcb_intern_atom(connection_, 0, static_cast<uint16_t>(std::strlen(name)), name),
                            nullptr),
      std::free);
  return answer ? answer->atom : xcb_atom_t{XCB_ATOM_NONE};
}

std::vector<uint32_t> TestDisplay::numbersOf(xcb_window_t window, const char* property) const {
  constexpr uint32_t kMost = 4;
  std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> answer(
      xcb_get_property_reply(
          connection_,
          xcb_get_property(connection_, 0, window, atom(property), XCB_GET_PROPERTY_TYPE_ANY, 0, kMost),
          nullptr),
      std::free);
  if (!answer) return {};
  const auto* first = static_cast<const uint32_t*>(xcb_get_property_value(answer.get()));
  return {first, first + answer->value_len};
}

void TestDisplay::startManager() {
  const Descriptor silence(open("/dev/null", O_WRONLY | O_CLOEXEC));  // it complains when the display ends
  manager_ = std::make_unique<Child>("/usr/bin/openbox", std::vector<std::string>{"openbox", "--sm-disable"},
                                     Child::Surroundings{.errors = silence});
  // It loses the windows that programs show before it answers questions, such as for the frame of a window to come.
  const xcb_window_t window = xcb_generate_id(connection_);
  xcb_create_window(connection_, 0, window, root_, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, 0, 0, nullptr);
  xcb_client_message_event_t question{};
  question.response_type = XCB_CLIENT_MESSAGE;
  question.format = 32;
  question.window = window;
  question.type = atom("_NET_REQUEST_FRAME_EXTENTS");
  for (bool isReady = false; !isReady;) {
    if (manager_->waitForEnd(std::chrono::milliseconds(5)))
      throw std::runtime_error("openbox does not start");
    xcb_send_event(connection_, 0, root_,
                   XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                   reinterpret_cast<const char*>(&question));
    isReady = !numbersOf(window, "_NET_FRAME_EXTENTS").empty();
  }
  xcb_destroy_window(connection_, window);
}

void TestDisplay::setFreeArea(std::vector<uint32_t> area) {
  xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, root_, atom("_NET_WORKAREA"), XCB_ATOM_CARDINAL, 32,
                      static_cast<uint32_t>(area.size()), area.data());
  xcb_flush(connection_);
}

void TestDisplay::setMonitors(std::vector<int> widths) {
  // The library's own function for it fails.
  struct {
    xcb_randr_set_monitor_request_t head;
    xcb_randr_monitor_info_t monitor;
  } request{};
  static_assert(sizeof request == 32);
  int left = 0;
  for (int width : widths) {
    request.head.window = root_;
    request.monitor.name = atom(("monitor " + std::to_string(left)).c_str());
    request.monitor.primary = left == 0;
    request.monitor.x = static_cast<int16_t>(left);
    request.monitor.width = static_cast<uint16_t>(width);
    request.monitor.height = screen_->height_in_pixels;
    iovec parts[4] = {{}, {}, {&request, sizeof request}, {}};
    const xcb_protocol_request_t kind{
        .count = 1, .ext = &xcb_randr_id, .opcode = XCB_RANDR_SET_MONITOR, .isvoid = 1};
    xcb_send_request(connection_, 0, parts + 2, &kind);
    left += width;
  }
  xcb_flush(connection_);
}

void TestDisplay::setKeyboard(const std::string& country) {
  if (Child("/usr/bin/setxkbmap", {"setxkbmap", country}, {}).exitCode() != 0)
    throw std::runtime_error("there is no keyboard " + country);
}

void TestDisplay::act(std::vector<std::string> words) {
  words.insert(words.begin(), "xdotool");
  if (Child("/usr/bin/xdotool", words, {}).exitCode() != 0)
    throw std::runtime_error("xdotool cannot " + words[1]);
}

void TestDisplay::moveMouse(int x, int y) {
  act({"mousemove", std::to_string(x), std::to_string(y)});
}

void TestDisplay::clickAt(int x, int y) {
  act({"mousemove", std::to_string(x), std::to_string(y), "click", "1"});
}

void TestDisplay::drag(int x, int y, int right, int down) {
  act({"mousemove", std::to_string(x), std::to_string(y), "mousedown", "1", "mousemove",
       std::to_string(x + right), std::to_string(y + down), "mouseup", "1"});
}

void TestDisplay::moveWindow(const std::string& title, int x, int y) {
  act({"search", "--sync", "--onlyvisible", "--name", title, "windowmove", std::to_string(x),
       std::to_string(y)});
}

void TestDisplay::waitForActiveWindow() const {
  const auto isAny = [](const std::vector<uint32_t>& active) { return !active.empty() && active[0]; };
  while (!isAny(numbersOf(root_, "_NET_ACTIVE_WINDOW")))
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

void TestDisplay::key(const std::string& name) {
  act({"key", name});
}

void TestDisplay::type(const std::string& text) {
  act({"type", text});
}

void TestDisplay::paintBackground(uint32_t colour) {
  xcb_change_window_attributes(connection_, root_, XCB_CW_BACK_PIXEL, &colour);
  xcb_clear_area(connection_, 0, root_, 0, 0, 0, 0);
  xcb_flush(connection_);
}

std::string TestDisplay::colourAt(int x, int y) const {
  auto question = xcb_get_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, root_, static_cast<int16_t>(x),
                                static_cast<int16_t>(y), 1, 1, ~0U);
  std::unique_ptr<xcb_get_image_reply_t, decltype(&std::free)> answer(
      xcb_get_image_reply(connection_, question, nullptr), std::free);
  if (!answer) return "";
  uint32_t pixel = 0;
  std::memcpy(&pixel, xcb_get_image_data(answer.get()),
              std::min<size_t>(sizeof pixel, static_cast<size_t>(xcb_get_image_data_length(answer.get()))));
  const auto part = [pixel](uint32_t mask) {
    return ((pixel & mask) >> std::countr_zero(mask)) * 255.0 / (mask >> std::countr_zero(mask));
  };
  char text[7];
  snprintf(text, sizeof text, "%02lX%02lX%02lX", std::lround(part(visual_->red_mask)),
           std::lround(part(visual_->green_mask)), std::lround(part(visual_->blue_mask)));
  return text;
}

}  // namespace platform
