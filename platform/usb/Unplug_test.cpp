/*
 * Runs device programs as separate processes and checks what handles and discoveries on the
 * printing side see when such a program is killed, stopped, plugged in anew, run by another
 * account, or answers nonsense. The helper programs print a line once they are ready, and a test
 * waits for it before it opens anything. discover goes the way of an ordinary Windows program,
 * from the SetupDi list to an open, and its count is what most checks rest on.
 */
#include <setupapi.h>
#include <sys/socket.h>

#include <csignal>
#include <filesystem>
#include <iostream>
#include <random>
#include <thread>

#include "platform/computer/Squatter.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/devices/usb/TestDevice.h"
#include "platform/usb/Bus.h"

using namespace platform;
using namespace std::chrono_literals;

/// A device in a process of its own, there until told to stop or killed.
TEST_PROGRAM(device) {
  UsbDevice device;
  device.plug(kAllInOne);
  puts("is there");
  std::string line;
  std::getline(std::cin, line);
  // SIGSTOP halts every thread but closes nothing: the listening socket stays in the bus folder,
  // and nobody accepts from it any more.
  return raise(SIGSTOP);
}

/// Plugs in the same device as its neighbour has, and many things that only look like one.
TEST_PROGRAM(impostor) {
  // Has to come first, so that the device and the squatted names belong to the other account.
  becomeOrdinaryUser();
  UsbDevice device;
  device.plug(kAllInOne);
  std::vector<std::string> names;
  for (int i = 0; i < 50; ++i) names.push_back("usb/" + std::to_string(i));
  squat("socket", names);
}

/// The cable of a nervous person.
TEST_PROGRAM(flicker) {
  UsbDevice device;
  // Has no way out, so only a kill ends it, at whatever point of plugging or unplugging it has
  // reached.
  for (;;) {
    device.plug(kAllInOne);
    puts("is there");
    device.unplug();
  }
}

namespace {

Program startDevice() {
  Program program = Computer::own().start("device");
  program.waitForOutput("is there");
  return program;
}

// How many interfaces a discovery finds and can open.
int discover(const GUID& kind) {
  HDEVINFO set = SetupDiGetClassDevsA(&kind, nullptr, nullptr, DIGCF_PRESENT | DIGCF_DEVICEINTERFACE);
  SP_DEVICE_INTERFACE_DATA interface { sizeof interface, {}, 0, 0 };
  int opened = 0;
  for (DWORD i = 0; SetupDiEnumDeviceInterfaces(set, nullptr, &kind, i, &interface); ++i) {
    // The detail record ends in a path of one char; the derived struct puts 256 more behind it.
    // cbSize is 5, four bytes for itself and one for that char, while the real room is told by
    // sizeof detail.
    struct : SP_DEVICE_INTERFACE_DETAIL_DATA_A {
      char rest[256];
    } detail{{5, ""}, ""};
    EXPECT_TRUE(SetupDiGetDeviceInterfaceDetailA(set, &interface, &detail, sizeof detail, nullptr, nullptr));
    // The device can vanish between the listing and this open, so a failure is allowed, but only
    // as ERROR_FILE_NOT_FOUND. A successful CloseHandle returns 1, which is what gets counted.
    HANDLE file = open(detail.DevicePath);
    if (file == INVALID_HANDLE_VALUE)
      EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
    else
      opened += CloseHandle(file);
  }
  // The loop ends on any failure of the enumeration; this tells the end of the list from the
  // others.
  EXPECT_EQ(GetLastError(), ERROR_NO_MORE_ITEMS);
  SetupDiDestroyDeviceInfoList(set);
  return opened;
}

}  // namespace

