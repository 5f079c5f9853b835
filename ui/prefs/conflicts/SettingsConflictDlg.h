#pragma once
#include <afxwin.h>

#include "ui/prefs/model/SettingsWindow.h"

namespace kiv {

/// Asks in a dialog before the owner; what SettingsWindow::askConflict answers.
int askInDialog(const ConflictQuestion& question, CWnd* owner);

}  // namespace kiv
