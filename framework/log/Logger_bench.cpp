#include "framework/log/Logger.h"

#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "measure/Bench.h"

using namespace kiv;

static Bench off(
    "log/off", "a log line that is switched off",
    [] { log(category::kServer, kLogDetail, [] { return StringBuilder("state=") << 6; }); },
    "look at the clock and at a number",
    [] {
      static volatile DWORD startLog = 0;
      [[maybe_unused]] volatile bool on = GetTickCount() > 10000 && startLog;
    },
    [] {
      Localize::createInstance(nullptr);
      LocalizedSettings().createProductKey();
      BasicLogger::createInstance();
    });