TEST(Unplugging, IsTheEndOfTheDeviceProgram) {
  Program program = startDevice();
  HANDLE out = open("\\\\?\\prn1\\PIPE00", FILE_FLAG_OVERLAPPED), in = open("\\\\?\\prn1\\PIPE01");
  Later page;
  // The device program never takes print data, so 1 << 20 bytes, one MiB, are still under way when
  // it is killed.
  page.write(out, std::string(1 << 20, 'x'));
  // This handle was opened without FILE_FLAG_OVERLAPPED, so its read blocks and needs a thread.
  // Whether the read begins before or after the kill, the outcome has to be the same.
  std::thread reader([&] { EXPECT_EQ(read(in), (Outcome{ERROR_GEN_FAILURE, ""})); });
  program.kill();
  reader.join();
  EXPECT_EQ(page.end(), (Outcome{ERROR_GEN_FAILURE, ""}));
  page.write(out, "more");
  EXPECT_EQ(page.end(), (Outcome{ERROR_GEN_FAILURE, ""}));

  EXPECT_EQ(open("\\\\?\\prn1"), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 0);
  // A killed program does not get to ~UsbListener, which would unlink the socket file. By now an
  // open and a discovery have come across the leftover, and it has to be gone.
  EXPECT_TRUE(std::filesystem::is_empty(Computer::own().root() / "run/usb")) << "its socket";

  Program again = startDevice();
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 1);
  EXPECT_EQ(read(in).code, ERROR_GEN_FAILURE) << "the old handle stays without a device";
  CloseHandle(in);
  CloseHandle(out);
}

TEST(Unplugging, AndPluggingInAgainChangesPathAndPort) {
  UsbDevice device;
  device.plug(kAllInOne);
  HANDLE old = open("\\\\?\\prn1\\PIPE01", FILE_FLAG_OVERLAPPED);
  Later reply;
  reply.read(old);
  UsbDescription moved = kAllInOne;
  moved.interfaces[0].path = "\\\\?\\prn1b";
  // There is no unplug before this: plugging in again must by itself end the requests on the old
  // path, and the read pending there shows it.
  device.plug(moved);
  EXPECT_EQ(reply.end(), (Outcome{ERROR_GEN_FAILURE, ""}));
  EXPECT_EQ(open("\\\\?\\prn1"), INVALID_HANDLE_VALUE);
  HANDLE pipe = open("\\\\?\\prn1b\\PIPE00", FILE_FLAG_OVERLAPPED);
  Later page;
  page.write(pipe, "page");
  EXPECT_EQ(device.take(kPrintData, kSoon)->bytes, "page");
  EXPECT_EQ(page.end().code, 0u);
  CloseHandle(pipe);
  CloseHandle(old);
}

/// Documents would go to him, and a scan would be his picture.
TEST(Plugging, ConcernsNoOtherAccounts) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  Program impostor = Computer::own().start("impostor");
  impostor.waitForOutput("there");
  // Starts once the impostor is ready, so only the discoveries, the open and the start of the real
  // device are timed. Waiting 2 s for each of the 50 names would take 100 s, far beyond the limit.
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 0);
  EXPECT_EQ(open("\\\\?\\prn1"), INVALID_HANDLE_VALUE);
  Program program = startDevice();
  // The same description under the own account is found, so the 0 above is due to the account and
  // not to a discovery that finds nothing at all.
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 1);
  EXPECT_LT(std::chrono::steady_clock::now() - start, 20s) << "each of his would take 2 s";
}

TEST(Unplugging, DuringDiscoveriesDoesNoHarm) {
  Program flicker = Computer::own().start("flicker");
  flicker.waitForOutput("is there");
  // Counts discoveries that found the device, not rounds: one that falls into a gap returns 0 and
  // leaves the number as it is.
  for (int found = getenv("TEST_LONG") ? 3000 : 30; found > 0;) {
    int now = discover(GUID_DEVINTERFACE_USBPRINT);
    EXPECT_LE(now, 1);
    found -= now;
  }
  flicker.kill();
  // The kill may have come in the middle of plugging, and even then nothing may be left that a
  // discovery takes for a device.
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 0);
  UsbDevice device;
  device.plug(kAllInOne);
  EXPECT_EQ(discover(GUID_DEVINTERFACE_USBPRINT), 1);
}

