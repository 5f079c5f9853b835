/*
 * Builds the status program's command line from the module folder, the printer's name and a topic,
 * starts it, and logs the line and a failure code.
 */
#include "ui/prefs/StatusProgram.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/ProductFileNames.h"
#include "ui/util/services/startProgram.h"

namespace kiv {

void startStatusProgram(const PrinterSettings& settings, int topic) {
  CString program = settings.moduleFolder + ProductFileNames::StatusProgramFile;
  // Unquoted, a folder with a space in it could end the program's name too early.
  if (program.Find(' ') >= 0) program = "\"" + program + "\"";
  CString printer = settings.GetFriendlyName(), commandLine;
  printer.Replace("\"", "");  // it must not end its own argument
  commandLine.Format("%s /F=\"%s\" /T=%d /L=a", program.GetString(), printer.GetString(), topic);
  CSpy& spy = preferences().spy;
  spy.OutputData("Launch Program()");
  spy.OutputData(commandLine);
  // Zero means that it started.
  if (const DWORD code = startProgram(commandLine.GetString())) {
    spy.OutputData("CreateProcess() Return Code");
    spy.OutputData(code);
  }
}

}  // namespace kiv
