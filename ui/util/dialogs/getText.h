#pragma once
#include <afxwin.h>

namespace kiv {

/// A text of the resources that the program's windows are made of; empty when it is missing.
CString getText(UINT id);

}  // namespace kiv
