#include "host/LoaderSetup.h"

#include "framework/libraries/BasicDll.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Application.h"
#include "host/SetupLog.h"

namespace kiv {
namespace {

std::string getLoaderName() {
  Localize::createInstance(nullptr);
  return Localize::getInstance().getLocalId() + "vire.exe";
}

bool isInSystemDirectory(const std::string& name) {
  char directory[MAX_PATH + 1] = "";
  GetSystemDirectoryA(directory, sizeof directory);
  OFSTRUCT file;
  HFILE handle = OpenFile((std::string(directory) + "\\" + name).c_str(), &file, OF_READ);
  if (handle == HFILE_ERROR) return false;
  CloseHandle(reinterpret_cast<HANDLE>(static_cast<INT_PTR>(handle)));
  return true;
}

/// The whole entry, however long: what is cut off here would never start again.
std::string readRunEntry() {
  std::string entry(256, '\0');
  DWORD length;
  while ((length = GetProfileStringA("windows", "run", "", entry.data(), static_cast<DWORD>(entry.size()))) ==
         entry.size() - 1)
    entry.resize(entry.size() * 2);
  entry.resize(length);
  return entry;
}

void writeRunEntry(const char* action, const std::string& entry) {
  if (!WriteProfileStringA("windows", "run", entry.c_str()))
    logCode((std::string(action) + "::WriteProfileString() error=").c_str(),
            static_cast<int>(GetLastError()));
}

}  // namespace

void installPeerToPeerLoader() {
  guardStep("InstallPeerToPeerLoader() exception error=", [] {
    std::string name = getLoaderName();
    if (!isInSystemDirectory(name)) return;
    std::string entry = readRunEntry();
    if (entry.find(name) == entry.npos) entry += (entry.empty() ? "" : ",") + name;
    writeRunEntry("InstallPeerToPeerLoader", entry);
    Application("start " + name).run();
  });
}

void uninstallPeerToPeerLoader() {
  guardStep("UninstallPeerToPeerLoader() exception error=", [] {
    std::string name = getLoaderName(), entry = readRunEntry();
    // With the comma that goes with it.
    if (size_t at = entry.find(name); at != entry.npos) entry.erase(at > 0 ? at - 1 : 0, name.size() + 1);
    writeRunEntry("UninstallPeerToPeerLoader", entry);

    BasicDll<> client(Localize::getInstance().getLocalId() + "rura.dll");
    checkStep("PeerToPeerLoaderClient::Initialize() error=", client.getFunction<int()>("Initialize")());
    checkStep("PeerToPeerLoaderClient::StopServer() error=",
              client.getFunction<int(const char*)>("StopPeerToPeerLoaderServer")(""));
  });
}

}  // namespace kiv
