// From the calls of a program to a printer that may lose any datagram, and back.

#include <algorithm>
#include <map>

#include "tests/zez1/Zez1Story.h"

namespace kiv {
namespace {

TEST_F(Zez1Story, FindsPrinters) {
  Library system;
  find(system);
  auto number = [](DWORD value) { return std::to_string(value); };
  EXPECT_EQ(
      record("PrinterStore", kPrinter),
      "<Broadcast>" + number(addressOf(255)) +
          "</Broadcast><Device>CpdPrinter</Device><Handle>16385</Handle><IpAddress>" + number(addressOf(50)) +
          "</IpAddress><IpMask>4294967040</IpMask><IpPort>38184</IpPort><MacAddress>0200001A2B3C</MacAddress>"
          "<Nickname>DEMO</Nickname><Pid>13398</Pid><Portname>Vorn_X100_Series_1a2b3c</Portname><Subnet>" +
          number(addressOf(0)) + "</Subnet><Transport>ZEZ1</Transport><Vid>4779</Vid>");
  BYTE cache[32];
  LONG length = 0;
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kPrinter, cache, 32, &length), 0);
  EXPECT_EQ(toHexString(cache, length, true),
            "00 00 00 00 00 00 00 00 11 01 00 00 12 02 00 00 00 13 04 12 ab 34 56 ");
}

TEST_F(Zez1Story, PrintsAJob) {
  device_.order("job 7");
  Library system;
  find(system);
  takeHeard();
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
  EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, kPrinter, 1, onNotification), 0);
  EXPECT_EQ(system.print(kPrinter, makeDocument(1000)), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
  Lines heard = takeHeard();
  // They come when the printer likes.
  std::erase_if(heard, [](const std::string& line) { return line.starts_with("50 "); });
  EXPECT_EQ(heard, (Lines{"03 00", "20 01 A5 00 06 50 05 00 00 00 00", "20 02 " + showPart(0, 100),
                          "20 03 " + showPart(100, 200), "20 04 " + showPart(300, 300),
                          "20 05 " + showPart(600, 400), "20 06 A5 00 06 50 05 01 00 00 07",
                          "20 07 A5 00 08 50 05 02 00 00 00 00 01", "04 00"}));
  std::string told;
  for (const std::string& line : take()) told += line.substr(std::string("notification 1 ").size(), 1);
  EXPECT_EQ(told, "415683");
  EXPECT_EQ(getDocument(1), makeDocument(1000));
}

// A chunk of 300 bytes, or the word that it has arrived.
TEST_F(Zez1Story, GoesOnAfterALoss) {
  int job = 0;
  for (const char* lost : {"acknowledgement", "data"}) {
    Library system;
    find(system);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
    EXPECT_EQ(startJob(system), 0);
    device_.order(std::string("lose ") + lost + " 4");
    std::string document = makeDocument(1000);
    computer().setClockSpeed(10);
    EXPECT_EQ(write(system, document), 1460);
    EXPECT_EQ(document.size(), 700u);
    EXPECT_EQ(write(system, document), 0);
    EXPECT_EQ(document, "");
    EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kPrinter), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
    computer().setClockSpeed(1);
    EXPECT_EQ(getDocument(++job), makeDocument(1000)) << lost;
  }
}

