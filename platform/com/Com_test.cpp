// Two processes, a toy between them, and what happens when one of them dies.

#include <functional>
#include <mutex>
#include <set>
#include <thread>

#include "platform/com/toy/ToyFixture.h"
#include "platform/com/toy/ToyServer.h"

using namespace platform;

namespace {

// For a call that finds no server, as against kBrokeOff, for one whose server dies while the call
// is in it.
constexpr HRESULT kUnavailable = HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE);
constexpr HRESULT kBrokeOff = HRESULT_FROM_WIN32(RPC_S_CALL_FAILED);

// Ends when nobody has a toy any more.
TEST_PROGRAM(toyserver) {
  EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), S_OK);
  CoInitializeSecurity(nullptr, -1, nullptr, nullptr, RPC_C_AUTHN_LEVEL_CONNECT, RPC_C_IMP_LEVEL_IDENTIFY,
                       nullptr, EOAC_NONE, nullptr);
  DWORD cookie = 0;
  Ref<ToyFactory> factory(new ToyFactory);
  // Suspended until CoResumeClassObjects, so no client gets in before the registration is
  // complete.
  if (FAILED(CoRegisterClassObject(kToyClass, factory.get(), CLSCTX_SERVER,
                                   REGCLS_MULTIPLEUSE | REGCLS_SUSPENDED, &cookie)) ||
      FAILED(CoResumeClassObjects()))
    return 1;
  puts("ready");
  WaitForSingleObject(toyServerEnd, INFINITE);
  // The exit code tells the tests how far it came: 1 when registering failed, 2 when revoking did,
  // 0 for an orderly end.
  return CoRevokeClassObject(cookie) == S_OK ? 0 : 2;
}

// Holds its toy until it is killed; the exit code is the failure when it gets none.
TEST_PROGRAM(toyclient) {
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  Ref<IToy> toy;
  if (HRESULT code = makeToy(toy); FAILED(code)) return static_cast<uint32_t>(code);
  puts("has a toy");
  Sleep(INFINITE);
  return 0;
}

TEST_F(Com, CallsGoThereAndBack) {
  Program server = startServer();
  Ref<IToy> toy;
  ASSERT_EQ(makeToy(toy), S_OK);
  LONG sum = 0;
  // Near the top of a LONG, which ends at 2147483647, and with a negative number: 2000000000 - 7 =
  // 1999999993.
  EXPECT_EQ(toy->add(2000000000, -7, &sum), S_OK);
  EXPECT_EQ(sum, 1999999993);
  // The answer has 10 bytes more than the data: 4 for "text" and 6 that must come back as zeros in
  // place of the question marks.
  std::string data(100000, 'x'), answer(100010, '?');
  auto* bytes = reinterpret_cast<const BYTE*>(data.data());
  EXPECT_EQ(toy->copy("text", bytes, 100000, answer.data(), 100010), S_OK);
  EXPECT_TRUE(answer == "text" + data + std::string(6, '\0'));
  // A null text arrives as null and is answered with the word. Five bytes hold it and its zero;
  // the sixth must still be an x from the answer before.
  EXPECT_EQ(toy->copy(nullptr, nullptr, 0, answer.data(), 5), S_OK);
  EXPECT_EQ(answer.substr(0, 6), std::string("null\0x", 6));
  // This was the last toy, so the server ends by itself, and wait() returns.
  toy = Ref<IToy>();
  EXPECT_EQ(server.wait(), 0);
}

// Each of 16 threads has a listener that calls the toy again while the toy is calling it, so a
// server or client with too few threads to answer would hang here.
TEST_F(Com, ManyCallsAtOnceCallBackWithinCallsBack) {
  Program server = startServer();
  Ref<IToy> toy;
  ASSERT_EQ(makeToy(toy), S_OK);
  std::vector<std::thread> callers;
  for (int i = 0; i < 16; ++i)
    callers.emplace_back([&] {
      EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), S_OK);
      Listener listener;
      listener.toy = &toy;
      LONG sum = 0;
      EXPECT_EQ(toy->tell(listener.record(), 100, &sum), S_OK);
      // 1 + 2 + ... + 100 = 100 * 101 / 2 = 5050.
      EXPECT_EQ(sum, 5050);
      EXPECT_EQ(listener.heard, 100);
      // The listener is on this thread's stack, so it must be out of reach of the server before
      // the block ends.
      EXPECT_EQ(CoDisconnectObject(&listener, 0), S_OK);
      CoUninitialize();
    });
  for (auto& caller : callers) caller.join();
}

