// What no simulated device would do comes the whole way to a client: the host is a process of its own, and in it the
// test plays the system library.

#include "client/loader/recorder/Recorder.h"
#include "framework/base/StringBuilder.h"
#include "framework/settings/Localize.h"
#include "host/ServerProcess.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ClientStory.h"
#include "tests/kit/Watched.h"

namespace kiv {
namespace {

using Lines = std::vector<std::string>;
using testing::ElementsAre;

/// The printer 8193 refuses its first writes, and the scanner talks as soon as somebody listens.
class Library : public RecorderPlayer {
public:
  explicit Library(const Lines& words)
      : startCode_(std::stoi(words[1])), refusal_(std::stoi(words[2])), refusals_(std::stoi(words[3])) {}

  LONG play(const RecordedCall& call) override {
    std::string name = call.name;
    SetLastError(ERROR_SUCCESS);
    if (name == "KivInitialize") return std::exchange(startCode_, 0);
    if (name == "KivGetClientId") *static_cast<LONG*>(call.out) = 7;
    if (name == "KivEndJobPrinter") printf("end on %u\n", call.handle);
    if (name == "KivWritePrinter") return write(call);
    if (name == "KivRegisterForAsyncDataScanner") scan(reinterpret_cast<AsyncDataCallback*>(call.callback));
    if (name == "KivEnumPrinters")
      for (DWORD handle : {8193, 8194}) reinterpret_cast<EnumPrintersCallback*>(call.callback)(7, handle);
    return ERROR_SUCCESS;
  }

private:
  LONG write(const RecordedCall& call) {
    if (call.handle == 8193 && refusals_-- > 0) return refusal_;
    *static_cast<LONG*>(call.out) = call.numbers[0];
    printf("%d bytes on %u\n", call.numbers[0], call.handle);
    return ERROR_SUCCESS;
  }
  static void scan(AsyncDataCallback* client) {
    auto send = [&](LONG value, DWORD kind, const std::string& data) {
      client(7, value, 8593, kind, reinterpret_cast<const BYTE*>(data.data()),
             static_cast<DWORD>(data.size()));
    };
    send(0, 0x7000, std::string("\x1Bsd\4\0\0\0\0\xDE\xAD\xBE\xEF\x1BSS\x0B\0\0\0\0\x1Bsd\x40\0", 25));
    send(77, 0x2000, "Job.End");
  }

  LONG startCode_;
  const LONG refusal_;
  std::atomic<int> refusals_;
};

/// vr__host CODE_OF_THE_FIRST_START CODE_OF_A_REFUSAL REFUSALS
TEST_PROGRAM(vr__host) {
  static Library library(words);
  HMODULE recorder = LoadLibraryA("VR__dude.dll");
  reinterpret_cast<void (*)(RecorderPlayer*)>(GetProcAddress(recorder, "RecorderPlay"))(&library);
  Localize::createInstance(recorder);
  return serverMain();
}

class PlayedLibraryOn98 : public SystemStory {
protected:
  void startHost(const std::string& part = "0 0 0") {
    run("VR__duze.exe -resume");
    computer().install("recorder.dll", "VR__dude.dll");
    // Nobody starts another host while this one is not ready.
    std::string id;
    RegistryKey(kProduct + "Runtime").getValue("ServerCLSID", id);
    RegistryKey::recurseDeleteKey("CLSID\\" + id + "\\LocalServer32", HKEY_CLASSES_ROOT);
    host_.emplace(computer().start("vr__host " + part));
    ASSERT_EQ(call_(api::KivInitialize()), 0);
    for (int look = 0; look < 600 && (code_ = call_(api::KivGetClientId(), &id_, nullptr)) < 0; ++look)
      Sleep(50);
  }
  ~PlayedLibraryOn98() override {
    EXPECT_EQ(call_(api::KivUninitialize()), 0);
    EXPECT_EQ(host_->wait(), 0u) << "it goes with its last client";
  }

  LONG print(DWORD handle, LONG size) {
    std::vector<BYTE> data(static_cast<size_t>(size));
    LONG written = 0;
    EXPECT_EQ(call_(api::KivStartJobPrinter(), id_, handle, 1, "Office", "PC", "doc", "ann"), 0);
    EXPECT_EQ(call_(api::KivWritePrinter(), id_, handle, data.data(), size, &written), 0);
    EXPECT_EQ(written, size);
    return call_(api::KivEndJobPrinter(), id_, handle);
  }

  const Caller call_;
  std::optional<platform::Program> host_;
  LONG id_ = 0, code_ = 0;
};

TEST_F(PlayedLibraryOn98, ThatDoesNotStartIsStartedAgain) {
  startHost("21 0 0");
  EXPECT_EQ(code_, 21);
  EXPECT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
}

TEST_F(PlayedLibraryOn98, ListsAndScans) {
  static Watched<Lines> told;
  static auto tell = [](auto... values) {
    StringBuilder line;
    ((line << " " << values), ...);
    told.change([&](Lines& lines) { lines.push_back(line.str().substr(1)); });
    return 0;
  };
  startHost();
  EnumPrintersCallback* onPrinter = [](LONG id, DWORD handle) { return tell(id, handle); };
  AsyncDataCallback* onData = [](LONG id, LONG value, DWORD handle, DWORD kind, const BYTE* data,
                                 DWORD size) {
    return tell(id, value, handle, kind >> 12, toHexString(data, static_cast<int>(size)));
  };
  EXPECT_EQ(call_(api::KivEnumPrinters(), id_, "ALL_TRANSPORT", nullptr, onPrinter), 0);
  EXPECT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 0x7000, onData), 0);
  EXPECT_THAT(told.waitUntil([](const Lines& lines) { return lines.size() >= 5; },
                             [](Lines& lines) { return std::exchange(lines, {}); }),
              ElementsAre("7 8193", "7 8194", "7 0 8593 7 1b73640400000000deadbeef",
                          "7 0 8593 7 1b53530b00000000", "7 77 8593 2 4a6f622e456e64"));
}

TEST_F(PlayedLibraryOn98, HasNoPaperAtTheEndOfAJob) {
  startHost("0 122 25");
  computer().setClockSpeed(100);
  DWORD before = GetTickCount();
  EXPECT_EQ(print(8193, 50000), 0);
  EXPECT_GE(GetTickCount() - before, 40000u);
  EXPECT_EQ(host_->output(), "50000 bytes on 8193\nend on 8193\n");
}

TEST_F(PlayedLibraryOn98, RefusesTheEndOfAJob) {
  startHost("0 5 1000");
  computer().setClockSpeed(100);
  DWORD before = GetTickCount();
  EXPECT_EQ(print(8193, 50000), 5);
  EXPECT_GE(GetTickCount() - before, 18000u);
  EXPECT_EQ(host_->output(), "end on 8193\n");
}

}  // namespace
}  // namespace kiv
