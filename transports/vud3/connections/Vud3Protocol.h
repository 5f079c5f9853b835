#pragma once
#include "framework/base/Guarded.h"
#include "framework/base/SharedCount.h"
#include "framework/threads/Event.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/ip/ElapsedTimer.h"
#include "transports/vud3/connections/FilterVud3Frames.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"
#include "transports/vud3/connections/Vud3UnderWay.h"

namespace kiv {

/// Stands above the adapter of each connection. What the device sends it takes out of its frames and messages; what
/// goes to the device stays as it is. A connection over TCP is a channel to one function of the device, which the
/// device has to grant; there it says something every few seconds, and is lost when it does not.
///
/// One request is made at a time, and has the device's answer from the adapter's thread. A close waits for no request:
/// it ends what that is waiting for, here and in the adapter, before it takes the lock.
class Vud3Protocol : public Protocol, public ReaderOwner {
public:
  /// A datagram is whole: what is left of one has nothing to do with the next, which may be another device's.
  enum Wire { kStream, kDatagrams };

  /// The property text says which channel it is for.
  Vud3Protocol(const std::string& transportString, Wire wire);
  ~Vud3Protocol() override { stopReading(); }

  void doAccept(Data& received) override;
  void doAccept(Visitor& visitor) override;
  /// Print data: what is counted as written reaches the device, if need be over the next channel. A closed channel
  /// answers 10057, or 1227 when another device had its address at the last open.
  void doWrite(Data& data) override;
  /// Comes behind all data, and is written when the device has it.
  void writeCommand(Data& command);
  /// Answers 0, 31 when the device cannot be reached, 1227 when another one has its address, or 170 when it does not
  /// grant the channel within 10 s.
  int doOpen() override;
  int doClose() override;
  void stopReading() override;

  /// Both wait 4 s for the answer, and are 1460 without one. The cache goes up as an NPA packet first.
  int getCache();
  int registerScanHost(const Vud3HostRegistration& host);
  /// 0 without an answer.
  int unregisterScanHost(const Vud3HostRegistration& host);

  // What the visitors call, on any thread:

  int onConnectionLost();
  /// The job is over. What the device has not got yet of its data is not written again.
  void forgetData() { underWay_.set({}); }
  /// Ends the waiting for an answer.
  void stopWaiting();
  /// The time since the device has last said anything.
  DWORD getSilence() const { return sinceReceived_.elapsed(); }
  /// Whether what comes up next is from the device that was asked. On the thread that brings it up.
  void setAnswering(bool isAnswering) { isAnswering_ = isAnswering; }

private:
  int openChannel(Connectable& adapter);
  size_t setConnected(bool isConnected);
  void writeAndKeep(Data& data);
  bool repeatLost();
  int waitUntilArrived();
  void startMonitorThread();
  void monitorConnection(ReaderRun& run);
  int exchangeRegistration(const Vud3HostRegistration& host, bool isWanted);

  bool takePiece(Vud3Piece& piece);
  void handle(Vud3Piece& piece);
  void handleRequestScan(Data& report);
  void answer(int code);

  const Wire wire_;
  DWORD channel_ = 0;
  bool isPrinter_;
  CriticalSection request_;  // held by a request from its beginning to its end
  std::atomic<bool> isOpen_ = false;
  std::atomic<bool> isReplaced_ = false;
  std::atomic<bool> isAnswering_ = true;
  Guarded<Vud3UnderWay> underWay_;
  Event answered_;
  Event cached_;
  Guarded<FilterVud3Frames> input_;
  ElapsedTimer sinceReceived_;
  // How many threads hand something up. An open begins a new count: whoever was given up does not matter any more.
  Guarded<std::shared_ptr<SharedCount>> deliveries_{std::make_shared<SharedCount>()};
  Guarded<std::unique_ptr<Reader>> monitor_;
};

}  // namespace kiv
