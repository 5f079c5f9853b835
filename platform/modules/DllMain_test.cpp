/*
 * Loads copies of a probe module whose DllMain leads back into the test, and checks how loading,
 * unloading, references, the last error and threads behave around it. The fixture hands out the
 * address of its static call through the environment variable PROBE_DLLMAIN, and call passes
 * module and reason on to dllMain. A test sets dllMain before its first load. Because that hook is
 * static and often captures locals by reference, the modules have to be unloaded before those
 * locals go.
 */
#include <gmock/gmock.h>
#include <windows.h>

#include <atomic>
#include <functional>
#include <latch>
#include <thread>

#include "platform/computer/Computer.h"

using platform::Computer;
using testing::ElementsAre;

namespace {

/// Each test decides what the DllMain of the probe module does.
class DllMainTest : public testing::Test {
protected:
  using Body = std::function<BOOL(HMODULE module, DWORD reason)>;

  DllMainTest() {
    char address[20];
    // "0x", 16 digits and the final null take 19 of the 20 bytes.
    snprintf(address, sizeof address, "%p", reinterpret_cast<void*>(&call));
    setenv("PROBE_DLLMAIN", address, 1);
    // The same file under two names gives two modules with one hook; nameOf tells them apart.
    for (const char* name : {"probe.dll", "other.dll"}) Computer::own().install("probe.dll", name);
    Computer::own().install("pattern.dll", "pattern.dll");
  }

  static std::string nameOf(HMODULE module) {
    char path[MAX_PATH] = "";
    GetModuleFileNameA(module, path, sizeof path);
    // Without a backslash, npos + 1 is 0 and the whole text stays.
    return std::string(path).substr(std::string(path).rfind('\\') + 1);
  }

