#pragma once
// Property sheets, and the dialogs that all programs share.

#include "afxdlgs/common.h"
#include "afxdlgs/sheet.h"
#include "afxwin.h"
