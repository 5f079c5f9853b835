/*
 * Edits five registry values of one printer, all kept as decimal texts. load reads them into a
 * Settings, whose initialisers are also the defaults; select turns them into rows of the two
 * lists, and OnSave turns the rows back into texts and writes all five. A refused registry call
 * arrives as an exception, which attempt turns into a code: load then goes on with defaults, while
 * OnSave reports it and leaves the dialog open.
 */
#include "ui/status/dialogs/CDosSettingsDlg.h"

#include <algorithm>
#include <cstdlib>

#include "framework/base/Exception.h"
#include "ui/status/dialogs/DosFonts.h"
#include "ui/status/resources/help.h"
#include "ui/util/links/CountryLanguage.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/registry/RegistryValues.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

/// As the printer's key has them, decimal numbers in texts.
struct Settings {
  CString pitch = "1000", characters = defaultCharacters(), typeFace = "3", returns = "0", isDisabled = "0";

  static CString defaultCharacters() {
    constexpr struct {
      const char *locale, *characters;
    } kDefaults[] = {{"00000409", "341"}, {"00000404", "341"}, {"00001004", "341"},
                     {"00000804", "341"}, {"00000C04", "341"}, {"00000419", "114"},
                     {"00000405", "565"}, {"0000040E", "565"}, {"00000415", "565"}};
    // The locale is compared as text of eight hexadecimal digits, without regard to case:
    // "0000040e" finds "565". One that is not in the table gets "437".
    char locale[10], language[50];
    Get32CountryLanguage(locale, language);
    for (const auto& known : kDefaults)
      if (CString(locale).CompareNoCase(known.locale) == 0) return known.characters;
    return "437";
  }
};

// Ties each registry name to its member. load and save both walk this table, so a value without a
// row here is neither read nor written.
constexpr struct {
  const char* name;
  CString Settings::*member;
} kValues[] = {{"Pitch", &Settings::pitch},
               {"TypeFace", &Settings::typeFace},
               {"CharSet", &Settings::characters},
               {"CarriageDef", &Settings::returns},
               {"DisableDOS", &Settings::isDisabled}};

/// The printer's key, open. Each value has a room of 25 bytes, for programs that read as many.
class SettingsKey {
public:
  explicit SettingsKey(const CString& printer) {
    key_.SetFriendlyName(printer);
    DWORD disposition = 0;
    key_.Create(disposition, 0, "PrinterDriverData", 0, KEY_ALL_ACCESS, nullptr);
  }
  std::optional<CString> read(const char* name) { return readText(key_, name, kSize); }
  void write(const char* name, const CString& value) {
    // The room starts as zeros and takes 24 characters at most, so the text always ends in a null.
    // All 25 bytes are written: "1000" becomes four digits and 21 zeros.
    BYTE room[kSize]{};
    std::copy_n(value.GetString(), std::min<int>(value.GetLength(), kSize - 1), room);
    key_.Write(name, room, kSize, REG_SZ);
  }

private:
  static constexpr DWORD kSize = 25;
  CRegistry key_;
};

/// What is refused answers its code.
template <class Work>
LONG attempt(Work work) {
  try {
    work();
    return ERROR_SUCCESS;
  } catch (CRegistryException* refused) {
    // The code must be taken first, as Delete frees the exception. Exceptions of other types pass
    // through.
    const LONG code = refused->m_lResult;
    refused->Delete();
    return code;
  }
}

/// What is missing gets its default, where that may be written.
Settings load(const CString& printer) {
  Settings settings;
  // The outer attempt covers the opening of the key: if that is refused, all defaults stand. The
  // inner one confines a refused write to its own value, so that the following ones are still
  // read.
  attempt([&] {
    SettingsKey key(printer);
    for (const auto& [name, member] : kValues)
      if (auto value = key.read(name))
        settings.*member = *value;
      else
        attempt([&] { key.write(name, settings.*member); });
  });
  return settings;
}

// Writes in the order of the table. The first refusal ends the run and its code is returned;
// values written before it remain.
LONG save(const CString& printer, const Settings& settings) {
  return attempt([&] {
    SettingsKey key(printer);
    for (const auto& [name, member] : kValues) key.write(name, settings.*member);
  });
}

/// The first row when there is no such one.
template <class Rows, class Matches>
int findRow(const Rows& rows, Matches matches) {
  const auto found = std::ranges::find_if(rows, matches);
  return found == std::end(rows) ? 0 : static_cast<int>(found - std::begin(rows));
}

// Row numbers serve as indexes into the same table in select and OnSave, so the boxes must keep
// the order of adding and not sort.
template <class Rows>
void fill(CComboBox& box, const Rows& rows) {
  for (const auto& row : rows) box.AddString(getText(row.text));
}

CString toText(int number) {
  return std::to_string(number).c_str();
}

}  // namespace

