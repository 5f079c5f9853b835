#pragma once
#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// What the centre keeps in the registry. None of these calls fails: what cannot be read is what it usually is, and
/// what cannot be written is forgotten.
class CentreSettings {
public:
  // ---- switches of the printer ------------------------------------------------------------------------------

  /// Beside the stored ones stand those that the windows edit until OK or Cancel.
  struct Switches {
    bool isBidirectional = true;  // the printer is expected to say how it is
    bool printsDos = true;
  } stored, edited;
  bool showsNetworkErrors = true, isPeerToPeer = true;

  /// Writes what is missing. The edited ones become the stored ones.
  void LoadPrinterSettings(const CString& printer);
  /// Writes the edited ones, or else the stored ones once more.
  void SavePrinterSettings(BOOL apply);
  /// Both take effect at once.
  void saveNetworkSwitches(bool showsErrors, bool peerToPeer);
  /// Whether OK would change how the printer is asked.
  bool IsSettingsChanged() const { return edited.isBidirectional != stored.isBidirectional; }

  // ---- supplies ---------------------------------------------------------------------------------------------

  void WriteRegValueToModel(const CString& name, const CString& value);
  CString GetRegValueFromModel(const CString& name);
  /// The command line of the program that orders ink; empty when none is installed.
  CString CheckOrderInkApp();

  // ---- any value --------------------------------------------------------------------------------------------

  // Of HKEY_LOCAL_MACHINE.

  CString GetAnyRegKeyValue(const CString& key, const CString& name);
  void DeleteAnyRegKey(const CString& key, const CString& name);

  /// Of the file that a maker of computers adds when the printer comes with one.
  CString GetPreloadCustomValue(const CString& section, const CString& key);

  // ---- what each printer remembers --------------------------------------------------------------------------

  /// Its key; empty for a printer that the product has not installed. Then the flags below are not there, nor kept.
  CString GetPrinterProductKey(const CString& printer);

  static constexpr DWORD kNoFlag = 2;
  /// 0, 1 or kNoFlag.
  DWORD GetRegFlag(const CString& name, const CString& printer);
  void SetRegFlag(const CString& name, DWORD value, const CString& printer);
  void DeleteRegFlag(const CString& name, const CString& printer);
  void DeleteRegValue(const CString& name, const CString& printer);
  /// Writes today's date.
  void SetSystemDateValue(const CString& name, const CString& printer);
  /// "03052026" is the fifth of March, in UTC.
  static CString GetSystemDateString();

private:
  CString printer_;
};

}  // namespace kiv
