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
    return instance().get([] { return new T; });
  }
  /// Nobody may be using it any more. The next one who asks gets a new one.
  static void destroyInstance() { instance().destroy(); }

protected:
  SingleInstance() = default;
  ~SingleInstance() = default;

private:
  /// Made later than the module's plain statics, and so gone before them: what is left when the module goes may still
  /// use them.
  static Singleton<T>& instance() {
    static Singleton<T> one;
    return one;
  }
};

}  // namespace kiv
