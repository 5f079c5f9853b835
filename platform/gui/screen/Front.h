#pragma once
// Which program of the computer is in front. A display tells by inputs; where nobody sits at one, the process whose
// window was clicked or shown last is, and tells all others.

#include <cstdint>

#include "platform/gui/screen/Screen.h"

namespace platform::screen {

bool isInFront();
/// Whether a display decides it. Opens the one that there is (Stage.cpp).
bool hasDisplay();
/// What a display has reported.
void noteFront(const Input& input);
/// Before the inputs of a Desk: its click into a window behind others brings that one to the front.
void bringToFront();
/// Another process came to the front at that time. If this one did so later, it knows better.
void goBehind(int64_t time);

}  // namespace platform::screen