TEST_F(Com, WhatCannotGoThereIsRefusedHere) {
  Program server = startServer();
  Ref<IToy> toy;
  ASSERT_EQ(makeToy(toy), S_OK);
  char answer[8] = "before";
  LONG value = 7;
  constexpr HRESULT kBadData = HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA);
  constexpr HRESULT kNull = HRESULT_FROM_WIN32(RPC_X_NULL_REF_POINTER);
  // The sizes are refused on either side of what is allowed: -1, and 16777217, one more than 16
  // MB. Further down, a size of 1 with null data is refused too, while size 0 with null is fine.
  EXPECT_EQ(toy->copy("", nullptr, 0, answer, -1), kBadData);
  EXPECT_EQ(toy->copy("", nullptr, 0, answer, (16 << 20) + 1), kBadData);
  EXPECT_EQ(toy->copy("", nullptr, -1, answer, 8), kBadData);
  EXPECT_EQ(toy->copy("", nullptr, 1, answer, 8), kBadData);
  EXPECT_EQ(toy->copy("", nullptr, 0, nullptr, 8), kNull);
  EXPECT_EQ(toy->add(1, 2, nullptr), kNull);
  // A class id stands where an interface id belongs, and no marshaller is registered under it.
  EXPECT_EQ(toy->keep({kToyClass, toy.get()}), REGDB_E_IIDNOTREG);
  // What a method fails with comes back, but none of its results.
  EXPECT_EQ(toy->fail(E_POINTER, &value), E_POINTER);
  // The same code that Export::call answers when a method throws.
  EXPECT_EQ(toy->fail(0, &value), RPC_E_SERVERFAULT);
  EXPECT_EQ(value, 7);
  EXPECT_STREQ(answer, "before");
  // After all the refusals and failures the connection must still carry an ordinary call.
  EXPECT_EQ(toy->add(1, 2, &value), S_OK);
}

TEST_F(Com, AKilledClientGivesBackWhatItHad) {
  Program server = startServer();
  Program client = Computer::own().start("toyclient");
  client.waitForOutput("has a toy");
  EXPECT_TRUE(server.isRunning());
  // A killed client releases nothing itself; the server has to give up the toy for it, and ends
  // with 0 since that was the last one.
  client.kill();
  EXPECT_EQ(server.wait(), 0);
}

TEST_F(Com, AKilledServerIsNoticedAtOnceAndReplaced) {
  Program server = startServer();
  Ref<IToy> toy, next;
  ASSERT_EQ(makeToy(toy), S_OK);
  Listener listener;
  // Kills the server while it is inside tell() and waits for the listener. That call has begun, so
  // it breaks off; the add() after it finds nobody.
  listener.onHear = [&] { server.kill(); };
  LONG sum = 0;
  EXPECT_EQ(toy->tell(listener.record(), 2, &sum), kBrokeOff);
  EXPECT_EQ(toy->add(1, 2, &sum), kUnavailable);
  // The test starts no second server; asking for a toy has to bring one.
  EXPECT_EQ(makeToy(next), S_OK);
  EXPECT_EQ(next->add(1, 2, &sum), S_OK);
}

TEST_F(Com, ADisconnectedObjectMayGo) {
  Program server = startServer();
  Ref<IToy> toy;
  ASSERT_EQ(makeToy(toy), S_OK);
  auto listener = std::make_unique<Listener>();
  // Reset by hand, so it stays set however often the listener is called.
  HANDLE isInside = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  listener->onHear = [&] {
    SetEvent(isInside);
    Sleep(50);  // long enough to be overtaken by whoever does not wait
  };
  LONG answer = 0;
  EXPECT_EQ(toy->keep(listener->record()), S_OK);
  std::thread caller([&] {
    CoInitializeEx(nullptr, COINIT_MULTITHREADED);
    EXPECT_EQ(toy->tellKept(5, &answer), S_OK);
    CoUninitialize();
  });
  WaitForSingleObject(isInside, INFINITE);
  // The listener is still asleep inside its call here. Disconnecting has to wait for it to come
  // out, or the reset() below would destroy an object in use.
  EXPECT_EQ(CoDisconnectObject(listener.get(), 0), S_OK);
  listener.reset();
  caller.join();
  EXPECT_EQ(answer, 5);
  // The toy still keeps its reference, but the object behind it is gone, so a new call is refused
  // and does not reach freed memory.
  EXPECT_EQ(toy->tellKept(5, &answer), RPC_E_DISCONNECTED);
  CloseHandle(isInside);
}

