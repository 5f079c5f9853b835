#include "host/Setup.h"

#include <algorithm>

#include "framework/base/Lowercase.h"
#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/settings/RegistryKey.h"
#include "framework/settings/SecurityEveryone.h"
#include "host/HostLifetime.h"
#include "host/KivSystem.h"
#include "host/LoaderSetup.h"
#include "host/MonitorSetup.h"
#include "host/Registration.h"
#include "host/Service.h"
#include "host/SetupLog.h"

namespace kiv {
namespace {

KivSystem& system() {
  return KivSystem::getInstance();
}

/// Runs what the platform needs; nothing on one that is neither.
template <class Nt, class Win9x>
void onPlatform(const char* action, Nt nt, Win9x win9x) {
  if (OsVersion::getInstance().isNT())
    nt();
  else if (OsVersion::getInstance().isWin9x())
    win9x();
  else
    criticalLog("::" + std::string(action) + "() unknown Windows version");
}

/// Without a product there is nothing to do but to say so.
bool isInstalled(const char* action) {
  if (Localize::getInstance().hasDefaultModelName()) return true;
  criticalLog(std::string(action) + "() - Kiv is not installed");
  Localize::destroyInstance();
  return false;
}

void openToEveryone(const std::string& path) {
  SecurityEveryone(true).doApply(RegistryKey::secured(path).getHandle());
}

/// Takes that back, with all that is in the key: the access to the one above it is what counts.
void closeAgain(const std::string& path) {
  ACL none{ACL_REVISION, 0, sizeof none, 0, 0};
  const DWORD code = SetSecurityInfo(RegistryKey::secured(path).getHandle(), SE_REGISTRY_KEY,
                                     DACL_SECURITY_INFORMATION, nullptr, nullptr, &none, nullptr);
  if (code != ERROR_SUCCESS) throw Win32Exception("a key stays open: " + path, static_cast<int>(code));
}

/// The records of devices say where everybody's documents go: only administrators write them. Older versions have
/// opened them, with all that products share; what is in them stays. Mere settings are everybody's.
void secureRecords() {
  const std::string shared = Localize::getInstance().getKeyPath(kSharedKey);
  for (const char* records : {"", "PrinterStore", "ScannerStore", "HidStore", "VUD3", "ZEZ1", "IPv4"})
    closeAgain(shared + records);
  for (const char* settings : {"Settings", "Ip1", "Usb1", "VUD3\\Settings", "ZEZ1\\Settings"})
    openToEveryone(shared + settings);
}

void resumeNT() {
  guardStep("::ResumeNT() exception error=", secureRecords);
  guardStep("::ResumeNT() exception error=", [] {
    installComService();
    registerProxyComService();
    checkStep("::ResumeNT() Server::KivResume() error=", system().setUp<api::KivResume>());
  });
}

void resume9x() {
  guardStep("Resume() exception error=", [] {
    registerProxyCom();
    checkStep("::Resume() Server::KivResume() error=", system().setUp<api::KivResume>());
  });
}

void suspendNT() {
  guardStep("::SuspendNT() exception error=", [] {
    checkStep("::SuspendNT() Server::KivSuspend() error=", system().setUp<api::KivSuspend>());
    uninstallComService();
    unregisterProxyComService();
  });
}

void suspend9x() {
  guardStep("::Suspend9x() exception error=", [] {
    unregisterProxyCom();
    checkStep("::Suspend9x() Server::KivSuspend() error=", system().setUp<api::KivSuspend>());
  });
}

/// Every user's programs keep their settings in the registry. What names the classes and libraries that the host loads
/// stays the administrators'.
void openSettings() {
  const std::string own = Localize::getInstance().getKeyPath(kProductKey);
  std::vector<std::string> names = {"Settings"};
  RegistryKey(own).getChildrenNames(names, 1000);
  for (const char* kind : {"Transports\\Local", "Transports\\Network"})
    LocalizedSettings().getValueNames(kind, names, kProductKey);
  for (const std::string& name : names)
    if (std::string folded = toLower(name); folded != "runtime" && folded != "transports")
      openToEveryone(own + name);
}

void installNT() {
  guardStep("::InstallNT() exception error=", [] {
    checkStep("::InstallNT() Server::KivInstall error=", system().setUp<api::KivInstall>());
    guardStep("::InstallNT() exception error=", openSettings);
    resumeNT();
    installComService();
  });
}

void install9x() {
  guardStep("::Install9x() exception error=", [] {
    checkStep("::Install9x() Server::KivInstall() error=", system().setUp<api::KivInstall>());
    resume();
  });
  installPeerToPeerLoader();
}

void uninstallNT() {
  guardStep("::UninstallNT() exception error=", [] {
    if (!isInstalled("UninstallNT")) return;
    HostLifetime lifetime;
    deleteMonitor();
    suspendNT();
    BasicLogger::disable();
    checkStep("::UninstallNT() Server::KivUninstall() error=", system().setUp<api::KivUninstall>());
    uninstallComService();
  });
}

void uninstall9x() {
  uninstallPeerToPeerLoader();
  guardStep("::Uninstall9x() exception error=", [] {
    if (!isInstalled("::Uninstall9x")) return;
    HostLifetime lifetime;
    deleteMonitor9x();
    suspend();
    BasicLogger::disable();
    checkStep("::Uninstall9x() Server::KivUnintall() error=", system().setUp<api::KivUninstall>());
  });
}

}  // namespace

void install() {
  onPlatform("Install", installNT, install9x);
}

void uninstall() {
  onPlatform("Uninstall", uninstallNT, uninstall9x);
}

void resume() {
  onPlatform("Resume", resumeNT, resume9x);
}

void suspend() {
  onPlatform("Suspend", suspendNT, suspend9x);
}

void deleteMonitor() {
  onPlatform("UninstallPrintMonitor", deleteMonitorNT, deleteMonitor9x);
}

void addTransport(const std::string& plugin) {
  guardStep("AddTransport() exception error=", [&] {
    if (!isInstalled("AddTransport")) return;
    checkStep("Server::KivAddTransport() error=", system().setUp<api::KivAddTransport>(plugin.c_str()));
  });
}

void addMonitor() {
  guardStep("AddMonitor() exception error=", [] {
    if (!isInstalled("AddMonitor")) return;
    HostLifetime lifetime;
    int code = system().setUp<api::KivAddMonitor>();
    bool isThere = code == ERROR_PRINT_MONITOR_ALREADY_INSTALLED || code == ERROR_ALREADY_EXISTS;
    if (!isThere) checkStep("Server::KivAddMonitor() error=", code);
  });
}

}  // namespace kiv
