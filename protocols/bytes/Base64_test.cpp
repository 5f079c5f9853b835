#include "protocols/bytes/Base64.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

std::string decode(const std::string& text, size_t size) {
  std::string bytes(size, '-');
  bytes.resize(Base64::decode(text, reinterpret_cast<BYTE*>(bytes.data()), size));
  return bytes;
}

TEST(Base64, WritesAndReadsBytes) {
  for (const auto& [bytes, text] : std::initializer_list<std::pair<std::string, std::string>>{
           {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob\xFF", "Zm9vYv8="}}) {
    EXPECT_EQ(Base64::encode(reinterpret_cast<const BYTE*>(bytes.data()), bytes.size()), text);
    EXPECT_EQ(decode(text, text.size()), bytes);
  }
}

TEST(Base64, ReadsWhatIsThere) {
  EXPECT_EQ(decode("Zm\r\n9v \xFFYg==Zm9v", 99), "foob") << "it ends with the padding";
  EXPECT_EQ(decode("Zm9vYmFy", 4), "foob") << "it fills no more than the buffer";
  EXPECT_EQ(decode("Zm9vYm", 99), "foo") << "an unfinished group has no bytes";
  EXPECT_EQ(decode("====", 99), "");
}

}  // namespace
}  // namespace kiv
