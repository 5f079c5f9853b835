#pragma once
#include "client/loader/KivClient.h"
#include "framework/threads/Thread.h"
#include "outside/scw/Glass.h"
#include "outside/scw/Progress.h"

namespace kiv {

/// The system's scanners, as any program has them.
class Scanners {
public:
  explicit Scanners(HMODULE module) : client_(module, "", false) { client_.initialize(); }
  ~Scanners() { client_.uninitialize(); }
  Scanners(const Scanners&) = delete;

  struct Scanner {
    DWORD handle;
    std::string name;
  };
  /// Plugged in or not. When the system knows none, it searches once.
  std::vector<Scanner> list();
  /// 0 when there is none of that name; the empty name is the first one's.
  DWORD find(const std::string& name);
  KivClient& client() { return client_; }

private:
  std::vector<Scanner> listKnown();

  KivClient client_;
};

/// A scan of all that lies on the glass. A thread of its own speaks with the system, which may take its time; the owner
/// waits for as much of the picture as he needs, and reports meanwhile.
///
///   thread:  open, start ----> data, data, ... ----> its end, a lost connection, silence, a cancel ----> end, close
///   owner:                     waitFor, waitFor ...                                                      finish
///
/// Operations throw an Exception with the scan's result when it has failed.
class GlassScan {
public:
  GlassScan(HMODULE module, const std::string& scanner);
  /// Cancels what still runs.
  ~GlassScan();

  /// Until the uppermost inches are there.
  void waitFor(double inches, Progress& progress);
  /// Until all is there and the scanner is free again.
  void finish(Progress& progress);
  const Glass& glass() const { return glass_; }

private:
  struct Intake;
  class Job;

  template <class Condition>
  void waitUntil(Condition condition, Progress& progress);
  /// Whether the scan is over.
  bool take();

  Glass glass_;
  bool isFinished_ = false;
  const std::shared_ptr<Intake> intake_;  // shared with the thread, which may be given up
  Thread thread_;
};

}  // namespace kiv
