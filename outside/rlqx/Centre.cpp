#include "outside/rlqx/Centre.h"

#include <cstdio>
#include <string>

#include "framework/settings/Brand.h"
#include "ui/util/registry/RecordText.h"

namespace kiv {
namespace {

std::string besideProgram(const char* name) {
  const std::string program = getModulePath(nullptr);
  return program.substr(0, program.rfind('\\') + 1) + name;
}

int print(const std::string& what, const STATUSINFO& status, const PORTINFO& port) {
  printf("%s\n%s%s", what.c_str(), toLogText(&status).c_str(), toLogText(&port).c_str());
  fflush(stdout);
  return TRUE;
}

}  // namespace

Centre::Centre() : library_(besideProgram("vrkatsa.dll").c_str()) {}

int Centre::init(const char* printer, int topic, PrinterReport& report, TSACallback* callback) const {
  HandedReport handed(report);
  if (!isThere()) return print("topic " + std::to_string(topic), handed.status, handed.port);
  return call<centre::Init>("TSAInit", FALSE, printer, topic, &handed.status, &handed.port, callback);
}

int Centre::displayTopic(int topic, PrinterReport& report) const {
  HandedReport handed(report);
  return call<centre::DisplayTopic>("TSADisplayTopic", FALSE, topic, &handed.status);
}

int Centre::changeCart(const char* printer, PrinterReport& report, TSACallback* callback) const {
  constexpr int kCartridgeChange = 405;
  HandedReport handed(report);
  if (!isThere()) return print("another cartridge", handed.status, handed.port);
  return call<centre::ChangeCart>("TSAChangeCart", FALSE, printer, kCartridgeChange, &handed.status,
                                  &handed.port, callback);
}

int Centre::updateStatus(PrinterReport& report) const {
  HandedReport handed(report);
  if (!isThere()) return print("status", handed.status, handed.port);
  return call<centre::UpdateStatus>("TSAUpdateStatus", FALSE, &handed.status);
}

int Centre::choosePrinter(char* printers) const {
  return call<centre::ChoosePrinter>("TSAChoosePrinter", *printers ? 0 : -1, printers);
}

bool Centre::filter(MSG& message) const {
  return call<centre::FilterDllMsg>("TSAFilterDllMsg", FALSE, &message);
}

void Centre::terminate() const {
  call<centre::TerminateNow>("TSATerminateNow", TRUE);
}

}  // namespace kiv
