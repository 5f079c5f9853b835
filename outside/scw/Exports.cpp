// vr__scw.dll, the scan core. It scans with the system's scanners, through the client library that every program uses. Its
// pictures go into files, where others would print, mail or show them:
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

EXPORT ScanCore* CreateScanCoreInstance() {
  return new Core(own);
}
EXPORT void DestroyScanCoreInstance(ScanCore* object) {
  delete static_cast<Core*>(object);
}
EXPORT ScanInfo* CreateScanInfoInstance() {
  return new Scanning;
}
EXPORT void DestroyScanInfoInstance(ScanInfo* object) {
  delete static_cast<Scanning*>(object);
}
EXPORT ImgInfo* CreateImgInfoInstance() {
  return new ImageProcessing;
}
EXPORT void DestroyImgInfoInstance(ImgInfo* object) {
  delete static_cast<ImageProcessing*>(object);
}
EXPORT SCSendInfo* CreateSCSendInfoInstance() {
  return new Sending;
}
EXPORT void DestroySCSendInfoInstance(SCSendInfo* object) {
  delete static_cast<Sending*>(object);
}
