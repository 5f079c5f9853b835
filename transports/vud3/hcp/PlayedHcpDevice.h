#pragma once
// For the tests of searches and of new addresses.

#include "protocols/bytes/ByteWriter.h"
#include "tests/kit/ProductFixture.h"
#include "transports/ip/PlayedNetwork.h"

namespace kiv {

inline std::string toText(const Data& data) {
  return {reinterpret_cast<const char*>(data.data()), data.size()};
}

/// What a device answers to a search: its texts in an answer for "prn._host-config._udp.local".
inline std::string makeHcpAnswer(const std::vector<std::string>& texts) {
  ByteWriter data, answer;
  for (const std::string& text : texts) data.byte(static_cast<int>(text.size())).text(text);
  answer.big32(0x8400).big32(1).big32(0);
  for (const char* part : {"prn", "_host-config", "_udp", "local", ""})
    answer.byte(static_cast<int>(strlen(part))).text(part);
  answer.big16(16).big16(1).big32(120).big16(static_cast<WORD>(data.data().size())).bytes(data.data());
  return toText(answer.data());
}

/// The texts of a device with that address.
inline std::vector<std::string> describeDevice(int last, const std::string& mac = "40000058D43C") {
  auto quoted = [](const std::string& text) { return " \"" + text + "\""; };
  return {"IPADDRESS" + quoted(formatIpAddress(addressOf(last))), "IPNETMASK" + quoted("255.255.255.0"),
          "IPGATEWAY" + quoted(formatIpAddress(addressOf(1))), "MACUAA" + quoted(mac),
          "PRINTERVIDPID 1" + quoted("12AB3456")};
}

/// The product is installed for the model of the played devices.
class HcpFixture : public ProductFixture {
protected:
  HcpFixture() {
    RegistryKey runtime(kProduct + "Runtime", true), devices(kProduct + "Runtime\\SupportedDevices", true);
    runtime.setValue("DefaultModelName", std::string("Vorn_X100_Series"));
    runtime.setValue("DefaultModelId", 0x12AB3456);
    for (const char* kind : {"VUD3CpdPrinter", "VUD3CpdScanner", "VUD3CpdHid"})
      devices.setValue(kind, DWORD{1});
  }
};

}  // namespace kiv
