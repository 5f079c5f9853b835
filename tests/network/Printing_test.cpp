// From the calls of a program to a printer on the network, and back.

#include "protocols/properties/PropertyDescriptors.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

using testing::HasSubstr;

// Offers the steps that the printing stories share: opening with an alert, writing, and checking
// the document that has arrived, the address in the record and the log. Stories that count calls
// start the log before they load the library.
class NetPrintStory : public NetStory {
protected:
  struct Written {
    int code;
    LONG size;
  };
  static Written write(Library& system) {
    // The size begins as -1, so a call that leaves it alone cannot pass for one that has reported
    // 0 or all 13 bytes.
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
      DWORD start = GetTickCount();
      EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kDevice), 23) << "nobody knows what it has printed";
      // Twenty tries have 19 pauses of 1500 ms between them, which makes 28,500.
      EXPECT_GE(GetTickCount() - start, 19 * 1500u) << "it is tried twenty times";
      computer().setClockSpeed(1);
      start = GetTickCount();
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
      // Closing must not go through all those tries again.
      EXPECT_LT(GetTickCount() - start, 5000u);
    }
    EXPECT_EQ(GetModuleHandleA("VR__vud3.dll"), nullptr);
  }
  /// With the alert that says when it is back.
  static void openAndWatch(Library& system) {
    find(system);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kDevice, 0x100000, onAlert), 0);
  }
  // Needs an open printer and closes it. It must be the story's first document, because it is read
  // back as number 1; the neighbour's documents go to other devices and do not count here.
  static void expectToPrint(Library& system) {
    EXPECT_EQ(system.print(kDevice, kDocument), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
    EXPECT_EQ(getDocument(1), kDocument);
  }
  static void expectRecordAt(int last) {
    EXPECT_THAT(record("PrinterStore", kDevice),
                HasSubstr("<IpAddress>" + std::to_string(numberOf(last)) + "<"));
  }
  static void startLog(DWORD levels) {
    set("Logger", "startLog", DWORD{1});
    set("Logger", "All", DWORD{0});
    set("Logger", "Vud3Transport", levels);
    set("Logger", "Clocktime_In_Header", DWORD{0});
  }
  /// How often the host has entered a function; it needs startLog(2).
  static DWORD countCalls(const std::string& function) {
    const std::string all = log();
    DWORD count = 0;
    // A plus sign before the name marks the entry, so other mentions of the function are not
    // counted. The step of one goes past the match just found.
    for (size_t at = 0; (at = all.find('+' + function, at)) != all.npos; ++at) ++count;
    return count;
  }
  static DWORD countConnects() { return countCalls("Vud3TcpAdapter::doOpen()"); }

  inline static const Lines kIsBack = {"alert of 18433: a5 00 05 40 ff 01 00 00 "};
};
ON_BOTH_NETWORKS(NetPrintStory);

// Compares all bytes of a whole job in both directions, then what the client and the log were
// told.
TEST_P(NetPrintStory, PrintsOnOneConnection) {
  // 291 is 01 23 in hex, which the printer gives as the job's number and the host repeats when it
  // ends the job.
  device_.order("job 291");
  startLog(8);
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
  // A length of four bytes follows 'VUD3' and 00; this text holds its first three. So 09 stands
  // before nine bytes, and 1A before 26: A5 00 17 and the 23 that it announces.
  const std::string frame = "56 55 44 33 00 00 00 00 ";
  Lines answers = transfers("connection 1", '>');
  // The first empty frame answers the opening and stays. How many come later depends on how long
  // the job takes, so they are left out.
  answers.erase(std::remove(answers.begin() + 1, answers.end(), frame + "00"),
                answers.end());  // later signs of life
  EXPECT_EQ(
      answers,
      (Lines{frame + "00", frame + "09 A5 00 06 40 05 00 00 01 23", frame + "06 A5 00 03 40 05 01",
             frame + "1A A5 00 17 40 05 02 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00"}));
  EXPECT_EQ(transfers("connection 2"), Lines());
  Lines expected;
  for (const char* id :
       {"4 of 18433", "1 of 18433", "5 of 18433", "6 of 18433", "8 of 18433: 0c 00 ", "3 of 18433"})
    expected.push_back(std::string("notification 1 ") + id);
  EXPECT_EQ(take(), expected);
  // The line can be compared from its very beginning because startLog() leaves the time out of the
  // header.
  EXPECT_NE(log().find("\nVud3Transport" + std::string(13, ' ') +
                       "Vud3Transport::handleReceivedData() tickle frame\r\n"),
            std::string::npos)
      << log();
}

