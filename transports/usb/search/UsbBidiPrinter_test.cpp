#include <gmock/gmock.h>

#include "framework/base/StringBuilder.h"
#include "transports/usb/PlayedPrinter.h"
#include "transports/usb/UsbFixture.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"
#include "transports/usb/connections/Usb1ConnectionKinds.h"
#include "transports/usb/connections/Usb1ConnectionManager.h"
#include "transports/usb/connections/Usb1VisitorManager.h"
#include "transports/usb/connections/Usb1Visitors.h"
#include "transports/usb/search/UsbBidiPrinter.h"

namespace kiv {
namespace {

using namespace std::string_literals;

const std::string kRequest = "\xA5\x00\x07\x50\xE0\x81\x00\x02\x00\x16"s;

class UsbBidiPrinterTest : public UsbFixture {
protected:
  UsbBidiPrinterTest() {
    platform::Computer::own().setClockSpeed(10);
    set("Usb1\\Settings", "Usb1DevelopmentCpdSerialNumber", std::string());
    Usb1VisitorManager::getInstance().addVisitor(npaData_);
    Usb1VisitorManager::getInstance().addVisitor(write_);
  }
  ~UsbBidiPrinterTest() override {
    Usb1ConnectionManager::destroy();
    factory_.reset();
    Usb1ConnectionFactoryManager::destroyInstance();
    Usb1VisitorManager::destroyInstance();
  }

  /// What a search learns from an answer: a length and a text behind the command.
  std::string ask(const std::string& answer) {
    const std::string reply = "\x50"s + kRequest.substr(4) + answer;
    printer_.answer(kRequest, "\xA5\0"s + static_cast<char>(reply.size()) + reply);
    const Texts found = search("<Device>CpdPrinter</Device>");
    return found.empty() ? "" : UsbDevice(found[0]).getSerialNumber();
  }

  const Usb1NpaPrintVisitor npaData_;
  const Usb1NonBlockingWriteVisitor write_;
  std::unique_ptr<Usb1StackFactory> factory_ = std::make_unique<Usb1StackFactory>(kPrinterBidi);
  PlayedPrinter printer_;
};

TEST_F(UsbBidiPrinterTest, ReadsTheSerialNumberOutOfTheAnswer) {
  const std::pair<std::string, std::string> answers[] = {
      {"\6AB12  ", "AB12"},   {"\6AB12\0\0"s, "AB12"}, {"\4A\0B1"s, "A"}, {"\3A B", "A B"}, {"\1 ", " "},
      {"\4AB12more", "AB12"}, {"\1\0"s, ""},           {"\0"s, ""},       {"\5AB12", ""},   {"", ""}};
  for (auto& [answer, number] : answers)
    EXPECT_EQ(ask(answer), number) << toHexString(answer.data(), answer.size());
}

// Nothing else tells who has come to the port of a printer that was there before.
TEST_F(UsbBidiPrinterTest, AsksOnlyAUnitThatIsNotTheStoredOne) {
  auto store = [](const std::string& number) {
    PersistenceStore::getInstance().setEntry("PrinterStore", 8193,
                                             "<SerialNumber>" + number + "</SerialNumber>");
  };
  store("AB12");
  EXPECT_EQ(ask("\4ZZ99"), "AB12");
  store("CD34");
  {
    const UsbBidiPrinter::Unasked nobodyReads;
    EXPECT_EQ(ask("\4ZZ99"), "AB12") << "as Windows says";
  }
  EXPECT_TRUE(printer_.waitForWrites(0).empty());
  EXPECT_EQ(ask("\4ZZ99"), "ZZ99");
}

// Whoever searches waits for the answer, and a silent printer would cost each of them seconds.
TEST_F(UsbBidiPrinterTest, LeavesASilentPrinterAloneForAMinute) {
  platform::Computer& computer = platform::Computer::own();
  auto countQuestions = [&] {
    search("<Device>CpdPrinter</Device>");
    return std::ranges::count(printer_.waitForWrites(0), kRequest, &PlayedPrinter::Write::bytes);
  };
  // However busy the machine is, the minute is not over by itself.
  auto countSoon = [&] {
    computer.setClockSpeed(0.1);
    const auto count = countQuestions();
    computer.setClockSpeed(10);
    return count;
  };
  EXPECT_EQ(countQuestions(), 1);
  EXPECT_EQ(countSoon(), 1);
  printer_.device.plug(platform::kAllInOne);
  EXPECT_EQ(countQuestions(), 2) << "plugged in anew, though no search has missed it";
  EXPECT_EQ(countSoon(), 2);
  computer.jumpClock(std::chrono::minutes(1));
  EXPECT_EQ(countQuestions(), 3);

  printer_.device.plug(platform::kAllInOne);
  for (int question = 4; question < 6; ++question) {
    EXPECT_EQ(ask("\0"s), "") << "an answer, too";
    EXPECT_EQ(std::ranges::count(printer_.waitForWrites(0), kRequest, &PlayedPrinter::Write::bytes),
              question);
  }
}

}  // namespace
}  // namespace kiv
