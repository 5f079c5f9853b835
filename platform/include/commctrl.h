#pragma once
// The larger controls: lists with columns, tabs, sliders and so on. Each has a part of its own; they report by
// WM_NOTIFY unless their part says otherwise. Their window classes are there from the start.

#include "commctrl/animation.h"
#include "commctrl/common.h"
#include "commctrl/imagelist.h"
#include "commctrl/ipaddress.h"
#include "commctrl/listview.h"
#include "commctrl/progress.h"
#include "commctrl/slider.h"
#include "commctrl/tab.h"
#include "commctrl/tooltip.h"
#include "commctrl/tree.h"
#include "commctrl/updown.h"
