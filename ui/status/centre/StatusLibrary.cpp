#include "ui/status/centre/StatusLibrary.h"

#include <afxwin.h>

#include <deque>

#include "framework/libraries/OutsideLibrary.h"

namespace kiv {
namespace {

/// Loaded for as long as a centre lives; `users` are the centres.
struct {
  OutsideLibrary texts, pictures;
  int users = 0;
} libraries;

std::deque<std::shared_ptr<void>> discarded;

void discardAll() {
  while (!discarded.empty()) {
    const std::shared_ptr<void> first = std::move(discarded.front());
    discarded.pop_front();
  }
}

}  // namespace

StatusShared& shared() {
  static StatusShared shared;
  return shared;
}

CString getHelpFile() {
  return getOwnFolder() + "vrkatsa.hlp";
}

StatusLibrary::StatusLibrary() {
  const CString texts = getOwnFolder() + "vrkatsar.dll", pictures = getOwnFolder() + "vrkatsab.dll";
  shared().spy.OutputData("fullpath");
  shared().spy.OutputData(texts.GetString());
  if (!libraries.texts) libraries.texts = OutsideLibrary(texts);
  isLoaded_ = static_cast<bool>(libraries.texts);
  if (!isLoaded_) {
    shared().spy.OutputData("TSA Res DLL not loaded");
    return;
  }
  ++libraries.users;
  AfxSetResourceHandle(libraries.texts.handle());
  if (libraries.pictures) return;
  libraries.pictures = OutsideLibrary(pictures);
  if (!libraries.pictures) {
    MessageBoxA(nullptr, "TSA Bitmap DLL not loaded", "ERROR", MB_OK);
    return;
  }
  new CDynLinkLibrary(libraries.pictures.handle());  // the chain keeps it
  if (auto initialize = libraries.pictures.find<void()>("InitResourceChain")) initialize();
}

StatusLibrary::~StatusLibrary() {
  if (!isLoaded_ || --libraries.users > 0) return;
  AfxSetResourceHandle(AfxGetInstanceHandle());
  libraries.texts = {};
}

void StatusLibrary::letPicturesGo() {
  libraries.pictures = {};
}

void discardLater(std::shared_ptr<void> object) {
  discarded.push_back(std::move(object));
  AfxCallWhenLeft(discardAll);
}

}  // namespace kiv
