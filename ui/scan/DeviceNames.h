#pragma once
#include <afxwin.h>

#include <vector>

namespace kiv {

/// The scanners that the scan core knows. Tells the person why when there are none, for which the caller has the words.
std::vector<CString> queryDeviceNames(LPCSTR sayThereAreNone);

}  // namespace kiv
