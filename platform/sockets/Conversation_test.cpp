/*
 * Tests conversations between two processes and within one, and the lookup of neighbouring
 * computers. The caller program sends a long text and expects it back, while the test plays the
 * side that listens.
 */
#include "platform/sockets/Conversation.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <windows.h>
#include <winnetwk.h>

#include <filesystem>
#include <thread>

#include "platform/computer/TestProgram.h"

using platform::acceptFrom;
using platform::Computer;
using platform::Conversation;
using platform::Deadline;
using platform::listenAs;

namespace {

constexpr char kName[] = "echo/A name with blanks, as long as sockets' own addresses can never be: 108 bytes";

}  // namespace

TEST_PROGRAM(caller) {
  auto other = Conversation::with(kName);
  // Longer than the steps in which receive() grows its frame: 3000000 bytes take twelve of them.
  std::string text(3'000'000, 'x');
  if (!other.send(text) || other.receive() != text) return 1;
  // With a further word it stays alive in silence, so that the test can tell a quiet side from one
  // that has gone.
  if (words.size() > 1) Sleep(INFINITE);
  return 0;
}

TEST(Conversation, CarriesFramesWholeUntilOneSideGoes) {
  EXPECT_FALSE(Conversation::with(kName).isOpen());
  auto calls = listenAs(kName);
  auto program = Computer::own().start("caller stays");
  Conversation other = acceptFrom(calls);
  auto text = other.receive();
  ASSERT_TRUE(text && text->size() == 3'000'000);
  EXPECT_TRUE(other.isTrusted());
  EXPECT_TRUE(other.send(*text));
  // The program sleeps now, so here the deadline ends the wait. After the kill the same call,
  // without a deadline, must end because the other side is gone.
  EXPECT_FALSE(other.receive(Deadline(20))) << "it says nothing more";
  program.kill();
  EXPECT_FALSE(other.receive());
  EXPECT_FALSE(other.send("x"));
  // Closes the listener. Its name may remain in the folder, but a call to it must fail.
  calls = platform::Descriptor();
  EXPECT_FALSE(Conversation::with(kName).isOpen()) << "a name alone is nobody";
}

// The other side may send what it likes.
TEST(Conversation, BeginsWhereSomebodyHasPutAFolder) {
  constexpr char kPlace[] = "taken";
  // The folder is not empty, and a socket cannot simply be renamed over a folder, so listenAs()
  // has to get it out of the way.
  std::filesystem::create_directories(Computer::own().root() / "run" / kPlace / "x");
  auto calls = listenAs(kPlace);
  EXPECT_TRUE(Conversation::with(kPlace).isOpen());
}

TEST(Conversation, BelievesNoSize) {
  int ends[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
  Conversation one{platform::Descriptor(ends[0])};
  platform::Descriptor other(ends[1]);
  // Claims 100 bytes and sends 4. The limit of 99 must refuse it by the size alone: whoever began
  // to read would wait without end, as the other side stays open.
  const uint32_t frame[] = {100, 7};
  ASSERT_EQ(write(other, frame, sizeof frame), static_cast<ssize_t>(sizeof frame));
  EXPECT_FALSE(one.receive(Deadline(INFINITE), 99));
}

// A neighbour is an entry in hosts/ that leads to its folder. OFFICE is found in small letters,
// while GONE leads nowhere and counts as unknown.
TEST(Network, KnowsTheComputersThatHostsNames) {
  Computer neighbour;
  create_directory_symlink(neighbour.root(), Computer::own().root() / "hosts/OFFICE");
  create_directory_symlink("/nowhere", Computer::own().root() / "hosts/GONE");
  BYTE buffer[261];
  auto ask = [&](std::string name, DWORD size = sizeof buffer) {
    NETRESOURCEA resource{RESOURCE_GLOBALNET, RESOURCETYPE_ANY, 0, 0, nullptr, name.data(), nullptr, nullptr};
    LPSTR system;
    return WNetGetResourceInformationA(&resource, buffer, &size, &system);
  };
  EXPECT_EQ(ask("\\\\office"), ERROR_SUCCESS);
  EXPECT_STREQ(reinterpret_cast<NETRESOURCEA*>(buffer)->lpRemoteName, "\\\\office");
  // 20 bytes are too few for the structure with the name behind it.
  EXPECT_EQ(ask("\\\\office", 20), ERROR_MORE_DATA);
  for (const char* unknown : {"\\\\gone", "\\\\nobody", "office", "\\\\", "\\\\.."})
    EXPECT_EQ(ask(unknown), ERROR_BAD_NET_NAME) << unknown;
}
