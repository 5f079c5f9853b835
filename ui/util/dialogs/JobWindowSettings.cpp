/*
 * Keeps three registry numbers for each printer and turns them into one choice of display and a
 * sound switch. Reading fills in what is missing from the product's settings, and storing writes
 * all three.
 */
#include "ui/util/dialogs/JobWindowSettings.h"

#include "driver/settings/PrinterKey.h"
#include "ui/util/options/QnlProduct.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {
namespace {

constexpr char kStatusWindow[] = "WVT", kStatusCentre[] = "TSA";
constexpr char kShownValue[] = "Show Process Window", kSoundValue[] = "Sound";

void write(const CString& printer, const char* subKey, const char* name, DWORD value) {
  PrinterPartKey key(printer, subKey);
  writeNumber(key, name, value);
}

// Writes the default both when the key cannot be opened and when the value is missing, and answers
// it whether or not the writing worked.
DWORD readOrWrite(const CString& printer, const char* subKey, const char* name, DWORD otherwise) {
  CRegistry key;
  key.SetFriendlyName(printer);
  if (key.Open(0, subKey, 0, KEY_ALL_ACCESS))
    if (auto value = readNumber(key, name)) return *value;
  write(printer, subKey, name, otherwise);
  return otherwise;
}

}  // namespace

JobWindowSettings JobWindowSettings::read(const CString& printer) {
  QnlProduct product;
  const DWORD isMinimized = product.getNumber("IDO_DEFAULT_WVT_MINIMIZED") != 0;
  // Where the product hides the sound option, the default is silence.
  const DWORD hasSound =
      product.CompareSetting("IDO_DEFAULT_SOUND", 1) && !product.CompareSetting("IDO_HIDE_SOUND_OPTION", 1);
  const bool minimized = readOrWrite(printer, kStatusWindow, PrinterKey::kIsMinimized, isMinimized) == 1;
  // Read even if the window is minimized, so that a missing value is written in that case too.
  // Minimized wins over a 0 here.
  const bool isShown = readOrWrite(printer, kStatusWindow, kShownValue, 1) != 0;
  return {.show = minimized ? kMinimized
                  : isShown ? kAlways
                            : kNever,
          .hasSound = readOrWrite(printer, kStatusCentre, kSoundValue, hasSound) == 1};
}

void JobWindowSettings::store(const CString& printer) const {
  // Minimized is stored as 1 and 1, always as 1 and 0, never as 0 and 0, which read turns back
  // into the same choice.
  write(printer, kStatusWindow, kShownValue, show != kNever);
  write(printer, kStatusWindow, PrinterKey::kIsMinimized, show == kMinimized);
  write(printer, kStatusCentre, kSoundValue, hasSound);
}

}  // namespace kiv
