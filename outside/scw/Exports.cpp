// vr__scw.dll, the scan core. It scans with the system's scanners, through the client library that every program uses.
// Its pictures go into files, where others would print, mail or show them:
//
//   Core         the functions; Settings has the objects with the settings
//     GlassScan  a scan of all that lies on the glass, and Glass, of which pictures are taken
//     Pictures   what is done with them
//   Diary        for tests

#include "outside/scw/Core.h"

using namespace kiv;

namespace {

HMODULE own = nullptr;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  own = module;
  return TRUE;
}

#define EXPORT extern "C" __declspec(dllexport)
#define OBJECT(Interface, Own, ...)                             \
  EXPORT Interface* Create##Interface##Instance() {             \
    return new Own(__VA_ARGS__);                                \
  }                                                             \
  EXPORT void Destroy##Interface##Instance(Interface* object) { \
    delete static_cast<Own*>(object);                           \
  }

OBJECT(ScanCore, Core, own)
OBJECT(ScanInfo, Scanning)
OBJECT(ImgInfo, ImageProcessing)
OBJECT(SCSendInfo, Sending)
