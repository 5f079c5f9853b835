#include "framework/base/Data.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

std::string unread(const Data& data) {
  return {data.data(), data.data() + data.size()};
}

TEST(Data, IsReadFromTheFront) {
  Data data("ABCDEF");
  unsigned char* start = data.data();
  data.consume(2, false);
  EXPECT_EQ(unread(data), "CDEF");
  EXPECT_EQ(data.data(), start + 2);
  data.consume(5, false);
  EXPECT_EQ(unread(data), "CDEF") << "no partial skip";
  data.append(Data("GH"));
  EXPECT_EQ(unread(data), "CDEFGH");
  data.consume(7, true);
  EXPECT_EQ(unread(data), "CDEFGH");
}

TEST(Data, IsCopiedWithoutWhatWasRead) {
  Data data("ABCD");
  data.consume(1, false);
  data.setStatus(1460);
  data.setAttribute(3);
  Data copy(data), assigned("other");
  assigned = data;
  for (const Data* each : {&copy, &assigned}) {
    EXPECT_EQ(unread(*each), "BCD");
    EXPECT_EQ(each->getStatus(), 1460);
    EXPECT_EQ(each->getAttribute(), 3);
  }
  data.clear();
  EXPECT_EQ(data.size() + data.getStatus() + data.getAttribute(), 0u);
}

TEST(Data, TakesItsOwnBytes) {
  Data data("ABCD");
  data.consume(1, false);
  data.append(data);
  EXPECT_EQ(unread(data), "BCDBCD");
  data.assign(data.data() + 2, 3);
  EXPECT_EQ(unread(data), "DBC");
}

TEST(Data, TakesAShorterRecordAsItsTail) {
  Data cache(6, 0xFF);
  const unsigned char record[] = {'a', 'b', 'c', 'd', 'e', 'f', 'g'};
  EXPECT_FALSE(cache.setTail(record, 7));
  EXPECT_EQ(cache.size(), 6u);
  EXPECT_TRUE(cache.setTail(record, 2));
  EXPECT_EQ(unread(cache), "ab");
  EXPECT_TRUE(cache.setTail(record + 2, 2));
  EXPECT_EQ(unread(cache), "cd");
}

TEST(Data, BeginsWithWhatIsNotLonger) {
  Data data("xABC");
  data.consume(1, false);
  EXPECT_TRUE(data.beginsWith(Data("AB")));
  EXPECT_TRUE(data.beginsWith(Data()));
  EXPECT_TRUE(data.beginsWith(data));
  EXPECT_FALSE(data.beginsWith(Data("ABCD")));
  EXPECT_FALSE(data.beginsWith(Data("B")));
}

}  // namespace
}  // namespace kiv
