#pragma once
// Windows, dialogs, drawing and texts as C++ classes, one copy for all modules of a process.
//
// An object and its window find each other by handle: the object first, then its window, and the window first to go.
// Destroying the object destroys the window. Pointers to windows that have no object of their own (FromHandle,
// GetDlgItem, GetParent) live as long as the window; those to foreign pens, fonts and device contexts as long as the
// message that is being handled.
//
// Exceptions of these classes travel by pointer, and who catches one deletes it by its Delete().

#include "afxwin/collections.h"
#include "afxwin/controls.h"
#include "afxwin/dialog.h"
#include "afxwin/exchange.h"
#include "afxwin/file.h"
#include "afxwin/message_map.h"
#include "afxwin/state.h"
#include "afxwin/thread.h"
#include "afxwin/window.h"
