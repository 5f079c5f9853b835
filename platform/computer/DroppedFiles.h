#pragma once
// A test lets go of files above a window, as a person does with the mouse.

#include "platform/shell/Drop.h"
