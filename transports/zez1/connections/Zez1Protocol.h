#pragma once
#include <atomic>
#include <functional>

#include "framework/base/Guarded.h"
#include "protocols/bytes/ByteReader.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/common/protocols/Exchange.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/zez1/connections/Zez1ChunkSize.h"
#include "transports/zez1/connections/Zez1Frame.h"
#include "transports/zez1/connections/Zez1Strays.h"

namespace kiv {

/// Stands above the adapter of each connection, and carries a document over a wire that loses, doubles and delays what
/// it gets:
///
///     closed --- open ---> session of this computer: one chunk at a time, and
///       ^ ^                  |      |                every 4 s the question whether the device is there
///       | +----- close ------+      |
///       +-------------- two questions without an answer: the loss goes up
///
/// A chunk counts as written when the device has acknowledged it. When it has not, the device may have the chunk all
/// the same: before it gets anything else it has to tell, and a writer who begins again with the same bytes of a
/// document is spared them. That holds across a loss, too: the session is neither closed nor begun anew while it alone
/// can tell. Zez1Strays has the chunks that come late. Commands are never spared: whoever gives the same one again
/// means it.
///
/// One request is made at a time, and has the device's answer from the adapter's thread, which takes no lock. A close
/// waits for no request: it ends what that is waiting for before it takes the lock.
///
/// Routers give addresses anew, and no document is to come out of the printer that has this one's by now: a device with
/// another hardware address is not opened, and its status does not go up.
class Zez1Protocol : public Protocol, public ReaderOwner {
public:
  /// Empty for any device.
  explicit Zez1Protocol(const Data& macAddress = {}) : macAddress_(textOf(macAddress)) {}
  ~Zez1Protocol() override { stopReading(); }

  void doAccept(Data& datagram) override;
  void doAccept(Visitor& visitor) override;
  /// Consumes what the device has taken, whose size is the attribute. The status is 1460 when it did not answer within
  /// 4 s, or is lost; 1227 when it is lost and another one has its address; 122 when it refused. The rest can be
  /// written again, except after kDamagedJob.
  void doWrite(Data& data) override { write(data, kDocument); }
  /// The same for a command. It ends with 1460 at once when noteAnswer tells that the device has it.
  void writeCommand(Data& command) { write(command, kCommand); }
  /// The device has answered the last command, so nobody has to wait for its acknowledgement. On the adapter's thread.
  void noteAnswer();
  /// Answers 0, 29 when there is no device, 1227 when another one has its address, or 170 when it belongs to another
  /// host. May take half a minute.
  int doOpen() override;
  /// Tells the device, opened or not, again and again until it answers: 1460 when it does not within 4 s, and 1227 when
  /// another one does.
  int doClose() override;
  void stopReading() override;

  /// The cache goes up as an NPA packet first. 29 when it cannot be asked for, 1460 without an answer within 2 s, 1227
  /// when another device gives it.
  int getCache();

  // These do not wait for answers. They answer what became of the write.

  int sendDiscovery() { return send(makeZez1Frame(kZez1Discover)); }
  int sendConfiguration(const Data& macAddress, DWORD address, const std::string& nickname) {
    return send(makeZez1Configuration(macAddress, address, nickname));
  }

  /// Ends the waiting for an answer, on any thread.
  void stopWaiting() { exchange_.prolong(); }
  /// After the close: nobody will go on with what was being written.
  void giveUp();

private:
  using FrameTest = std::function<bool(const Zez1Frame& frame)>;
  enum Content { kDocument, kCommand };

  /// A chunk with the next number, which the device may have or not.
  struct Doubt {
    Data chunk;
    Content content;
    DWORD sent;
    bool isAnswered;   // the end of a command that the device has answered
    int silences = 0;  // of a device that is back after a loss
  };

  bool isMeant(const Zez1Status& status) const {
    return macAddress_.empty() || textOf(status.macAddress) == macAddress_;
  }
  int send(Data frame);
  int askForStatus(Zez1FrameType type, DWORD patience, Zez1Status& status);
  std::optional<Zez1Frame> askInSession(const Data& content, FrameTest isAnswer, bool endsCommand = false)
      NEEDS_LOCK(request_);

  int askAfterLoss() NEEDS_LOCK(request_);
  void forget() NEEDS_LOCK(request_);
  int claimDevice() NEEDS_LOCK(request_);
  int leaveDevice();
  bool isOwner(const Zez1Status& status);
  void endOrphanedSession(const Zez1Status& status);
  bool pause(DWORD milliseconds);
  int startKeepAlive();
  void keepAlive(Connectable& above);
  bool findLoss();

  void write(Data& data, Content content);
  int writeNext(Data& data, Content content);
  size_t skipDelivered(const Data& data) NEEDS_LOCK(request_);
  int sendChunk(const Data& chunk, Content content, bool isLast) NEEDS_LOCK(request_);
  int askForNumber() NEEDS_LOCK(request_);
  void settleDoubt(bool isTaken) NEEDS_LOCK(request_);

  void handleReply(Zez1Frame& reply);

  const std::string macAddress_;
  Exchange exchange_;
  std::atomic<bool> isClosed_ = false;
  std::atomic<bool> isReplaced_ = false;  // by whoever has given the last status
  std::atomic<BYTE> receivedNumber_ = 0;  // of the device's last data
  Guarded<std::unique_ptr<Reader>> keeper_;
  Zez1Strays strays_;

  CriticalSection request_;  // held by a request from its beginning to its end; guards what follows
  BYTE sendNumber_ GUARDED_BY(request_) = 1;  // of the next chunk
  int misses_ GUARDED_BY(request_) = 0;
  bool isLost_ GUARDED_BY(request_) = false;
  std::optional<DWORD> unansweredOpen_ GUARDED_BY(request_);  // the tick of the last one
  Zez1ChunkSize chunkSize_ GUARDED_BY(request_);
  std::optional<Doubt> doubt_ GUARDED_BY(request_);
  Data delivered_ GUARDED_BY(request_);  // it had it; whoever wrote it was told otherwise
  // The end of a command that the device has answered, but then says it has not taken: one of the two is an old answer.
  // It goes out again before anything else does under its number, which the device might drop as a mere repeat.
  Data owed_ GUARDED_BY(request_);
};

}  // namespace kiv