// It may stand in a debugger, or somebody has pressed Ctrl-Z.
TEST(Unplugging, IsWhatAStoppedDeviceProgramLooksLike) {
  Program program = startDevice();
  HANDLE pipe = open("\\\\?\\prn1\\PIPE00", FILE_FLAG_OVERLAPPED);
  Later page;
  page.write(pipe, std::string(1 << 20, 'x'));
  program.tell("stop");
  // tell does not wait for the program to stop, so this repeats until a discovery can no longer
  // open the device.
  while (discover(GUID_DEVINTERFACE_USBPRINT) == 1) {
  }
  // The stopped program neither finishes the write nor closes its connection. CancelIo then has to
  // end it without any answer from the device.
  EXPECT_FALSE(page.hasEnded());
  EXPECT_TRUE(CancelIo(pipe));
  EXPECT_EQ(page.end(false), (Outcome{ERROR_GEN_FAILURE, ""}));
  CloseHandle(pipe);
}

// Lets itself be opened, and gives one answer to the first request.
static void lie(int socket, const std::string& answer) {
  const BusEntry entry{{}, 0, "\\\\?\\liar", ""};
  const BusFrame list{0, 0, 0, sizeof entry}, opened{};
  // Each list request gets the one entry on a connection of its own. Anything else is taken for an
  // open, after which come one request, the prepared answer and the end of the connection.
  for (;;) {
    Descriptor program(accept(socket, nullptr, nullptr));
    BusFrame request;
    recv(program, &request, sizeof request, MSG_WAITALL);
    if (request.what == kBusList) {
      send(program, &list, sizeof list, 0);
      send(program, &entry, sizeof entry, 0);
      continue;
    }
    // The temporary string lives until the end of this statement and only swallows what follows
    // the request.
    recv(program, std::string(request.size, '?').data(), request.size, MSG_WAITALL);
    send(program, &opened, sizeof opened, 0);
    recv(program, &request, sizeof request, MSG_WAITALL);
    // The other side may have hung up already; without MSG_NOSIGNAL the SIGPIPE would end the
    // whole test process.
    send(program, answer.data(), answer.size(), MSG_NOSIGNAL);
    return;
  }
}

TEST(DeviceProgram, ThatAnswersNonsenseIsAsGoodAsUnplugged) {
  Descriptor socket = busFolder().listen("liar", SOCK_STREAM);
  auto readAnswer = [&](const BusFrame& frame, const std::string& bytes) {
    std::thread liar(lie, static_cast<int>(socket),
                     std::string(reinterpret_cast<const char*>(&frame), sizeof frame) + bytes);
    HANDLE device = open("\\\\?\\liar");
    // Asks for 8 bytes, which makes an answer of 5000 too long.
    Outcome outcome = read(device, 8);
    liar.join();
    CloseHandle(device);
    return outcome;
  };
  const BusFrame kAnswers[] = {
      {1, ERROR_SUCCESS, 5000, 5000},     // more than was asked for
      {1, ERROR_SUCCESS, 0, 0xFFFFFFFF},  // the same, for ever
      {1, ERROR_IO_INCOMPLETE, 0, 0},     // it would still be pending
      {7, ERROR_SUCCESS, 0, 0},           // nobody has asked that
  };
  for (const BusFrame& answer : kAnswers)
    EXPECT_EQ(readAnswer(answer, std::string(5000, '\0')), (Outcome{ERROR_GEN_FAILURE, ""}))
        << answer.what << " " << answer.size;

  // The default seed is the same in every run, so a failing round comes again.
  std::minstd_rand random;
  for (int round = getenv("TEST_LONG") ? 5000 : 300; round > 0; --round) {
    auto below = [&](uint32_t end) { return static_cast<uint32_t>(random() % end); };
    std::string bytes(below(60), '\0');
    for (char& byte : bytes) byte = static_cast<char>(below(3));
    // The outcome does not matter here, only that the read returns. The small ranges, such as 0 to
    // 2 for the first field, make many frames almost right.
    readAnswer({below(3), below(2), below(20), below(20)}, bytes);
  }
  // Closing a Unix socket leaves its file behind, so the name has to be removed by hand.
  unlink((busFolder().path + "liar").c_str());
}