BEGIN_MESSAGE_MAP(CDosSettingsDlg, CentreDialog)
  ON_BN_CLICKED(IDC_DOS_ENABLED, &CDosSettingsDlg::OnEnable)
  ON_BN_CLICKED(IDC_DOS_DEFAULTS, &CDosSettingsDlg::OnDefaults)
  ON_BN_CLICKED(IDC_DOS_OK, &CDosSettingsDlg::OnSave)
  ON_BN_CLICKED(IDC_DOS_CANCEL, &CDosSettingsDlg::OnClosed)
  ON_BN_CLICKED(IDC_DOS_HELP, &CDosSettingsDlg::OnHelp)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

BOOL CDosSettingsDlg::OnInitDialog() {
  const BOOL result = EnterPresses::OnInitDialog();
  SetWindowText(getText(IDS_DOS_TITLE));
  setTexts(*this, {{IDC_DOS_FONT_CAPTION, IDS_DOS_FONT},
                   {IDC_DOS_CHARACTERS_CAPTION, IDS_DOS_CHARACTERS},
                   {IDC_DOS_OK, IDS_OK},
                   {IDC_DOS_HELP, IDS_HELP},
                   {IDC_DOS_DEFAULTS, IDS_DOS_DEFAULTS},
                   {IDC_DOS_CANCEL, IDS_CANCEL},
                   {IDC_DOS_GROUP, IDS_DOS_GROUP},
                   {IDC_DOS_RETURNS, IDS_DOS_RETURNS},
                   {IDC_DOS_ENABLED, IDS_DOS_ENABLED}});
  fonts_.SubclassDlgItem(IDC_DOS_FONT, this);
  characters_.SubclassDlgItem(IDC_DOS_CHARACTERS, this);
  fill(fonts_, kDosFonts);
  fill(characters_, kDosCharacters);

  const Settings settings = load(centre.printer());
  select(std::atoi(settings.typeFace), std::atoi(settings.pitch), std::atoi(settings.characters));
  CheckDlgButton(IDC_DOS_RETURNS, std::atoi(settings.returns) != 0);
  // The registry says "disabled" and the box says "enabled", hence the inversion. Only the first
  // character counts: "1" clears the box, while "0" or an empty text checks it.
  CheckDlgButton(IDC_DOS_ENABLED, settings.isDisabled.Left(1) != "1");
  // CheckDlgButton sends no click, so the other controls are brought into line with the box by
  // hand.
  OnEnable();
  return result;
}

// A font row is a pair: type face and pitch must both match, as 3 and 1000 do for the defaults.
// What is not found selects row 0, so OnSave has a row to read.
void CDosSettingsDlg::select(int typeFace, int pitch, int characters) {
  fonts_.SetCurSel(findRow(
      kDosFonts, [&](const DosFont& font) { return font.typeFace == typeFace && font.pitch == pitch; }));
  characters_.SetCurSel(
      findRow(kDosCharacters, [&](const DosCharacters& set) { return set.value == characters; }));
}

void CDosSettingsDlg::OnEnable() {
  for (int control : {IDC_DOS_FONT, IDC_DOS_CHARACTERS, IDC_DOS_RETURNS, IDC_DOS_DEFAULTS,
                      IDC_DOS_CHARACTERS_CAPTION, IDC_DOS_FONT_CAPTION})
    GetDlgItem(control)->EnableWindow(IsDlgButtonChecked(IDC_DOS_ENABLED));
}

void CDosSettingsDlg::OnDefaults() {
  // Only the controls change; the registry waits for OnSave. The character set is again the one
  // for the locale, and the enabling box stays as it is.
  const Settings defaults;
  select(std::atoi(defaults.typeFace), std::atoi(defaults.pitch), std::atoi(defaults.characters));
  CheckDlgButton(IDC_DOS_RETURNS, BST_UNCHECKED);
}

void CDosSettingsDlg::OnSave() {
  const DosFont& font = kDosFonts[fonts_.GetCurSel()];
  const bool printsDos = IsDlgButtonChecked(IDC_DOS_ENABLED) != 0;
  const LONG failure =
      save(centre.printer(), {.pitch = toText(font.pitch),
                              .characters = toText(kDosCharacters[characters_.GetCurSel()].value),
                              .typeFace = toText(font.typeFace),
                              .returns = toText(IsDlgButtonChecked(IDC_DOS_RETURNS) != 0),
                              .isDisabled = toText(!printsDos)});
  // The dialog stays open with the choices as they were, so they can be saved again or given up.
  if (failure) {
    QnlMessageBox(*this, getSystemMessage(failure).c_str(), getText(IDS_DOS_TITLE), MB_ICONEXCLAMATION);
    return;
  }
  // Reached only after the registry has taken every value, so the centre's two copies never run
  // ahead of it.
  centre.stored.printsDos = centre.edited.printsDos = printsDos;
  close();
}

void CDosSettingsDlg::OnHelp() {
  WinHelpA(nullptr, getHelpFile(), HELP_CONTEXT, IDH_DOS);
}

}  // namespace kiv
