#pragma once
#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/threads/Event.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/zez1/connections/Zez1Frame.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"

namespace kiv {

/// A printer in the place of the adapter: it answers before the write is over.
class PlayedZez1Printer : public PrintAdapter {
public:
  static constexpr WORD kHostPort = 50000;

  struct State {
    bool isOn = true;
    bool isOffAfterData = false;
    bool isFull = false;
    // Says its status when it gets data, and the number of those when it is asked for the cache.
    bool mixesUp = false;
    DWORD owner = addressOf(1);
    WORD ownerPort = kHostPort;
    int lostData = -1, lostAnswer = -1;  // a number of data, once
    bool isHung = false;                 // its session answers nothing
    bool hasOldAnswer = false;           // it arrives in the place of the next one to a question
    BYTE expected = 1;
    std::string document;
    std::vector<std::string> heard;
  };

  using PrintAdapter::doAccept;
  void doAccept(Visitor& visitor) override {
    if (auto* port = dynamic_cast<Zez1LocalPortVisitor*>(&visitor)) port->setPort(kHostPort);
  }
  /// Data arrive that the host has sent long ago.
  void hearLate(BYTE number, const std::string& content) {
    Data late = makeZez1Frame(kZez1Data, number, Data(content));
    doWrite(late);
  }
  void doWrite(Data& data) override {
    data.setStatus(ERROR_SUCCESS);
    data.setAttribute(static_cast<int>(data.size()));
    const Zez1Frame frame = *readZez1Frame(data);
    Data answer = state_.change([&](State& state) {
      state.heard.push_back(describe(frame));
      return state.isOn ? hear(state, frame) : Data();
    });
    if (frame.type == kZez1Open) opened.set();
    if (answer.size() > 0) getSide(0)->doAccept(answer);
  }

  /// What it has heard since the last time, such as "open" or "data 2: 200".
  std::vector<std::string> takeHeard() {
    return state_.change([](State& state) { return std::exchange(state.heard, {}); });
  }
  /// Without the questions whether it is there, which come when they are due.
  std::vector<std::string> takeHeardData() {
    auto heard = takeHeard();
    std::erase_if(heard, [](const std::string& line) { return !line.starts_with("data"); });
    return heard;
  }
  std::string getDocument() { return state_.get().document; }
  template <class Step>
  void change(Step step) {
    state_.change([&](State& state) { step(state); });
  }

  Event opened{false};

private:
  static std::string describe(const Zez1Frame& frame) {
    if (frame.type == kZez1Open) return "open";
    if (frame.type == kZez1Close) return "close";
    if (frame.type != kZez1Data) return std::to_string(frame.type) + " " + std::to_string(frame.number);
    if (frame.content.size() == 0) return "alive " + std::to_string(frame.number);
    return "data " + std::to_string(frame.number) + ": " + std::to_string(frame.content.size());
  }
  static Data makeStatus(const State& state) {
    ByteWriter status;
    status.zeros(12).big32(state.owner).big16(state.ownerPort).zeros(18).zeros(5).big16(0x1122);
    return makeZez1Frame(kZez1Status, 0, status.data());
  }
  static bool isLost(int& number, const Zez1Frame& frame) {
    if (frame.number != number) return false;
    number = -1;
    return true;
  }
  static Data hear(State& state, const Zez1Frame& frame) {
    if (frame.type >= kZez1Reply) return {};
    if (frame.content.size() > 0 && std::exchange(state.isOffAfterData, false)) state.isOn = false;
    if (frame.type == kZez1Data && state.isHung) return {};
    if (frame.type == kZez1Open) {
      state.expected = 1;
      state.isHung = false;
    }
    if ((frame.type == kZez1Data) == state.mixesUp) return makeStatus(state);
    if (frame.type == kZez1Data && frame.content.size() > 0) {
      if (isLost(state.lostData, frame)) return {};
      if (state.isFull) return makeZez1Frame(kZez1Refused, frame.number);
      if (frame.number == state.expected) {
        state.document += textOf(frame.content);
        ++state.expected;
      }
      if (isLost(state.lostAnswer, frame)) return {};
    }
    const int age = frame.content.size() == 0 && std::exchange(state.hasOldAnswer, false) ? 2 : 1;
    return makeZez1Frame(state.isFull ? kZez1Refused : kZez1Taken, static_cast<BYTE>(state.expected - age));
  }

  Guarded<State> state_;
};

}  // namespace kiv