class Zez1CableStory : public Zez1Story {
protected:
  /// With the queue in front of the printer, which tries again by itself.
  Zez1CableStory() { set("Settings", "CpdPrinterMwo", DWORD{1}); }
  /// Writes again what the queue has no place for and what the printer has not acknowledged. Answers what else goes wrong.
  static int print(Library& system, std::string document) {
    if (int code = system.call<api::KivOpenPrinter>(7, kPrinter)) return code;
    int code = startJob(system);
    while (code == ERROR_SUCCESS && !document.empty()) {
      code = write(system, document);
      if (code != ERROR_INSUFFICIENT_BUFFER && code != ERROR_TIMEOUT) continue;
      code = ERROR_SUCCESS;
      Sleep(100);
    }
    if (code == ERROR_SUCCESS) code = system.call<api::KivEndJobPrinter>(7, kPrinter);
    const int closed = system.call<api::KivClosePrinter>(7, kPrinter);
    return code ? code : closed;
  }
  /// A document of which a part is printed before something happens to the printer for a time. Every byte comes, once.
  void printDespite(const std::string& trouble, const std::string& end, DWORD milliseconds,
                    const Lines& alerts) {
    Library system;
    find(system);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kPrinter, 0x100000, onAlert), 0);
    EXPECT_EQ(startJob(system), 0);
    const std::string document = makeDocument(300'000);
    std::string rest = document;
    computer().setClockSpeed(20);
    const DWORD start = GetTickCount();
    bool isInTrouble = false, isOver = false;
    while (!rest.empty()) {
      if (!isInTrouble && rest.size() < 200'000) {
        device_.order(trouble);
        isInTrouble = true;
      }
      if (isInTrouble && !isOver && GetTickCount() - start > milliseconds) {
        device_.order(end);
        isOver = true;
      }
      const int code = write(system, rest);
      if (code != ERROR_SUCCESS) {
        ASSERT_EQ(code, ERROR_INSUFFICIENT_BUFFER);
        Sleep(100);
      }
    }
    if (!isOver) {
      Sleep(milliseconds);
      device_.order(end);
    }
    EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kPrinter), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
    EXPECT_EQ(take(), alerts);
    EXPECT_TRUE(getDocument(1) == document);
  }
};

TEST_F(Zez1CableStory, GoesOnWhenTheCableIsBack) {
  printDespite("off", "on", 40'000, {"alert of 16385: a5 00 05 40 ff 01 00 00 "});
}

TEST_F(Zez1CableStory, GoesOnWhenThereIsPaperAgain) {
  printDespite("full", "empty", 30'000, {});
}

TEST_F(Zez1Story, WaitsForAPrinterThatSomebodyElseHas) {
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
  EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kPrinter, 0x100000, onAlert), 0);
  device_.order("off");
  device_.order("owner " + computer().address(9) + ":1234");
  computer().setClockSpeed(20);
  Sleep(20'000);
  takeHeard();
  device_.order("on");
  Sleep(20'000);
  const size_t asked = std::ranges::count(takeHeard(), "03 00");
  EXPECT_GE(asked, 5u);
  EXPECT_LE(asked, 21u);
  EXPECT_EQ(take(), Lines());
  device_.order("owner 0.0.0.0:0");
  EXPECT_EQ(take(1), Lines{"alert of 16385: a5 00 05 40 ff 01 00 00 "});
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
}

TEST_F(Zez1Story, ClosesAPrinterThatIsGone) {
  {
    Library system;
    find(system);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
    device_.order("off");
    computer().setClockSpeed(10);
    Sleep(20'000);
    computer().setClockSpeed(1);
    const DWORD start = GetTickCount();
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
    EXPECT_LT(GetTickCount() - start, 5000u);
  }
  EXPECT_EQ(GetModuleHandleA("VR__zez1.dll"), nullptr);
}

// 5 of 100 datagrams are lost, 5 come twice, 5 late, in both directions.
TEST_F(Zez1CableStory, PrintsDocumentsWholeInBadWeather) {
  const bool isLong = getenv("TEST_LONG");
  const int count = isLong ? 100 : 20;
  const size_t size = isLong ? 1'000'000 : 20'000;
  Library system;
  find(system);
  device_.order("weather 5 5 5");
  computer().setClockSpeed(20);  // any faster, a busy machine makes what is late too late
  std::vector<std::string> printed;
  for (int i = 0; i < count; ++i) {
    const std::string document = makeDocument(size, i + 1);
    if (print(system, document) == 0) printed.push_back(document);
  }
  computer().setClockSpeed(1);
  std::map<std::string, int> arrived;
  for (int i = 1; i <= count; ++i) ++arrived[getDocument(i)];
  EXPECT_GE(printed.size(), count / 2u);
  for (const std::string& document : printed) EXPECT_EQ(arrived[document], 1);
}

// Whatever the network sends, a printer is what says that it is one.
TEST_F(Zez1Story, FindsPrintersAmongBadNeighbours) {
  Library system;
  find(system);
  const std::string good = record("PrinterStore", kPrinter);
  const std::string from = computer().address(66) + ":38184 ";
  for (int size : {1, 5, 6, 13, 14, 20, 49, 50, 55, 5000})
    device_.order("first " + from + "00*" + std::to_string(size));
  device_.order("first " + from + "'ZEZ1' 00 40 00*48");
  device_.order("first " + from + "'ZEZ1' 00*8 00 40 02 00 00 00 00 01 " + showAddress(66) +
                " 00*10 '</Nickname><Vid>' EE*5 00*7 00 11 01 00 00 12 02 00 00 00 13 04 12 AB 34 56");
  find(system);
  EXPECT_EQ(record("PrinterStore", kPrinter), good);
  auto number = [](DWORD value) { return std::to_string(value); };
  EXPECT_EQ(
      record("PrinterStore", kPrinter + 1),
      "<Broadcast>" + number(addressOf(255)) +
          "</Broadcast><Device>CpdPrinter</Device><Handle>16386</Handle><IpAddress>" + number(addressOf(66)) +
          "</IpAddress><IpMask>4294967040</IpMask><IpPort>38184</IpPort><MacAddress>020000000001</MacAddress>"
          "<Nickname>_/Nickname>_Vid></Nickname><Pid>13398</Pid><Portname>Vorn_X100_Series_000001</Portname>"
          "<Subnet>" +
          number(addressOf(0)) + "</Subnet><Transport>ZEZ1</Transport><Vid>4779</Vid>");
  EXPECT_EQ(record("PrinterStore", kPrinter + 2), "");
}

// The printer gets another address from a client, and later one by itself.
TEST_F(Zez1Story, FollowsAPrinterToItsNewAddress) {
  Library system;
  find(system);
  computer().setClockSpeed(10);
  const char* key = "<Name>IpAddress</Name><Type>Long</Type><Access>Writeable</Access>";
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, key, addressOf(60)), 0);
  EXPECT_NE(record("PrinterStore", kPrinter).find("<IpAddress>" + std::to_string(addressOf(60))),
            std::string::npos);
  device_.order("move " + computer().address(61));
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kPrinter), 0);
  EXPECT_EQ(system.print(kPrinter, makeDocument(1000)), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kPrinter), 0);
  EXPECT_EQ(getDocument(1), makeDocument(1000));
}

