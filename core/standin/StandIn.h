#pragma once
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/standin/StandInTransport.h"
#include "framework/base/CriticalSection.h"

namespace kiv {

/// A transport whose devices the test plays. It is a plug-in that the system finds in the registry and loads
/// like any other; the test program has to NEED the target "standin".
///
///   StandIn sim("SIM1");
///   sim.answer("a5 00 06 50 05 00 00 00 00", {"a5 00 06 50 05 00 00 00 07"});
///   ...                                                              start a job, write, end it
///   EXPECT_EQ(sim.heard(8193), Lines({"npaDataVisitor a5 00 06 50 05 00 00 00 00", "write 4096 * 41"}));
///
/// Everything succeeds and NPA commands are echoed, unless the test says otherwise.
class StandIn : private StandInPlayer {
public:
  using Lines = std::vector<std::string>;

  /// Delivers the plug-in as vr__sim1.dll for "SIM1", and registers it.
  explicit StandIn(const std::string& name, const std::string& type = "LOCAL_TRANSPORT");
  /// Everything has to be given back by now.
  ~StandIn() override;
  std::string getFileName() const { return fileName_; }

  // What the devices do. Bytes are written as "a5 00 06", repetitions as "4096 * 41".

  /// Sends these blocks each time when it gets that request, from its own thread and before the request
  /// returns. Of several scripts for a request each counts once, the last one for good.
  void answer(const std::string& request, const Lines& replies);
  /// What "open", "close", "write", "discover" or a visitor of that name answers, from one call to the next;
  /// the last code stays.
  void setResults(const std::string& what, std::deque<int> codes);
  /// What searches come across, perhaps only those for all devices.
  void findDevice(const std::string& properties, bool inSpecificSearches = true);
  /// Takes a part in every call, after the scripts. It may say something: see below.
  void onCall(std::function<void(StandInCall& call)> part);

  // What a device does by itself. Each answers false when nobody has it open. Else it returns after the
  // delivery, except within a call, which waits for that itself.

  bool say(DWORD handle, const std::string& block);
  /// Such as a button pressed on the panel.
  bool notify(DWORD handle, DWORD category, DWORD id);
  bool loseConnection(DWORD handle);
  /// Sends a block and does not wait.
  bool sayAndGoOn(DWORD handle, const std::string& block);

  // What the system did.

  /// All writes and visitors that a device got since the last time the test asked.
  Lines heard(DWORD handle);
  /// The same for searches: "discover" and "discoverSpecific", with the text that they were given.
  Lines searched() { return heard(0); }
  /// What the system did that a transport does not bear. Each one that nobody takes from here fails the test.
  Lines complaints();
  int countConnections() { return transport_->countConnections(); }
  /// See StandInTransport.
  void setPatience(DWORD milliseconds) { transport_->setPatience(milliseconds); }

private:
  void play(StandInCall& call) override;
  void complain(const char* misuse) override;
  const char* getInfo() override { return info_.c_str(); }

  bool settle(DWORD handle, bool isHeard);
  Lines takeReplies(const std::string& request) NEEDS_LOCK(lock_);
  int takeCode(const std::string& what) NEEDS_LOCK(lock_);

  const std::string fileName_, info_;
  HMODULE module_ = nullptr;
  StandInTransport* transport_ = nullptr;
  CriticalSection lock_;
  std::map<std::string, std::deque<Lines>> replies_ GUARDED_BY(lock_);
  std::map<std::string, std::deque<int>> codes_ GUARDED_BY(lock_);
  std::map<DWORD, Lines> heard_ GUARDED_BY(lock_);
  std::map<std::string, bool> devices_ GUARDED_BY(lock_);  // and whether specific searches find them
  Lines complaints_ GUARDED_BY(lock_);
  std::function<void(StandInCall&)> part_ GUARDED_BY(lock_) = [](StandInCall&) {};
};

/// Property texts are shown as they are.
std::string showBytes(const BYTE* bytes, size_t count);
std::string parseBytes(const std::string& shown);

}  // namespace kiv
