#include <gtest/gtest.h>
#include <windows.h>

#include <set>

TEST(Handle, ClosedValueAnswersInvalidHandleAndNeverFindsANewerObject) {
  std::set<HANDLE> seen;
  for (int i = 0; i < 10000; ++i) {
    HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
    ASSERT_TRUE(event);
    auto value = reinterpret_cast<uintptr_t>(event);
    ASSERT_TRUE(value % 4 == 0 && value < 0x100000000) << value;
    ASSERT_TRUE(seen.insert(event).second) << "the value " << value << " came back";
    ASSERT_TRUE(CloseHandle(event));
    SetLastError(0);
    ASSERT_FALSE(SetEvent(event));
    ASSERT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  }
}

TEST(Handle, ForeignValuesAreInvalid) {
  for (uintptr_t value : {uintptr_t{0}, uintptr_t{1}, uintptr_t{0xFFFFFFFC}, ~uintptr_t{0}}) {
    SetLastError(0);
    EXPECT_FALSE(CloseHandle(reinterpret_cast<HANDLE>(value)));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  }
}
