#include "ui/driver/DocumentStages.h"

#include <winspool.h>
#include <winuser.h>

#include <array>
#include <map>
#include <string_view>

#include "driver/settings/Alignment.h"
#include "driver/settings/CountLock.h"
#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/PrinterInfo.h"
#include "ui/driver/Product.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/strings/resource.h"

namespace kiv {
namespace {

/// A program may print on two models at once.
struct Context {
  bool choosesTray, sensesMedia, detectsEdges, countsLifePages, isRendering;
  DWORD lifePageThreshold;
};

Guarded<std::map<HDC, Context>>& contexts() {
  static Guarded<std::map<HDC, Context>> all;
  return all;
}

Context contextOf(HDC dc) {
  return contexts().change([&](auto& all) {
    const auto found = all.find(dc);
    return found == all.end() ? Context{} : found->second;
  });
}

template <size_t kCount>
void send(HDC dc, Escape code, const std::array<DWORD, kCount>& numbers) {
  ExtEscape(dc, code, sizeof numbers, reinterpret_cast<LPCSTR>(numbers.data()), 0, nullptr);
}

DWORD ask(HDC dc, Escape code) {
  DWORD answer = 0;
  return static_cast<DWORD>(
      std::max(0, ExtEscape(dc, code, 0, nullptr, sizeof answer, reinterpret_cast<LPSTR>(&answer))));
}

/// Whether the commands go to one of the product's printers, and not into a file.
bool isOwnPort(const WCHAR* output) {
  if (!output || !*output) return true;
  const std::string name = toNarrowString(std::u16string(output));
  const std::string pattern = StringLibrary::getText(IDS_PORT_PATTERN, getMakerName());
  if (!pattern.empty() && name.find(pattern) != name.npos) return true;
  if (name.size() == std::string_view("USB001").size()) return name.starts_with("USB");
  return name.size() == std::string_view("LPT1:").size() && name.back() == ':' && !name.starts_with("FILE");
}

void sendAlignment(HDC dc, PrinterKey& key) {
  const auto alignments = readAlignments(key, readCartridges(key));
  std::array<DWORD, alignments.size()> values;
  for (const Alignment& alignment : alignments) values[alignment.place] = static_cast<DWORD>(alignment.value);
  send(dc, kSetAlignment, values);
}

PrinterKey OpenIjPrtSettingsKey(HANDLE printer) {
  return PrinterKey(findSettingsKey(getRegistryBase(), printer));
}

void warnWhenOffline(HANDLE printer) {
  const PrinterInfo info(printer);
  if (!(info->Attributes & PRINTER_ATTRIBUTE_WORK_OFFLINE)) return;
  const std::string caption = toNarrowString(std::u16string(info->pPrinterName)) + ":  " +
                              toNarrowString(std::u16string(info->pPortName));
  DWORD layout = 0;
  GetProcessDefaultLayout(&layout);
  const UINT reading = layout & LAYOUT_RTL ? MB_RTLREADING | MB_RIGHT : 0;
  MessageBoxA(nullptr, StringLibrary::getText(IDS_WORKS_OFFLINE).c_str(), caption.c_str(),
              MB_OK | MB_ICONWARNING | MB_SYSTEMMODAL | reading);
}

/// A picture for the page that tells how to turn the paper: as it stands in the library.
std::string_view findPicture(int id) {
  const HMODULE library = StringLibrary::handle();
  const HRSRC picture = FindResourceA(library, MAKEINTRESOURCEA(id), RT_BITMAP);
  if (!picture) return {};
  return {static_cast<const char*>(LockResource(LoadResource(library, picture))),
          SizeofResource(library, picture)};
}

/// Counts pages that have been printed. Answers whether the printer has had its share with them.
bool addLifePages(HANDLE printer, DWORD pages, DWORD threshold) {
  // All programs and the spooler count in the same place.
  const CountLock lock("VornLifePages");
  const std::string path = findSettingsKey(getRegistryBase(), printer);
  if (!registryKeyExists(path, HKEY_LOCAL_MACHINE)) return false;
  RegistryKey key(path);
  DWORD before = 0;
  key.getValue(PrinterKey::kLifePages, before);
  key.setValue(PrinterKey::kLifePages, before + pages);
  return before < threshold && before + pages >= threshold;
}

}  // namespace

void rememberContext(HDC dc, const DriverDevMode& settings) {
  const Context context{.choosesTray = settings.traySelect.isPresent != 0,
                        .sensesMedia = settings.sensingBins.isPresent != 0,
                        .detectsEdges = settings.detectsEdges != 0,
                        .countsLifePages = settings.countsLifePages != 0,
                        .isRendering = settings.printPath == DriverDevMode::kRendering,
                        .lifePageThreshold = settings.lifePageThreshold};
  contexts().change([&](auto& all) { all[dc] = context; });
}

void forgetContext(HDC dc) {
  contexts().change([&](auto& all) { all.erase(dc); });
}

bool isAnswered(HDC dc, Escape code) {
  return ExtEscape(dc, QUERYESCSUPPORT, sizeof code, reinterpret_cast<LPCSTR>(&code), 0, nullptr) > 0;
}

bool isJournaling(HDC dc) {
  return ask(dc, ISQEMFESC) > 0;
}

void startDocument(HANDLE printer, HDC dc, const WCHAR* output) {
  const char goesElsewhere = !isOwnPort(output);
  ExtEscape(dc, kSetPortFlag, sizeof goesElsewhere, &goesElsewhere, 0, nullptr);
  if (goesElsewhere) ExtEscape(dc, WRITEQEMFTOFILE, 0, nullptr, 0, nullptr);
  if (!isJournaling(dc))
    if (PrinterKey key = OpenIjPrtSettingsKey(printer)) sendAlignment(dc, key);
  // The journal is printed where nobody looks.
  if (!contextOf(dc).isRendering) warnWhenOffline(printer);
}

void startPage(HANDLE printer, HDC dc) {
  const Context context = contextOf(dc);
  if (isJournaling(dc)) return;
  if (context.choosesTray || context.sensesMedia) {
    if (PrinterKey key = OpenIjPrtSettingsKey(printer)) {
      if (context.choosesTray) send(dc, kSetTray, std::array{key.getNumber(PrinterKey::kTray)});
      if (context.sensesMedia)
        send(dc, kSetMedia,
             std::array{key.getNumber(PrinterKey::kMedia1), key.getNumber(PrinterKey::kMedia2)});
    }
  }
  if (context.detectsEdges) {
    PrinterKey product(getRegistryBase() + '\\' + getProductName());
    send(dc, kSetEdgeDetection, std::array{product.getNumber(PrinterKey::kDetectsEdges)});
  }
}

void endDocument(HANDLE printer, HDC dc) {
  if (isAnswered(dc, WANTBITMAPESC) && isAnswered(dc, SENDBITMAPESC)) {
    const DWORD binding = ask(dc, WANTBITMAPESC);
    if (!binding) return;
    const std::string_view picture =
        findPicture(binding == DMDUP_VERTICAL ? IDB_SAME_EDGE_FIRST : IDB_OTHER_EDGE_FIRST);
    if (!picture.empty())
      ExtEscape(dc, SENDBITMAPESC, static_cast<int>(picture.size()), picture.data(), 0, nullptr);
  } else if (const Context context = contextOf(dc); context.countsLifePages) {
    const DWORD pages = ask(dc, kCountPages);
    // Who may not count prints all the same.
    guard([&] {
      if (pages && addLifePages(printer, pages, context.lifePageThreshold))
        ExtEscape(dc, kNotifyLifePage, 0, nullptr, 0, nullptr);
    });
  }
}

}  // namespace kiv
