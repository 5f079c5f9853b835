/*
 * Feeds well-formed and broken texts to TagMap and compares what it writes back, then tries the
 * single changes and the limit on nesting.
 */
#include "protocols/properties/TagMap.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(TagMap, NormalisesWhatItReads) {
  struct Case {
    const char* text;
    const char* normalised;
  };
  // Where a closing tag is missing, only the rest of that level is lost: the open C ends the
  // reading inside N, yet D behind N is kept.
  constexpr Case kCases[] = {
      {"", ""},
      {"<Vid>2</Vid><Handle>1</Handle>", "<Handle>1</Handle><Vid>2</Vid>"},
      {"<b>1</b><ab>2</ab><B>3</B><a>4</a>", "<B>3</B><a>4</a><ab>2</ab><b>1</b>"},
      {"<A>1</A><A>2</A>", "<A>1</A>"},
      {"x <A>1</A> y\r\n<B></B>>", "<A>1</A><B></B>"},
      {"<A b=1> 1\n</A><B/><C d=\"2\" />", "<A> 1\n</A><B></B><C></C>"},
      {"<A>1</A><B>2", "<A>1</A>"},
      {"<A>1</A><B", "<A>1</A>"},
      {"<Printer Model>2</Printer Model><Z>1</Z>", ""},
      {"<A>1</A><N><B>2</B><C>3</N><D>4</D>", "<A>1</A><B>2</B><D>4</D>"},
      {"<>1</><A>2</A></>", "<A>2</A>"},
  };
  for (const Case& c : kCases) EXPECT_EQ(TagMap(c.text).toString(), c.normalised) << c.text;
}

TEST(TagMap, ChangesOneValue) {
  TagMap map("<A>1</A>");
  EXPECT_FALSE(map.updateValue("B", "2"));
  map.setValue("A", "2");
  EXPECT_EQ(map.toString(), "<A>1</A>");
  map.replaceValue("A", "3");
  map.replaceValue("B", "4");
  EXPECT_EQ(map.toString(), "<A>3</A><B>4</B>");
  map.removeValue("A");
  std::string value = "untouched";
  EXPECT_FALSE(map.getValue("A", value));
  EXPECT_EQ(value, "untouched");
  EXPECT_TRUE(map.getValue("B", value));
  EXPECT_EQ(value, "4");
}

TEST(TagMap, ReadsOnBehindAnAbyssOfNestedElements) {
  constexpr int kLevels = 100000;
  std::string opening, closing;
  // Each level has its own name, because the reader pairs a tag with the first closing tag of that
  // name.
  for (int i = 0; i < kLevels; ++i) {
    opening += "<t" + std::to_string(i) + ">";
    closing += "</t" + std::to_string(kLevels - 1 - i) + ">";
  }
  // Lost lies at level 100001, far below the deepest level read, while Device stands at the first.
  EXPECT_EQ(TagMap(opening + "<Lost>1</Lost>" + closing + "<Device>X</Device>").toString(),
            "<Device>X</Device>");
}

}  // namespace
}  // namespace kiv
