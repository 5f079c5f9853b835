/*
 * Drives the exports through the program that BceFixture holds and plays the client library below
 * them with part_, so that a test can act at the moment a given call arrives there. The
 * registration tests set begin() against end() and probe with BceOpen, which answers 0 while there
 * is a session and 1 when there is none. The threaded tests pin down the order at the end of a
 * session: new calls are refused first, running calls and callbacks finish, and the client library
 * ends after them.
 */
#include "bce/BceFixture.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv::bce {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

using Registrations = BceFixture;
using Exports = BceFixture;

// The numbers run without a gap from 1 to 107, and 108 must be missing, so an export that is added
// or dropped shows here.
TEST_F(Exports, AreThereByNumber) {
  for (WORD number = 1; number <= 107; ++number) EXPECT_TRUE(program_->find(number)) << number;
  EXPECT_FALSE(program_->find(WORD{108}));
  // The first entry alone gives the list its type, a pair of const char* and int, so the number
  // needs its cast to WORD below.
  for (auto [name, number] : {std::pair("Initialize", 1),
                              {"Uninitialize", 2},
                              {"BceCancelJob", 3},
                              {"BceClose", 8},
                              {"BceOpen", 61},
                              {"BceSendBidi", 82},
                              {"BceWriteUNI", 107}})
    EXPECT_EQ(program_->find(static_cast<WORD>(number)), program_->find(name)) << name;
}

TEST_F(Exports, AnswerBeforeARegistration) {
  for (auto [name, answer] : {std::pair("BcePing", 1),
                              {"BceGetVersionLM", 1},
                              {"BceStopTrace", 1},
                              {"BceOpen", 1},
                              {"BceOpenLM", 1},
                              {"BceReleaseAlerts", 1},
                              {"BceEnumSpecificPort", 1},
                              {"BceQueryAlerts", 1},
                              {"BceEnumPrinters", 0},
                              {"BceFlushMWOBuffer", 0},
                              {"BceStartRpcServer", 1}})
    EXPECT_EQ(call(name, 0, 0, 0, 0, 0, 0, 0, 0), answer) << name;
  // Starts at 5, so that the 0 below proves that the refused write has set it.
  DWORD count = 5;
  EXPECT_EQ(call("BceWrite", 0, kPrinter, 0, "Hello", &count, 0), 1);
  EXPECT_EQ(count, 0u);
  EXPECT_THAT(called(), IsEmpty());
}

// The count goes 1, 2, 1, where BceOpen still works, then 0, where it is refused. The third end()
// finds 0 and changes nothing: had it gone to -1, the next begin() would not find 0 and would make
// no session.
TEST_F(Registrations, CountAndAreUndoneOnce) {
  begin();
  begin();
  end();
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  end();
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 1);
  end();
  begin();
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  end();
}

TEST_F(Registrations, TellThatAServerCannotBeReached) {
  // This is kNoServer cut to a WORD. The failed check leaves the count at 0, so no end() belongs
  // to this call.
  EXPECT_EQ(program_->call<WORD>("BceRegisterWithRpcServer", "NOHOST", 0), 0xFFF4);
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 1);
  begin();
  // With the count at 1 the host name is not checked. The count becomes 2, hence the two calls of
  // end() below.
  EXPECT_EQ(program_->call<WORD>("BceRegisterWithRpcServer", "NOHOST", 0), 1) << "the first one counts";
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  end();
  end();
}

/// The client library ends only after its callbacks.
TEST_F(Registrations, EndWhileAnAlertIsDelivered) {
  begin();
  DWORD mask = 1;
  ASSERT_EQ(call("BceCaptureAlerts", 0, kPrinter, &mask, program_->getWindow(), 0), 0);
  part_ = [&](const RecordedCall& call) {
    if (call.name == std::string("KivUninitialize")) {
      // The ending thread waits here inside KivUninitialize with registrationLock held, so a
      // callback that needed that lock would never come back.
      Thread alerts([&](ThreadRun&) -> DWORD {
        return static_cast<DWORD>(
            onAlert_(kPrinter, reinterpret_cast<const BYTE*>("\xA5\0\5\x50\xFF\1\0\0"), 8, 4711));
      });
      alerts.startAndWait();
      DWORD code = 0;
      EXPECT_TRUE(alerts.getExitCode(code));
      EXPECT_EQ(code, 1u);
    }
    return succeed(call);
  };
  end();
  EXPECT_THAT(called(), Contains("Uninitialize"));
  EXPECT_THAT(program_->takeMessages(), IsEmpty());
}

