#include "bce/BceFixture.h"

namespace kiv::bce {
namespace {

class Ports : public BceFixture {
protected:
  Ports() {
    begin();
    shown = {};
  }
  ~Ports() override { end(); }

  LONG find(DWORD wanted, const char* function = "BceEnumSpecificPort") {
    PortCallback* show = [](const PortRecord* port) { shown = *port; };
    return call(function, 0, wanted, portName_.c_str(), show);
  }
  static inline PortRecord shown;
};

TEST_F(Ports, AreFoundByTheirNameAndType) {
  const struct {
    const char* transport;
    const char* name;
    DWORD wanted;
    LONG answer;
  } cases[] = {
      {"USB1", "USB001", 0x800, 0x400}, {"usb1", "USB001", 0x400, 0x400}, {"USB1", "USB001", 0x200, 0},
      {"USB1", "USB001", 0x210, 0x400}, {"", "USB001", 0x400, 0x400},     {"VUD3", "Vorn", 0x200, 0x200},
      {"ZEZ1", "Vorn", 0xFFF, 0x200},   {"ZEZ1", "Vorn", 0x400, 0},       {"PAR1", "LPT1:", 0x200, 0x800},
      {"PAR1", "lpt1:", 0x800, 0},      {"PAR1", "lpt1:", 0xFFF, 0x800},  {"IPv4", "10.0.0.1", 2, 2},
      {"IPv4", "10.0.0.1", 0x200, 0}};
  for (const auto& [transport, name, wanted, answer] : cases) {
    SCOPED_TRACE(std::string(transport) + " " + name + " " + std::to_string(wanted));
    transport_ = transport;
    portName_ = name;
    shown = {};
    EXPECT_EQ(find(wanted), answer);
    EXPECT_STREQ(shown.name, answer ? name : "");
    EXPECT_EQ(shown.portType, static_cast<DWORD>(answer));
  }
}

TEST_F(Ports, ShowWhatIsThere) {
  transport_ = "VUD3";
  EXPECT_EQ(find(kAnyPort, "BceEnumByUNCLM"), 0x200);
  EXPECT_EQ(std::string(reinterpret_cast<char*>(shown.macAddress), 6),
            std::string("\0\0\x1A\x2B\x3C\x4D", 6));
  EXPECT_EQ(shown.isNetwork, 1);
  EXPECT_EQ(shown.kind, 8);
  EXPECT_EQ(shown.device, kPrinter);
  device_ = "BpdPrinter";
  EXPECT_EQ(find(kAnyPort), 0x200);
  EXPECT_EQ(shown.kind, 3);
}

TEST_F(Ports, AreNotThereWhenAnythingFails) {
  transport_ = "VUD3";
  for (const char* name : {"EnumSpecificPrinter", "GetByteArrayPrinter"}) {
    codes_ = {{name, 1168}};
    EXPECT_EQ(find(kAnyPort), 0) << name;
  }
  EXPECT_STREQ(shown.name, "");
}

/// What the callback does is the program's affair.
TEST_F(Ports, AreShownToProgramsThatUnregister) {
  static OldProgram* program;
  program = &*program_;
  PortCallback* leave = [](const PortRecord*) {
    program->call("BceUnregisterApp", 0);
    program->call<WORD>("BceRegisterApp", 0);
  };
  EXPECT_EQ(call("BceEnumSpecificPort", 0, kAnyPort, "USB001", leave), 0x400);
}

}  // namespace
}  // namespace kiv::bce
