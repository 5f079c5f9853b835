/*
 * Tests RecordFile by damaging the file between calls. The fixture's helpers make a new RecordFile
 * each time, so what they see was read from the disk and not remembered.
 */
#include "platform/programs/spoolsv/RecordFile.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/computer/Computer.h"

namespace platform {
namespace {

class RecordFileTest : public testing::Test {
protected:
  void write(const std::string& record) const { EXPECT_TRUE(RecordFile(path_).write(record)) << record; }
  std::string last() const { return RecordFile(path_).last(); }
  void put(const std::string& bytes) const { std::ofstream(path_, std::ios::binary) << bytes; }
  void cut(uint64_t bytes) const { resize_file(path_, file_size(path_) - bytes); }

  const std::filesystem::path path_ = Computer::own().root() / "7.job";
};

TEST_F(RecordFileTest, KeepsTheOneBeforeUntilTheNextIsWhole) {
  EXPECT_EQ(last(), "");
  write("queued");
  write("held for a while");
  EXPECT_EQ(last(), "held for a while");
  // The losses add up: of the 28 bytes of the second record (4 + 4 + 16 + 4) there remain 27, 8, 4
  // and 1.
  for (uint64_t lost : {1, 19, 4, 3}) {
    cut(lost);
    EXPECT_EQ(last(), "queued") << lost;
  }
  write("sent");
  EXPECT_EQ(last(), "sent") << "and nothing of what was there is behind it";
  // The new bytes are zeros and look like the start of a record, but its size is 0, and that ends
  // the reading.
  resize_file(path_, file_size(path_) + 100);
  EXPECT_EQ(last(), "sent");
  write("printed");
  // Six bytes are the size at the end and "ed". As zeros they give a size of 0 where 7 is due.
  cut(6);
  resize_file(path_, file_size(path_) + 6);
  EXPECT_EQ(last(), "sent") << "the disk had only the first page of the last one";
}

TEST_F(RecordFileTest, TakesOverWhatOlderSpoolersWrote) {
  const std::string old("\7\0\0\0\0\0\0\0letter.prn", 18);
  put(old);
  EXPECT_EQ(last(), old);
  write("printed");
  EXPECT_EQ(last(), "printed");
}

TEST_F(RecordFileTest, StaysSmallHoweverOftenSomethingChanges) {
  write("queued");
  const uint64_t size = file_size(path_);
  write("queued");
  EXPECT_EQ(file_size(path_), size) << "nothing was said";
  RecordFile file(path_);
  // Written one behind the other, these would take more than 190,000 bytes.
  for (int i = 0; i < 3000; ++i) EXPECT_TRUE(file.write(i % 2 ? std::string(100, 'x') : "queued"));
  EXPECT_LT(file_size(path_), 70'000u);
  EXPECT_EQ(last(), std::string(100, 'x'));
}

}  // namespace
}  // namespace platform
