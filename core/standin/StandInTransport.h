#pragma once
// What the stand-in plug-in and the test that plays its devices say to each other. Tests use StandIn, which
// makes this pleasant.

#include <windows.h>

namespace kiv {

/// Something that the system does at the transport, told on the thread that does it. The player may change
/// the bytes in place, and fills in what comes of it.
struct StandInCall {
  const char* what;  // "open", "close", "write", "discover", "discoverSpecific", or a visitor's name
  DWORD handle;      // the device's; 0 for searches
  BYTE* bytes;
  DWORD size;

  int result = 0;     // of the call
  int status = 0;     // of an exchange whose visitor had no trouble: 1460 when the device does not answer
  DWORD taken = 0;    // bytes of a write; all, if nobody changes it
  bool waits = true;  // until what the device says meanwhile has been delivered
};

/// The test's side.
class StandInPlayer {
public:
  virtual ~StandInPlayer() = default;
  virtual void play(StandInCall& call) = 0;
  /// The system has used the transport as no real one would survive it.
  virtual void complain(const char* misuse) = 0;
  /// What the plug-in says about itself: a property text.
  virtual const char* getInfo() = 0;
};

/// The plug-in's side, which its export "StandIn" answers.
class StandInTransport {
public:
  virtual ~StandInTransport() = default;
  /// Null at the end: complains first about all that was not given back.
  virtual void setPlayer(StandInPlayer* player) = 0;
  // What the device does by itself, each on the thread that reads from it. False when nobody reads.

  virtual bool say(DWORD handle, const BYTE* bytes, DWORD size) = 0;
  virtual bool notify(DWORD handle, DWORD category, DWORD id) = 0;
  virtual bool loseConnection(DWORD handle) = 0;
  /// Returns when all that was said has been delivered.
  virtual void settle(DWORD handle) = 0;
  /// During a search: it comes across this device.
  virtual void find(const char* properties) = 0;
  /// Connections that somebody still has.
  virtual int countConnections() = 0;
  /// How long a close waits for a delivery under way; without limit at first, so that a device that holds up
  /// its own close shows.
  virtual void setPatience(DWORD milliseconds) = 0;
};

}  // namespace kiv
