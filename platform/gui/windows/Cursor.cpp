// The pointer's shape. The system's own cursors are their numbers; any other one is a hand, as all that modules bring
// are.

#include <utility>

#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Input.h"

namespace platform {
namespace {

screen::Pointer shapeOf(HCURSOR cursor) {
  using screen::Pointer;
  const std::pair<LPCSTR, Pointer> kAll[] = {
      {nullptr, Pointer::kNone},         {IDC_ARROW, Pointer::kArrow},   {IDC_IBEAM, Pointer::kText},
      {IDC_WAIT, Pointer::kWait},        {IDC_CROSS, Pointer::kCross},   {IDC_SIZEALL, Pointer::kMove},
      {IDC_SIZEWE, Pointer::kLeftRight}, {IDC_SIZENS, Pointer::kUpDown}, {IDC_SIZENWSE, Pointer::kFalling},
      {IDC_SIZENESW, Pointer::kRising},
  };
  for (auto& [name, shape] : kAll)
    if (reinterpret_cast<LPCSTR>(cursor) == name) return shape;
  return Pointer::kHand;
}

}  // namespace
}  // namespace platform

using namespace platform;

HCURSOR WINAPI SetCursor(HCURSOR cursor) {
  HCURSOR old;
  {
    WindowsHold hold;
    old = std::exchange(devices().cursor, cursor);
  }
  if (old != cursor) screen::setPointer(shapeOf(cursor));
  return old;
}

HCURSOR WINAPI GetCursor() {
  WindowsHold hold;
  return devices().cursor;
}
