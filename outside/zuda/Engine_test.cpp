#include <gmock/gmock.h>

#include "framework/libraries/OutsideLibrary.h"
#include "outside/script/TextFile.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/Computer.h"

namespace kiv {
namespace {

using platform::Computer;
using testing::HasSubstr;

struct Handle;

class PrintEngine : public testing::Test {
protected:
  template <class... Values>
  int call(const char* name, Values... values) {
    return library_.find<int(Handle*, Values...)>(name)(engine_, values...);
  }
  /// A line from `first` to `last`, in one colour.
  void draw(int number, int first, int last, const char* colour) {
    std::string line(size_t{3} * width_, '\xFF');
    for (int x = first; x < last; ++x) line.replace(size_t{3} * x, 3, platform::bytesOf(colour));
    EXPECT_EQ(sendLine(number, line), 0);
  }
  int sendLine(int number, const std::string& line) {
    return call("HPESendBand", 0, number, 1, width_, 3 * width_,
                reinterpret_cast<const unsigned char*>(line.data()));
  }
  static void take(void* context, const unsigned char* bytes, int count) {
    static_cast<std::string*>(context)->append(reinterpret_cast<const char*>(bytes),
                                               static_cast<size_t>(count));
  }
  void startDocument() {
    engine_ = library_.find<Handle*()>("CreateHostPrintEngine")();
    EXPECT_EQ(call("HPEInitialize", "vr__", "vr__", "vr__"), 0);
    EXPECT_EQ(call("HPEStartDoc", &take, "", 0, 0, 7, static_cast<void*>(&printed_)), 0);
    for (auto [name, value] : {std::pair{"SetPrintableWidth", width_},
                               {"SetPrintableHeight", height_},
                               {"SetLeftMargin", 150},
                               {"SetTopMargin", 40},
                               {"SetPhysicalWidth", 5100}})
      EXPECT_EQ(call(name, value), 0);
    EXPECT_EQ(call("SetInputResolution", 0, 600), 0);
  }
  void endDocument() {
    EXPECT_EQ(call("HPEEndDoc", 0), 0);
    EXPECT_EQ(call("DestroyHostPrintEngine"), 0);
  }

  OutsideLibrary library_{(Computer::own().install("zuda.dll", "vr__zuda.dll"), "vr__zuda.dll")};
  Handle* engine_ = nullptr;
  int width_ = 4799, height_ = 6260;  // of a page
  std::string printed_;
};

TEST_F(PrintEngine, MakesPagesThatPrintersUnderstand) {
  TextFile("C:\\vr__zuda.log").write("");
  startDocument();
  call("HPEStartPage");
  for (int line : {20, 40}) draw(line, 10, 60, "FF 00 00");
  for (int line : {600, 601}) draw(line, 505, 508, "FF 00 00");
  draw(700, 0, 0, "");
  int drops[16] = {};
  call("GetDropCounts", drops);
  EXPECT_THAT(drops, testing::ElementsAre(4, 1, 0, 106, 106, 0, 0, 0, 3, 4, 0, 0, 0, 0, 0, 0));
  call("HPEEndPage", 0);
  call("HPEStartPage");
  for (int first : {200, 300})
    for (int line = first; line < first + 50; ++line) draw(line, 100, 400, "00 00 00");
  call("HPEEndPage", 0);
  endDocument();
  EXPECT_EQ(printed_.size(), 2978u);
  EXPECT_THAT(printed_,
              HasSubstr(platform::bytesOf("1B 2A 6C 00 14 00 00 00 08 00 00 00 F7 FF FF FF CF FF 00 00")));
  EXPECT_THAT(Computer::own().read("C:\\vr__zuda.log"),
              AllOf(HasSubstr("HPEStartDoc \"\" 0 0 7\r\n"), HasSubstr("HPEEndPage 0 lines 100\r\n")));
}

TEST_F(PrintEngine, PrintsInGreyWhenThatIsWanted) {
  startDocument();
  EXPECT_EQ(call("SetGrayscaleOutput", 1), 0);
  call("HPEStartPage");
  draw(20, 0, 1, "00 FF 00");
  int drops[16] = {};
  call("GetDropCounts", drops);
  EXPECT_THAT(drops, testing::ElementsAre(4, 1, 0, 0, 0, 0, 0, 0, 3, 4, 1, 0, 0, 0, 0, 0));
  call("HPEEndPage", 0);
  endDocument();
  EXPECT_THAT(printed_, HasSubstr(platform::bytesOf("1B 2A 6C 00 14 00 00 00 04 00 00 00 00 96 96 96")));
}

}  // namespace
}  // namespace kiv
