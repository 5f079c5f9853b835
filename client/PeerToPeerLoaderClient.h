#pragma once
#include <memory>
#include <string>

#include "framework/libraries/BasicDll.h"

namespace kiv {

/// Starts and stops the system on another computer, through a library of its own. Without that library, and it
/// is not on every computer, there is only what COM can start.
class PeerToPeerLoaderClient {
public:
  /// Shared, since a connection that nobody waits for any longer may still use it.
  static std::shared_ptr<PeerToPeerLoaderClient> getInstance();
  static void destroyInstance();
  ~PeerToPeerLoaderClient();

  // They take a host with or without "\\" before it, and answer 0 or a code.

  /// 0: it is worth trying to connect again.
  int startRemote(const std::string& host);
  int stopRemote(const std::string& host);

private:
  PeerToPeerLoaderClient();
  int call(const char* name, const std::string& host);

  BasicDll<> library_;
  bool isBound_ = false;
  bool isReady_ = false;
  int bindError_ = 0;
};

}  // namespace kiv
