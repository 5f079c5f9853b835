#include "client/HostProgram.h"

#include "client/ClientLifetime.h"
#include "framework/Application.h"
#include "framework/Exception.h"
#include "framework/Localize.h"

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
