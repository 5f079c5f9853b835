#pragma once
// The larger controls as classes. What their messages do stands in commctrl.h.

#include "afxcmn/fields.h"
#include "afxcmn/lists.h"
#include "afxcmn/tabs.h"
#include "afxcmn/tips.h"
#include "afxwin.h"
