#include "platform/computer/Growth.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include "platform/computer/Computer.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/include/winuser.h"
#include "platform/threads/Carrier.h"

namespace platform {
namespace {

long count(const std::filesystem::path& folder) {
  std::error_code isMissing;
  return static_cast<long>(std::distance(std::filesystem::directory_iterator(folder, isMissing), {}));
}

long countThreads() {
  for (DWORD id : dismissCarriers())
    while (std::filesystem::exists("/proc/self/task/" + std::to_string(id))) std::this_thread::yield();
  return count("/proc/self/task");
}

long countWindows() {
  long count = 0;
  static constexpr WNDENUMPROC addChild = [](HWND, LPARAM count) -> BOOL {
    return ++*reinterpret_cast<long*>(count), TRUE;
  };
  WNDENUMPROC add = [](HWND window, LPARAM count) -> BOOL {
    ++*reinterpret_cast<long*>(count);
    return EnumChildWindows(window, addChild, count), TRUE;
  };
  EnumWindows(add, reinterpret_cast<LPARAM>(&count));
  return count;
}

}  // namespace

Usage measureUsage() {
  long threads = countThreads();
  std::ifstream maps("/proc/self/maps");
  long mappings = std::count(std::istreambuf_iterator<char>(maps), {}, '\n');
  return {threads,
          count("/proc/self/fd"),
          mappings,
          static_cast<long>(mallinfo2().uordblks),
          count(Computer::own().root() / "run/obj"),
          gdi::countObjects(),
          countWindows()};
}

long countThreadsAndFiles() {
  long threads = countThreads();
  return threads + count("/proc/self/fd");
}

void expectNoGrowth(const std::function<void()>& step, long ownBytes) {
  constexpr int kHundreds = 10;
  const long allowedBytes = 100 * ownBytes + 1000;
  step();
  // The heap settles only after a while: the computer remembers some of what it was asked.
  Usage before, after = measureUsage();
  int hundreds = 0;
  do {
    before = after;
    for (int round = 0; round < 100; ++round) step();
    after = measureUsage();
  } while (after.heap > before.heap + allowedBytes && ++hundreds < kHundreds);
  // A carrier that has rested long enough ends by itself, and the system lists it a moment longer.
  for (int looks = 0; after.threads > before.threads && looks < 100; ++looks) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    after.threads = countThreads();
  }
  EXPECT_LT(hundreds, kHundreds) << after.heap - before.heap << " bytes in a hundred rounds";
  EXPECT_LE(after.threads, before.threads);
  EXPECT_LE(after.files, before.files);
  EXPECT_LE(after.gdiObjects, before.gdiObjects);
  EXPECT_LE(after.windows, before.windows);
  // A sanitizer keeps what was freed, and the heap may take one now and then.
  EXPECT_TRUE(after.heap == 0 || after.mappings < before.mappings + 10) << after.mappings - before.mappings;
}

}  // namespace platform
