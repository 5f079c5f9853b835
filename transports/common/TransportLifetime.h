#pragma once
#include <vector>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// The start and the end of a plug-in whose objects are singletons. The product's settings and the log are
/// there before all of them, and go last. Any thread may start and end, and twice.
class TransportLifetime {
public:
  using Step = void (*)();

  /// The end takes its steps in their order, whatever one of them raises.
  TransportLifetime(Step build, std::vector<Step> tearDown) : build_(build), tearDown_(std::move(tearDown)) {}

  /// The module tells the product's settings. 0 or a Win32 code: then nothing has begun.
  int start(HMODULE module);
  void end();

private:
  void tearDown() const;

  const Step build_;
  const std::vector<Step> tearDown_;
  CriticalSection lock_;  // guards isStarted_, and is held while the objects are made and destroyed
  bool isStarted_ = false;
};

}  // namespace kiv
