#include <gtest/gtest.h>
#include <heapapi.h>

#include <cstring>
#include <string>

TEST(GlobalMemory, IsThereUntilItIsFreed) {
  HGLOBAL memory = GlobalAlloc(GHND, 5);
  ASSERT_TRUE(memory);
  EXPECT_EQ(GlobalSize(memory), 5u);
  auto* bytes = static_cast<char*>(GlobalLock(memory));
  EXPECT_EQ(std::string(bytes, 5), std::string(5, '\0'));
  std::memcpy(bytes, "glass", 5);
  GlobalUnlock(memory);
  EXPECT_EQ(GlobalLock(memory), bytes);

  EXPECT_FALSE(CloseHandle(memory));
  EXPECT_FALSE(GlobalFree(memory));
  EXPECT_FALSE(GlobalLock(memory));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  EXPECT_EQ(GlobalFree(memory), memory);
}
