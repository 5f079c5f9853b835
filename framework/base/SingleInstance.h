#pragma once
#include "framework/base/Singleton.h"

namespace kiv {

/// For a class of which a module has one object. Its constructor can be private, with this as a friend.
///
///   class Transports : public SingleInstance<Transports> { ... };
///   Transports::getInstance().loadTransportDll("USB1", false);
template <class T>
class SingleInstance {
public:
  /// Made when it is first asked for.
  static T& getInstance() {
    return instance_.get([] { return new T; });
  }
  /// Nobody may be using it any more. The next one who asks gets a new one.
  static void destroyInstance() { instance_.destroy(); }

protected:
  SingleInstance() = default;
  ~SingleInstance() = default;

private:
  static inline Singleton<T> instance_;
};

}  // namespace kiv
