#pragma once
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/services/StatusTopic.h"

namespace kiv {

/// Opens the printer's status program, which stays when the preferences close, at a StatusTopic. When it does not
/// start, only the log knows.
void startStatusProgram(const PrinterSettings& settings, int topic);

}  // namespace kiv
