#pragma once
#include <list>
#include <memory>
#include <mutex>

#include "platform/include/unknwn.h"

namespace platform {

/// The classes that this process serves, and how many reasons it has to go on.
class ClassTable {
public:
  static ClassTable& own();

  /// Suspended at first.
  DWORD add(REFCLSID clsid, std::shared_ptr<IClassFactory> factory, DWORD context);
  HRESULT resume();
  HRESULT revoke(DWORD cookie);

  ULONG addReason();
  ULONG removeReason();

  /// A new object. 0x80080008 when the class is not there for others, or has just left.
  HRESULT create(REFCLSID clsid, REFIID iid, IUnknown** object);
  /// Comes and goes like a client, so that a server without any ends.
  void visit(REFCLSID clsid);
  /// Whether it is there for callers in this process, too.
  bool isInside(REFCLSID clsid);

private:
  class Listener;
  struct Class {
    DWORD cookie;
    CLSID clsid;
    std::shared_ptr<IClassFactory> factory;
    DWORD context;
    bool isSuspended = true;
    std::shared_ptr<Listener> listener = nullptr;
  };
  const Class* findResumed(REFCLSID clsid) const;

  std::mutex mutex_;  // guards all below
  std::list<Class> classes_;
  DWORD lastCookie_ = 0;
  ULONG reasons_ = 0;
};

}  // namespace platform
