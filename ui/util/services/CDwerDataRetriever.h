#pragma once
#include "framework/libraries/OutsideLibrary.h"
#include "ui/util/options/QnlProduct.h"
#include "ui/util/services/PrinterCache.h"

namespace kiv {

/// What the driver last heard of a printer, without asking the printer.
class CDwerDataRetriever {
public:
  /// FALSE, and the record is as it was, when nothing is known of that printer or there is no library that knows.
  BOOL GetPrinterCacheData(const CString& printer);

  // Of the last printer. What is not in the record is 0.

  int GetStatus() const { return static_cast<int>(record_.status); }
  CString GetSerialNumber() const;
  DWORD GetMedia1() const { return record_.media1; }
  DWORD GetMedia2() const { return record_.media2; }
  DWORD GetAlignType() const { return record_.alignType; }
  DWORD GetInkStyle() const { return record_.inkStyle; }
  // Counted from 0.
  DWORD GetAlignValue(int index) const;
  DWORD GetInkPercent(int index) const;
  // Of cartridge 1 or 2.
  DWORD GetLogCartId(int cartridge) const { return of(cartridge).logicalId; }
  DWORD GetPhysCartId(int cartridge) const { return of(cartridge).physicalId; }
  DWORD GetSavedCartId(int cartridge) const { return of(cartridge).savedId; }
  DWORD GetAlignRequired(int cartridge) const { return of(cartridge).alignRequired; }
  DWORD GetChangedCartCount(int cartridge) const { return of(cartridge).changedCount; }

private:
  OutsideLibrary LoadDwerDLL();
  const PRINTERCACHEINFO::Cartridge& of(int cartridge) const;

  QnlProduct product_;
  CSpy spy_;
  PRINTERCACHEINFO record_ = {};
};

}  // namespace kiv