TEST_F(Registrations, ComeAndGoUnderAlerts) {
  CriticalSection delivery;  // guards onAlert_: the client library's end waits for a callback that runs
  part_ = [&](const RecordedCall& call) {
    std::string name(call.name);
    if (name != "KivRegisterForAlertsPrinter" && name != "KivUninitialize") return succeed(call);
    CriticalSectionLock lock(delivery);
    // Cleared under the lock before the call goes on, so that the alert thread cannot use the old
    // callback any longer.
    onAlert_ = nullptr;
    return succeed(call);
  };
  Thread alerts([&](ThreadRun& run) -> DWORD {
    for (; !run.isStopping(); Sleep(0)) {
      CriticalSectionLock lock(delivery);
      if (onAlert_) onAlert_(kPrinter, reinterpret_cast<const BYTE*>("\xA5\0\5\x50\xFF\1\0\0"), 8, 4711);
    }
    return 0;
  });
  alerts.start();
  DWORD mask = 1;
  for (int round = 0; round < 200; ++round) {
    begin();
    EXPECT_EQ(call("BceCaptureAlerts", 0, kPrinter, &mask, program_->getWindow(), 0), 0);
    EXPECT_EQ(call("BceReleaseAlerts", 0, kPrinter, 0), 0);
    end();
  }
  EXPECT_TRUE(alerts.stop(10000));
}

TEST_F(Registrations, LeaveACallThatRunsItsClient) {
  begin();
  ASSERT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  Event writing, goOn;
  part_ = [&](const RecordedCall& call) {
    if (call.name == std::string("KivWritePrinter")) {
      writing.set();
      goOn.wait(10000);
    }
    return succeed(call);
  };
  Thread writer([&](ThreadRun&) -> DWORD {
    DWORD count = 5;
    // Answer and count in one number: 0 for success and 5 bytes written make the 5 expected below.
    return static_cast<DWORD>(call("BceWrite", 0, kPrinter, 0, "Hello", &count, 0)) + count;
  });
  writer.start();
  ASSERT_TRUE(writing.wait(10000));
  // The writer still holds the session, so this gives up the registration's share and returns
  // without ending the client library.
  end();
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 1);
  EXPECT_THAT(called(), testing::Not(Contains("Uninitialize")));
  // Must come before begin(), which waits until the old session is deleted, while the writer holds
  // that session until this event.
  goOn.set();
  begin();
  ASSERT_TRUE(writer.join(10000));
  DWORD code = 0;
  EXPECT_TRUE(writer.getExitCode(code));
  EXPECT_EQ(code, 5u);
  EXPECT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  end();
}

/// Alerts would reach code that is gone.
TEST_F(Registrations, KeepTheLibrary) {
  begin();
  DWORD mask = 1;
  ASSERT_EQ(call("BceCaptureAlerts", 0, kPrinter, &mask, program_->getWindow(), 0), 0);
  // The reference taken by keepLibrary() keeps the code loaded, so the callback below still has
  // something to run.
  program_->freeLibrary();
  EXPECT_EQ(onAlert_(kPrinter, reinterpret_cast<const BYTE*>("\xA5\0\5\x50\xFF\1\0\0"), 8, 4711), 0);
  EXPECT_THAT(program_->takeMessages(), ElementsAre(OldProgram::Message{kDsa, kPrinter}));
  // end() needs a program to call through again. The earlier registration still counts, since the
  // library has stayed loaded.
  program_.emplace();
  end();
}

}  // namespace
}  // namespace kiv::bce
