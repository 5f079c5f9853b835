/*
 * Decides for each device family whether a device is served, from what Usb1VidPidAuthorization
 * finds out about its ids. Bpd printers can further be let through unfiltered or held to the brand
 * in their device ID. Cpd printers and panels are served for whatever reason is found, and
 * scanners need a listed pair, if there are pairs at all.
 */
#include "transports/usb/search/Usb1FamilyAuthorizations.h"

#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "transports/usb/search/UsbPrinter.h"

namespace kiv {
namespace {

std::string callText(const char* operation, const UsbDevice& device) {
  return (StringBuilder(operation) << "(vid=" << device.getVid() << ", pid=" << device.getPid() << "): ")
      .str();
}

// A switch that is not created by being read.
bool isSwitched(const char* name, bool on) {
  // A missing setting makes this false for either value of `on`, so isSwitched(name, false) means
  // "present and 0", not "absent".
  DWORD value;
  return LocalizedSettings().getLong("Filters\\", name, value, kProductKey) && (value != 0) == on;
}

}  // namespace

bool Usb1BpdPrinterAuthorization::doAuthorize(const UsbDevice& device) {
  TraceScope trace(category::kUsb1TransportDiscovery,
                   [&] { return callText("Usb1BpdPrinterAuthorization::authorize", device); });
  if (isSwitched("Filtering", false)) return true;
  const Reason reason = findReason(device);
  if (reason != kRefused) trace.log([&] { return StringBuilder(textOf(reason)) << "."; });
  // Only a match by pair is held to the brand. Usb1PrinterDiscoverer asks first before it has read
  // the device ID, when this step is skipped, and asks again for a Bpd printer once it has.
  if (reason == kPair && !device.getDeviceId().empty() && isSwitched("Oem", true)) {
    if (Localize::getInstance().supportsVendor(UsbPrinter::getDeviceIdText(device.getDeviceId())))
      return true;
    trace.log("Vesk doesn't support this Vendor");
    return false;
  }
  return trace.result(reason != kRefused);
}

bool Usb1CpdPrinterAuthorization::doAuthorize(const UsbDevice& device) {
  TraceScope trace(category::kUsb1TransportDiscovery,
                   [&] { return callText("Usb1CpdPrinterAuthorization::authorize", device); });
  const Reason reason = findReason(device);
  if (reason != kRefused) trace.log([&] { return StringBuilder(textOf(reason)) << "."; });
  return trace.result(reason != kRefused);
}

bool Usb1CpdHidAuthorization::doAuthorize(const UsbDevice& device) {
  const Reason reason = findReason(device);
  log(category::kUsb1TransportDiscovery, kLogDetail, [&] {
    return StringBuilder(callText("Usb1CpdHidAuthorization::authorize", device))
           << textOf(reason) << (reason != kRefused ? ", rc=true." : "rc=false.");
  });
  return reason != kRefused;
}

bool Usb1ScanAuthorization::doAuthorize(const UsbDevice& device) {
  auto call = [&] { return callText("Usb1ScanAuthorization::doAuthorize: ", device); };
  TraceScope trace(category::kUsb1TransportDiscovery, call);
  // Without pairs every scanner is accepted; once there are pairs, a match by vendor alone does
  // not count.
  const bool accepted = !hasPairs() || hasPair(device);
  log(category::kUsb1TransportDiscovery, kLogDetail,
      [&] { return StringBuilder(call()) << (hasPairs() ? "rc=" : "no vid/pid pairs rc=") << accepted; });
  return accepted;
}

}  // namespace kiv
