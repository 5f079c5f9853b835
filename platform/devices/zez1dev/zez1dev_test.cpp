
/*
 * Starts the emulator with two devices and talks to it over real datagram sockets, as hosts would.
 * A Host builds frames and gives answers back as hex text, which the tests compare with whole
 * expected datagrams. Orders to the program bring about trouble such as a full printer, lost
 * frames or a new address, and its output and exit code show what it noticed. Several tests speed
 * up or move the computer's clock, which the fixture sets back to normal speed at the end.
 */
#include "platform/computer/Bytes.h"
#include "platform/winsock/TestSocket.h"

using namespace platform;

namespace {

const std::string kEnd = bytesOf("1B 2A 82 00 00 00 00 AC");

/// A host's socket, for frames.
struct Host : Socket {
  explicit Host(int last = 50) : Socket(SOCK_DGRAM) {
    EXPECT_EQ(set(SO_BROADCAST, 1), 0);
    EXPECT_EQ(bind(), 0);
    // A connected socket receives only from its peer. A host that broadcasts to 255 stays
    // unconnected, because the answers come from the devices' own addresses.
    if (last < 255) {
      EXPECT_EQ(connect({ownNetwork(last), 38184}), 0);
    }
  }
  static std::string frame(const std::string& head, const std::string& data = "") {
    std::string bytes = "ZEZ1" + bytesOf(head);
    // The header has 14 bytes: the head is filled up with zeros to 12, then comes the length of
    // the data. "00 20 01" with "data" gives 7 bytes, 5 zeros, 00 04 and the 4 letters.
    bytes.resize(12);
    return bytes + bigEndian(data.size(), 2) + data;
  }
  void say(const std::string& head, const std::string& data = "") { send(frame(head, data)); }
  std::string hear() { return hex(receive()); }
  std::string ask(const std::string& head, const std::string& data = "") {
    say(head, data);
    return hear();
  }
};

struct Zez1Device : testing::Test {
  Program device =
      Computer::own().start("zez1dev " + Computer::own().address(50) + ",0200001A2B3C,DEMO,12AB3456 " +
                            Computer::own().address(51) + ",0200001A2B3D,SPARE,12AB3456");

  // Waits until the second device is on, so that no test speaks before there is somebody to hear
  // it.
  Zez1Device() { device.waitForOutput("2: on"); }
  ~Zez1Device() override { Computer::own().setClockSpeed(1); }
  uint32_t quit() {
    device.tell("quit");
    return device.wait();
  }
  // What a device tells about itself: 14 bytes of header and 64 (hex 40) of data. `number` is the
  // last byte of its hardware address; without an owner, the owner's address and port are zero.
  static std::string status(int last, const char* number, const std::string& name, InternetPlace owner = {}) {
    std::string nickname = name;
    nickname.resize(16);
    return hex(bytesOf("'ZEZ1' 00*8 00 40 02 00 00 1A 2B") + bytesOf(number) +
               bigEndian(ownNetwork(last), 4) + bytesOf("00 00") + bigEndian(owner.address, 4) +
               bigEndian(owner.port, 2) + bytesOf("00 00") + nickname +
               bytesOf("EE*5 00*7 00 11 01 00 00 12 02 00 00 00 13 04 12 AB 34 56"));
  }
};

// Ends in the middle of a byte: a test adds the last digit of the number, then kRest, which makes
// 14 bytes in all.
const std::string kTaken = "5A 45 5A 31 00 30 0";
const std::string kRest = " 00 00 00 00 00 00 00";

}  // namespace

TEST_F(Zez1Device, AllAnswerTheirNetwork) {
  Host host(255);
  host.sendTo({ownNetwork(255), 38184}, Host::frame("00 01"));
  std::string answers[] = {host.hear(), host.hear()};
  // The two may answer in any order. The texts first differ at 3C and 3D, so sorting puts DEMO
  // first.
  std::sort(std::begin(answers), std::end(answers));
  EXPECT_EQ(answers[0], status(50, "3C", "DEMO"));
  EXPECT_EQ(answers[1], status(51, "3D", "SPARE"));
  EXPECT_EQ(quit(), 0u);
}

