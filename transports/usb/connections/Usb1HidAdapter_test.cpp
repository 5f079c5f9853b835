/*
 * Runs the adapter on a panel that the fixture can unplug and plug in again, and checks what
 * reaches the client: reports, notices of loss and return, and nothing after a close.
 */
#include "transports/usb/connections/Usb1HidAdapter.h"

#include "transports/usb/AdapterFixture.h"

namespace kiv {
namespace {

using platform::kButtons;

// The last figure is the notice id, which is the adapter's state: 1 open, 2 lost.
const std::string kFound = "notice 2 1", kLost = "notice 2 2";

class Usb1HidAdapterTest : public AdapterFixture {
protected:
  Usb1HidAdapter& adapter_ = connect<Usb1HidAdapter>(8393);
};

TEST_F(Usb1HidAdapterTest, BringsUpEveryReport) {
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  std::vector<std::string> expected{kFound};
  for (int report = 0; report < 20; ++report) {
    // Starting at 10 keeps each text at eight characters, report10 to report29.
    expected.push_back("report" + std::to_string(10 + report));
    printer_.device.send(kButtons, expected.back());
  }
  EXPECT_EQ(client_->waitFor("report29"), expected);
  Data data("x");
  adapter_.doWrite(data);
  EXPECT_EQ(data.getStatus(), 1);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(adapter_.doClose(), 0);
}

TEST_F(Usb1HidAdapterTest, TellsThatThePanelIsLostAndBack) {
  adapter_.doOpen();
  client_->waitFor(kFound);
  unplug();
  client_->waitFor(kLost);
  plugAt(2, "\\\\?\\hid1b");
  client_->waitFor(kFound);
  printer_.device.send(kButtons, "pressed!");
  client_->waitFor("pressed!");

  // One that is lost for good does not keep its client.
  unplug();
  client_->waitFor(kLost);
  // The thread is now in its pause of 5000 ms between searches; a limit of 2000 shows that the
  // close interrupts it.
  DWORD begin = GetTickCount();
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_LE(GetTickCount() - begin, 2000u);
  plugAt(2, "\\\\?\\hid1");
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(client_->waitFor(kFound).size(), 1u);
}

TEST_F(Usb1HidAdapterTest, IsNotLookedForWhenItCannotBeOpened) {
  unplug();
  EXPECT_EQ(adapter_.doOpen(), 2);
  client_->waitFor(kLost);
  plugAt(2, "\\\\?\\hid1");
  // Answers 0 without an attempt, as the state is still kOpenError. Only the open after the close
  // brings kFound.
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(client_->waitFor(kFound).size(), 1u);
}

TEST_F(Usb1HidAdapterTest, IsClosedByTheClientThatItTells) {
  client_->callback.set(
      [this](const std::string& told) { EXPECT_EQ(told == "pressed!" ? adapter_.doClose() : 0, 0); });
  adapter_.doOpen();
  printer_.device.send(kButtons, "pressed!");
  client_->waitFor("pressed!");
  printer_.device.send(kButtons, "nobody  ");
  EXPECT_EQ(adapter_.doOpen(), 0);
  printer_.device.send(kButtons, "pressed!");
  // The two are the kFound of the second open and the press; the report sent while closed must not
  // show up.
  EXPECT_EQ(client_->waitFor("pressed!").size(), 2u);
}

}  // namespace
}  // namespace kiv
