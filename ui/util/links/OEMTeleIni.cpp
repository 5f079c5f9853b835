/*
 * Builds the list of telephone numbers and keeps the remembered country in step with it. Both
 * public ways to a number start with rememberedOrOwn(), which reads the registry and falls back to
 * the user's locale, and both end at the United States if that country has no number.
 * GetPhoneNumber() looks up a single country in the file, and AddToList() joins what it finds with
 * the country's name.
 */
#include "ui/util/links/OEMTeleIni.h"

#include <algorithm>

#include "driver/settings/LocaleLanguage.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/services/DriverFolder.h"

namespace kiv {
namespace {

constexpr LCID kUnitedStates = 0x409;

/// By the names of the countries.
constexpr LCID kOrder[] = {
    0x436,  0x41C,  0x1401, 0x2C0A, 0xC09,  0xC07,  0x3C01, 0x42D,  0x423,  0x80C,  0x813,  0x2809,
    0x400A, 0x416,  0x402,  0x1009, 0xC0C,  0x2409, 0x403,  0x340A, 0x804,  0xC04,  0x1404, 0x240A,
    0x140A, 0x41A,  0x405,  0x406,  0x1C0A, 0x300A, 0xC01,  0x440A, 0x425,  0x40B,  0x81D,  0x40C,
    0x438,  0x407,  0x408,  0x100A, 0x480A, 0x40E,  0x40D,  0x40F,  0x421,  0x801,  0x1809, 0x410,
    0x2009, 0x411,  0x2C01, 0x412,  0x812,  0x3401, 0x426,  0x3001, 0x1001, 0x1407, 0x427,  0x140C,
    0x1007, 0x42F,  0x80A,  0x1801, 0x413,  0x1409, 0x4C0A, 0x414,  0x814,  0x2001, 0x180A, 0x3C0A,
    0x280A, 0x415,  0x816,  0x500A, 0x4001, 0x418,  0x419,  0x401,  0xC1A,  0x81A,  0x1004, 0x41B,
    0x424,  0x1C09, 0x40A,  0xC0A,  0x100C, 0x810,  0x807,  0x41D,  0x2801, 0x404,  0x41E,  0x2C09,
    0x1C01, 0x41F,  0x422,  0x3801, 0x809,  0x409,  0x380A, 0x200A, 0x42A,  0x2401,
};

// Only the locale matters for this text: 0x407 becomes "00000407".
CString toText(LCID locale) {
  return LocaleLanguage{locale, "", 0}.text().c_str();
}

CString GetLocalizedCountryString(const CString& locale) {
  const auto known = findLocale(locale.GetString());
  char name[MAX_PATH] = "";
  // An unknown locale gets the name of the United States. The name stays empty if Windows has
  // none.
  GetLocaleInfoA(known ? known->locale : kUnitedStates, LOCALE_SCOUNTRY | LOCALE_USE_CP_ACP, name,
                 sizeof name);
  return name;
}

}  // namespace

// product_ is declared first and so is ready when the other members read their options from it.
OEMTeleIni::OEMTeleIni()
    : remembered_(product_),
      valueName_(product_.getText("IDO_KEY_NAME_MYLOCALE")),
      file_(getDriverFolder(product_) + product_.getText("IDO_PHONENUMBER_INIFILE_NAME")),
      section_(product_.getText("IDO_PHONENUMBER_SECTION_NAME")),
      none_(product_.getText("IDO_DEFAULTSTRING")) {}

BOOL OEMTeleIni::GetPhoneNumber(const CString& locale, CString& number) {
  constexpr int kLanguage = 4;  // of the eight digits the file has the last four: 0x0409=1-800-555
  number.Empty();
  if (locale.GetLength() >= kLanguage) number = ini_.ReadINI(file_, "0x" + locale.Mid(kLanguage), section_);
  // The file can name a country and still have no number for it. On FALSE, number may then hold
  // that placeholder text.
  return !number.IsEmpty() && number != none_;
}

CString OEMTeleIni::rememberedOrOwn() {
  CString locale = ReadMyLocaleKey(valueName_);
  // A value that holds its own name counts as nothing remembered.
  if (!locale.IsEmpty() && locale != valueName_) return locale;
  locale = getUserLocale().text().c_str();
  WriteMyLocaleKey(locale);
  return locale;
}

void OEMTeleIni::AddToList(const CString& locale) {
  CString number;
  if (!GetPhoneNumber(locale, number)) return;
  const CString text = number + " - " + GetLocalizedCountryString(locale);
  // Countries with the same number and name appear once, and the first one added stays. This also
  // drops the user's own country when its turn comes in kOrder.
  if (std::ranges::find(m_strPhoneList, text) != m_strPhoneList.end()) return;
  m_strPhoneList.push_back(text);
  m_strLocaleList.push_back(locale);
  ++m_nCount;
}

void OEMTeleIni::GetPhoneNumberList() {
  const CString own = rememberedOrOwn();
  m_nCount = 0;
  m_strPhoneList.clear();
  m_strLocaleList.clear();
  // Goes first, so that it heads the list and keeps its own locale against a namesake.
  AddToList(own);
  for (const LCID locale : kOrder) AddToList(toText(locale));
  // The own country is missing only if it has no number. The United States are then remembered
  // even if the list is empty; the list itself stays as it is.
  if (std::ranges::find(m_strLocaleList, own) == m_strLocaleList.end())
    WriteMyLocaleKey(toText(kUnitedStates));
}

CString OEMTeleIni::GetDefaultPhoneNumber(CString& country) {
  CString locale = rememberedOrOwn(), number;
  if (!GetPhoneNumber(locale, number)) {
    locale = toText(kUnitedStates);
    WriteMyLocaleKey(locale);
    GetPhoneNumber(locale, number);
  }
  country = GetLocalizedCountryString(locale);
  return number;
}

void OEMTeleIni::ExpandCombobox(CComboBox& box) {
  CClientDC context(&box);
  int widest = 0;
  for (int i = 0; i < box.GetCount(); ++i) {
    CString text;
    box.GetLBText(i, text);
    widest = std::max(widest, static_cast<int>(context.GetTextExtent(text).cx));
  }
  // The box grows to the right by half of what is missing: with an entry 200 wide and a list 40
  // wide, by 80.
  const int missing = widest - box.GetDroppedWidth();
  if (missing <= 0) return;
  // MoveWindow() takes the place of a child window in its parent's coordinates.
  CRect place = placeInParent(box);
  place.right += missing / 2;
  box.MoveWindow(place);
}

}  // namespace kiv
