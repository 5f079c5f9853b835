#include "host/FailureLine.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(FailureLine, NamesWhatTheCallWasAbout) {
  const DWORD handle = 8193;
  const char *text = "USB1", *none = nullptr;
  const std::pair<std::string, const char*> lines[] = {
      {getFailureLine<api::KivClosePrinter>(8, 7, handle), "CoKiv::closePrinter() handle=8193 exception=8"},
      {getFailureLine<api::KivOpenPrinter>(8, 7, handle), "CoKiv::openPrinter() exception=8"},
      {getFailureLine<api::KivCancelJobScanner>(8, 7, handle),
       "CoKiv::cancelJobScanner:  handle=8193 exception=8"},
      {getFailureLine<api::KivSetClientInfo>(8, 7, text, text),
       "CoKiv::setClientInfo:  key=USB1 exception=8"},
      {getFailureLine<api::KivDiscovery>(8, 7, text, text), "CoKiv::discovery() exception=8"},
      {getFailureLine<api::KivValidatePortName>(8, 7, none),
       "CoKiv::validatePortName() portName= exception=8"},
  };
  for (const auto& [line, expected] : lines) EXPECT_EQ(line, expected);
}

}  // namespace
}  // namespace kiv
