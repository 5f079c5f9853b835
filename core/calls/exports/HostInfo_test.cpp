// What the library says of the computer, and what it writes in the log.

#include <fstream>
#include <sstream>

#include "core/standin/SystemFixture.h"
#include "framework/base/StringBuilder.h"
#include "platform/computer/TestProgram.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

using namespace api;
using platform::Computer;

// The buffer and the length start with values that no call would give, so the line shows what the
// call left alone.
std::string get(const SystemLibrary& library, const char* key, LONG size) {
  char buffer[261] = "untouched";
  LONG length = -1;
  LONG code = library.call<KivGetHostInfo>(7, key, buffer, size, &length);
  return (StringBuilder() << code << " " << length << " " << buffer << "\n").str();
}

// Runs as a program of its own, because the test gives it a computer name at its start. The order
// of its output lines is what the test compares.
TEST_PROGRAM(asks) {
  SystemLibrary library;
  library.call<KivInitialize>();
  // "WORKSTATION01" needs 14 bytes with its terminator, so 10 fail and leave the buffer alone,
  // while 261 are enough.
  for (LONG size : {10, 261}) fputs(get(library, property::kPcName, size).c_str(), stdout);
  for (const char* key : {property::kPinNumber, property::kCodePage, property::kPcName, property::kPortname})
    fputs(get(library, key, 261).c_str(), stdout);
  library.call<KivUninitialize>();
  return 0;
}

class HostInfoTest : public SystemFixture {
protected:
  static std::string getStored() {
    std::string text;
    RegistryKey(kRoot + "Shared\\Settings", true).getValue("HostInfo", text);
    return text;
  }
  static std::string getLog() {
    std::ifstream file(Computer::own().file("C:\\vr__.log"));
    return (std::stringstream() << file.rdbuf()).str();
  }
};

TEST_F(HostInfoTest, BeginsWithTheComputersOwn) {
  // The name has 15 characters, but the library reports only the first 13. The last line of the
  // output is the port's name, which is no property of the host: 1168, with length and buffer
  // untouched.
  platform::Program client = Computer::own().start("asks", "name=WORKSTATION0123");
  EXPECT_EQ(client.wait(), 0u);
  EXPECT_EQ(
      client.output(),
      "122 14 untouched\n0 14 WORKSTATION01\n0 5 0000\n0 5 1252\n0 14 WORKSTATION01\n1168 -1 untouched\n");
  EXPECT_EQ(getStored(),
            "<CodePage>1252</CodePage><PcName>WORKSTATION01</PcName><PinNumber>0000</PinNumber>");
}

TEST_F(HostInfoTest, KeepsThePinOutOfTheLog) {
  // Set before the library is loaded. Without the time in the header, the lines can be compared
  // exactly.
  RegistryKey logger(kProduct + "Logger", true);
  for (auto [name, value] :
       {std::pair("startLog", 1u), {"All", 0u}, {"Server", 2u}, {"Bidi", 0u}, {"Clocktime_In_Header", 0u}})
    logger.setValue(name, value);
  SystemLibrary library;
  EXPECT_EQ(library.call<KivInitialize>(), 0);
  // Marks where the log ends now, so that only the lines of the next call are compared.
  std::string before = getLog();
  EXPECT_EQ(library.call<KivSetClientInfo>(7, "a", "b"), 0);
  EXPECT_EQ(getLog().substr(before.size()),
            "Server                    +KivSetClientInfo() clientId=7\r\n"
            "Server                    -KivSetClientInfo() clientId=7 rc=0 key=a value=b\r\n");

  EXPECT_EQ(library.call<KivSetHostInfo>(7, property::kPinNumber, "0471", 5), 0);
  EXPECT_EQ(library.call<KivSetHostInfo>(7, property::kPcName, "A<B", 4), 87);
  // The length cuts the value: 4 of "DESKTOP" are stored as "DESK". The refused calls around it
  // change nothing in the store.
  EXPECT_EQ(library.call<KivSetHostInfo>(7, property::kPcName, "DESKTOP", 4), 0);
  EXPECT_EQ(library.call<KivSetHostInfo>(7, property::kPortname, "A", 2), 87);
  EXPECT_EQ(getStored(), "<PcName>DESK</PcName><PinNumber>0471</PinNumber>");
  EXPECT_NE(getLog().find("value=****"), std::string::npos);
  // The word boundaries keep a longer number that happens to contain these digits from failing the
  // test.
  EXPECT_THAT(getLog(), testing::Not(testing::ContainsRegex("\\b0471\\b")));
  EXPECT_EQ(library.call<KivUninitialize>(), 0);
}

}  // namespace
}  // namespace kiv
