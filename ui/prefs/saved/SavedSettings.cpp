/*
 * Keeps whole LCDEVMODE records in the registry, one key for each slot, and brings them back into
 * the settings. One key_ serves for everything: create() points it at another subkey, and the
 * reads and writes that follow go there, so their order matters. Saving ends with the name,
 * because readName() judges by it whether a slot is in use. Restoring runs from readRecord()
 * through load() to applyAutoMedia(), which still reads two numbers from the slot's key before it
 * closes it. Refusals by the registry are thrown as CRegistryException, and attempt() turns them
 * into false.
 */
#include "ui/prefs/saved/SavedSettings.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <string>

#include "driver/settings/FillDefaultDevMode.h"
#include "ui/prefs/model/PaperSettings.h"
#include "ui/prefs/window/PrinterNumbers.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {
namespace {

// Written by erase() and readOrMakeName(), and turned into an empty text by readName(). isName()
// keeps people from choosing it.
constexpr char kEmptySlot[] = "NULL";
constexpr char kDefaultRecord[] = "Default Dev Mode";
constexpr char kOwnAutoMedia[] = "AutoMedia";               // the set's
constexpr char kChangesAutoMedia[] = "Internal Automedia";  // whether the set changes the printer's
constexpr char kPrinter[] = "AUTOMEDIA", kAutoMedia[] = "Auto Media";

// Slot 4 has the subkey "SLOT4" and in it values such as "Slot4 Name" and "Slot4 DevMode".
std::string toSubKey(int slot) {
  return "SLOT" + std::to_string(slot);
}
std::string toValue(int slot, const char* what) {
  return "Slot" + std::to_string(slot) + what;
}

/// For what goes on without the registry.
template <class Work>
bool attempt(Work work) {
  // Nothing is rolled back: what was written before the refusal stays. Other exceptions pass
  // through.
  try {
    work();
    return true;
  } catch (CRegistryException* refusal) {
    refusal->Delete();
    return false;
  }
}

/// The length of all names that are stored, filled up with zeros; the longest one has none.
void writeName(CRegistry& key, int slot, const CString& name) {
  char bytes[SavedSettings::kLongestName + 1] = {};
  strncpy(bytes, name, SavedSettings::kLongestName);
  // "R&D" becomes three characters and 28 zeros, 31 bytes together.
  key.Write(toValue(slot, " Name").c_str(), reinterpret_cast<const BYTE*>(bytes), SavedSettings::kLongestName,
            REG_SZ);
}

DWORD readOrStore(CRegistry& key, const char* name, DWORD otherwise) {
  // This asks whether there is a number, not whether it differs from zero: a stored 0 is returned
  // and not overwritten.
  if (auto value = readNumber(key, name)) return *value;
  writeNumber(key, name, otherwise);
  return otherwise;
}

}  // namespace

bool SavedSettings::isName(const CString& text) {
  // Trimming works on a copy, so blanks alone are refused, but " Letter" passes and keeps its
  // blank. The other two are compared whole: "NULL" is refused, "NULLS" is not.
  return !CString(text).Trim().IsEmpty() && text != "<Empty>" && text != kEmptySlot;
}

// ---- keys and records -----------------------------------------------------------------------------------------

void SavedSettings::create(const char* subKey) {
  DWORD disposition = 0;
  key_.Create(disposition, nullptr, subKey, 0, KEY_ALL_ACCESS, nullptr);
}
bool SavedSettings::open(const char* subKey) {
  return attempt([&] { create(subKey); });
}
bool SavedSettings::open(int slot) {
  return open(toSubKey(slot).c_str());
}

std::optional<LCDEVMODE> SavedSettings::readRecord(const char* name) {
  LCDEVMODE record{};
  DWORD size = sizeof record;
  const bool isRead = attempt([&] { key_.Read(reinterpret_cast<BYTE*>(&record), &size, nullptr, name); });
  // A record of another length counts as missing, just like one that cannot be read, so nobody
  // gets a half-filled one.
  return isRead && size == sizeof record ? std::optional(record) : std::nullopt;
}
void SavedSettings::writeRecord(const char* name, const LCDEVMODE& record) {
  key_.Write(name, reinterpret_cast<const BYTE*>(&record), sizeof record, REG_BINARY);
}

// ---- names ----------------------------------------------------------------------------------------------------

std::optional<CString> SavedSettings::readName(int slot) {
  if (!open(slot)) return {};
  // One more than the longest name, which is stored without a closing zero.
  auto name = readText(key_, toValue(slot, " Name").c_str(), kLongestName + 1);
  if (name && *name == kEmptySlot) name = "";
  return name;
}

CString SavedSettings::readOrMakeName(int slot) {
  if (auto name = readName(slot)) return *name;
  // A refusal is ignored here: the slot then counts as empty all the same.
  attempt([&] {
    key_.Write(toValue(slot, " Name").c_str(), reinterpret_cast<const BYTE*>(kEmptySlot), strlen(kEmptySlot),
               REG_SZ);
  });
  return "";
}

