#include "platform/computer/TestDisplay.h"

#include <signal.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>

namespace platform {

TestDisplay::TestDisplay() : number_(memfd_create("display", 0)) {
  const int file = number_;
  // It looks for a free number itself, and writes it when it is ready. Without -noreset it would forget its keyboard with
  // the first program that leaves.
  server_ =
      std::make_unique<Child>("/usr/bin/Xvfb",
                              std::vector<std::string>{"Xvfb", "-displayfd", std::to_string(file), "-screen",
                                                       "0", "1024x768x24", "-noreset", "-nolisten", "tcp"},
                              Child::Surroundings{.files = {file}});
  char number[16] = "";
  while (pread(file, number, sizeof number - 1, 0) < 1 || !std::strchr(number, '\n'))
    if (server_->waitForEnd(std::chrono::milliseconds(5))) throw std::runtime_error("Xvfb does not start");
  const std::string name = ":" + std::to_string(std::atoi(number));
  setenv("DISPLAY", name.c_str(), 1);
  setenv("WINSCREEN", "x11", 1);
  connection_ = xcb_connect(name.c_str(), nullptr);
  root_ = xcb_setup_roots_iterator(xcb_get_setup(connection_)).data->root;
}

TestDisplay::~TestDisplay() {
  xcb_disconnect(connection_);
  unsetenv("DISPLAY");
  setenv("WINSCREEN", "none", 1);
  // Killed it would leave its lock and socket.
  ::kill(static_cast<pid_t>(server_->id()), SIGTERM);
  server_->waitForEnd(std::chrono::seconds(10));
}

void TestDisplay::act(std::vector<std::string> words) {
  words.insert(words.begin(), "xdotool");
  if (Child("/usr/bin/xdotool", words, {}).exitCode() != 0)
    throw std::runtime_error("xdotool cannot " + words[1]);
}

void TestDisplay::clickAt(int x, int y) {
  act({"mousemove", std::to_string(x), std::to_string(y), "click", "1"});
}

void TestDisplay::drag(int x, int y, int right, int down) {
  act({"mousemove", std::to_string(x), std::to_string(y), "mousedown", "1", "mousemove",
       std::to_string(x + right), std::to_string(y + down), "mouseup", "1"});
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
  const uint8_t* pixel = xcb_get_image_data(answer.get());
  char text[7];
  snprintf(text, sizeof text, "%02X%02X%02X", pixel[2], pixel[1], pixel[0]);
  return text;
}

}  // namespace platform
