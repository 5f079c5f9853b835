#pragma once
#include <objidl.h>

#include <atomic>

#include "api/IKiv.h"
#include "host/ClientConnection.h"

namespace kiv {

/// What each client of the host holds: the public calls, each passed on to the system library. The host goes on
/// as long as there is one. It is the client's connection: an id that came through it acts through it alone. When the
/// last reference goes, be it that the client was killed, his devices are closed, and with them his jobs end. A call of
/// his that waits for one printer may still run then: his others do not wait for it.
///
/// Any number of threads may call at once. A method answers S_OK whenever it ran, and nothing is raised.
class CoKiv final : public IKiv, public IExternalConnection {
public:
  CoKiv();
  virtual ~CoKiv();

  HRESULT QueryInterface(REFIID iid, void** object) override;
  ULONG AddRef() override { return ++references_; }
  ULONG Release() override;
  DWORD AddConnection(DWORD, DWORD) override { return ++connections_; }
  DWORD ReleaseConnection(DWORD, DWORD, BOOL) override;

#define KIV_METHOD(function, method, ...) \
  HRESULT method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) override;
  KIV_CALLS(KIV_METHOD)
#undef KIV_METHOD

private:
  std::atomic<ULONG> references_ = 0;
  std::atomic<DWORD> connections_ = 0;  // references of other processes
  ClientConnection connection_;
};

}  // namespace kiv