  static inline Body dllMain;

private:
  static BOOL call(HINSTANCE module, DWORD reason, LPVOID) { return dllMain(module, reason); }
};

TEST_F(DllMainTest, RunsAtRealLoadAndUnloadOnly) {
  std::vector<DWORD> reasons;
  dllMain = [&](HMODULE module, DWORD reason) {
    reasons.push_back(reason);
    EXPECT_EQ(GetModuleHandleA("probe"), module);
    EXPECT_EQ(nameOf(module), "probe.dll");
    return TRUE;
  };
  HMODULE module = LoadLibraryA("probe");
  EXPECT_EQ(LoadLibraryA("probe"), module);
  // Two loads made two references; this takes the count to 1, so no detach may have run yet.
  FreeLibrary(module);
  EXPECT_THAT(reasons, ElementsAre(DLL_PROCESS_ATTACH));
  FreeLibrary(module);
  EXPECT_THAT(reasons, ElementsAre(DLL_PROCESS_ATTACH, DLL_PROCESS_DETACH));
}

TEST_F(DllMainTest, MayLoadAndFreeModules) {
  dllMain = [](HMODULE self, DWORD reason) {
    HMODULE other = LoadLibraryA("pattern");
    EXPECT_TRUE(GetProcAddress(other, "PatternVisit"));
    EXPECT_TRUE(FreeLibrary(other));
    EXPECT_FALSE(GetModuleHandleA("pattern"));
    // Itself too, while it is not on its way out; but not the reference of the load.
    EXPECT_EQ(LoadLibraryA("probe"), reason == DLL_PROCESS_ATTACH ? self : nullptr);
    // On attach the load above raised the count from 1 to 2, so this free succeeds and the next
    // one, at 1, is refused. On detach the count is already 0, so the load and both frees fail.
    EXPECT_EQ(FreeLibrary(self), reason == DLL_PROCESS_ATTACH);
    EXPECT_FALSE(FreeLibrary(self));
    return TRUE;
  };
  HMODULE module = LoadLibraryA("probe");
  EXPECT_TRUE(FreeLibrary(module));
  EXPECT_FALSE(FreeLibrary(module));
}

TEST_F(DllMainTest, RefusesTheLoad) {
  std::vector<DWORD> reasons;
  dllMain = [&](HMODULE, DWORD reason) {
    reasons.push_back(reason);
    return FALSE;
  };
  EXPECT_FALSE(LoadLibraryA("probe"));
  EXPECT_EQ(GetLastError(), ERROR_DLL_INIT_FAILED);
  EXPECT_FALSE(GetModuleHandleA("probe"));
  // A refused attach is still followed by a detach before LoadLibraryA returns.
  EXPECT_THAT(reasons, ElementsAre(DLL_PROCESS_ATTACH, DLL_PROCESS_DETACH));
}

TEST_F(DllMainTest, LastErrorOfASuccessfulCallStays) {
  dllMain = [](HMODULE, DWORD) {
    SetLastError(ERROR_FILE_NOT_FOUND);
    return TRUE;
  };
  // The hook sets a different error on attach and on detach, so finding this one again shows that
  // both calls were shielded.
  SetLastError(ERROR_IO_PENDING);
  FreeLibrary(LoadLibraryA("probe"));
  EXPECT_EQ(GetLastError(), ERROR_IO_PENDING);
}

// A second thread wants the module while its DllMain runs, once for the load and once for the unload.
TEST_F(DllMainTest, OtherThreadsWaitForItsEnd) {
  for (DWORD moment : {DLL_PROCESS_ATTACH, DLL_PROCESS_DETACH}) {
    std::atomic<bool> inside = false;
    std::thread second;
    dllMain = [&](HMODULE, DWORD reason) {
      // Finds true if two DllMain calls ever overlap.
      EXPECT_FALSE(inside.exchange(true));
      // Only the first matching call starts the thread. In the detach round the second thread
      // loads the module afresh, so its own detach comes through here again.
      if (reason == moment && !second.joinable()) {
        std::latch asked(1);
        second = std::thread([&] {
          // A look-up by name does not wait: it misses the busy module at once, while LoadLibraryA
          // below blocks.
          EXPECT_FALSE(GetModuleHandleA("probe"));
          asked.count_down();
          HMODULE module = LoadLibraryA("probe");
          EXPECT_FALSE(inside);
          EXPECT_TRUE(FreeLibrary(module));
        });
        // Holds DllMain open until the second thread is about to call LoadLibraryA.
        asked.wait();
        Sleep(20);  // time for a fault to show
      }
      inside = false;
      return TRUE;
    };
    FreeLibrary(LoadLibraryA("probe"));
    // The hook and the thread refer to locals of this round, so both must be done before the next
    // one.
    second.join();
    EXPECT_FALSE(GetModuleHandleA("probe"));
  }
}

// Two modules that load each other on two threads: to wait for each other would be for ever.
TEST_F(DllMainTest, ModulesMayLoadEachOther) {
  for (int i = 0; i < 100; ++i) {
    std::atomic<int> inside = 0;
    dllMain = [&](HMODULE module, DWORD reason) {
      if (reason == DLL_PROCESS_DETACH) return TRUE;
      // Each attach waits until the other has begun too. So both modules are busy, each on its own
      // thread, when they ask for each other.
      ++inside;
      inside.notify_all();
      while (inside < 2) inside.wait(1);
      HMODULE other = LoadLibraryA(nameOf(module) == "probe.dll" ? "other" : "probe");
      EXPECT_TRUE(other);
      EXPECT_TRUE(FreeLibrary(other));
      return TRUE;
    };
    std::thread second([] { EXPECT_TRUE(FreeLibrary(LoadLibraryA("other"))); });
    EXPECT_TRUE(FreeLibrary(LoadLibraryA("probe")));
    second.join();
  }
}

TEST_F(DllMainTest, ManyThreadsLoadAndFree) {
  std::atomic<int> loaded[2] = {};
  dllMain = [&](HMODULE module, DWORD reason) {
    int change = reason == DLL_PROCESS_ATTACH ? 1 : -1;
    // Index 1 is the probe, 0 the other. The count must be 1 after an attach and 0 after a detach;
    // 2 would mean a second load before the first was undone.
    EXPECT_EQ(loaded[nameOf(module) == "probe.dll"] += change, reason == DLL_PROCESS_ATTACH);
    return TRUE;
  };
  std::vector<std::thread> threads;
  for (int t = 0; t < 8; ++t) {
    threads.emplace_back([&, t] {
      for (int i = 0; i < 500; ++i) {
        // Adding t makes neighbouring threads start on different modules: thread 0 on the other,
        // thread 1 on the probe.
        bool isProbe = (i + t) % 2;
        HMODULE module = LoadLibraryA(isProbe ? "probe" : "other");
        // While this thread has its reference, nobody else's free may detach the module.
        EXPECT_EQ(loaded[isProbe], 1);
        EXPECT_TRUE(GetProcAddress(module, "ProbeThread"));
        EXPECT_TRUE(FreeLibrary(module));
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(loaded[0] + loaded[1], 0);
}

TEST_F(DllMainTest, ThreadKeepsItsModuleUntilItEnds) {
  dllMain = [](HMODULE, DWORD) { return TRUE; };
  HMODULE module = LoadLibraryA("probe"), held;
  auto body = reinterpret_cast<LPTHREAD_START_ROUTINE>(GetProcAddress(module, "ProbeThread"));
  ASSERT_TRUE(
      GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCSTR>(body), &held));
  EXPECT_EQ(held, module);
  HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  HANDLE thread = CreateThread(nullptr, 0, body, event, 0, nullptr);
  // The look-up by address raised the count from 1 to 2, and this takes it back to 1. The test
  // never frees held itself, so the module may go only with the thread.
  EXPECT_TRUE(FreeLibrary(module));
  EXPECT_EQ(GetModuleHandleA("probe"), module);
  SetEvent(event);
  WaitForSingleObject(thread, INFINITE);
  DWORD code = 0;
  EXPECT_TRUE(GetExitCodeThread(thread, &code));
  EXPECT_EQ(code, 1063u);
  EXPECT_FALSE(GetModuleHandleA("probe"));
}

}  // namespace
