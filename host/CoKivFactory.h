#pragma once
#include <objbase.h>

namespace kiv {

/// Makes a CoKiv for each client that asks. It lives as long as the process; references to it do not count.
class CoKivFactory final : public IClassFactory {
public:
  static CoKivFactory& getInstance();

  HRESULT QueryInterface(REFIID iid, void** object) override;
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }
  HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) override;
  /// Keeps the host running without an object.
  HRESULT LockServer(BOOL lock) override;
};

}  // namespace kiv