/// With a second printer that has no address yet.
class Zez1StoryOnLan : public Zez1Story {
protected:
  Zez1StoryOnLan() : Zez1Story("192.168.1.254,0200001A2B99,NEW,12AB3456") {
    device_.waitForOutput("2: on");
    device_.order("2: off");
  }
  static void setAutomatic(DWORD isOn) {
    RegistryKey(kRoot + "Shared\\Zez1\\Settings", true).setValue("EnableAutoConfigure", isOn);
  }
  static bool has(const std::string& property) {
    return record("PrinterStore", kPrinter + 1).find(property) != std::string::npos;
  }
};

TEST_F(Zez1StoryOnLan, GivesNewPrintersAnAddress) {
  Library system;
  computer().setClockSpeed(5);
  find(system);
  device_.order("2: on");
  device_.order("2: show 0.0.0.0");
  setAutomatic(0);
  find(system);
  EXPECT_TRUE(has("<IpAddress>0</IpAddress>")) << record("PrinterStore", kPrinter + 1);
  EXPECT_TRUE(has("<Portname></Portname>"));
  setAutomatic(1);
  find(system);
  EXPECT_TRUE(has("<Portname>Vorn_X100_Series_1a2b99</Portname>"));
  const Lines heard = takeHeard("0200001A2B99");
  std::string address;
  for (int last = 1; last < 254; ++last)
    if (last != 10 && last != 50 && has("<IpAddress>" + std::to_string(addressOf(last)) + "<"))
      address = showAddress(last);
  EXPECT_NE(address, "") << record("PrinterStore", kPrinter + 1);
  EXPECT_EQ(std::ranges::count(heard, "20 01 A5 00 0E 50 E0 81 00 01 00 01 05 05 04 " + address), 1);
}

}  // namespace
}  // namespace kiv
