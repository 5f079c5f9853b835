#include "client/HostProgram.h"

#include "client/ClientLifetime.h"
#include "framework/base/Exception.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Application.h"

namespace kiv {

int runHostProgram(const std::string& option) {
  return guard([&] {
    Localize::createInstance(ClientLifetime::getModule());
    char directory[MAX_PATH] = "";
    GetSystemDirectoryA(directory, sizeof directory);
    Application(directory + ("\\" + Localize::getInstance().getLocalId()) + "duze " + option).startAndWait();
  });
}

}  // namespace kiv
