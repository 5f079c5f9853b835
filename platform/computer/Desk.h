#pragma once
// What a person sees and does at a computer, in the windows of all its programs, for tests and for the program `desk`:
//
//   Desk desk;
//   auto result = desk.run([] { return AddPortDlg().DoModal(); });
//   desk.window("Add Port").type(1000, "-x").type(1002, "10.0.0.5").click(IDOK);
//   EXPECT_EQ(desk.window("Error").message(), "Invalid Input");
//
// It moves the mouse and presses keys where a screen would, and never sends a message in their place. Before each look
// and after each step it waits until the window's thread rests: it waits for messages, none is there, and nothing is
// unpainted. So no test sleeps. What does not come within 30 seconds, a control that is not there or cannot be reached:
// each throws Desk::Missing, which fails the test with a list of all windows and a picture.
//
// All positions are pixels from the window's own upper left corner, as in its picture.

#include <functional>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>

#include "platform/computer/DeskWindow.h"

namespace platform {

class Desk {
public:
  struct Missing : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  /// As long as there is one, the computer's programs ask their questions. Without a display nobody else answers them.
  Desk();
  /// Closes what run() has opened and a failed test has left.
  ~Desk();
  Desk(const Desk&) = delete;

  /// On a thread of its own, as in a program.
  template <class Body>
  std::future<std::invoke_result_t<Body>> run(Body body) {
    auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Body>()>>(std::move(body));
    auto result = task->get_future();
    start([task] { (*task)(); });
    return result;
  }

  /// Waits until a window of that title can be seen; of several it is the one in front.
  DeskWindow window(const std::string& title);
  /// The one in front, for those without a title: menus, open lists.
  DeskWindow window();
  /// Whether there is one now.
  bool has(const std::string& title);

  /// Looks again whenever something has happened, for what workers bring: until([&] { return progress.rows(5) ... }).
  void until(const std::function<bool()>& condition);

  /// All windows that can be seen with their controls, a line each, those in front first.
  std::string list();
  /// All of the screen, as PNG.
  void picture(const std::string& file);

private:
  void start(std::function<void()> body);

  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace platform
