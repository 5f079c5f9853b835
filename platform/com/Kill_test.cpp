// Clients and servers are killed at any moment; the others go on.

#include <csignal>
#include <list>
#include <random>

#include "platform/com/toy/ToyFixture.h"
#include "platform/com/toy/ToyLine.h"

using namespace platform;

namespace {

/// What a killed server leaves its clients with: a call, a new toy.
bool isLoss(HRESULT code) {
  return code == HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE) ||
         code == HRESULT_FROM_WIN32(RPC_S_CALL_FAILED) || code == CO_E_SERVER_EXEC_FAILURE;
}

// Uses toys for ever; ends only when something is wrong.
TEST_PROGRAM(toyuser) {
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  Listener listener;
  for (;;) {
    Ref<IToy> toy;
    HRESULT code = makeToy(toy);
    for (int call = 0; call < 20 && SUCCEEDED(code); ++call) {
      LONG sum = 0;
      code = toy->tell(listener.record(), 4, &sum);
      if (SUCCEEDED(code) && sum != 6) return 1;
      if (SUCCEEDED(code)) code = toy->keep(listener.record());
    }
    if (FAILED(code) && !isLoss(code)) return static_cast<uint32_t>(code);
    if (SUCCEEDED(code)) puts("used");
  }
}

}  // namespace

TEST_F(Com, SurvivesAnyKill) {
  const int rounds = getenv("TEST_LONG") ? 500 : 25;
  std::minstd_rand random(std::random_device{}());
  std::list<Program> users;
  auto start = [&] { users.push_back(Computer::own().start("toyuser")); };
  for (int i = 0; i < 6; ++i) start();
  for (int round = 0; round < rounds; ++round) {
    auto user = std::next(users.begin(), static_cast<long>(random() % users.size()));
    user->waitForOutput("used");
    ASSERT_TRUE(user->isRunning()) << "it ended with " << std::hex << user->wait();
    Ref<IToy> toy;
    LONG server = 0;
    if (random() % 2) {
      user->kill();
      users.erase(user);
      start();
    } else if (makeToy(toy) == S_OK && toy->serverId(&server) == S_OK) {
      kill(server, SIGKILL);
    }
  }
  users.clear();
  // What the killed clients had is given back, and the last server ends; after a while also one that was started for
  // a client who was killed before he asked.
  Computer::own().setClockSpeed(20);
  for (int wait = 0; classSockets().connect(kToyName, SOCK_SEQPACKET); ++wait) {
    ASSERT_LT(wait, 1000);
    Sleep(200);
  }
  Computer::own().setClockSpeed(1);
}
