// From the calls of a program to a printer on the network, and back.

#include "platform/computer/Growth.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

const std::string kDocument = parse("'HELLO' 1B 2A 82 00 00 00 00 AC");

class NetPrintStory : public NetStory {
protected:
  struct Written {
    int code;
    LONG size;
  };
  static Written write(Library& system) {
    Written written{0, -1};
    written.code = system.call<api::KivWritePrinter>(
        7, kDevice, reinterpret_cast<const BYTE*>(kDocument.data()), LONG(kDocument.size()), &written.size);
    return written;
  }
  static void startJob(Library& system) {
    EXPECT_EQ(system.call<api::KivStartJobPrinter>(7, kDevice, 12, "queue", "host", "document", "user"), 0);
  }
  /// The printer goes in the middle of a job, and does not come back.
  void closeWithout(const char* off) {
    {
      Library system;
      find(system);
      EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
      startJob(system);
      EXPECT_EQ(write(system).size, 13);
      device_.order(off);
      Sleep(200);  // a reset has to get here
      computer().setClockSpeed(10);
      EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kDevice), 0);
      computer().setClockSpeed(1);
      const DWORD start = GetTickCount();
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
      EXPECT_LT(GetTickCount() - start, 5000u);
    }
    EXPECT_EQ(GetModuleHandleA("VR__vud3.dll"), nullptr);
  }
};

TEST_F(NetPrintStory, PrintsOnOneConnection) {
  device_.order("job 291");
  set("Logger", "startLog", DWORD{1});
  set("Logger", "All", DWORD{0});
  set("Logger", "Vud3Transport", DWORD{8});
  set("Logger", "Clocktime_In_Header", DWORD{0});
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, kDevice, 1, onNotification), 0);
  EXPECT_EQ(system.print(kDevice, kDocument), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
  EXPECT_EQ(sent("connection 1"),
            "56 55 44 33 00 00 00 00 01 "
            "A5 00 06 50 05 00 00 00 00 "
            "48 45 4C 4C 4F 1B 2A 82 00 00 00 00 AC "
            "A5 00 06 50 05 01 00 01 23 "
            "A5 00 08 50 05 02 00 00 00 00 01");
  Lines expected;
  for (const char* id :
       {"4 of 18433", "1 of 18433", "5 of 18433", "6 of 18433", "8 of 18433: 0c 00 ", "3 of 18433"})
    expected.push_back(std::string("notification 1 ") + id);
  EXPECT_EQ(take(), expected);
  EXPECT_NE(log().find("\nVud3Transport" + std::string(13, ' ') +
                       "Vud3Transport::handleReceivedData() tickle frame\r\n"),
            std::string::npos)
      << log();
}

// Whatever the network joins and tears.
TEST_F(NetPrintStory, HearsTheAnswerAmongOtherThings) {
  const std::string answers =
      "'VUD3' 00 00 00 00 00 'VUD3' 00 00 00 00 08 A5 00 05 40 FF 80 00 00 'VUD3' 00 00 00 00 07 A5 00 04 40 "
      "01 00 2A";
  const std::string yes = "'VUD3' 00 00 00 01 00 00 00 01 00*4 00 00 00 03 00*4 ";
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  for (const std::string segments : {"0", "1", "10"})
    for (const std::string& before : {std::string(), yes, std::string("'VUD3' 00 FF*4 ")}) {
      device_.order("segments " + segments);
      std::string reply;
      EXPECT_EQ(exchange(system, before + answers, reply), 0) << segments << " " << before;
      EXPECT_EQ(reply, "a500044001002a");
    }
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
}

TEST_F(NetPrintStory, GoesOnAfterAPowerCut) {
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kDevice, 0x100000, onAlert), 0);
  startJob(system);
  EXPECT_EQ(write(system).size, 13);
  device_.order("off");
  Sleep(200);  // the reset has to get there
  for (int i = 0; i < 2; ++i) {
    Written lost = write(system);
    EXPECT_NE(lost.code, 0);
    EXPECT_EQ(lost.size, 0);
    Sleep(1000);
  }
  device_.order("on");
  EXPECT_EQ(take(1), Lines{"alert of 18433: a5 00 05 40 ff 01 00 00 "});
  Written again = write(system);
  EXPECT_EQ(again.code, 0);
  EXPECT_EQ(again.size, 13);
  EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
  EXPECT_EQ(take(), Lines());
}

// A power cut may give it another address.
TEST_F(NetPrintStory, FindsAPrinterAtItsNewAddress) {
  Library system;
  find(system);
  device_.order("move " + computer().address(30));
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.print(kDevice, kDocument), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
}

TEST_F(NetPrintStory, ClosesAPrinterThatIsOff) {
  closeWithout("off");
  const size_t before = device_.output().size();
  device_.order("on");
  Sleep(1500);
  EXPECT_EQ(device_.output().find("connection", before), std::string::npos) << device_.output();
}

// With its cable pulled a printer neither takes data nor says that it is gone.
TEST_F(NetPrintStory, ClosesAPrinterThatIsSilent) {
  closeWithout("off silent");
}

TEST_F(NetPrintStory, ReadsTheCacheOfAPrinter) {
  Library system;
  find(system);
  BYTE cache[32];
  LONG length = 0;
  device_.order("stub 30");
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kDevice, cache, 32, &length), 0);
  EXPECT_EQ(toHexString(cache, length, true), "00 00 00 00 00 00 00 00 11 01 00 00 12 02 00 00 ");
  device_.order("off");
  const DWORD start = GetTickCount();
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kDevice, cache, 32, &length), 1460);
  EXPECT_GE(GetTickCount() - start, 3900u);
}

}  // namespace
}  // namespace kiv