TEST_F(Zez1Device, PrintsTheJobOfTheHostThatHasItsSession) {
  Host host, other;
  EXPECT_EQ(host.ask("00 03"), status(50, "3C", "DEMO", host.place()));
  // The other host asks for the session too, but is told who has it.
  EXPECT_EQ(other.ask("00 03"), status(50, "3C", "DEMO", host.place()));
  EXPECT_EQ(host.ask("00 20 01", bytesOf("A5 00 06 50 05 00 00 00 00")), kTaken + "1" + kRest);
  const std::string reply = "5A 45 5A 31 00 40 01 00 00 00 00 00 00 09 A5 00 06 40 05 00 00 00 01";
  EXPECT_EQ(host.hear(), reply);
  Computer::own().setClockSpeed(20);
  EXPECT_EQ(host.hear(), reply) << "until it is acknowledged";
  host.say("00 50 01");
  host.say("00 20 02", "a page");
  // With the faster clock more repetitions may have arrived before the acknowledgement did; they
  // are skipped.
  std::string answer;
  while ((answer = host.hear()) == reply) continue;
  EXPECT_EQ(answer, kTaken + "2" + kRest);
  // A frame without data uses up no number: the answer names the last data taken, 2, and the next
  // data still have number 3.
  EXPECT_EQ(host.ask("00 20 03"), kTaken + "2" + kRest) << "is the session alive?";
  EXPECT_EQ(host.ask("00 20 03", kEnd + bytesOf("A5 00 06 50 05 01 00 00 01")), kTaken + "3" + kRest);
  EXPECT_EQ(host.hear(), "5A 45 5A 31 00 40 02 00 00 00 00 00 00 06 A5 00 03 40 05 01");
  host.say("00 50 02");
  EXPECT_EQ(host.ask("00 04"), status(50, "3C", "DEMO"));
  // The job is the 6 bytes of "a page" and the 8 of kEnd; the frames that begin with A5 do not
  // count.
  device.waitForOutput("printer: job 1: 14 bytes");
  EXPECT_EQ(quit(), 0u);
}

TEST_F(Zez1Device, RefusesDataWhileItIsFull) {
  Host host;
  host.ask("00 03");
  device.order("full");
  // A refusal has 31 in place of 30. It repeats the number of the refused data, while a question
  // without data gets 0, as nothing has been taken yet.
  EXPECT_EQ(host.ask("00 20 01", "data"), "5A 45 5A 31 00 31 01" + kRest);
  EXPECT_EQ(host.ask("00 20 01"), "5A 45 5A 31 00 31 00" + kRest);
  device.order("empty");
  EXPECT_EQ(host.ask("00 20 01"), kTaken + "0" + kRest);
}

TEST_F(Zez1Device, LosesWhatItIsToldTo) {
  Host host;
  host.ask("00 03");
  host.ask("00 20 01", bytesOf("A5 00 06 50 05 00 00 00 00"));
  host.hear();
  host.say("00 50 01");
  device.order("lose acknowledgement 3");
  device.order("lose data 4");
  EXPECT_EQ(host.ask("00 20 02", "x"), kTaken + "2" + kRest);
  // Only said, not asked: its acknowledgement gets lost, and hear() would wait for it. The
  // question that follows shows that 3 was taken all the same.
  host.say("00 20 03", "y");
  EXPECT_EQ(host.ask("00 20 03"), kTaken + "3" + kRest) << "it has come";
  // Here the data themselves get lost, so the last number taken stays 3.
  host.say("00 20 04", "z");
  EXPECT_EQ(host.ask("00 20 04"), kTaken + "3" + kRest) << "it has not";
  device.order("late status 300");
  auto before = std::chrono::steady_clock::now();
  host.ask("00 02");
  EXPECT_GE(std::chrono::steady_clock::now() - before, std::chrono::milliseconds(300));
  device.order("off");
  // What is said while the device is off is gone, but session and numbers outlast it: the answer
  // is still 3.
  host.say("00 20 04", "lost");
  device.order("on");
  EXPECT_EQ(host.ask("00 20 04"), kTaken + "3" + kRest) << "the session is still there";
  EXPECT_EQ(quit(), 0u);
}

TEST_F(Zez1Device, GivesItsSessionAwayAndTakesAnotherAddress) {
  Host host;
  host.ask("00 03");
  const InternetPlace stranger{ownNetwork(9), 1234};
  device.order("owner " + Computer::own().address(9) + ":1234");
  host.say("00 20 01");  // it cannot know yet, and gets no answer
  // This must be the first datagram that the host hears: an answer to the data before it would be
  // taken for this one and fail the comparison.
  EXPECT_EQ(host.ask("00 03"), status(50, "3C", "DEMO", stranger));
  device.order("owner 0.0.0.0:0");
  // The device counts requests for a session within a second. The jump keeps this third one apart
  // from the two before.
  Computer::own().jumpClock(std::chrono::seconds(1));
  EXPECT_EQ(host.ask("00 03"), status(50, "3C", "DEMO", host.place()));

  Computer::own().setClockSpeed(20);
  auto configure = [](uint32_t address) {
    // The data are the hardware address that is meant, the new address and a name of 16 bytes.
    // Both devices hear the broadcast, but only the one with this hardware address changes.
    return Host::frame("00 0F",
                       bytesOf("02 00 00 1A 2B 3C") + bigEndian(address, 4) + bytesOf("'NEW' 00*13"));
  };
  Host all(255);
  all.sendTo({ownNetwork(255), 38184}, configure(ownNetwork(60)));
  device.waitForOutput("on, at " + Computer::own().address(60));
  // The session has moved along with the device: its owner is still the first host.
  EXPECT_EQ(Host(60).ask("00 02"), status(60, "3C", "NEW", host.place()));
  // Address 0 leaves the choice to the device, which settles at 100.
  all.sendTo({ownNetwork(255), 38184}, configure(0));
  device.waitForOutput("on, at " + Computer::own().address(100));
  EXPECT_EQ(quit(), 0u);
}

