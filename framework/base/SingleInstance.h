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
    T& one = instance().get([] { return new T; });
    static const AtEnd atEnd;
    return one;
  }
  /// Nobody may be using it any more. The next one who asks gets a new one.
  static void destroyInstance() { instance().destroy(); }

protected:
  SingleInstance() = default;
  ~SingleInstance() = default;

private:
  /// What is left when the module goes may still use the module's plain statics, and the instances that its constructor
  /// has asked for. All of these are made before this, and so go later.
  struct AtEnd {
    ~AtEnd() { destroyInstance(); }
  };

  static Singleton<T>& instance() {
    static Singleton<T> one;
    return one;
  }
};

}  // namespace kiv
