#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// A topic is a number by which the host names a window, a page, a help text ... Topics.cpp has the table of all of
/// them; those that it does not know mean the home page.
///
/// Without a main window. Answers what the host gets: 1 when something stays open, with few exceptions.
int openTopic(CTSATabDlg& centre, int topic);
/// With one: it shows the page where the topic belongs, and then what the topic opens. Pages do the same for their
/// buttons.
void showTopic(CTSATabDlg& centre, int topic);

}  // namespace kiv
