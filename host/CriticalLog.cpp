#include "host/CriticalLog.h"

#include "framework/base/Exception.h"
#include "framework/base/Singleton.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Brand.h"

namespace kiv {
namespace {

constexpr LogCategory kCategory{"ServerLoaderCOM", kLogError};

Singleton<BasicLogger> logger;

}  // namespace

void criticalLog(const std::string& text) {
  std::string localId;
  if (!getLocalId(nullptr, localId))
    throw Win32Exception("CriticalLog(): GetModuleFileName failed", 0, "CriticalLog", 41);
  logger.get([&] { return new BasicLogger(localId + ".log"); }).log(kCategory, kLogError, text);
}

}  // namespace kiv