TEST_F(Com, ManyClientsStartOneServer) {
  std::vector<std::thread> clients;
  std::mutex mutex;
  // Keeps all toys until the servers have been counted; otherwise a server could end between two
  // clients, and a second one would be right.
  std::vector<Ref<IToy>> toys;
  for (int i = 0; i < 8; ++i)
    clients.emplace_back([&] {
      CoInitializeEx(nullptr, COINIT_MULTITHREADED);
      Ref<IToy> toy;
      EXPECT_EQ(makeToy(toy), S_OK);
      std::scoped_lock lock(mutex);
      toys.push_back(std::move(toy));
      CoUninitialize();
    });
  for (auto& client : clients) client.join();
  std::set<LONG> servers;
  for (auto& toy : toys) {
    LONG id = 0;
    EXPECT_EQ(toy->serverId(&id), S_OK);
    servers.insert(id);
  }
  EXPECT_EQ(servers.size(), 1);
}

// As when the client who started the first one was killed before that one was there.
TEST_F(Com, ASecondServerStaysOut) {
  // The first server has a toy out, so it stays while the second one tries to take over its class.
  Program server = startServer();
  Ref<IToy> toy, next;
  ASSERT_EQ(makeToy(toy), S_OK);
  Program second = Computer::own().start("toyserver");
  while (second.isRunning() && second.output().empty()) Sleep(1);
  ASSERT_EQ(makeToy(next), S_OK);
  LONG id = 0, nextId = 0;
  EXPECT_EQ(toy->serverId(&id), S_OK);
  EXPECT_EQ(next->serverId(&nextId), S_OK);
  // The new toy must come from the process that made the first one, and the second server must
  // have ended by now.
  EXPECT_EQ(nextId, id);
  EXPECT_FALSE(second.isRunning());
}

TEST_F(Com, AServerThatIsEndingMakesWay) {
  DWORD cookie = 0;
  Ref<ToyFactory> factory(new ToyFactory);
  ASSERT_EQ(CoRegisterClassObject(kToyClass, factory.get(), CLSCTX_LOCAL_SERVER, REGCLS_MULTIPLEUSE, &cookie),
            S_OK);
  // One reason comes and goes, which takes the count to 0: from then on this process counts as
  // stopping, though its class is still registered. makeToy has to get past it to a new server.
  CoAddRefServerProcess();
  ASSERT_EQ(CoReleaseServerProcess(), 0u);
  Ref<IToy> toy;
  EXPECT_EQ(makeToy(toy), S_OK);
  EXPECT_EQ(CoRevokeClassObject(cookie), S_OK);
}

TEST_F(Com, WhoeverComesWhenAServerEndsGetsANewOne) {
  for (int round = 0; round < 10; ++round) {
    // Each round drops its toy at the end, so the next one asks while the server is ending. It
    // must get neither a refusal nor a toy that dies before add().
    Ref<IToy> toy;
    ASSERT_EQ(makeToy(toy), S_OK) << round;
    LONG sum = 0;
    ASSERT_EQ(toy->add(1, 2, &sum), S_OK) << round;
  }
}

TEST_F(Com, OnlyWhatIsRegisteredCanBeMade) {
  IUnknown* object = nullptr;
  auto make = [&](REFCLSID clsid, REFIID iid) {
    return CoCreateInstance(clsid, nullptr, CLSCTX_ALL, iid, reinterpret_cast<void**>(&object));
  };
  EXPECT_EQ(make(kToy, kToyListener), E_NOINTERFACE);  // the library's class makes no objects
  EXPECT_EQ(make(kToyListener, kToy), REGDB_E_CLASSNOTREG);
  Ref<IToy> first, toy;
  // Else the server ends with the refused toy, perhaps before it has answered.
  ASSERT_EQ(makeToy(first), S_OK);
  EXPECT_EQ(make(kToyClass, kToyListener), E_NOINTERFACE);
  EXPECT_EQ(makeToy(toy, u"NOHOST"), kUnavailable);
  // Two backslashes and this computer's own name mean the same as no name.
  EXPECT_EQ(makeToy(toy, u"\\\\" + ownName()), S_OK);
  const char* kMarshaller = "Interface\\{70F00002-0001-0002-0304-05060708090A}\\ProxyStubClsid32";
  // Without this key findMarshaller has no class to load, so even a class that has just worked is
  // refused. registerToy() then registers the toy again.
  ASSERT_EQ(RegDeleteKeyA(HKEY_CLASSES_ROOT, kMarshaller), ERROR_SUCCESS);
  EXPECT_EQ(makeToy(toy), REGDB_E_IIDNOTREG);
  registerToy();
}

}  // namespace
