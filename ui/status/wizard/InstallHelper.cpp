#include "ui/status/wizard/InstallHelper.h"

#include "ui/status/wizard/LaunchProgram.h"

namespace kiv {

void InstallHelper::run(const CTSATabDlg& centre, CWnd* wizard) {
  if (centre.port.iPortType != PORTINFO::kUsb || hasRun_) return;
  hasRun_ = true;  // already now: while it runs, somebody may ask for it again
  char system[MAX_PATH];
  GetSystemDirectoryA(system, sizeof system);
  CString commandLine = CString(system) + "\\" + getOption("IDO_INSTALLHELPER_EXE");
  if (const CString task = getOption("IDO_INSTALLHELPER_PARAM2"); !task.IsEmpty()) commandLine += " " + task;
  shared().spy.OutputData("launch Install Helper /sharing program");
  shared().spy.OutputData("strProgFileExePath:");
  shared().spy.OutputData(commandLine);
  LaunchProgram(commandLine, true, wizard);
}

}  // namespace kiv
