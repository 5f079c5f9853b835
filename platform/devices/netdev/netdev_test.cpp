#include <fstream>
#include <thread>

#include "platform/computer/Bytes.h"
#include "platform/winsock/TestSocket.h"

using namespace platform;

namespace {

std::string contentOf(const std::string& name) {
  return Computer::own().read("C:\\netdev\\0200001A2B3C\\" + name);
}

struct NetDevice : testing::Test {
  const InternetPlace place{ownNetwork(20), 9100};
  Program device =
      Computer::own().start("netdev " + Computer::own().address(20) + ",0200001A2B3C,1,12AB3456 " +
                            Computer::own().address(21) + ",0200001A2B3D,2,12AB3456");

  NetDevice() { device.waitForOutput("2: on"); }
  uint32_t quit() {
    device.tell("quit");
    return device.wait();
  }
};

/// A host's socket, which says and hears bytes as they are written in tables.
struct Host : Socket {
  using Socket::Socket;

  std::string hear() { return hex(receive()); }
  /// What has come until it is so much.
  std::string hear(size_t size) {
    std::string all;
    while (all.size() < size) {
      std::string more = receive();
      if (more.empty() || more.starts_with("code ")) return hex(all) + " then " + more;
      all += more;
    }
    return hex(all);
  }
  std::string ask(const std::string& bytes, size_t size) {
    EXPECT_EQ(send(bytesOf(bytes)), static_cast<int>(bytesOf(bytes).size()));
    return hear(size);
  }
};

/// A connection to one of its functions.
struct Channel : Host {
  Channel(InternetPlace place, const std::string& number, bool isAnswered = true) : Host(SOCK_STREAM) {
    EXPECT_EQ(set(SO_SNDBUF, 0), 0);
    EXPECT_EQ(connect(place), 0);
    EXPECT_EQ(send(bytesOf("'VUD3' 00 00 00 00 " + number)), 9);
    if (isAnswered) {
      EXPECT_EQ(hear(9), "56 55 44 33 00 00 00 00 00");
    }
  }
};

struct Datagram : Host {
  explicit Datagram(InternetPlace place) : Host(SOCK_DGRAM) {
    EXPECT_EQ(set(SO_BROADCAST, 1), 0);
    EXPECT_EQ(bind(), 0);
    EXPECT_EQ(connect(place), 0);
  }
};

const std::string kQuery = bytesOf("00*5 01 00*6 0C '_host-config' 04 '_udp' 05 'local' 00 00 21 00 01");
const std::string kAskCache = "'VUD3' FF*4 00 00 00 01 00*4 00 00 00 01 00*4";
const std::string kRegister =
    "'VUD3' 00 00 00 01 00 00 00 02 00*4 00 00 00 04 00 00 00 15 00 00 00 01 '0000' 02 00*4 01 04 E4 00 03 "
    "'PC1'";

}  // namespace

TEST_F(NetDevice, AnswersAPingWhileItCanBeReached) {
  Computer::own().setClockSpeed(50);
  auto ping = [](int host) {
    return Computer::own().start("ping -w 8000 " + Computer::own().address(host)).wait();
  };
  EXPECT_EQ(ping(20), 0u);
  EXPECT_EQ(ping(22), 1u);
  device.tell("off silent");
  device.waitForOutput("silent");
  EXPECT_EQ(ping(20), 1u);
  device.tell("move " + Computer::own().address(22));
  device.waitForOutput("on, at " + Computer::own().address(22));
  EXPECT_EQ(ping(22), 0u);
  EXPECT_EQ(quit(), 0u);
}

TEST_F(NetDevice, AllAnswerAQueryToTheirNetwork) {
  Host host(SOCK_DGRAM);
  host.set(SO_BROADCAST, 1);
  EXPECT_EQ(host.sendTo({ownNetwork(255), 5353}, kQuery), 41);
  std::string answer = host.receive(), other = host.receive();
  if (answer.find("40000058D43C") == answer.npos) answer.swap(other);
  auto text = [](const std::string& text) { return bigEndian(text.size(), 1) + text; };
  auto own = [](int last) { return '"' + Computer::own().address(last) + '"'; };
  std::string texts = text("IPADDRESS " + own(20)) + text("IPNETMASK \"255.255.255.0\"") +
                      text("IPGATEWAY " + own(1)) + text("MACUAA \"40000058D43C\"") +
                      text("PRINTERVIDPID 1 \"12AB3456\"");
  EXPECT_EQ(hex(answer),
            hex(bytesOf("00 00 84 00 00 00 00 01 00*4 03 'prn' 0C '_host-config' 04 '_udp' 05 'local' 00 "
                        "00 10 00 01 00 00 00 78") +
                bigEndian(texts.size(), 2) + texts));
  EXPECT_NE(other.find("PRINTERVIDPID 2"), other.npos);
  EXPECT_EQ(quit(), 0u);
}

