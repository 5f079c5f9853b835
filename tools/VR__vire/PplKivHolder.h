#pragma once
#include <optional>

#include "client/loader/KivClient.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Is a client of the system in the place of those on other computers: the host runs until there have been as many
/// stops as starts. Meanwhile the user's automatic dialling is off, or talking to the computer next door would dial
/// the Internet.
///
/// Any thread may call; starts and stops run one at a time.
class PplKivHolder : public SingleInstance<PplKivHolder> {
public:
  /// Leaves nothing started, and nothing switched off.
  ~PplKivHolder();

  /// 0, or why the client library or the host cannot be had; then nothing is left to stop.
  int startSystem();
  int stopSystem();

private:
  friend SingleInstance;
  PplKivHolder() = default;

  void saveAndClearAutodial();
  void restoreAutodial();

  // Guards all below, also while the client library works: that is what is to take turns.
  CriticalSection lock_;
  KivClient client_{HMODULE{}, "", false};
  std::optional<DWORD> autodial_;  // the user's own value, while it is not in the registry
};

}  // namespace kiv
