#include "ui/driver/PreferencesLibrary.h"

#include <winuser.h>

#include <atomic>
#include <utility>

#include "driver/settings/DriverFiles.h"
#include "framework/base/CriticalSection.h"
#include "framework/libraries/OutsideLibrary.h"

namespace kiv {
namespace {

/// What all uses share. It changes only with the first and the last one, so whoever has a use reads it without the lock.
struct Binding {
  CriticalSection lock;
  int uses = 0;
  bool isBound = false;

  OutsideLibrary library;  // stays when nobody uses it: loading it takes longer than starting it
  OutsideLibrary pictures;
  int (*getTextSize)(int id, LCDEVMODE* settings);
  int (*loadText)(char* buffer, int id, LCDEVMODE* settings);
  void (*start)();
  void (*edit)(LCDEVMODE* settings, STATUSINFO* status, PORTINFO* port, INKINFO* ink);
  void (*makeDefaults)(LCDEVMODE* settings);
  void (*end)();

  /// Answers 0, or why not.
  DWORD bind() {
    const DriverFiles& files = DriverFiles::own();
    if (!library) library = OutsideLibrary(files.path("PRP.DLL").c_str());
    if (!library) return GetLastError();
    auto find = [&](const char* name, auto*& function) {
      function = library.find<std::remove_reference_t<decltype(*function)>>(name);
      return function != nullptr;
    };
    if (!find("PPGetStringSize", getTextSize) || !find("PPLoadString", loadText) || !find("PPInit", start) ||
        !find("PPStart", edit) || !find("PPDefaultGenDevMode", makeDefaults) || !find("PPTerminate", end))
      return GetLastError();
    start();
    isBound = true;
    if (!pictures) pictures = OutsideLibrary(files.path("PRPB.DLL").c_str());
    return ERROR_SUCCESS;
  }
};

Binding& binding() {
  static Binding shared;
  return shared;
}

std::atomic<bool> isEditing;

}  // namespace

// The library must not start while it ends, on whatever thread: both are quick, and happen under the lock.

PreferencesLibrary::PreferencesLibrary() {
  Binding& shared = binding();
  DWORD failure = ERROR_SUCCESS;
  {
    CriticalSectionLock lock(shared.lock);
    if (shared.uses++ == 0) failure = shared.bind();
  }
  if (failure == ERROR_SUCCESS) return;
  const std::string sentence = "Can not find function.  Using defaults.  Error: " + std::to_string(failure);
  MessageBoxA(nullptr, sentence.c_str(), sentence.c_str(), MB_OK);
}

PreferencesLibrary::~PreferencesLibrary() {
  Binding& shared = binding();
  CriticalSectionLock lock(shared.lock);
  if (--shared.uses == 0 && std::exchange(shared.isBound, false)) shared.end();
}

PreferencesLibrary::operator bool() const {
  return binding().isBound;
}

std::string PreferencesLibrary::getText(int id) const {
  const Binding& shared = binding();
  if (!shared.isBound) return "";
  LCDEVMODE settings{};
  const int size = shared.getTextSize(id, &settings);
  if (size < 0) return "";
  std::string text(static_cast<size_t>(size) + 1, '\0');
  shared.loadText(text.data(), id, &settings);
  text.resize(text.find('\0') < text.size() ? text.find('\0') : static_cast<size_t>(size));
  return text;
}

HMODULE PreferencesLibrary::pictures() const {
  return binding().isBound ? binding().pictures.handle() : nullptr;
}

bool PreferencesLibrary::edit(LCDEVMODE& settings, STATUSINFO& status, PORTINFO& port, INKINFO& ink) const {
  constexpr LONG kCancelled = 3;
  if (!binding().isBound || isEditing.exchange(true)) return false;
  binding().edit(&settings, &status, &port, &ink);
  isEditing = false;
  return settings.dmReturnState != kCancelled;
}

}  // namespace kiv
