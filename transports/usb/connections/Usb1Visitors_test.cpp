#include "transports/usb/connections/Usb1Visitors.h"

#include <gtest/gtest.h>

#include "transports/usb/connections/Usb1PrintProtocol.h"

namespace kiv {
namespace {

using namespace std::string_literals;

/// Whether the next long write is thrown away; there is nothing below that could take it.
bool isFlushing(Usb1PrintProtocol& protocol) {
  Data page(10000, 'A');
  protocol.doWrite(page);
  return page.getStatus() == ERROR_SUCCESS;
}

TEST(Usb1SettingsPrintProtocolVisitor, SetsWhatItsTextSays) {
  const struct {
    std::string text;
    bool isTrapping, isFlushing;
  } kCases[] = {
      {"", true, false},
      {"<readLoopbackRspTrap>FALSE</readLoopbackRspTrap>", false, false},
      {"<readLoopbackRspTrap>no</readLoopbackRspTrap><flushPrintData>True</flushPrintData>", true, true},
      {"<flushPrintData>1</flushPrintData>\0<readLoopbackRspTrap>false</readLoopbackRspTrap>"s, true, false},
  };
  for (const auto& test : kCases) {
    Usb1PrintProtocol protocol(4096);
    protocol.setReadLoopbackRspTrap(!test.isTrapping);
    Usb1SettingsPrintProtocolVisitor visitor;
    Data data(test.text);
    visitor.setData(&data);
    protocol.accept(visitor);
    EXPECT_EQ(protocol.getReadLoopbackRspTrap(), test.isTrapping) << test.text;
    EXPECT_EQ(isFlushing(protocol), test.isFlushing) << test.text;
  }
}

TEST(Usb1FlushPrintBufferVisitor, BringsItsOwnText) {
  Usb1PrintProtocol protocol(4096);
  protocol.accept(*Usb1FlushPrintBufferVisitor().clone());
  EXPECT_TRUE(isFlushing(protocol));
  EXPECT_FALSE(isFlushing(protocol));
}

}  // namespace
}  // namespace kiv
