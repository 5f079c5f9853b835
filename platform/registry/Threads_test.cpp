/*
 * Lets one thread write a pair of equal numbers, 1 to 300, into one value, while four others open
 * the key and read it again and again, and a fifth makes and deletes a key below it. The flag ends
 * the loops after the last write, so it must be set before the joins.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "platform/computer/TestKey.h"

// A reader never sees a value older than one it has seen, nor half of one, while keys around it come and go.
TEST(Registry, ThreadsReadWhatOthersWrite) {
  constexpr DWORD kLast = 300;
  TestKey key("Software\\Threads");
  std::atomic<bool> done = false;
  std::vector<std::thread> readers;
  for (int i = 0; i < 4; ++i)
    readers.emplace_back([&] {
      for (DWORD newest = 0; !done;) {
        HKEY opened;
        ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software\\Threads", 0, KEY_READ, &opened),
                  ERROR_SUCCESS);
        DWORD pair[2] = {}, size = sizeof pair;
        LONG code = RegQueryValueExA(opened, "pair", nullptr, nullptr, reinterpret_cast<BYTE*>(pair), &size);
        // The value may be missing only until this reader has seen it; the pair is then still 0
        // and 0.
        ASSERT_TRUE(code == ERROR_SUCCESS || (code == ERROR_FILE_NOT_FOUND && newest == 0)) << code;
        ASSERT_TRUE(pair[0] == pair[1] && pair[0] >= newest) << pair[0] << ' ' << pair[1] << ' ' << newest;
        newest = pair[0];
        ASSERT_EQ(RegCloseKey(opened), ERROR_SUCCESS);
      }
    });
  std::thread neighbour([&] {
    while (!done) {
      TestKey("below", key).set("value", "x");
      ASSERT_EQ(RegDeleteKeyA(key, "below"), ERROR_SUCCESS);
    }
  });
  for (DWORD number = 1; number <= kLast; ++number) {
    DWORD pair[] = {number, number};
    EXPECT_EQ(key.set("pair", {reinterpret_cast<char*>(pair), sizeof pair}, REG_BINARY), ERROR_SUCCESS);
  }
  done = true;
  for (auto& reader : readers) reader.join();
  neighbour.join();
}
