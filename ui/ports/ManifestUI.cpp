/*
 * Activates the manifest in the library's resources for the life of the object, on one Windows
 * version only. The constructor loads the functions by name, creates a context and activates it;
 * the destructor undoes both. Failures are logged and the dialog goes on with the old look.
 */
#include "ui/ports/ManifestUI.h"

#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "framework/settings/Brand.h"
#include "ui/ports/PortsApp.h"

namespace kiv {
namespace {

constexpr int kWindowsXP = 6;
const LPCSTR kManifest = MAKEINTRESOURCEA(2);

void complain(const char* line) {
  log(category::kPortMonitorUI, kLogDetail, line);
}

}  // namespace

// Older systems lack these functions, so they are only known by name.
ManifestUI::ManifestUI() {
  // The context stays INVALID_HANDLE_VALUE, which tells the destructor that there is nothing to
  // undo.
  if (OsVersion::getInstance().getVersion() != kWindowsXP) return;
  if (guard([this] { kernel32_.init("kernel32.dll"); }))
    complain(" DLL Handle is Inavlid.. NO Manifest for XP");
  else if (guard([this] { activate(); }))
    complain(" Function pointer returns NULL. NO Manifest for XP");
}

void ManifestUI::activate() {
  // Both functions are looked up before a context exists, so a missing one leaves nothing to
  // release.
  auto create = kernel32_.getFunction<decltype(CreateActCtxA)>("CreateActCtxA");
  auto activate = kernel32_.getFunction<decltype(ActivateActCtx)>("ActivateActCtx");
  HINSTANCE module = portsApp().getModule();
  std::string path = getModulePath(module);
  ACTCTXA wanted{};
  wanted.cbSize = sizeof wanted;
  wanted.dwFlags = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID;
  wanted.lpSource = path.c_str();
  wanted.lpResourceName = kManifest;
  wanted.hModule = module;
  context_ = create(&wanted);
  if (context_ == INVALID_HANDLE_VALUE)
    complain(" CreateActCtx() returns INVALID_HANDLE_VALUE. NO Manifest for XP");
  else
    activate(context_, &cookie_);
}

ManifestUI::~ManifestUI() {
  if (context_ == INVALID_HANDLE_VALUE) return;
  guard([this] {
    // Activation is kept per thread, so the object must end on the thread that made it. The
    // context is deactivated before its handle is released.
    kernel32_.getFunction<decltype(DeactivateActCtx)>("DeactivateActCtx")(0, cookie_);
    kernel32_.getFunction<decltype(ReleaseActCtx)>("ReleaseActCtx")(context_);
  });
}

}  // namespace kiv