TEST_F(Zez1Device, ReportsWhatAHostDoesWrong) {
  Host host;
  // The order matters. Data come once before there is a session; then "00 03" opens one, which the
  // wrong number and the wrong acknowledgement need. The malformed ones have a wrong first word, a
  // stray byte in the head, a length of 5 for 4 bytes, 1401 bytes of data, or a byte more than
  // their length says.
  const struct {
    std::string datagram;
    const char* failure;
  } kMistakes[] = {
      {"ZEZ2" + std::string(10, '\0'), "no device knows the datagram 5A 45 5A 32"},
      {"ZEZ1" + bytesOf("00 01 00 01 00*6"), "no device knows the datagram 5A 45 5A 31 00 01 00 01"},
      {"ZEZ1" + bytesOf("00 20 01 00*5 00 05 'four'"), "no device knows the datagram 5A 45 5A 31 00 20 01"},
      {Host::frame("00 20 02", std::string(1401, 'x')), "no device knows the datagram 5A 45 5A 31 00 20 02"},
      {Host::frame("00 20 01", "data"), "data without a session"},
      {Host::frame("00 03"), "session of"},
      {Host::frame("00 20 03", "data"), "data have number 3, not 1"},
      {Host::frame("00 50 07"), "an acknowledgement of 7, which was never sent"},
      {Host::frame("00 03") + "x", "no device knows the datagram 5A 45 5A 31 00 03"},
  };
  for (auto& mistake : kMistakes) {
    host.send(mistake.datagram);
    device.waitForOutput(mistake.failure);
  }
  for (int i = 0; i < 3; ++i) host.say("00 03");
  device.waitForOutput("requests for a session in a second");
  // Failures that were reported make the exit code 1.
  EXPECT_EQ(quit(), 1u);
}

// A host that repeats what got no answer prints every page whole, and once.
TEST_F(Zez1Device, KeepsDocumentsWholeInBadWeather) {
  Host host;
  host.ask("00 03");
  device.order("weather 10 10 0");
  ULONG yes = 1;
  winsock.control(host.handle, FIONBIO, &yes);
  uint8_t number = 0;
  auto deliver = [&](const std::string& data) {
    // Cuts the half byte off kTaken, so that the number can have two digits.
    std::string taken = kTaken.substr(0, 18) + hex(bigEndian(++number, 1)) + kRest;
    // Says the same frame again after each 20 ms of silence, until exactly its acknowledgement
    // comes. Late answers to earlier frames are read and dropped. Replies are acknowledged each
    // time they come, since the acknowledgement may have been lost; characters 18 and 19 of the
    // text are their number.
    for (std::string answer; answer != taken;) {
      host.say("00 20 " + hex(bigEndian(number, 1)), data);
      // Made anew for each round, because select() changes the set.
      FD_SET readable{1, {host.handle}};
      TIMEVAL limit{0, 20'000};
      while (answer != taken && winsock.select(0, &readable, nullptr, nullptr, &limit) == 1) {
        answer = host.hear();
        if (answer.starts_with("5A 45 5A 31 00 40")) host.say("00 50 " + answer.substr(18, 2));
      }
    }
  };
  deliver(bytesOf("A5 00 06 50 05 00 00 00 00"));
  std::string document;
  // The numbers 0 to 199, each with a space, make 20 + 270 + 400 = 690 bytes; with kEnd the job
  // has 698. A page lost or printed twice would change that. The 203 deliveries stay within the
  // one byte of the number.
  for (int i = 0; i < 200; ++i) {
    document += std::to_string(i) + ' ';
    deliver(std::to_string(i) + ' ');
  }
  deliver(kEnd);
  deliver(bytesOf("A5 00 06 50 05 01 00 00 01"));
  device.waitForOutput("printer: job 1: " + std::to_string(document.size() + kEnd.size()) + " bytes");
  EXPECT_EQ(Computer::own().read("C:\\zez1dev\\0200001A2B3C\\document-1.prn"), document + kEnd);
  EXPECT_EQ(quit(), 0u);
}
