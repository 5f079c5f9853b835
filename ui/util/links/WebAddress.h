#pragma once
#include <optional>
#include <span>

#include "ui/util/options/QnlProduct.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// Where a link leads. Who shows one only names its kind, by the value of an option such as IDO_SUPPORT_SUBURL; the
/// product gives each kind an address, or "0": then it is put together, in one of three ways:
///
///   http://www.quenlor.example/gosupport                   the maker's short form
///   http://www.quenlor.example/go?func=support&lang=0&prtr=580&ctry=00000409&os=xp&src=tsa
///   www.vorn-supplies.example/?cc=00000409&ST=...&prn=580&C1=90&L1=55&C2=71&L2=130
///                                                          the shop; cartridges and levels only to buy ink
///
/// In place of the shop a company can have a file of its own that says how to order.
class WebAddress {
public:
  /// In place of an address: the product has no such page, and its link is hidden or does nothing.
  static constexpr char kNoPage[] = "1";

  struct Kind {
    const char* link;
    const char* address;
    WORD usageItem;  // counts visits; 0: nobody does
  };
  static std::span<const Kind> kinds();

  struct Target {
    CString address;
    /// Everybody may have written it. It is for the browser: the shell would also start a program.
    bool isOrderFile = false;
  };

  /// Ink and serial number are those of the printer, null and empty when they are not known.
  WebAddress(QnlProduct& product, CSpy& spy, const INKINFO* ink, const CString& serialNumber)
      : product_(product), spy_(spy), ink_(ink), serialNumber_(serialNumber) {}

  /// Nothing when that link is of no kind. The way to the shop is counted.
  std::optional<Target> GetURL(const CString& link);

private:
  CString text(const char* option) { return product_.getText(option); }
  Target ConstructURL(const CString& link);
  CString ConstructStandardURL(const CString& link);
  CString ConstructAlternateURL(const CString& link);
  CString describeInk() const;
  CString CheckInstitutionalSetting();

  QnlProduct& product_;
  CSpy& spy_;
  const INKINFO* const ink_;
  const CString& serialNumber_;
};

}  // namespace kiv
