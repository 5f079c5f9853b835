// preferences [PRINTER]     opens a printer's printing preferences as the driver's windows do, and says what came back
//
// Each time it begins with the defaults; what was saved under a name is there again.

#include <winbase.h>

#include <cstdio>
#include <cstring>

#include "driver/settings/LCDEVMODE.h"
#include "ui/util/registry/StatusRecords.h"

int main(int count, char** words) {
  using namespace kiv;
  constexpr LONG kColourCartridge = 80, kBlackCartridge = 48;
  char path[MAX_PATH];
  GetSystemDirectoryA(path, sizeof path);
  std::strcat(path, "\\spool\\drivers\\w32x86\\3\\vr__prp.dll");
  const HMODULE library = LoadLibraryA(path);
  if (!library) {
    std::fprintf(stderr, "preferences: %s cannot be loaded; is the product installed?\n", path);
    return 1;
  }
  auto function = [library](const char* name, auto* type) {
    return reinterpret_cast<decltype(type)>(GetProcAddress(library, name));
  };
  using Plain = void();
  using Defaults = void(LCDEVMODE*);
  using Start = void(LCDEVMODE*, STATUSINFO*, PORTINFO*, INKINFO*);

  LCDEVMODE record{};
  std::strncpy(record.dmPrinterFriendlyName, count > 1 ? words[1] : "Office",
               sizeof record.dmPrinterFriendlyName - 1);
  STATUSINFO status{};
  status.iMedia = 1;  // it sees its paper
  PORTINFO port{};
  port.iPortType = PORTINFO::kUsb;
  INKINFO ink{};
  ink.iLogCartID1 = kColourCartridge;
  ink.iLogCartID2 = kBlackCartridge;

  function("PPInit", static_cast<Plain*>(nullptr))();
  function("PPDefaultGenDevMode", static_cast<Defaults*>(nullptr))(&record);
  function("PPStart", static_cast<Start*>(nullptr))(&record, &status, &port, &ink);
  function("PPTerminate", static_cast<Plain*>(nullptr))();
  FreeLibrary(library);
  if (record.dmReturnState != LCDEVMODE::kAccepted) {
    std::puts("cancelled");
    return 0;
  }
  std::printf("accepted: quality %ld, paper %ld, media %ld, %ld copies\n", long{record.dmPrintQuality},
              long{record.dmPaperSize}, long{record.dmMediaType}, long{record.dmCopies});
  return 0;
}
