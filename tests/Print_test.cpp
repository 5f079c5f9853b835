// Documents go from the spooler to the device, and nothing of them is lost or comes twice.

#include "tests/PrintStory.h"

namespace kiv {
namespace {

const std::string kLetter = "\x1B@Hello\f\x1B*\x82" + std::string(4, '\0') + "\xAC";

TEST_F(PrintStory, ADocumentReachesTheDevice) {
  plugIn();
  std::string said = spool("print Office " + write("letter.prn", kLetter) + " --wait");
  EXPECT_EQ(getDocument(1), kLetter) << said << spool("jobs") << device_->output();
}

}  // namespace
}  // namespace kiv