TEST_F(NetDevice, PrintsWhatOneConnectionCarries) {
  device.order("job 291");
  Channel host(place, "01");
  Channel second(place, "01", false);
  device.waitForOutput("wants channel 1, which is taken");
  EXPECT_EQ(host.ask("A5 00 06 50 05 00 00 00 00", 18),
            "56 55 44 33 00 00 00 00 09 A5 00 06 40 05 00 00 01 23");
  // The end of the document and the end of the job in one segment.
  EXPECT_EQ(host.ask("'HELLO' 1B 2A 82 00 00 00 00 AC A5 00 06 50 05 01 00 01 23", 15),
            "56 55 44 33 00 00 00 00 06 A5 00 03 40 05 01");
  device.waitForOutput("printer: job 291: 13 bytes");
  EXPECT_EQ(contentOf("document-1.prn"), bytesOf("'HELLO' 1B 2A 82 00 00 00 00 AC"));
  EXPECT_NE(contentOf("bytes.txt").find("connection 1 < 56 55 44 33 00 00 00 00 01\n"), std::string::npos);
  EXPECT_EQ(quit(), 0u);
}

TEST_F(NetDevice, TakesNoDataWithoutPaperAndGoesOnAfterAPulledCable) {
  Channel host(place, "01");
  host.ask("A5 00 06 50 05 00 00 00 00", 18);
  device.order("paper out");
  device.order("send printer 'ready'");
  EXPECT_EQ(host.hear(14), "56 55 44 33 00 00 00 00 05 72 65 61 64 79");
  const std::string page = std::string(100'000, 'x') + bytesOf("1B 2A 82 00 00 00 00 AC");
  std::atomic<bool> isPrinted = false;
  std::thread printer([&] {
    EXPECT_EQ(host.send(page), static_cast<int>(page.size()));
    isPrinted = true;
  });
  device.order("off silent");
  EXPECT_FALSE(isPrinted);
  device.order("paper in");
  device.order("on");
  printer.join();
  host.ask("A5 00 06 50 05 01 00 00 01", 15);
  EXPECT_EQ(contentOf("document-1.prn"), page);

  device.order("off");
  EXPECT_EQ(host.receive(), "code 10054");
  EXPECT_EQ(Host(SOCK_STREAM).connect(place), int{WSAECONNREFUSED});
  device.order("move " + Computer::own().address(30));
  device.waitForOutput(Computer::own().address(30) + " port 9100");
  Channel again({ownNetwork(30), 9100}, "01");
  EXPECT_EQ(quit(), 0u);
}

TEST_F(NetDevice, SendsInTheSegmentsThatItIsToldTo) {
  Channel host(place, "01");
  const std::string kQuestion = "A5 00 05 50 E0 E1 03 01";
  const std::string answer = host.ask(kQuestion, 17);
  device.order("join 34");
  device.order("send printer 'ready'");  // 14 bytes, which wait for the answer and more
  EXPECT_EQ(host.send(bytesOf(kQuestion)), 8);
  device.order("send printer ''");
  EXPECT_EQ(host.receive().size(), 14 + 17 + 9u);
  device.order("segments 1");
  EXPECT_EQ(host.ask(kQuestion, 17), answer);
}

TEST_F(NetDevice, TellsItsCacheToWhoAsks) {
  Datagram host(place);
  device.order("stub 30");
  EXPECT_EQ(host.ask(kAskCache, 30).size(), 3 * 30 - 1u);
  std::string answer = host.hear();
  EXPECT_EQ(answer.size(), 3 * 61 - 1u);
  EXPECT_TRUE(answer.starts_with("56 55 44 33 00 00 00 01 00 00 00 01 00 00 00 00 80 00 00 01 ")) << answer;
  EXPECT_TRUE(answer.ends_with(" 00 00 00 00 00 00 00 00 00 00 00 00 00 11 01 00 00 12 02 00 00")) << answer;
}

TEST_F(NetDevice, TellsRegisteredHostsOfButtons) {
  Datagram host(place);
  device.order("refuse 2");
  const std::string head =
      "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 00 80 00 00 04 00 00 00 04 00 00 00 0";
  EXPECT_EQ(host.ask(kRegister, 28), head + "2");
  EXPECT_EQ(host.ask(kRegister, 28), head + "0");
  device.waitForOutput("registration of PC1\n");
  device.order("button 02");
  EXPECT_EQ(
      host.hear(),
      "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 2A 00 00 00 05 00 00 00 08 01 02 00 00 00 00 00 00");
  host.send(bytesOf("'VUD3' 00 00 00 01 00 00 00 02 00 00 00 2A 80 00 00 05 00*4"));
  device.waitForOutput("PC1 knows of the button");

  Channel panel(place, "04");
  device.order("button 04");
  EXPECT_EQ(panel.hear(), "56 55 44 33 00 00 00 00 08 01 04 00 00 00 00 00 00");
  EXPECT_EQ(quit(), 0u);
}

// What hosts have to live through.
TEST_F(NetDevice, SendsNonsenseThatLooksLikeItsAnswers) {
  Datagram host(place);
  host.ask(kAskCache, 61);
  const std::string storm = "storm " + Computer::own().address(20) + ":9100 " +
                            textOfAddress(host.place().address) + ':' + std::to_string(host.place().port) +
                            " 10";
  int known = 0;
  // A few at a time: what finds no room in the socket is lost.
  for (int i = 0; i < 300; ++i) {
    if (i % 10 == 0) device.order(storm);
    known += host.receive(8000).starts_with("VUD3");
  }
  EXPECT_GT(known, 100);
  EXPECT_LT(known, 300);

  Channel channel(place, "01");
  device.order("noise printer 5");
  EXPECT_FALSE(channel.receive().empty());
}

TEST_F(NetDevice, TakesAnotherAddressFromAHost) {
  Datagram host({ownNetwork(255), 9580});
  auto request = [&](uint32_t oldAddress, const std::string& lines) {
    host.send(bytesOf("'HCP1' 00 01 40 00 00 58 D4 3C 00*10") + bigEndian(oldAddress, 4) +
              bytesOf("00 01 00 00") + bigEndian(lines.size(), 4) + lines);
  };
  auto wanted = [](int last) {
    return "IPADDRESS " + Computer::own().address(last) + "\nIPNETMASK 255.255.255.0\nIPGATEWAY " +
           Computer::own().address(1) + "\n";
  };
  // It answers from its own address, which a connected socket does not hear.
  Host open(SOCK_DGRAM);
  open.set(SO_BROADCAST, 1);
  request(ownNetwork(20), wanted(40));
  device.waitForOutput(Computer::own().address(40) + " port 9100");
  request(ownNetwork(40), "IPDHCPENABLE 1\n");
  device.waitForOutput(Computer::own().address(100) + " port 9100");
  Channel there({ownNetwork(100), 9100}, "01");
  device.order("refuse 1");
  std::string datagram = bytesOf("'HCP1' 00 01 40 00 00 58 D4 3C 00*10") + bigEndian(ownNetwork(100), 4) +
                         bytesOf("00 01 00 00 00 00 00 0F 'IPDHCPENABLE 1' 0A");
  EXPECT_EQ(open.sendTo({ownNetwork(255), 9580}, datagram), static_cast<int>(datagram.size()));
  std::string answer = open.receive();
  ASSERT_EQ(answer.size(), 28u);
  EXPECT_EQ(hex(answer.substr(6, 6)), "40 00 00 58 D4 3C");
  EXPECT_EQ(hex(answer.substr(26)), "00 01");
  request(ownNetwork(100), wanted(50) + "MORE 1\n");
  device.waitForOutput("FAILURE request for an address: its text");
  EXPECT_EQ(quit(), 1u);
}

TEST_F(NetDevice, ScansWhatLiesOnTheGlass) {
  std::ofstream(Computer::own().file("C:\\page.raw"), std::ios::binary) << std::string(5000, 'p');
  device.order("scan C:\\page.raw");
  Channel host(place, "02");
  std::string scan = host.ask("1B 'SG' 00*5", 4000 + 1000 + 3 * 17);
  EXPECT_TRUE(scan.starts_with("56 55 44 33 00 00 00 0F A8 1B 73 64 A0 0F 00 00 00 70"));
  EXPECT_TRUE(scan.ends_with("70 56 55 44 33 00 00 00 00 08 1B 53 53 00 00 00 00 00"));
}

TEST_F(NetDevice, ReportsWhatAHostDoesWrong) {
  Datagram host(place), all({ownNetwork(255), 5353});
  host.send(bytesOf("'VUD3' 00*4"));
  device.waitForOutput("FAILURE no device knows the datagram 56 55 44 33 00 00 00 00");
  host.send(bytesOf("'VUD3' 00 00 00 01 00 00 00 02 00*4 80 00 00 05 00*4"));
  device.waitForOutput("FAILURE no device knows the datagram 56 55 44 33 00 00 00 01 00 00 00 02");
  all.send(kQuery + "x");
  device.waitForOutput("FAILURE no device knows the query");
  Host connection(SOCK_STREAM);
  connection.connect(place);
  connection.send("GET / HTTP/1.1");
  device.waitForOutput("it begins with 47 45 54");

  const std::string stranger = Computer::own().address(66) + ":9100";
  device.order("first " + stranger + " 'nonsense'");
  Host open(SOCK_DGRAM);
  open.sendTo(place, bytesOf(kAskCache));
  EXPECT_EQ(open.receive(), "nonsense");
  EXPECT_EQ(open.receive().size(), 61u);
  open.sendTo({ownNetwork(66), 9100}, "who are you?");
  device.waitForOutput("talks to the stranger " + stranger);
  EXPECT_EQ(quit(), 1u);
}
