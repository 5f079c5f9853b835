// A process can be killed while it owns a mutex, is about to own it, gives it back, or opens or closes it.
// The others must go on, each alone, and must be told when an owner has died.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <windows.h>

#include <atomic>
#include <deque>
#include <fstream>
#include <iterator>
#include <map>
#include <thread>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/base/SharedPage.h"
#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using namespace std::chrono_literals;
using platform::Computer;
using platform::Program;
using std::chrono::steady_clock;

namespace {

constexpr char kName[] = "QNLOG_vr__.log";

// Set to anything, it stretches the tests: 50 killed owners instead of 5, and 60 seconds per mode
// instead of 2.
const bool isLong = getenv("TEST_LONG") != nullptr;

/// What the contenders write while they own the mutex.
struct Room {
  // 0 when the last one left in order; the id of one killed inside stays until the next owner
  // swaps it out.
  std::atomic<uint32_t> inside;  // the one thread that is
  std::atomic<uint32_t> entries;
  std::atomic<uint32_t> faults;
};

platform::SharedPage<Room> enterRoom() {
  static const platform::Descriptor file(
      open(Computer::own().file("C:\\room").c_str(), O_RDWR | O_CREAT, 0666));
  // A new file grows to a page of zeros; one that already has this size keeps its counters, so a
  // contender can join at any time.
  if (ftruncate(file, sizeof(Room)) != 0) return nullptr;
  return platform::sharePage<Room>(file);
}

}  // namespace

// Speaks only once it has the mutex, so whoever has read the output can rely on that, and then
// holds it until killed.
TEST_PROGRAM(owner) {
  WaitForSingleObject(CreateMutexA(nullptr, FALSE, kName), INFINITE);
  puts("owns it");
  Sleep(INFINITE);
  return 0;
}

/// Takes the mutex again and again, opening it anew now and then. When somebody else always keeps it open, it
/// also hears of every owner that was killed in the room.
TEST_PROGRAM(contender) {
  bool isKept = words.at(1) == "kept";
  auto room = enterRoom();
  auto contend = [&] {
    for (uint32_t me = GetCurrentThreadId();;) {
      HANDLE mutex = CreateMutexA(nullptr, FALSE, kName);
      for (int i = 0; i < 20; ++i) {
        DWORD result = WaitForSingleObject(mutex, INFINITE);
        // Yields what the previous owner left behind: 0, or its id if it was killed between the
        // two exchanges.
        uint32_t killed = room->inside.exchange(me);
        // Abandoned is right even with an empty room, as an owner may die just before it enters or
        // just after it leaves. A left id without that answer is wrong only if the mutex is kept
        // open: otherwise the file may have been replaced, and the news lost with it.
        bool isRight = result == WAIT_ABANDONED || (result == WAIT_OBJECT_0 && !(isKept && killed));
        ++room->entries;
        // Another id here means that a second thread came in meanwhile.
        if (room->inside.exchange(0) != me || !isRight) ++room->faults;
        ReleaseMutex(mutex);
      }
      CloseHandle(mutex);
    }
  };
  std::thread second(contend);
  contend();
  return 0;
}

/// Appends 500 lines on each of 8 threads, as every process of the product does to the log.
TEST_PROGRAM(writer) {
  HANDLE mutex = CreateMutexA(nullptr, FALSE, kName);
  auto write = [&](int thread) {
    for (int i = 0; i < 500; ++i) {
      std::string line = "[" + words.at(1) + " " + std::to_string(thread) + " " + std::to_string(i) + "]\r\n";
      WaitForSingleObject(mutex, INFINITE);
      HANDLE file = CreateFileA("C:\\vr__.log", GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
      DWORD written, end = SetFilePointer(file, 0, nullptr, FILE_END);
      // Finding the end and writing there are separate steps: two writers that both found 900
      // would overwrite each other.
      SetFilePointer(file, static_cast<LONG>(end), nullptr, FILE_BEGIN);  // only the mutex keeps it free
      WriteFile(file, line.data(), static_cast<DWORD>(line.size()), &written, nullptr);
      CloseHandle(file);
      ReleaseMutex(mutex);
      // Leaves the thread 399 more lines to write, so that the kill is likely to come in the
      // middle of the work.
      if (i == 100) puts("writes");
    }
  };
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i) threads.emplace_back(write, i);
  for (auto& thread : threads) thread.join();
  return 0;
}