// ---- saving ---------------------------------------------------------------------------------------------------

bool SavedSettings::save(int slot, const CString& name) {
  // What the slot takes over from "PRP" goes through a local variable, for key_ has left that key
  // by the time the slot is written. Any refusal on the way skips the remaining steps, the name
  // among them, so a slot that was empty still looks empty.
  return attempt([&] {
    create(kPrinter);
    readOrStore(key_, kAutoMedia, 1);
    create("PRP");
    const DWORD remembersType = readOrStore(key_, "Remember Type", 0);
    LCDEVMODE record{};
    settings_.Save(record);
    create(toSubKey(slot).c_str());
    writeRecord(toValue(slot, " DevMode").c_str(), record);
    writeNumber(key_, kOwnAutoMedia, static_cast<DWORD>(record.dmAutoMedia));
    writeNumber(key_, "Remember Type", remembersType);
    writeNumber(key_, kChangesAutoMedia, 1);
    writeName(key_, slot, name);  // last: it says that the rest is there
    key_.Close();
  });
}

bool SavedSettings::erase(int slot) {
  return attempt([&] {
    create(toSubKey(slot).c_str());
    // The record stays in the key. restore() would still find it, as it does not look at the name;
    // the menu disables the entry instead.
    writeName(key_, slot, kEmptySlot);
    key_.Close();
  });
}

// ---- defaults -------------------------------------------------------------------------------------------------

static LCDEVMODE makeDefaultRecord(const PrinterSettings& settings) {
  LCDEVMODE record{};
  // One byte less than there is room for: the record starts out as zeros, so even a name that is
  // cut here has an end.
  strncpy(record.dmPrinterFriendlyName, settings.GetFriendlyName(), sizeof record.dmPrinterFriendlyName - 1);
  FillDefaultDevMode(record);
  return record;
}

void SavedSettings::makeDefaults() {
  // A record of the wrong length is replaced as well, since readRecord() reports it as missing.
  if (open(1) && !readRecord(kDefaultRecord))
    attempt([&] {
      writeRecord(kDefaultRecord, makeDefaultRecord(settings_));
      writeNumber(key_, kOwnAutoMedia, 1);
      writeNumber(key_, "Show WVT", 1);
    });
  // Opening a key creates it where there is none; a refusal is of no consequence here.
  for (int slot = kFirst; slot <= kLast; ++slot) open(slot);
  key_.Close();
}

// ---- restoring ------------------------------------------------------------------------------------------------

bool SavedSettings::restore(int slot) {
  std::optional<LCDEVMODE> record;
  if (open(slot)) record = readRecord(toValue(slot, " DevMode").c_str());
  if (record) load(*record);
  return record.has_value();
}

void SavedSettings::restoreDefaults() {
  std::optional<LCDEVMODE> record;
  if (open(1)) record = readRecord(kDefaultRecord);
  load(record.value_or(makeDefaultRecord(settings_)));
  // Comes after load(), so that the loaded record does not replace what this sets.
  settings_.SetLocalePaperDefaults();
}

/// The key that it comes from is still open.
void SavedSettings::load(LCDEVMODE record) {
  // The record may carry another printer name or region than the settings have now. Both are
  // overwritten in this copy before Load() sees it; the stored record keeps its own.
  const LCDEVMODE now = settings_.getValues().record;
  std::ranges::copy(now.dmPrinterFriendlyName, record.dmPrinterFriendlyName);
  record.dmRegion = now.dmRegion;
  settings_.Load(record);
  applyAutoMedia(record);
  if (settings_.window) settings_.window->UpdateTabButton();
}

void SavedSettings::applyAutoMedia(const LCDEVMODE& record) {
  // Both numbers are read before the key is closed. A set without a number of its own falls back
  // on its record, and one that does not say whether it changes the printer does so.
  const LONG own =
      static_cast<LONG>(readNumber(key_, kOwnAutoMedia).value_or(static_cast<DWORD>(record.dmAutoMedia)));
  const bool changesPrinter = readNumber(key_, kChangesAutoMedia).value_or(1) != 0;
  key_.Close();
  JobSettings& job = settings_.job;
  job.SetAutoMedia(settings_.canDetectMedia() ? own : 0);
  if (!settings_.canDetectMedia()) {
    // A printer that cannot tell what it has leaves the rest to the person.
    if (settings_.paper.GetMediaType() == LCDEVMODE::kDetectedPaper)
      settings_.paper.SetMediaType(LCDEVMODE::kPlainPaper);
    if (job.GetPrintQuality() == LCDEVMODE::kAutomatic) job.chooseQuality(LCDEVMODE::kNormalQuality);
  }
  // Comes after all the changes above, and before the number is read back for the printer, so that
  // what is stored there is what the job ended up with.
  settings_.ResolveConflicts();
  if (changesPrinter)
    PrinterNumbers(settings_.GetFriendlyName()).store(kPrinter, kAutoMedia, job.GetAutoMedia());
  else
    job.SetAutoMedia(0);
}

}  // namespace kiv
