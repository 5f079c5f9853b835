#pragma once
#include <atomic>

#include "core/standin/StandIn.h"

namespace kiv {

/// The object store of a Bpd scanner that the test plays, with all that a scan asks of it: it makes the job
/// "job1" and scans one page. To be given the requests to objectStoreDataVisitor.
class ObjectStore {
public:
  ObjectStore(StandIn& sim, DWORD handle) : sim_(sim), handle_(handle) {}

  struct Request {
    std::string id, what;  // its method
    std::string text;
  };
  Request answer(const StandInCall& call);

  std::atomic<bool> isBusy = false;    // refuses to enter host mode
  std::atomic<bool> isSilent = false;  // enters it without a word
  std::atomic<bool> scans = true;      // at once, or never

  // What it sends by itself.

  void say(const std::string& block);
  void saySystemUpdate(const std::string& detail);
  void sayState(const std::string& state);
  void sayPage();
  void sayEnd();

private:
  void sayEvent(const std::string& observer, const std::string& object, const std::string& event,
                const std::string& data);

  StandIn& sim_;
  const DWORD handle_;
};

}  // namespace kiv