TEST(NamedMutex, BelongsToOneThreadThroughAllHandles) {
  HANDLE first = CreateMutexA(nullptr, TRUE, kName);
  // Asks for ownership in vain, as the mutex exists; the wait below is what brings the depth to 2.
  HANDLE second = CreateMutexA(nullptr, TRUE, kName);
  EXPECT_EQ(WaitForSingleObject(second, INFINITE), WAIT_OBJECT_0);
  std::thread([&] {
    EXPECT_EQ(WaitForSingleObject(first, 1), WAIT_TIMEOUT);
    EXPECT_FALSE(ReleaseMutex(first));
    EXPECT_EQ(GetLastError(), ERROR_NOT_OWNER);
  }).join();
  // Depth 2 to 1, then 1 to 0, both through the first handle although the second wait used the
  // other.
  EXPECT_TRUE(ReleaseMutex(first));
  EXPECT_TRUE(ReleaseMutex(first));
  EXPECT_FALSE(ReleaseMutex(second)) << "opening an existing mutex does not take it";
  // This thread ends without a release, so its mutex is abandoned and the next wait says so.
  std::thread([&] { EXPECT_EQ(WaitForSingleObject(first, 0), WAIT_OBJECT_0); }).join();
  EXPECT_EQ(WaitForSingleObject(first, 0), WAIT_ABANDONED);
  CloseHandle(first);
  CloseHandle(second);
}

TEST(NamedMutex, OfAKilledOwnerIsAbandoned) {
  HANDLE mutex = CreateMutexA(nullptr, FALSE, kName);
  for (int i = 0; i < (isLong ? 50 : 5); ++i) {
    Program owner = Computer::own().start("owner");
    owner.waitForOutput("owns it");
    // Shows that the other process really holds it, so that the waiter's answer can only come from
    // the kill.
    ASSERT_EQ(WaitForSingleObject(mutex, 0), WAIT_TIMEOUT);
    std::thread waiter([&] {
      EXPECT_EQ(WaitForSingleObject(mutex, INFINITE), WAIT_ABANDONED);
      EXPECT_TRUE(ReleaseMutex(mutex));
    });
    owner.kill();
    waiter.join();
    // The death is told once: after the waiter's proper release, the mutex is an ordinary free one
    // again.
    ASSERT_EQ(WaitForSingleObject(mutex, 0), WAIT_OBJECT_0);
    ReleaseMutex(mutex);
  }
  CloseHandle(mutex);
}

TEST(NamedMutex, SurvivesKilledProcesses) {
  auto room = enterRoom();
  for (const char* mode : {"kept", "not kept"}) {
    // In the first mode this handle keeps the object's file in use throughout, so it is not
    // replaced between contenders.
    HANDLE mutex = *mode == 'k' ? CreateMutexA(nullptr, FALSE, kName) : nullptr;
    std::deque<Program> contenders;
    // The quotes keep "not kept" together as one word for the contender.
    auto start = [&] { return Computer::own().start(std::string("contender \"") + mode + "\""); };
    for (int i = 0; i < 8; ++i) contenders.push_back(start());
    auto end = steady_clock::now() + (isLong ? 60s : 2s);
    // At least 10 kills, however slow they are, and more until the time is up.
    for (int kills = 1; kills <= 10 || steady_clock::now() < end; ++kills) {
      contenders.pop_front();  // kills the oldest, wherever it is
      contenders.push_back(start());
      auto limit = steady_clock::now() + 60s;
      // Waits for 100 more entries by whichever contenders live. The unsigned difference also
      // holds across an overflow: from 4,294,967,290 to 94 it is 100.
      for (uint32_t before = room->entries; room->entries - before < 100; std::this_thread::yield())
        ASSERT_LT(steady_clock::now(), limit) << "all have stopped after " << kills << " kills";
    }
    // Ends the remaining contenders first, so that none changes the room while it is checked and
    // emptied.
    contenders.clear();
    EXPECT_EQ(room->faults, 0u) << mode;
    // One killed inside has left its id, which would otherwise carry over into the next mode.
    room->inside = 0;
    if (mutex) CloseHandle(mutex);
  }
}

TEST(NamedMutex, KeepsTheLinesOfManyWritersWholeWhenOneIsKilled) {
  std::vector<Program> writers;
  for (int i = 0; i < 4; ++i) writers.push_back(Computer::own().start("writer " + std::to_string(i)));
  writers[0].waitForOutput("writes");
  writers[0].kill();
  for (int i = 1; i < 4; ++i) EXPECT_EQ(writers[i].wait(), 0u);

  std::map<std::string, int> times;
  std::ifstream log(Computer::own().file("C:\\vr__.log"), std::ios::binary);
  // A torn line has no line end, so the next one follows on it: "[0 3 1[1 2 7]" counts as "[1 2
  // 7]". The "\r" stays, since getline only removes the "\n".
  for (std::string line; std::getline(log, line);)
    if (size_t begin = line.rfind('['); begin != line.npos) ++times[line.substr(begin)];  // after a torn one
  // Starts at 1, because how far the killed writer 0 got is unknown.
  for (int writer = 1; writer < 4; ++writer)
    for (int thread = 0; thread < 8; ++thread)
      for (int i = 0; i < 500; ++i) {
        std::string line =
            "[" + std::to_string(writer) + " " + std::to_string(thread) + " " + std::to_string(i) + "]\r";
        // 0 would mean a line that was lost, overwritten or torn, 2 one that was written twice.
        ASSERT_EQ(times[line], 1) << line;
      }
}
