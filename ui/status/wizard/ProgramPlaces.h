#pragma once
#include <afxwin.h>

namespace kiv {

// Where the product's programs are on this computer.

/// "C:\Program Files"; empty when Windows does not say, and then nothing below it is looked for.
CString GetProgramFilesDir();
/// Empty without it.
CString GetAIOExePath();
CString GetLaunchpadExePath();

bool VerifyAIOExistence();
bool VerifyLaunchpadExistence();

/// Also for folders. False for an empty path.
bool FileExists(const CString& path);

}  // namespace kiv
