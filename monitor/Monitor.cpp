/*
 * Sets up and tears down what the module shares: texts, log, the two clients, the port names and,
 * for an inkjet product, power management. The texts come first, because the library's name and
 * the port names are made from them. The end takes the clients away first, so later calls answer
 * 126, and drops the texts and the log last, because the ports are still logged on their way out.
 */
#include "monitor/Monitor.h"

#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Brand.h"
#include "framework/settings/Localize.h"
#include "monitor/Ports.h"
#include "monitor/PowerManager.h"

namespace kiv {

Monitor& Monitor::getInstance() {
  static Monitor monitor;
  return monitor;
}

void Monitor::initialize() {
  Localize::createInstance(module_);
  BasicLogger::createInstance();
  const Localize& product = Localize::getInstance();
  bool keepLoaded = !OsVersion::getInstance().isWin9x();
  auto host = std::make_shared<KivClient>(module_, "", keepLoaded);
  host_.set(host);
  library_.set(std::make_shared<KivClient>(product.getLocalId() + "dude.dll", "", false));
  host->install();
  searched_ = false;
  monitorName_.set(product.getPrintMonitorName());
  portDescription_.set(product.getModelName() + (isInkjet() ? " Printer Port" : " Port"));
  if (isInkjet()) PowerManager::getInstance();
}

void Monitor::uninitialize() {
  host_.set(nullptr);
  library_.set(nullptr);
  for (const auto& [handle, port] : Ports::getInstance().getAll())
    log(category::kPrintMonitor, kLogDetail, [port = port] {
      return StringBuilder("PrintMonitor::Uninitialize deleted Port Information object, port = ")
             << port->name.get();
    });
  Ports::getInstance().clear();
  Localize::destroyInstance();
  BasicLogger::destroyInstance();
}

// Passes every code on unchanged. A waiter can compare countLostHosts() with the number it saw
// before.
int Monitor::note(int code) {
  if (meansLostHost(code)) ++lostHosts_;
  return code;
}

bool Monitor::isInkjet() const {
  return !isNonInkjetProduct(module_);
}

}  // namespace kiv
