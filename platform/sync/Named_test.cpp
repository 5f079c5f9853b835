#include <gtest/gtest.h>
#include <windows.h>

#include <thread>

TEST(NamedObject, IsNewOnlyUntilItIsClosed) {
  const char* name = "vr__ Finished Event / ../50%";
  HANDLE first = CreateEventA(nullptr, TRUE, TRUE, name);
  ASSERT_TRUE(first);
  EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
  HANDLE second = CreateEventA(nullptr, TRUE, FALSE, name);
  EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
  EXPECT_NE(first, second);
  EXPECT_EQ(WaitForSingleObject(second, 0), WAIT_OBJECT_0);

  EXPECT_FALSE(CreateMutexA(nullptr, FALSE, name));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);

  CloseHandle(first);
  CloseHandle(second);
  HANDLE again = CreateEventA(nullptr, TRUE, FALSE, name);
  EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
  EXPECT_EQ(WaitForSingleObject(again, 0), WAIT_TIMEOUT);
  CloseHandle(again);
}

TEST(NamedMutex, BelongsToOneThreadThroughAllHandles) {
  HANDLE first = CreateMutexA(nullptr, TRUE, "QNLOG_vr__.log");
  HANDLE second = CreateMutexA(nullptr, TRUE, "QNLOG_vr__.log");
  EXPECT_EQ(WaitForSingleObject(second, INFINITE), WAIT_OBJECT_0);
  std::thread([&] {
    EXPECT_EQ(WaitForSingleObject(first, 1), WAIT_TIMEOUT);
    EXPECT_FALSE(ReleaseMutex(first));
    EXPECT_EQ(GetLastError(), ERROR_NOT_OWNER);
  }).join();
  EXPECT_TRUE(ReleaseMutex(first));
  EXPECT_TRUE(ReleaseMutex(first));
  EXPECT_FALSE(ReleaseMutex(second)) << "opening an existing mutex does not take it";
  std::thread([&] { EXPECT_EQ(WaitForSingleObject(first, 0), WAIT_OBJECT_0); }).join();
  EXPECT_EQ(WaitForSingleObject(first, 0), WAIT_ABANDONED);
  CloseHandle(first);
  CloseHandle(second);
}
