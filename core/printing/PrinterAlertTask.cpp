#include "core/printing/PrinterAlertTask.h"

#include <algorithm>

#include "api/Events.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/npa/RegisterForAlertsCommand.h"

namespace kiv {
namespace {

void logType(const char* classifier, const Data& alert, const std::string& outcome) {
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("PrinterAlertTask::") << classifier << "(" << alert << ")" << outcome; });
}

DWORD found(const char* classifier, const Data& alert, DWORD type) {
  logType(classifier, alert, " alertType=" + StringBuilder(uint32_t{type}, 16).str());
  return type;
}

DWORD getExtensionAlertType(const Data& alert) {
  BYTE event = ByteReader(alert).byte(6);
  bool isOneBit = event != 0 && (event & (event - 1)) == 0;
  return found("getExtensionAlertType", alert, isOneBit ? DWORD{event} * 0x400 : 0);
}

DWORD getExtendedAlertType(const Data& alert) {
  struct {
    size_t at;
    BYTE value;
    DWORD type;
  } constexpr kTypes[] = {{7, 1, ALERTS_PRINTER_INKJET},
                          {9, 1, 0x200000},
                          {10, 1, 0x400000},
                          {10, 2, 0x800000},
                          {10, 4, 0x1000000}};
  ByteReader bytes(alert);
  auto type = std::ranges::find_if(kTypes, [&](auto& each) { return bytes.byte(each.at) == each.value; });
  return found("getExtendedAlertType", alert, type == std::end(kTypes) ? 0 : type->type);
}

DWORD getPanelAlertType(const Data& alert) {
  return found("getPanelAlertType", alert, ALERTS_PANEL);
}

}  // namespace

DWORD PrinterAlertTask::getAlertType(const Data& alert) {
  auto answer = [&](const char* outcome, DWORD type) {
    logType("getAlertType", alert, outcome);
    return type;
  };
  ByteReader bytes(alert);
  if (bytes.size() < 6) return answer(", not enough data", 0);
  if (bytes.byte(0) != 0xA5) return answer(", Data does not begin with 0xA5", 0);
  if (bytes.byte(4) < 0xF0) return answer(", Data is not an alert", 0);
  switch (bytes.byte(5)) {
    case 0x01:
    case 0x80:
      return answer(", ALERTS_PRINTER_INKJET", ALERTS_PRINTER_INKJET);
    case 0x03:
      return getExtensionAlertType(alert);
    case 0x73:
      return getExtendedAlertType(alert);
    case 0xE1:
      return getPanelAlertType(alert);
    default:
      return answer(", unknown alert type", 0);
  }
}

DWORD PrinterAlertTask::getMask() const {
  DWORD mask = 0;
  clients_.forEach([&](const Client& client) { mask |= client.mask; });
  return mask;
}

template <std::invocable Step>
void PrinterAlertTask::withdraw(Step step) {
  Connection held;  // given back after the lock
  CriticalSectionLock lock(lock_);
  step();
  if (!clients_.isEmpty()) return;
  if (std::exchange(isListening_, false)) detachFrom(printer_);
  held = std::move(held_);
  printer_.setAlertsRegistered(false);
}

int PrinterAlertTask::registerClient(const Client& client) {
  if (client.mask == 0) {
    log(category::kServer, kLogDetail, "Alert mask cannot be 0.");
    return ERROR_INVALID_PARAMETER;
  }
  CriticalSectionLock lock(registrationLock_);
  const DWORD oldMask = getMask(), newMask = oldMask | client.mask;
  const std::shared_ptr<Client> earlier = clients_.find(client.clientId);
  clients_.put(client);  // first, since alerts may follow the command at once
  listen();
  const bool isNeeded = registrationNeeded_.exchange(false);
  if (!isNeeded && newMask == oldMask) {
    log(category::kServer, kLogDetail, "Server is already registered with printer for desired alerts");
    return ERROR_SUCCESS;
  }
  Connection bidi(printer_, connection::kBidi);
  if (askFor(isNeeded ? 0 : oldMask, newMask)) {
    keep(client.clientId, bidi);
    return ERROR_SUCCESS;
  }
  if (isNeeded) registrationNeeded_ = true;
  withdraw([&] {
    if (!clients_.find(client.clientId)) return;  // the printer was closed meanwhile
    if (earlier)
      clients_.put(*earlier);
    else
      clients_.remove(client.clientId);
  });
  return ERROR_INVALID_FUNCTION;
}

bool PrinterAlertTask::askFor(DWORD oldMask, DWORD newMask) {
  bool isTaken = false;
  for (const AlertRegistration& registration : kAlertRegistrations) {
    RegisterForAlertsCommand command(registration);
    if (!command.bidiRequired(oldMask, newMask)) continue;
    command.setMask(newMask);
    log(category::kServer, kLogDetail, [this] {
      return StringBuilder("PrinterAlertTask::registerClient() handle=")
             << printer_.getHandle() << " sending NPA to register for alerts";
    });
    Data reply;
    if (printer_.exchangeNpa(command.data(), reply) == ERROR_SUCCESS) isTaken = true;
  }
  return isTaken;
}

int PrinterAlertTask::unregisterClient(LONG clientId) {
  CriticalSectionLock lock(registrationLock_);
  DWORD allMask = getMask(), otherMask = 0;
  clients_.forEach([&](const Client& client) {
    if (client.clientId != clientId) otherMask |= client.mask;
  });
  for (const AlertRegistration& registration : kAlertRegistrations) {
    RegisterForAlertsCommand command(registration);
    if (!command.bidiRequired(allMask, otherMask)) continue;
    command.setMask(otherMask);
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("PrinterAlertTask : sending NPA ") << command.data(); });
    Data reply;
    if (int code = printer_.exchangeNpa(command.data(), reply))
      log(category::kServer, kLogDetail, [&] {
        return StringBuilder("PrinterAlertTask::unregisterClient() - exchangeNpa() failed, rc=") << code;
      });
  }
  bool isKnown = false;
  withdraw([&] { isKnown = clients_.remove(clientId); });
  if (isKnown) return ERROR_SUCCESS;
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("PrinterAlertTask : client ") << clientId << " not found"; });
  return ERROR_INVALID_FUNCTION;
}

void PrinterAlertTask::listen() {
  CriticalSectionLock lock(lock_);
  if (!std::exchange(isListening_, true)) attachTo(printer_);
}

void PrinterAlertTask::keep(LONG clientId, Connection& bidi) {
  CriticalSectionLock lock(lock_);
  if (!clients_.find(clientId) || held_) return;  // closed meanwhile, or not the first
  held_ = std::move(bidi);
  printer_.setAlertsRegistered(true);
}

void PrinterAlertTask::forgetClients() {
  withdraw([this] { clients_.clear(); });
  registrationNeeded_ = true;
}

void PrinterAlertTask::update(Data& block) {
  if (NpaCommand(block).isAlert()) dispatchAlert(block);
}

void PrinterAlertTask::dispatchAlert(const Data& alert) {
  const DWORD type = getAlertType(alert);
  clients_.forEach([&](const Client& client) {
    if (!(client.mask & type) || !client.callback) return;
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("PrinterAlertTask sending: ") << alert << " to clientId=" << client.clientId;
    });
    client.callback(printer_.getHandle(), alert.data(), static_cast<DWORD>(alert.size()), client.clientId);
  });
}

}  // namespace kiv
