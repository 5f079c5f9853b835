#pragma once
#include <map>
#include <set>
#include <vector>

#include "core/standin/plugin/StandInConnection.h"
#include "framework/devices/ConnectionManager.h"
#include "framework/devices/Discoverer.h"
#include "framework/devices/VisitorManager.h"

namespace kiv {

/// One connection for each device handle, whatever name it is asked for by: it lives as long as its own
/// reference count says.
class StandInConnectionManager : public ConnectionManager {
public:
  explicit StandInConnectionManager(StandInPlayer& player) : player_(player) {}

  Connectable* doGet(Connectable* owner, const std::string& transportString,
                     const std::string& name) override;
  void doRelease(Connectable* connection) override;

  /// Null when there is none.
  std::shared_ptr<StandInConnection> find(DWORD handle);
  int count();
  void setPatience(DWORD milliseconds);
  /// Complains about whatever was not given back.
  void finish();

private:
  StandInPlayer& player_;
  CriticalSection lock_;
  std::map<DWORD, std::shared_ptr<StandInConnection>> connections_ GUARDED_BY(lock_);
  std::vector<std::shared_ptr<StandInConnection>> gone_ GUARDED_BY(lock_);
  DWORD patience_ GUARDED_BY(lock_) = INFINITE;
};

class StandInVisitorManager : public VisitorManager {
public:
  explicit StandInVisitorManager(StandInPlayer& player) : player_(player) {}

  Visitor* doGet(const std::string& name) override;
  void doRelease(Visitor* visitor) override;
  void finish();

private:
  StandInPlayer& player_;
  CriticalSection lock_;  // guards the visitors that are out
  std::map<Visitor*, std::unique_ptr<Visitor>> visitors_;
};

class StandInDiscoverer : public Discoverer {
public:
  explicit StandInDiscoverer(StandInPlayer& player) : player_(player) {}

  int doDiscover(const std::string& parameters) override { return search("discover", parameters); }
  int doDiscoverSpecific(const std::string& text) override { return search("discoverSpecific", text); }

private:
  int search(const char* what, std::string text);

  StandInPlayer& player_;
};

}  // namespace kiv
