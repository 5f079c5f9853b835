#pragma once
#include <afxwin.h>

namespace kiv {

/// A key by its root and the path from there.
struct RegistryPlace {
  HKEY root;
  CString path;
};

/// Where the windows keep what they know of a printer; S is a short name such as "TSA".
///
///   NT, installed by the product as N   HKLM\Software\VornInkJet\IJPrtSettings\N\GUI\S
///                                       HKLM\Software\VornInkJet\IJPrtSettings\N\PrinterDriverData
///   NT, any other printer P             HKCU\Printers\P\GUI\S, "PrinterDriverData" too
///   9x, printer P                       HKLM\System\CurrentControlSet\control\Print\Printers\P\GUI\S
///                                       HKLM\System\CurrentControlSet\control\Print\Printers\P\PrinterDriverData
///
/// N is "OriginalFriendlyName" of the printer's driver data: printers can be renamed.
RegistryPlace GetOSKey(const CString& printer, const CString& subKey);

/// The same for the model: HKLM\Software\VornInkJet\X100 Series\S
RegistryPlace GetAIOKey(const CString& subKey);

}  // namespace kiv
