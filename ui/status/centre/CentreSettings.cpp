/*
 * Reads and writes the switches, flags and texts that the centre keeps in the registry, through a
 * few small helpers that turn every failed read into a default. LoadPrinterSettings comes first:
 * it remembers the printer for which the two saving methods write later. The flags and dates take
 * the printer's name with each call instead, and GetPrinterProductKey leads from that name to the
 * key where they are kept.
 */
#include "ui/status/centre/CentreSettings.h"

#include <sysinfoapi.h>

#include "driver/settings/PrinterKey.h"
#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "ui/status/centre/StatusLibrary.h"
#include "ui/util/links/SuppliesKey.h"
#include "ui/util/registry/PrinterKeys.h"
#include "ui/util/services/QnlIniFile.h"

namespace kiv {
namespace {

constexpr char kNetworkErrors[] = "Show Network Errors", kPeerToPeer[] = "Enable P2P",
               kNoDos[] = "DisableDOS";

// Each text goes to the spy as an entry of its own, from left to right.
template <class... Text>
void log(const Text&... text) {
  (shared().spy.OutputData(static_cast<const char*>(text)), ...);
}

RegistryPlace onComputer(const CString& path) {
  return {HKEY_LOCAL_MACHINE, path};
}
RegistryPlace productKey() {
  return onComputer(getOption("IDO_OEM_INKJET_IDENT"));
}

// Empty when the value is not there. An exception inside guard skips the assignment, so isThere
// stays false and a key that cannot be opened looks the same as a missing value.
template <class Value>
std::optional<Value> read(const RegistryPlace& place, const char* name) {
  Value value{};
  bool isThere = false;
  guard([&] { isThere = RegistryKey(place.path.GetString(), false, place.root).getValue(name, value); });
  return isThere ? std::optional(value) : std::nullopt;
}
CString readText(const RegistryPlace& place, const char* name) {
  return read<std::string>(place, name).value_or("").c_str();
}

enum Missing { kStaysMissing, kIsMade };  // a key

template <class Value>
void write(const RegistryPlace& place, const char* name, const Value& value, Missing key = kIsMade) {
  guard([&] { RegistryKey(place.path.GetString(), key == kIsMade, place.root).setValue(name, value); });
}

// Value is deduced from the default, which thereby also fixes the type that is read and stored:
// DWORD{1} for a number, std::string("0") for a text. The default is returned even when it could
// not be written.
template <class Value>
Value readOrStore(const RegistryPlace& place, const char* name, const Value& otherwise,
                  Missing key = kIsMade) {
  if (auto value = read<Value>(place, name)) return *value;
  write(place, name, otherwise, key);
  return otherwise;
}

}  // namespace

// ---- switches of the printer --------------------------------------------------------------------------------

void CentreSettings::LoadPrinterSettings(const CString& printer) {
  printer_ = printer;
  const RegistryPlace centre = GetOSKey(printer, "TSA");
  stored.isBidirectional = readOrStore(centre, PrinterKey::kIsBidirectional, DWORD{1}) != 0;
  showsNetworkErrors = readOrStore(centre, kNetworkErrors, DWORD{1}) != 0;
  const std::string noDos = readOrStore(GetOSKey(printer, "PrinterDriverData"), kNoDos, std::string("0"));
  // The stored text has the opposite sense, and only its first character counts: "0" lets DOS
  // print, while "1" and "10" do not.
  stored.printsDos = !noDos.starts_with('1');
  // This one belongs to the product's key, not to the printer's, so its printers share it. A
  // missing key is not made for it.
  isPeerToPeer = readOrStore(productKey(), kPeerToPeer, DWORD{1}, kStaysMissing) != 0;
  // Has to follow the last change to stored, or the windows would begin with switches that differ
  // from the registry.
  edited = stored;
}

void CentreSettings::SavePrinterSettings(BOOL apply) {
  const Switches& chosen = apply ? edited : stored;
  write(GetOSKey(printer_, "TSA"), PrinterKey::kIsBidirectional, DWORD{chosen.isBidirectional});
  write(GetOSKey(printer_, "PrinterDriverData"), kNoDos, std::string(chosen.printsDos ? "0" : "1"));
  // Written whatever apply says, because this switch has no edited copy; saveNetworkSwitches has
  // changed the field already.
  write(productKey(), kPeerToPeer, DWORD{isPeerToPeer}, kStaysMissing);
}

void CentreSettings::saveNetworkSwitches(bool showsErrors, bool peerToPeer) {
  // The fields are set before anything is written, so the choice holds for this centre even if the
  // registry refuses it.
  showsNetworkErrors = showsErrors;
  isPeerToPeer = peerToPeer;
  write(GetOSKey(printer_, "TSA"), kNetworkErrors, DWORD{showsErrors});
  write(productKey(), kPeerToPeer, DWORD{peerToPeer}, kStaysMissing);
}

// ---- supplies -----------------------------------------------------------------------------------------------

void CentreSettings::WriteRegValueToModel(const CString& name, const CString& value) {
  log("CTSATabDlg::WriteRegValueToModel", name, value);
  SuppliesKey(shared().product).write(name, value);
}

CString CentreSettings::GetRegValueFromModel(const CString& name) {
  log("CTSATabDlg::GetRegValueFromModel", name);
  return SuppliesKey(shared().product).read(name);
}

CString CentreSettings::CheckOrderInkApp() {
  constexpr char kSupplies[] = "SOFTWARE\\VORN\\SUPPLIES";
  log("CTSATabDlg::CheckOrderInkApp", kSupplies);
  const CString program = readText(onComputer(kSupplies), "OrderAppName");
  log("CTSATabDlg::sReturn ==", program);
  return program;
}

// ---- any value ----------------------------------------------------------------------------------------------

CString CentreSettings::GetAnyRegKeyValue(const CString& key, const CString& name) {
  log("CTSATabDlg::GetAnyRegKeyValue()", name, key);
  const CString value = readText(onComputer(key), name);
  log("sReturn:", value);
  return value;
}

// Only the named value goes; the key stays.
void CentreSettings::DeleteAnyRegKey(const CString& key, const CString& name) {
  log("CTSATabDlg::DeleteAnyRegKey()", name, key);
  guard([&] { RegistryKey(key.GetString()).deleteValue(name.GetString()); });
}

CString CentreSettings::GetPreloadCustomValue(const CString& section, const CString& key) {
  char folder[MAX_PATH];
  GetSystemDirectoryA(folder, sizeof folder);
  const CString file = CString(folder) + "\\" + getOption("IDO_PLC_FILENAME");
  log("fileNameWithPath...keyName...sectionName", file + "..." + key + "..." + section);
  // ReadINI is given the key before the section, the reverse of this method's own parameters. Both
  // are CString, so the compiler would not notice a swap.
  const CString value = QnlIniFile().ReadINI(file, key, section);
  log("CTSATabDlg::GetPreloadCustomValue()...retString", value);
  return value;
}

// ---- what each printer remembers ----------------------------------------------------------------------------

CString CentreSettings::GetPrinterProductKey(const CString& printer) {
  // Windows keeps the printer's own settings here, among them the name of its key below the
  // product's. With "OFN1" stored for "Office", the result is the option's prefix followed by
  // "OFN1".
  const CString name = readText(
      onComputer("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\" + printer + "\\PrinterDriverData"),
      PrinterKey::kNameOfKey);
  // The prefix alone must not be returned: it is the key above those of all printers, and a flag
  // written there would belong to none of them.
  return name.IsEmpty() ? name : getOption("IDO_WINNT_SUBKEY") + name;
}

DWORD CentreSettings::GetRegFlag(const CString& name, const CString& printer) {
  const CString key = GetPrinterProductKey(printer);
  // An unknown printer, a missing value and an unreadable one all end as kNoFlag, and the next
  // line adds numbers above 1: a stored 5 is reported as 2.
  const DWORD flag = key.IsEmpty() ? kNoFlag : read<DWORD>(onComputer(key), name).value_or(kNoFlag);
  return flag <= 1 ? flag : kNoFlag;
}

void CentreSettings::SetRegFlag(const CString& name, DWORD value, const CString& printer) {
  if (const CString key = GetPrinterProductKey(printer); !key.IsEmpty()) write(onComputer(key), name, value);
}

// Goes by what GetRegFlag reports, so a delete is tried only for a stored 0 or 1. DeleteRegValue
// has no such condition and takes values of other kinds, such as the date.
void CentreSettings::DeleteRegFlag(const CString& name, const CString& printer) {
  if (GetRegFlag(name, printer) != kNoFlag) DeleteRegValue(name, printer);
}

void CentreSettings::DeleteRegValue(const CString& name, const CString& printer) {
  const CString key = GetPrinterProductKey(printer);
  if (!key.IsEmpty()) guard([&] { RegistryKey(key.GetString()).deleteValue(name.GetString()); });
}

void CentreSettings::SetSystemDateValue(const CString& name, const CString& printer) {
  const CString key = GetPrinterProductKey(printer);
  if (key.IsEmpty()) return;
  // Stored as text. It is read back only for the log, where an empty entry shows that writing
  // failed.
  write(onComputer(key), name, std::string(GetSystemDateString()));
  log("SetSystemDateValue...System Date reading from the registry...just after creating:",
      readText(onComputer(key), name));
}

CString CentreSettings::GetSystemDateString() {
  SYSTEMTIME now;
  GetSystemTime(&now);
  CString date;
  // The month comes first, so these texts do not sort by time: "03052026" stands before
  // "12312025", though it is the later day. Compare the parts, not the strings.
  date.Format("%02d%02d%04d", now.wMonth, now.wDay, now.wYear);
  log("System Date for Installtime Entry - before creating in the registry:", date);
  return date;
}

}  // namespace kiv
