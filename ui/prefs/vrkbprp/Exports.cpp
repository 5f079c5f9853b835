// What the driver's windows call, all on one thread.

#include <cstring>

#include "driver/settings/FillDefaultDevMode.h"
#include "framework/base/Exception.h"
#include "framework/libraries/OutsideLibrary.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/main/PrintPrefsDialog.h"
#include "ui/prefs/model/FormatCustomPaperSize.h"
#include "ui/prefs/resources/texts.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  return AfxDllMain(reason);
}

namespace kiv {
namespace {

CWinApp application;

/// The texts, dialogs and pictures, as long as somebody uses the library.
struct Resources {
  int users = 0;
  OutsideLibrary texts, pictures;
  HINSTANCE before = nullptr;
};
Resources& resources() {
  static Resources shared;
  return shared;
}

/// Every export runs in this module's own state, and lets nothing out.
template <class Work>
void run(const char* name, Work work) {
  guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    preferences().spy.OutputData(name);
    work(preferences().spy);
  });
}

void loadTexts(CSpy& spy) {
  auto& [users, texts, pictures, before] = resources();
  const CString path = getOwnFolder() + "vrkbprpr.dll";
  spy.OutputData("fullpath");
  spy.OutputData(path.GetString());
  if (!texts) {
    texts = OutsideLibrary(path);
    if (!texts) {
      spy.OutputData("PROP_RESDLL not loaded");
      MessageBoxA(nullptr, "Prop Res DLL not loaded", "ERROR", MB_OK);
      return;
    }
    before = AfxGetResourceHandle();
  }
  AfxSetResourceHandle(texts.handle());
}

/// A module without code is looked through like any other once it is in the chain.
void loadPictures() {
  OutsideLibrary& pictures = resources().pictures;
  if (pictures) return;
  pictures = OutsideLibrary("vrkbprpb.dll");
  if (!pictures) {
    MessageBoxA(nullptr, "Prop Bitmap DLL not loaded", "ERROR", MB_OK);
    return;
  }
  new CDynLinkLibrary(pictures.handle());  // the chain keeps it
  if (auto initialize = pictures.find<void()>("InitResourceChain")) initialize();
}

void logPages(CSpy& spy, const char* heading, const LONG (&pages)[16]) {
  if (!spy.isOn()) return;
  spy.OutputData(heading);
  for (LONG page : pages) spy.OutputData(static_cast<int>(page));
}

void edit(LCDEVMODE& record, const STATUSINFO* status, const PORTINFO* port, const INKINFO* ink) {
  PrintPrefsDialog window;
  PrinterSettings settings;
  settings.cartridges[0] = static_cast<LONG>(ink->iLogCartID1);
  settings.cartridges[1] = static_cast<LONG>(ink->iLogCartID2);
  settings.Load(record);
  settings.window = &window;
  window.SetSettings(&settings);
  window.SetPrinterState(status, port);
  preferences().usage.WriteData(24720, settings.serialNumber);
  const bool isAccepted = window.DoModal() == IDOK;
  settings.Save(record);
  record.dmReturnState = isAccepted ? LCDEVMODE::kAccepted : LCDEVMODE::kCancelled;
}

CString getTextFor(int id, const LCDEVMODE* record) {
  if (id == TXT_CUSTOM_SIZE && record)
    return FormatCustomPaperSize(static_cast<float>(record->dmCustomPaperWidth),
                                 static_cast<float>(record->dmCustomPaperLength), record->dmCustomPaperUnits);
  return id == TXT_CUSTOM_SIZE
             ? getText(TXT_CUSTOM_SIZE)
             : getPlainText(id == TXT_BETTER ? getBetterQualityText() : static_cast<UINT>(id));
}

}  // namespace

extern "C" {

/// Once for each user of the library, and first of all.
__declspec(dllexport) void PPInit() {
  run("PPInit", [](CSpy& spy) {
    loadTexts(spy);
    loadPictures();
    ++resources().users;
  });
}

__declspec(dllexport) void PPTerminate() {
  run("PPTerminate", [](CSpy& spy) {
    auto& [users, texts, pictures, before] = resources();
    if (users == 1) {
      if (texts) AfxSetResourceHandle(before);
      texts = {};
      pictures = {};
    }
    --users;
    spy.OutputData("exiting PPTerminate()");
  });
}

/// What has no default stays as it is.
__declspec(dllexport) void PPDefaultGenDevMode(LCDEVMODE* record) {
  run("PPDefaultGenDevMode", [&](CSpy& spy) {
    FillDefaultDevMode(*record);
    spy.OutputData("returning default devmode...");
    spy.OutputData(static_cast<const LCDEVMODE*>(record));
  });
}

/// Lets a person edit the record. Only when its dmReturnState is kAccepted afterwards the rest of it counts.
__declspec(dllexport) void PPStart(LCDEVMODE* record, STATUSINFO* status, PORTINFO* port, INKINFO* ink) {
  run("PPStart", [&](CSpy& spy) {
    const LCDEVMODE& edited = *record;
    spy.OutputData(&edited);
    logPages(spy, "poster pages array to be retrieved:", edited.dmPosterPagesToSave);
    spy.OutputData(static_cast<const PORTINFO*>(port));
    spy.OutputData(static_cast<const INKINFO*>(ink));
    record->dmReturnState = LCDEVMODE::kCancelled;  // until all has gone well
    edit(*record, status, port, ink);
    if (edited.dmReturnState != LCDEVMODE::kAccepted)
      return spy.OutputData("exiting PPStart...user CANCELED");
    spy.OutputData("exiting PPStart w/ new devmode");
    spy.OutputData(&edited);
    logPages(spy, "poster pages array to be saved:", edited.dmPosterPagesToSave);
    logPages(spy, "poster pages array to display:", edited.dmPosterPagesToDisplay);
  });
}

/// The buffer has room for the text and its zero.
__declspec(dllexport) int PPLoadString(char* buffer, int id, LCDEVMODE* record) {
  *buffer = '\0';
  run("PPLoadString", [&](CSpy&) { strcpy(buffer, getTextFor(id, record)); });
  return 0;
}

__declspec(dllexport) int PPGetStringSize(int id, LCDEVMODE* record) {
  int size = 0;
  run("PPGetStringSize", [&](CSpy&) { size = getTextFor(id, record).GetLength(); });
  return size;
}

}  // extern "C"

}  // namespace kiv
