/*
 * Starts the GUI library, picks a network transport, searches for printers and shows them, then
 * pumps messages until the GUI closes. The GUI asks for work through a plain callback that finds
 * the one living object through a global pointer, so a request may run inside nearly any call into
 * the GUI. The steps before the GUI appears end the program with their error code. Once it has
 * closed, further calls to it do nothing, and what is left of the run goes on without it, down to
 * writing the new ports.
 */
#include "tools/VR__cfg/ConfigUtility.h"

#include <optional>

#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tools/VR__cfg/RemoteSubnets.h"
#include "tools/common/InstallToPort.h"
#include "ui/network/typedAddress.h"

namespace kiv {
namespace {

constexpr LONG kDone = 1;

ConfigUtility* instance = nullptr;  // for the handler, which brings nothing of ours along

/// Hands the code through.
int logFailure(const char* text, int code) {
  log(category::kCfgUtil, kLogError, [&] { return StringBuilder(text) << code; });
  return code;
}

bool isValidIpAddress(DWORD address) {
  return address != 0 && address != 0xFFFFFFFF;
}

GuiAddressAnswer toAnswer(DWORD code) {
  constexpr DWORD kInvalidAddress = 487;
  switch (code) {
    case ERROR_SUCCESS:
    case ERROR_HOST_UNREACHABLE:  // it may well have taken an address at which this computer cannot reach it
      return kAddressSet;
    case kInvalidAddress:
    case ERROR_ADDRESS_ALREADY_ASSOCIATED:
    case ERROR_INCORRECT_ADDRESS:
      return kAddressRefused;
    case ERROR_BUSY:
      return kAddressBusy;
    default:
      return kAddressFailed;
  }
}

}  // namespace

ConfigUtility::ConfigUtility(const CommandLine& commandLine)
    : isInstalling_(commandLine.has("/install")), portsFile_(commandLine.getArgument("/n")) {
  instance = this;
}

// The library goes first, while the handler can still find this object, in case it sends a message
// as it is freed.
ConfigUtility::~ConfigUtility() {
  gui_.unload();
  instance = nullptr;
}

int ConfigUtility::run() {
  const std::string localId = Localize::getInstance().getLocalId();
  if (int code = gui_.load(localId + "cu.dll")) return logFailure("Unable to load gui dll, rc=", code);
  if (int code = LocalizedSettings().getNetworkTransport(transport_))
    return logFailure("No network transport is installed, rc=", code);

  // The search begins with the transport, and takes seconds in which people would see nothing.
  gui_.init(isInstalling_, onGuiMessage);
  gui_.updateStatus(true);
  client_.addTransport((localId + transport_ + ".dll").c_str());
  if (int code = printers_.enumerate(transport_)) return logFailure("enumPrinters failed, rc=", code);
  // Has to come before the GUI gets the list: it may ask for a new search at once, and a port
  // found then counts as new.
  printers_.keepAsInitial();
  // Unlike the failures above, this one is only logged: the exit code stays 0 unless a message of
  // the GUI has already set it.
  if (int code = readDiscoveryDefaults()) {
    logFailure("getDiscoveryDefaults() rc=", code);
    return exitCode_;
  }
  gui_.refresh(printers_.getRecords(), discoveryDefaults_);
  gui_.updateStatus(false);

  serveMessages();
  if (!portsFile_.empty()) writeNewPorts();
  return exitCode_;
}

// Starts with 1024 bytes and tries again with the size that is asked for, say 3000. An answer that
// asks for no more than it was given ends the loop with its code, so it cannot go round for ever
// on the same size.
int ConfigUtility::readDiscoveryDefaults() {
  for (LONG size = 1024;;) {
    std::string buffer(size, '\0');
    LONG needed = 0;
    const int code = client_.getDiscoveryDefaults(transport_.c_str(), buffer.data(), size, &needed);
    if (code == ERROR_SUCCESS) discoveryDefaults_ = buffer.c_str();
    if (code != ERROR_INSUFFICIENT_BUFFER || needed <= size) return code;
    size = needed;
  }
}

// The GUI may close without any message coming after it.
void ConfigUtility::serveMessages() {
  // In milliseconds: the longest that a close goes unnoticed when no message wakes the thread.
  constexpr DWORD kLongestRest = 50;
  while (!isClosed_)
    if (!gui_.serveMessage()) MsgWaitForMultipleObjects(0, nullptr, FALSE, kLongestRest, QS_ALLINPUT);
}

// As with the choice, the exit code tells the installer what is lost; the choice counts more.
void ConfigUtility::writeNewPorts() {
  int number = 0;
  for (const std::string& port : printers_.getNewPorts()) {
    // The number advances before the write, so a failure leaves a gap: when Port0 fails, the next
    // port is still Port1.
    const std::string key = "Port" + std::to_string(number++);
    if (WritePrivateProfileStringA("PORTS", key.c_str(), port.c_str(), portsFile_.c_str())) continue;
    const int code = logFailure("Unable to write a new port, rc=", GetLastError());
    if (exitCode_ == ERROR_SUCCESS) exitCode_ = code;
  }
}

LONG CALLBACK ConfigUtility::onGuiMessage(LONG iParam1, void* lpParam, LONG iParam2) {
  // Set beforehand for the case that the work throws: a failed address must not look like one that
  // was set.
  LONG result = iParam1 == kGuiSetAddress ? kAddressFailed : kDone;
  if (int code = guard([&] { result = instance->answer(iParam1, lpParam, iParam2); }))
    logFailure("onGuiMessage() exception error=", code);
  return result;
}

LONG ConfigUtility::answer(LONG iParam1, void* lpParam, LONG iParam2) {
  switch (iParam1) {
    case kGuiSetAddress:
      return setAddress(*static_cast<const GuiPrinterRecord*>(lpParam));
    case kGuiRefresh:
      refresh();
      break;
    case kGuiClose:
      close();
      break;
    case kGuiSetSubnets:
      setRemoteSubnets(static_cast<const GuiSubnet*>(lpParam), iParam2);
      break;
    case kGuiInstallToPort:
      installToPort(static_cast<const char*>(lpParam));
      break;
    default:
      log(category::kCfgUtil, kLogError, [&] {
        return StringBuilder("Unexpected message from gui, iParam1=")
               << iParam1 << ", lpParam=" << lpParam << ", iParam2=" << iParam2;
      });
  }
  return kDone;
}

// The record is a copy: the GUI's may lie in an array that a refresh in between lets go.
GuiAddressAnswer ConfigUtility::setAddress(GuiPrinterRecord record) {
  const std::optional<DWORD> address = parseTypedAddress(getField(record.ipAddress));
  if (!address || !isValidIpAddress(*address)) return kAddressRefused;
  gui_.updateStatus(true);
  const int code = client_.setLongPrinter(record.handle, property::kIpAddress, static_cast<LONG>(*address));
  gui_.updateStatus(false);
  return toAnswer(code);
}

void ConfigUtility::refresh() {
  gui_.updateStatus(true);
  printers_.enumerate(transport_);
  gui_.updateStatus(false);
  // The records are fetched only here, since a message served by either status change may have run
  // another search.
  gui_.refresh(printers_.getRecords(), discoveryDefaults_);
}

// The new text is kept only when the client has accepted it, so that a later refresh goes on
// showing the subnets that are in force.
void ConfigUtility::setRemoteSubnets(const GuiSubnet* subnets, LONG count) {
  const std::string defaults = makeDiscoveryDefaults(subnets, count);
  if (int code = client_.setDiscoveryDefaults(transport_.c_str(), defaults.c_str()))
    log(category::kCfgUtil, kLogError,
        [&] { return StringBuilder("setDiscoveryDefaults(") << discoveryDefaults_ << ") error=" << code; });
  else
    discoveryDefaults_ = defaults;
}

// Only the exit code can tell the installer that the choice was lost.
void ConfigUtility::installToPort(const std::string& shownName) {
  // Overwrites the code of an earlier choice, also with 0. The GUI is closed even when the write
  // fails.
  exitCode_ = guard([&] { recordInstallToPort(printers_.getWholePortName(shownName)); });
  if (exitCode_) logFailure("Unable to write InstallToPort, rc=", exitCode_);
  close();
}

void ConfigUtility::close() {
  gui_.terminate();
  isClosed_ = true;
}

}  // namespace kiv
