/*
 * Pins down the exact texts that the setters write and the codes and outputs that the getters
 * give. Output variables start with recognisable values, so a test can tell a result from a
 * variable that was left alone. Descriptors come from PropertyDescriptors.h, apart from two
 * malformed ones written in place.
 */
#include "protocols/properties/Properties.h"

#include <gtest/gtest.h>

#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

TEST(Properties, JobHeaderIsExactAndSafeFromMarkup) {
  std::string header;
  setWriteableStringProperty(header, property::kHostName, "PC1");
  setWriteableStringProperty(header, property::kJobName, "Report <draft>");
  setWriteableStringProperty(header, property::kUserName, "Ann");
  setWriteableStringProperty(header, property::kQueueName, "Vorn 100");
  // An empty value is still a value: the tag is written with nothing in it.
  setWriteableStringProperty(header, property::kQueueNumber, "");
  setWriteableLongProperty(header, property::kSpoolerJobId, 12);
  setWriteableLongProperty(header, property::kNpaSupported, 1);
  setWriteableLongProperty(header, property::kTrueEndOfJob, 0);
  // The setters ran in another order; the expected text is sorted by tag, so HostName leads and
  // UserName ends it.
  EXPECT_EQ(header,
            "<HostName>PC1</HostName><JobName>Report _draft></JobName><NpaSupported>1</NpaSupported>"
            "<QueueName>Vorn 100</QueueName><QueueNumber></QueueNumber><SpoolerJobId>12</SpoolerJobId>"
            "<TrueEndOfJob>0</TrueEndOfJob><UserName>Ann</UserName>");
}

TEST(Properties, LongKeepsAll32Bits) {
  for (DWORD value : {0u, 1u, 0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) {
    std::string text;
    EXPECT_EQ(setLongProperty(text, property::kHandle, value), 0);
    EXPECT_EQ(text, "<Handle>" + std::to_string(value) + "</Handle>");
    // Starts off by one, so a getter that wrote nothing would fail. For 0xFFFFFFFF the sum wraps
    // to 0, which also differs.
    DWORD read = value + 1;
    EXPECT_EQ(getLongProperty(text, property::kHandle, read), 0);
    EXPECT_EQ(read, value);
  }
}

TEST(Properties, ByteArrays) {
  struct Case {
    const char* text;
    DWORD size;
    int result;
    std::vector<BYTE> bytes;  // 9 stands for untouched
    DWORD length;
  };
  // Covers lower-case digits, a buffer one byte short, an odd digit, an empty value and bad pairs.
  // "zz-10x0A" is read as "zz", "-1", "0x" and "0A": the first three are no hexadecimal numbers
  // and give 0, the last gives 10.
  const Case kCases[] = {
      {"0011aaBB", 4, 0, {0x00, 0x11, 0xAA, 0xBB}, 4},
      {"0011aaBB", 3, 122, {9, 9, 9, 9}, 4},
      {"abc", 4, 0, {0xAB, 9, 9, 9}, 1},
      {"", 0, 0, {9, 9, 9, 9}, 0},
      {"zz-10x0A", 4, 0, {0, 0, 0, 0x0A}, 4},
  };
  for (const Case& c : kCases) {
    std::vector<BYTE> bytes(4, 9);
    // No case expects 99, so each has to set the length, even the one that fails with 122.
    DWORD length = 99;
    EXPECT_EQ(getByteArrayProperty("<MacAddress>" + std::string(c.text) + "</MacAddress>",
                                   property::kMacAddress, bytes.data(), c.size, length),
              c.result)
        << c.text;
    EXPECT_EQ(bytes, c.bytes) << c.text;
    EXPECT_EQ(length, c.length) << c.text;
  }
  std::string text;
  const BYTE bytes[] = {0x0A, 0xFF};
  setByteArrayProperty(text, property::kMacAddress, bytes, 2);
  setByteArrayProperty(text, property::kPortNpaStatus, nullptr, 0);
  EXPECT_EQ(text, "<MacAddress>0AFF</MacAddress><PortNpaStatus></PortNpaStatus>");
}

TEST(Properties, RefuseAnotherTypeAndReportWhatIsMissing) {
  // Vid stands before Handle on purpose: a setter that rewrote the text before refusing would swap
  // them.
  const std::string original = "<Vid>1</Vid><Handle>8193</Handle>";
  std::string text = original, string = "untouched";
  DWORD number = 7, length = 7;
  BYTE byte = 7;
  // A String, a ByteArray, an empty descriptor and one that names an existing property but no type
  // are all refused alike.
  for (const char* wrong : {property::kDevice, property::kMacAddress, "", "<Name>Vid</Name>"}) {
    EXPECT_EQ(getLongProperty(text, wrong, number), 1629) << wrong;
    EXPECT_EQ(setLongProperty(text, wrong, 5), 1629) << wrong;
  }
  EXPECT_EQ(setStringProperty(text, property::kHandle, "5"), 1629);
  EXPECT_EQ(getStringProperty(text, property::kHandle, string), 1629);
  EXPECT_EQ(setWriteableLongProperty(text, property::kHandle, 5), 1629) << "it is read-only";
  EXPECT_EQ(text, original) << "not even sorted";

  EXPECT_EQ(getLongProperty(text, property::kPid, number), 1168);
  EXPECT_EQ(getStringProperty(text, property::kDevice, string), 1168);
  EXPECT_EQ(getByteArrayProperty(text, property::kMacAddress, &byte, 1, length), 1168);
  // A missing property leaves the length alone, whereas a descriptor of another type, just below,
  // sets it to 0.
  EXPECT_EQ(length, 7u);
  EXPECT_EQ(getByteArrayProperty(text, property::kHandle, &byte, 1, length), 1629);
  EXPECT_EQ(length, 0u);
  EXPECT_EQ(number, 7u);
  EXPECT_EQ(string, "untouched");
}

}  // namespace
}  // namespace kiv