// Whatever the network joins and tears.
TEST_P(NetPrintStory, HearsTheAnswerAmongOtherThings) {
  // Three frames in one go: an empty one, an alert of eight bytes, and the seven bytes that the
  // client has asked for. The host has to pass over the first two.
  const std::string answers =
      "'VUD3' 00 00 00 00 00 'VUD3' 00 00 00 00 08 A5 00 05 40 FF 80 00 00 'VUD3' 00 00 00 00 07 A5 00 04 40 "
      "01 00 2A";
  const std::string yes = "56 55 44 33 00 00 00 01 00 00 00 01 00 00 00 00 00 00 00 03 00 00 00 00 ";
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  // One would get between the pieces, or push out an answer that the host sits on.
  device_.order("tickles off");
  // Nine exchanges: three ways to cut the stream, each with nothing, a foreign answer of 24 bytes,
  // or a frame that claims FF FF FF FF bytes in front.
  for (const std::string segments : {"0", "1", "10"})
    for (const std::string& before : {std::string(), yes, std::string("'VUD3' 00 FF*4 ")}) {
      device_.order("segments " + segments);
      std::string reply;
      EXPECT_EQ(exchange(system, {before + answers}, reply), 0) << segments << " " << before;
      EXPECT_EQ(reply, "a500044001002a");
    }
  device_.order("segments 0");
  // Cuts the foreign answer at each of its 23 inner places. A byte takes three characters of text,
  // so place 4 sends "56 55 44 33 " first and the rest together with the answers.
  for (size_t place = 1; place < 24; ++place) {
    std::string reply;
    EXPECT_EQ(exchange(system, {yes.substr(0, 3 * place), yes.substr(3 * place) + answers}, reply), 0)
        << place;
    EXPECT_EQ(reply, "a500044001002a");
  }
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
}

TEST_P(NetPrintStory, GoesOnAfterAPowerCut) {
  startLog(2);
  Library system;
  openAndWatch(system);
  EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, kDevice, 1, onNotification), 0);
  EXPECT_THAT(sent("connection 1"), testing::EndsWith("A5 00 06 50 E0 73 01 01 10"));
  startJob(system);
  EXPECT_EQ(write(system).size, 13);
  // Empties the list, so that the checks below see only what the power cut brings about.
  take();

  const DWORD start = GetTickCount();
  device_.order("off");
  Sleep(200);  // the reset has to get there
  computer().setClockSpeed(5);
  // Both writes fail and count no byte, yet the client is notified once only, as the check below
  // shows.
  for (int i = 0; i < 2; ++i) {
    Written lost = write(system);
    EXPECT_NE(lost.code, 0);
    EXPECT_EQ(lost.size, 0);
    Sleep(2500);
  }
  computer().setClockSpeed(1);
  EXPECT_EQ(take(), Lines{"notification 1 2 of 18433"});
  device_.order("on");
  EXPECT_EQ(take(1), kIsBack);
  // The first connection is from before the cut and does not count. At least two tries must
  // follow, but no more than about one a second: 15,000 ms allow 16.
  const DWORD connects = countConnects() - 1;
  EXPECT_GE(connects, 2u);
  EXPECT_LE(connects, 1 + (GetTickCount() - start) / 1000);

  Written again = write(system);
  EXPECT_EQ(again.code, 0);
  EXPECT_EQ(again.size, 13);
  EXPECT_EQ(take(), Lines{"notification 1 1 of 18433"});
  EXPECT_EQ(system.call<api::KivUnregisterForNotificationsPrinter>(7, kDevice), 0);
  // The job begun before the cut can still be ended, over the new connection.
  EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
  EXPECT_EQ(take(), Lines()) << "no second alert";
}

