#include "core/printing/Mwo.h"

#include "core/printing/Printer.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

/// Keeps what it gets, when it gets to it. A writer that was given up still holds it, and with it its Mwo.
class Paper : public Printer {
public:
  CriticalSection lock;
  Mwo mwo{*this, lock};
  Event isReady{true, true};
  std::function<int(Data& data)> take = [](Data&) { return 0; };
  std::string getText() const { return text_.get(); }

protected:
  int doWritePrintData(Data& data) override {
    isReady.wait(INFINITE);
    size_t before = data.size();
    std::string bytes(reinterpret_cast<const char*>(data.data()), before);
    int code = take(data);
    if (code == 0 && data.size() == before) data.consume(before, false);
    size_t taken = before - data.size();
    data.setAttribute(static_cast<int>(taken));
    text_.change([&](std::string& text) { text += bytes.substr(0, taken); });
    return code;
  }
  int doGetCurrentState(LONG&) override { return 0; }

private:
  Guarded<std::string> text_;
};

class MwoTest : public ProductFixture {
protected:
  MwoTest() { platform::Computer::own().setClockSpeed(200); }

  int print(Mwo& mwo, const std::string& text) {
    Data data(text);
    int code = mwo.print(data);
    EXPECT_EQ(data.getAttribute(), code == 0 ? static_cast<int>(text.size()) : 0);
    return code;
  }
  /// Its first block has gone straight to the printer.
  void begin(Mwo& mwo) {
    mwo.begin();
    EXPECT_EQ(print(mwo, "first "), 0);
    EXPECT_EQ(paper_->getText(), "first ");
  }
  static void set(const char* name, DWORD value) {
    RegistryKey(std::string(kProduct) + "Settings", true).setValue(name, value);
  }

  std::shared_ptr<Paper> paper_ = std::make_shared<Paper>();
};

TEST_F(MwoTest, LetsTheClientGoOn) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  paper_->isReady.reset();
  for (const char* text : {"a", "b", "c"}) EXPECT_EQ(print(mwo, text), 0);
  EXPECT_EQ(paper_->getText(), "first ");
  paper_->isReady.set();
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first abc");
  mwo.begin();
  EXPECT_EQ(print(mwo, "next"), 0);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first abcnext");
}

TEST_F(MwoTest, RefusesWhatIsTooMuch) {
  struct {
    DWORD high, low;
    int most;
  } const kCases[] = {{10, 5, 11}, {4, 8, 11}, {0, 0, 11}, {2, 1, 3}, {12, 2, 13}};
  for (auto& each : kCases) {
    set("MwoBufferHwm", each.high);
    set("MwoBufferLwm", each.low);
    auto paper = std::make_shared<Paper>();
    Mwo& mwo = paper->mwo;
    mwo.begin();
    Data first("!");
    EXPECT_EQ(mwo.print(first), 0);
    paper->isReady.reset();
    std::string taken = "!";
    for (int block = 0; block < each.most; ++block) {
      std::string text(1, static_cast<char>('a' + block));
      EXPECT_EQ(print(mwo, text), 0) << each.high << " " << block;
      taken += text;
    }
    EXPECT_EQ(print(mwo, "too much"), 122) << each.high;
    paper->isReady.set();
    EXPECT_EQ(mwo.stop(), 0);
    EXPECT_EQ(paper->getText(), taken);
  }
}

TEST_F(MwoTest, LetsNobodyWaitWhenThereIsRoomAgain) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  platform::Computer::own().setClockSpeed(0);  // no wait ends because its time is over
  paper_->isReady.reset();
  for (int block = 0; block < 10; ++block) EXPECT_EQ(print(mwo, "x"), 0);
  Thread client([&](ThreadRun&) -> DWORD {
    for (int block = 0; block < 100; ++block) EXPECT_EQ(print(mwo, "y"), 0);
    return 0;
  });
  client.start();
  paper_->isReady.set();
  client.join(INFINITE);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first " + std::string(10, 'x') + std::string(100, 'y'));
  platform::Computer::own().setClockSpeed(1);
}

TEST_F(MwoTest, WaitsForAQuickPrinterThatRests) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  for (int block = 0; block < 5; ++block) EXPECT_EQ(print(mwo, "x"), 0);
  while (paper_->getText() != "first xxxxx") Sleep(100);
  paper_->isReady.reset();
  for (int block = 0; block < 11; ++block) EXPECT_EQ(print(mwo, "y"), 0);
  platform::Computer::own().setClockSpeed(0.1);
  Thread rest([this](ThreadRun&) -> DWORD {
    Sleep(50);
    paper_->isReady.set();
    return 0;
  });
  rest.start();
  EXPECT_EQ(print(mwo, "z"), 0);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first xxxxx" + std::string(11, 'y') + "z");
}

TEST_F(MwoTest, WritesOnUntilThePrinterHasEverything) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  int call = 0;
  paper_->take = [&](Data& data) {
    switch (++call) {
      case 1:
        return 31;
      case 2:
        throw Win32Exception("cable", 0);
      case 3:
        data.consume(2, false);
        return 122;
      case 4:
        data.consume(1, false);
    }
    return 0;
  };
  EXPECT_EQ(print(mwo, "abcde"), 0);
  EXPECT_EQ(print(mwo, "fgh"), 0);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first abcdefgh");
}

TEST_F(MwoTest, GivesUpAPrinterThatTakesNothing) {
  // The ten minutes go over the end of the tick count.
  platform::Computer::own().jumpClock(std::chrono::milliseconds(0xFFFFFFFF - GetTickCount() - 60000));
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  paper_->take = [](Data&) { return 31; };
  for (const char* text : {"a", "b"}) EXPECT_EQ(print(mwo, text), 0);
  DWORD start = GetTickCount();
  platform::Computer::own().setClockSpeed(5000);
  EXPECT_EQ(mwo.stop(), 31);
  EXPECT_GE(GetTickCount() - start, 600000u);
  EXPECT_EQ(paper_->getText(), "first ");
  paper_->take = [](Data&) { return 0; };
  mwo.begin();
  EXPECT_EQ(print(mwo, "next"), 0);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first next");
}

/// Some of what it says is lost on its way.
TEST_F(MwoTest, WaitsForAPrinterThatSaysThatItIsFull) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  const DWORD start = GetTickCount();
  int call = 0;
  paper_->take = [&](Data&) { return GetTickCount() - start > 1'500'000 ? 0 : ++call % 5 ? 1460 : 122; };
  EXPECT_EQ(print(mwo, "last"), 0);
  platform::Computer::own().setClockSpeed(5000);
  EXPECT_EQ(mwo.stop(), 0);
  EXPECT_EQ(paper_->getText(), "first last");
}

TEST_F(MwoTest, ClosingFreesWhoWaitsForTheEnd) {
  Mwo& mwo = paper_->mwo;
  begin(mwo);
  Event isFailing;
  paper_->take = [&](Data&) {
    isFailing.set();
    return 31;
  };
  for (int block = 0; block < 6; ++block) EXPECT_EQ(print(mwo, "x"), 0);
  Thread owner([&](ThreadRun&) -> DWORD { return mwo.stop(); });
  owner.start();
  isFailing.wait(INFINITE);
  EXPECT_EQ(mwo.purge(), 0);
  EXPECT_EQ(mwo.stop(), 1223);
  owner.join(INFINITE);
  // A write that comes too late is the printer's to answer.
  Data late("late");
  EXPECT_EQ(mwo.print(late), 31);
}

}  // namespace
}  // namespace kiv
