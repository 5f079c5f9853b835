/*
 * Turns the text of a link into an address to open. GetURL() finds the link's kind and either
 * returns the product's fixed address or goes on to ConstructURL(), which picks the short form,
 * the maker's long address or the shop. The way to the shop is counted first and may end at a
 * company's order file instead. Most pieces of an address are option texts, joined in a fixed
 * order and noted in the spy.
 */
#include "ui/util/links/WebAddress.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "driver/settings/LocaleLanguage.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/links/SuppliesKey.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/ActivityTracker.h"

namespace kiv {
namespace {

constexpr char kShop[] = "www.vorn-supplies.example/";
constexpr WORD kOrdersInk = 0x6001;

// A link that two kinds share is the first one's.
constexpr WebAddress::Kind kKinds[] = {
    {"IDO_SPECIALOFFER_SUBURL", "IDO_SPECIALOFFER_URL_OVERRIDE", 0x6005},
    {"IDO_SUPPORT_SUBURL", "IDO_SUPPORT_URL_OVERRIDE", 0x6002},
    {"IDO_SOFTWARE_SUBURL", "IDO_SOFTWARE_URL_OVERRIDE", 0x6004},
    {"IDO_REGISTRATION_SUBURL", "IDO_REGISTRATION_URL_OVERRIDE", 0x6003},
    {"IDO_SUPPLIES_SUBURL", "IDO_SUPPLIES_URL_OVERRIDE", kOrdersInk},
    {"IDO_MORECONTACT_SUBURL", "IDO_MORECONTACT_URL_OVERRIDE", 0x6006},
    {"IDO_HOMEPAGE_SUBURL", "IDO_HOMEPAGE_URL_OVERRIDE", 0x6000},
    {"IDO_REWARD_SUBURL", "IDO_REWARD_URL_OVERRIDE", 0x6017},
    {"IDO_SKIN_SUBURL", "IDO_SKIN_URL_OVERRIDE", 0x6018},
    {"IDO_RESELLER_SUBURL", "IDO_RESELLER_URL_OVERRIDE", 0x6019},
    {"IDO_CONTACTTECH_SUBURL", "IDO_CONTACTTECH_URL_OVERRIDE", 0x6007},
    {"IDO_PRIVACY_SUBURL", "IDO_PRIVACY_URL_OVERRIDE", 0},
    {"IDO_QUENLORSMB_SUBURL", "IDO_QUENLORSMB_URL_OVERRIDE", 0x6008},
    {"IDO_WEBTUTORIAL_SUBURL", "IDO_WEBTUTORIAL_URL_OVERRIDE", 0x6009},
};

/// A person may have written anything there; in an address it is one value.
CString escape(const CString& text) {
  // Letters, digits and -._~ stay, and other bytes become % and two hexadecimal digits: 7" -k B&C
  // turns into 7%22%20-k%20B%26C. Without this an & in the text would begin a new parameter.
  CString escaped;
  for (const char* next = text; *next; ++next) {
    // isalnum() must not get a negative number, which a plain char above 0x7F can be. Such bytes
    // are escaped whatever the C locale calls a letter.
    const auto byte = static_cast<unsigned char>(*next);
    if (byte < 0x80 && (std::isalnum(byte) || std::strchr("-._~", byte)))
      escaped += *next;
    else
      escaped.AppendFormat("%%%02X", byte);
  }
  return escaped;
}

const char* systemCodeOption() {
  switch (CRegistry::GetOSVer()) {
    case CRegistry::kNt4:
      return "IDO_URL_OSNT4_CODE";
    case CRegistry::kWin2000:
      return "IDO_URL_OSWIN2000_CODE";
    case CRegistry::kWinXp:
      return "IDO_URL_OSWINXP_CODE";
    // Whatever is not named above gets this code too.
    default:
      return "IDO_URL_OS9x_CODE";
  }
}

}  // namespace

std::span<const WebAddress::Kind> WebAddress::kinds() {
  return kKinds;
}

std::optional<WebAddress::Target> WebAddress::GetURL(const CString& link) {
  // Compares the texts of the options, not their names, so the order of kKinds decides between
  // kinds with equal texts.
  const auto kind = std::ranges::find_if(kKinds, [&](const Kind& kind) { return text(kind.link) == link; });
  if (kind == std::end(kKinds)) return {};
  const CString address = text(kind->address);
  // Only "0" leads to a constructed address. Other texts are returned as they are, kNoPage
  // included, so the caller has to look for that one.
  return address == "0" ? ConstructURL(link) : Target{address};
}

WebAddress::Target WebAddress::ConstructURL(const CString& link) {
  const CString base = text("IDO_QUENLORURL");
  // This comes before the question of the shop, so a product with "0" here gets the short form
  // whatever its base is.
  if (text("IDO_OEM_URL_OVERRIDE") == "0") return {base + link};
  // The base must equal kShop to the letter; with a different one the long address is built.
  if (base != kShop) return {ConstructStandardURL(link)};
  // Counted before the order file is looked for, so a visit that ends at the file counts as well.
  ActivityTracker().WriteData(kOrdersInk, serialNumber_);
  if (const CString file = CheckInstitutionalSetting(); !file.IsEmpty()) return {file, true};
  return {ConstructAlternateURL(link)};
}

CString WebAddress::ConstructStandardURL(const CString& link) {
  const LocaleLanguage user = getUserLocale();
  CString address = text("IDO_QUENLORURL") + text("IDO_FUNC_URLPARAM") + link + text("IDO_LANG_URLPARAM");
  address.AppendFormat("%d", user.number);
  address += text("IDO_PRTR_URLPARAM") + text("IDO_URL_PRINTER_CODE");
  address += text("IDO_CTRY_URLPARAM") + user.text().c_str();
  // systemCodeOption() gives the name of an option, and text() turns it into the code.
  address += text("IDO_OS_URLPARAM") + text(systemCodeOption());
  address += text("IDO_SRC_URLPARAM") + text("IDO_URL_TSA_SOURCEVAR");
  spy_.OutputData("CGUIUrlLink::ConstructStandardURL");
  spy_.OutputData(address);
  return address;
}

CString WebAddress::ConstructAlternateURL(const CString& link) {
  const CString badge = SuppliesKey(product_).read(text("IDO_KEY_NAME_UNITBADGE"));
  spy_.OutputData("unit badge processing");
  spy_.OutputData(badge);
  CString address = text("IDO_QUENLORURL") + text("IDO_CTRY_URLPARAM") + getUserLocale().text().c_str();
  // The badge is the only part that is escaped, as it comes from the registry. Without one the
  // shop gets five zeros.
  address += "&ST=" + (badge.IsEmpty() ? "00000" : escape(badge));
  address += text("IDO_PRTR_URLPARAM") + text("IDO_URL_PRINTER_CODE");
  // The link itself does not appear in this address; it only decides whether the ink is described.
  if (ink_ && link == text("IDO_SUPPLIES_SUBURL")) address += describeInk();
  spy_.OutputData("CGUIUrlLink::ConstructAlternateURL");
  spy_.OutputData(address);
  return address;
}

// Each place has its own inks: what stands in the wrong one is not ordered. One of another maker is replaced by the
// plain one.
CString WebAddress::describeInk() const {
  using Display = CGUIInkDisplay;
  Display ink;
  ink.SetInkInfo(ink_, nullptr);
  const int first = ink.GetCartID(Display::kLogical, Display::kCartridge1);
  const int second = ink.GetCartID(Display::kLogical, Display::kCartridge2);
  // A generic cartridge keeps only its upper digit: 0x85 would be sent as 80.
  auto codeOf = [&](int cartridge) { return ink.IsItGeneric(cartridge) ? cartridge & 0xF0 : cartridge; };

  // The alternative colour cartridge is sent as 90 whatever its exact number, so 0x81 in the first
  // place gives C1=90. A cartridge that is no colour one gives 00, and its level is still sent.
  const int colour = ink.IsItALTCMY(first) ? 0x90 : ink.IsItCMY(first) ? codeOf(first) : 0;
  // The second place takes photo or black ink, and the answer also picks the tank whose level
  // becomes L2.
  const bool hasPhoto = ink.IsItKCM(second);
  const int other = hasPhoto || ink.IsItBlack(second) ? codeOf(second) : 0;
  CString text;
  text.Format("&C1=%02X&L1=%d&C2=%02X&L2=%d", colour, ink.percentOf(Display::Tank::kColour), other,
              ink.percentOf(hasPhoto ? Display::Tank::kPhoto : Display::Tank::kBlack));
  return text;
}

CString WebAddress::CheckInstitutionalSetting() {
  const SuppliesKey key(product_);
  CString file;
  // Both values are needed: without exactly "Yes" the file's name is not even read, and an empty
  // result sends the user to the shop.
  if (key.read(text("IDO_KEY_NAME_INFORMATION_ONLY")) == "Yes")
    file = key.read(text("IDO_KEY_NAME_ORDER_INFORMATION_FILE"));
  if (file.Left(1) == "-" || file.Left(1) == "/")
    file.Empty();  // the browser would take it for an order of ours
  spy_.OutputData("CGUIUrlLink::CheckInstitutionalSetting (return)");
  spy_.OutputData(int{!file.IsEmpty()});
  return file;
}

}  // namespace kiv
