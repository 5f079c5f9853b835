#pragma once
#include <xcb/xcb.h>

#include <cstdlib>
#include <cstring>
#include <memory>

namespace platform::screen {

struct Freed {
  void operator()(void* answer) const { std::free(answer); }
};
/// What the server has sent; null when it refused, or has gone.
template <class T>
using Answer = std::unique_ptr<T, Freed>;

inline xcb_atom_t atom(xcb_connection_t* display, const char* name) {
  auto request = xcb_intern_atom(display, 0, static_cast<uint16_t>(std::strlen(name)), name);
  Answer<xcb_intern_atom_reply_t> answer(xcb_intern_atom_reply(display, request, nullptr));
  return answer ? answer->atom : xcb_atom_t{XCB_ATOM_NONE};
}

}  // namespace platform::screen
