#include "core/device/BidiTask.h"

#include "core/printing/DcSummaryTask.h"
#include "core/printing/EndPrintJobTask.h"
#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

class BidiTaskTest : public CoreFixture {
protected:
  BidiTaskTest() : handle_(addDevice()) {
    EXPECT_EQ(open(7, handle_), 0);
    device_ = printer(handle_)->getDevice();
  }
  ~BidiTaskTest() override { close(7, handle_); }

  int exchange(const std::string& packet) {
    Data request(parseBytes(packet));
    return BidiTask(*device_, *Connection(*device_, connection::kBidi), request, reply_).doExecute();
  }
  std::string reply() { return showBytes(reply_.data(), reply_.size()); }

  const DWORD handle_;
  Printer* device_;
  Data reply_;
};

TEST_F(BidiTaskTest, TakesTheBlockThatAnswers) {
  sim_.answer("a5 00 06 50 05 00 00 00 00",
              {"a5 00 05 50 f0 03 01 00", "a5 00 06 50 05 00 00 00 07", "a5 00 06 50 05 00 00 00 08"});
  EXPECT_EQ(exchange("a5 00 06 50 05 00 00 00 00"), 0);
  EXPECT_EQ(reply(), "a5 00 06 50 05 00 00 00 07");
}

TEST_F(BidiTaskTest, TellsWhatWentWrong) {
  const std::string packet = "a5 00 03 50 01 00";
  sim_.answer(packet, {"a5 00 03 d0 01 00"});
  sim_.answer(packet, {"a5 00 03 50 02 00"});
  EXPECT_EQ(exchange(packet), 22);
  EXPECT_EQ(reply(), "a5 00 03 d0 01 00");
  EXPECT_EQ(exchange(packet), 0);
  EXPECT_EQ(reply(), "");
  sim_.onCall([](StandInCall& call) { call.status = ERROR_TIMEOUT; });
  EXPECT_EQ(exchange(packet), 1460);
  sim_.setResults(visitor::kNpaData, {31});
  EXPECT_EQ(exchange(packet), 31);
  sim_.onCall([](StandInCall& call) {
    if (std::string_view(call.what) == visitor::kNpaData) throw Win32Exception("", 0);
  });
  EXPECT_EQ(exchange(packet), 1359);
}

TEST_F(BidiTaskTest, LeavesAPrinterAloneThatTakesNoCommands) {
  device_->storeBidiAllowed(false);
  EXPECT_EQ(exchange("a5 00 03 50 01 00"), 1);
  EXPECT_EQ(EndPrintJobTask(*device_, *Connection(*device_, connection::kBidi)).doExecute(), 0);
  EXPECT_EQ(sim_.heard(handle_), Lines());
}

TEST_F(BidiTaskTest, LearnsTheLimitsOfAPrinter) {
  auto ask = [this] {
    Data request;
    return DcSummaryTask(*device_, *Connection(*device_, connection::kBidi), request, reply_).doExecute();
  };
  const std::string start = "startNpaModeVisitor a5 00 10 80 4e 50 41 20 4d 4f 44 45 20 45 4e 41 42 4c 45";
  const std::string question = "a5 00 03 50 01 00";
  sim_.answer(question, {question + " 01 02 03 20 * 00 10 00"});
  sim_.answer(question, {question});
  EXPECT_EQ(ask(), 0);
  EXPECT_EQ(sim_.heard(handle_),
            Lines({start, "npaDataVisitor " + question,
                   "setMaxPacketSizeVisitor <MaxWritePacketSize>4096</MaxWritePacketSize>"}));
  std::string properties = device_->getProperties();
  DWORD size;
  EXPECT_EQ(getLongProperty(properties, property::kMaxWritePacketSize, size), 0);
  EXPECT_EQ(size, 4096u);
  EXPECT_NE(properties.find("<NpaRevisionLevel>010203</NpaRevisionLevel>"), std::string::npos);

  EXPECT_EQ(ask(), 0);
  EXPECT_EQ(sim_.heard(handle_), Lines({start, "npaDataVisitor " + question}));
  EXPECT_EQ(getLongProperty(device_->getProperties(), property::kMaxWritePacketSize, size), 0);
  EXPECT_EQ(size, 0u);
}

}  // namespace
}  // namespace kiv
