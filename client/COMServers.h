#pragma once
#include <map>
#include <memory>

#include "client/COMServer.h"
#include "framework/base/CriticalSection.h"

namespace kiv {

/// The connections, one for each computer as the clients name it, made when it is first needed. While one is
/// being made all others wait.
class COMServers {
public:
  static COMServers& getInstance();

  /// Raises a Win32Exception when there is no connection.
  ComPointer<IKiv> get(const std::string& host);
  /// Null when there is none.
  ComPointer<IKiv> find(const std::string& host);
  /// The next get makes a new one.
  void remove(const std::string& host);
  void stopAll();

private:
  CriticalSection lock_;  // held while a connection is made and ended
  std::map<std::string, std::unique_ptr<COMServer>> servers_;
};

/// Calls a computer's host on the calling thread, which joins the multithreaded apartment meanwhile. Answers
/// what the call answers, and raises a Win32Exception when there is no way to it.
template <std::invocable<IKiv&> Call>
HRESULT callServer(const std::string& host, Call call) {
  ComInitialize apartment;
  return call(*COMServers::getInstance().get(host));
}

/// What a failed call means to the client: 1722 for a host that has ended.
inline LONG toCode(HRESULT result) {
  return result & 0xFFFF;
}

}  // namespace kiv