// Up to 64 KB count as written that the printer has not taken yet.
TEST_P(NetPrintStory, RepeatsWhatWasUnderWayWhenTheCableWasPulled) {
  std::string document;
  while (document.size() < 150'000) document += std::to_string(document.size()) + " ";
  document += kDocument;
  startLog(2);
  Library system;
  openAndWatch(system);
  startJob(system);
  // The lambda remembers how far it has come, so the second call goes on at 60,000. Each end must
  // lie beyond the last one, and everything up to it must count as written.
  auto writeUntil = [&, done = size_t{0}](size_t end) mutable {
    LONG written = 0;
    EXPECT_EQ(system.call<api::KivWritePrinter>(7, kDevice, reinterpret_cast<const BYTE*>(&document[done]),
                                                static_cast<LONG>(end - done), &written),
              0);
    EXPECT_EQ(done += written, end);
  };
  // Without paper the data stays under way. 60,000 bytes are below the 65,536 that may wait, so
  // the write returns all the same.
  device_.order("paper out");
  writeUntil(60'000);
  const DWORD connects = countConnects();
  // Looks up to 6000 times, 100 ms apart, and shows the log when it gives up.
  auto waitFor = [](auto condition) {
    for (int look = 0; !condition(); ++look) {
      ASSERT_LT(look, 6000) << log();
      Sleep(100);
    }
  };
  device_.order("off silent");
  computer().setClockSpeed(10);
  // A silent printer sends no reset, so the host has to notice by itself. The device may come back
  // only after recovery has begun, or there would be nothing to repeat.
  waitFor([] { return countCalls("Vud3PrintSession::doRecoverSession()") > 0; });
  device_.order("on");
  // Once the host connects again, it has counted what was lost.
  waitFor([=] { return countConnects() > connects; });
  // Paper comes after the new connection, so the printer cannot take more while the host still
  // counts what was lost.
  device_.order("paper in");
  EXPECT_EQ(take(1), kIsBack);
  computer().setClockSpeed(1);
  writeUntil(document.size());
  EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
  // Compared as a truth value, so that a failure prints two sizes and not 150,000 characters
  // twice.
  EXPECT_TRUE(getDocument(1) == document) << getDocument(1).size() << " of " << document.size();
}

// A power cut may give it another address.
TEST_P(NetPrintStory, FindsAPrinterAtItsNewAddress) {
  Library system;
  find(system);
  // It moves before it is opened, so the record still has the old address and the host has to find
  // the new one while it opens.
  device_.order("move " + computer().address(30));
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  expectToPrint(system);
}

TEST_P(NetPrintStory, FollowsAPrinterThatMovesWhileItIsOpen) {
  Library system;
  openAndWatch(system);
  const DWORD start = GetTickCount();
  device_.order("move " + computer().address(30));
  computer().setClockSpeed(4);
  EXPECT_EQ(take(1), kIsBack);
  computer().setClockSpeed(1);
  // Searches must stay rare: two, and one more for every ten seconds, so 25,000 ms allow four. The
  // colon keeps an address that ends in 1 from matching one that ends in 10.
  EXPECT_LE(told("1: found by " + ownAddress() + ":").size(), 2 + (GetTickCount() - start) / 10'000);
  expectRecordAt(30);
  expectToPrint(system);
}

TEST_P(NetPrintStory, GivesAnOpenPrinterAnotherAddress) {
  Library system;
  openAndWatch(system);
  computer().setClockSpeed(4);
  // Here the host itself sends the printer away, over the connection that this breaks. The alert
  // then tells that it has followed.
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kDevice, property::kIpAddress, LONG(numberOf(50))), 0);
  EXPECT_EQ(take(1), kIsBack);
  computer().setClockSpeed(1);
  expectRecordAt(50);
  expectToPrint(system);
}

// Until it is found again its record has 192.0.2.1, where nobody may be called.
TEST_P(NetPrintStory, FindsAPrinterThatWasToldToAskForAnAddress) {
  Library system;
  find(system);
  computer().setClockSpeed(4);
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kDevice, property::kIpAddress, LONG(0xC0000201)), 0);
  computer().setClockSpeed(1);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  expectRecordAt(100);
  expectToPrint(system);
}

TEST_P(NetPrintStory, ClosesAPrinterThatIsOff) {
  closeWithout("off");
  const size_t before = device_.output().size();
  device_.order("on");
  Sleep(1500);
  // After the library has gone, nobody may call the printer when it is back.
  EXPECT_EQ(told("1: connection", before), Lines());
}

// With its cable pulled a printer neither takes data nor says that it is gone.
TEST_P(NetPrintStory, ClosesAPrinterThatIsSilent) {
  closeWithout("off silent");
}

TEST_P(NetPrintStory, ReadsTheCacheOfAPrinter) {
  Library system;
  find(system);
  BYTE cache[32];
  LONG length = 0;
  device_.order("stub 30");
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kDevice, cache, 32, &length), 0);
  EXPECT_EQ(toHexString(cache, length, true), "00 00 00 00 00 00 00 00 11 01 00 00 12 02 00 00 ");
  const std::string question = "56 55 44 33 FF FF FF FF 00 00 00 01 00 00 00 00 00 00 00 01 00 00 00 00";
  // Exactly two datagrams of 24 bytes from any port of this computer; a repeated question would
  // make the text longer.
  EXPECT_EQ(sent(ownAddress() + ":"), question + " " + question) << "who it is, and how it is";
  device_.order("stub 30");
  device_.order("drop 4");  // it is asked three times who it is
  computer().setClockSpeed(4);
  const DWORD start = GetTickCount();
  // 1460 is ERROR_TIMEOUT of Windows. Four dropped answers cover all three tries, so the second
  // question is never reached.
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kDevice, cache, 32, &length), 1460);
  EXPECT_GE(GetTickCount() - start, 3900u);
}

}  // namespace
}  // namespace kiv
