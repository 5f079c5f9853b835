#pragma once
#include "platform/include/objbase.h"

namespace platform {

/// What CoInitializeEx says about a thread.
class Apartment {
public:
  static bool isMember();
  /// Whether the calling thread may use the objects of other processes.
  static bool isMultithreaded();
  /// For threads that serve calls: multithreaded from the start. They do not keep the connections of a process
  /// that has left.
  static void joinAsServer();
};

}  // namespace platform
