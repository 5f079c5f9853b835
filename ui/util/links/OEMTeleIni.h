#pragma once
#include <afxwin.h>

#include <vector>

#include "ui/util/links/SuppliesKey.h"
#include "ui/util/services/QnlIniFile.h"

namespace kiv {

/// Whom to call to buy ink, by country: a file of telephone numbers that comes with the product, and the country that
/// the user has chosen last. A person chooses from the list in a combo box:
///
///   0180 555 - Germany                its own country first, then all others that have a number
///   01 55 55 - France
///
/// Countries go by their locale, "00000407". One object is used by one thread.
class OEMTeleIni {
public:
  OEMTeleIni();

  /// Fills the lists below. Without a remembered country it remembers the user's own; one that has no number gives way
  /// to the United States.
  void GetPhoneNumberList();
  int m_nCount = 0;
  std::vector<CString> m_strPhoneList;   // as people read it
  std::vector<CString> m_strLocaleList;  // and whose it is

  /// FALSE when that country has none.
  BOOL GetPhoneNumber(const CString& locale, CString& number);
  /// That of the remembered country, else of the United States.
  CString GetDefaultPhoneNumber(CString& country);

  /// Empty when none is remembered. The name is that of the registry value.
  CString ReadMyLocaleKey(const CString& name) { return remembered_.read(name); }
  /// Remembers a country, if the user may.
  void WriteMyLocaleKey(const CString& locale) { remembered_.write(valueName_, locale); }

  /// Widens a combo box towards the longest of its entries.
  static void ExpandCombobox(CComboBox& box);

private:
  CString rememberedOrOwn();
  void AddToList(const CString& locale);

  QnlProduct product_;
  QnlIniFile ini_;
  SuppliesKey remembered_;
  const CString valueName_;
  const CString file_, section_;
  const CString none_;  // what the file has for a country without a number
};

}  // namespace kiv
