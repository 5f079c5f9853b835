#pragma once
#include <gtest/gtest.h>

#include "framework/base/Guarded.h"
#include "framework/base/StringBuilder.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"
#include "tests/kit/Library.h"

namespace kiv {

/// The product is installed with one transport, that for USB unless another one is named, and this process has
/// loaded the system library. It is the client 7:
///
///   EXPECT_EQ(call<api::KivOpenPrinter>(7, 8193), 0);
class KivFixture : public testing::Test {
protected:
  using Lines = std::vector<std::string>;
  inline static const std::string kRoot = "Software\\VornInkJet\\Kiv\\";

  explicit KivFixture(const Lines& supported = {"USB1CpdPrinter", "USB1CpdScanner", "USB1CpdHid"},
                      const char* kind = "Local", const char* transport = "USB1",
                      const std::string& module = "VR__usb1.dll") {
    for (const std::string& needed : {std::string("VR__dude.dll"), module})
      platform::Computer::own().install(needed, needed);
    set(std::string("Transports\\") + kind, transport, module);
    for (const std::string& device : supported) set("Runtime\\SupportedDevices", device, DWORD{1});
    set("Settings", "CpdPrinterMwo", DWORD{0});
  }
  ~KivFixture() override { RegistryKey::recurseDeleteKey("Software\\VornInkJet"); }

  /// A value of the product's own.
  template <class Value>
  static void set(const std::string& key, const std::string& name, const Value& value) {
    RegistryKey(kRoot + "Local\\vr__\\" + key, true).setValue(name, value);
  }
  /// What the system remembers of a device.
  static std::string record(const std::string& store, DWORD handle) {
    std::string text;
    RegistryKey(kRoot + "Shared\\" + store, true).getValue(std::to_string(handle), text);
    return text;
  }
  static std::string log() { return platform::Computer::own().read("C:\\vr__.log"); }

  /// The system library, between its load and its unload.
  class Library : public SystemLibrary {
  public:
    Library() { EXPECT_EQ(call<api::KivInitialize>(), 0); }
    ~Library() { EXPECT_EQ(call<api::KivUninitialize>(), 0); }
    Library(const Library&) = delete;

    /// A whole document, as one job; answers the first code that is not 0.
    int print(DWORD printer, const std::string& document) {
      LONG written = 0, size = static_cast<LONG>(document.size());
      if (int code = call<api::KivStartJobPrinter>(7, printer, 12, "queue", "host", "document", "user"))
        return code;
      if (int code = call<api::KivWritePrinter>(7, printer, reinterpret_cast<const BYTE*>(document.data()),
                                                size, &written))
        return code;
      EXPECT_EQ(written, size);
      return call<api::KivEndJobPrinter>(7, printer);
    }
  };
};

/// Bytes as the tests write them: "A5 00 0C 'ReadBreak'".
inline std::string parse(std::string_view text) {
  std::string bytes;
  for (size_t at = 0; at < text.size();) {
    if (text[at] == ' ') {
      ++at;
    } else if (text[at] == '\'') {
      size_t end = text.find('\'', at + 1);
      bytes += text.substr(at + 1, end - at - 1);
      at = end + 1;
    } else {
      bytes += static_cast<char>(std::stoi(std::string(text.substr(at, 2)), nullptr, 16));
      at += 2;
    }
  }
  return bytes;
}

}  // namespace kiv
