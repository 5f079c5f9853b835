#include "platform/gui/screen/x11/Monitors.h"

#include <xcb/randr.h>

#include <algorithm>
#include <optional>
#include <span>

#include "platform/gui/screen/x11/Answer.h"

namespace platform::screen {
namespace {

using raster::Rect;

std::vector<Monitor> ask(xcb_connection_t* display, xcb_window_t root) {
  const auto* extension = xcb_get_extension_data(display, &xcb_randr_id);
  if (!extension || !extension->present) return {};
  // A server tells only those who have said that they know of monitors.
  auto version = xcb_randr_query_version(display, 1, 5);
  Answer<xcb_randr_query_version_reply_t> known(xcb_randr_query_version_reply(display, version, nullptr));
  if (!known || known->minor_version < 5) return {};
  Answer<xcb_randr_get_monitors_reply_t> answer(
      xcb_randr_get_monitors_reply(display, xcb_randr_get_monitors(display, root, 1), nullptr));
  std::vector<Monitor> monitors;
  if (!answer) return monitors;
  for (auto next = xcb_randr_get_monitors_monitors_iterator(answer.get()); next.rem;
       xcb_randr_monitor_info_next(&next)) {
    const auto& info = *next.data;
    const Rect area{info.x, info.y, info.x + info.width, info.y + info.height};
    if (area.isEmpty()) continue;
    monitors.insert(info.primary ? monitors.begin() : monitors.end(), {area, area});
  }
  return monitors;
}

/// What panels leave of the display, as far as a desktop says so: for each of its work spaces.
std::optional<Rect> freeArea(xcb_connection_t* display, xcb_window_t root) {
  const auto read = [&](const char* name) {
    constexpr uint32_t kMost = 4 * 64;
    auto request = xcb_get_property(display, 0, root, atom(display, name), XCB_ATOM_CARDINAL, 0, kMost);
    Answer<xcb_get_property_reply_t> answer(xcb_get_property_reply(display, request, nullptr));
    if (!answer || answer->format != 32) return std::vector<uint32_t>();
    const auto* numbers = static_cast<const uint32_t*>(xcb_get_property_value(answer.get()));
    return std::vector<uint32_t>(numbers, numbers + answer->value_len);
  };
  const auto current = read("_NET_CURRENT_DESKTOP"), areas = read("_NET_WORKAREA");
  const size_t first = current.empty() ? 0 : 4 * size_t{current[0]};
  if (areas.size() < first + 4) return {};
  const auto side = [&](size_t i) { return static_cast<int>(areas[first + i]); };
  return Rect{side(0), side(1), side(0) + side(2), side(1) + side(3)};
}

}  // namespace

std::vector<Monitor> monitorsOf(xcb_connection_t* display, xcb_window_t root) {
  auto monitors = ask(display, root);
  if (monitors.empty()) {
    Answer<xcb_get_geometry_reply_t> whole(
        xcb_get_geometry_reply(display, xcb_get_geometry(display, root), nullptr));
    const Rect all = whole ? Rect{0, 0, whole->width, whole->height} : Rect{0, 0, 1, 1};
    monitors = {{all, all}};
  }
  if (const auto free = freeArea(display, root))
    for (auto& monitor : monitors)
      if (const auto part = monitor.area & *free; !part.isEmpty()) monitor.free = part;
  return monitors;
}

}  // namespace platform::screen
