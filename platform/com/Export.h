#pragma once
#include <condition_variable>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/com/Ref.h"
#include "platform/include/objidl.h"

namespace platform {

/// An object of this process that another one may call.
class Export {
public:
  /// `object` is only to be known by, for list().
  static std::shared_ptr<Export> make(Ref<IRpcStubBuffer> stub, IUnknown* object = nullptr);
  ~Export();

  /// Serves a call; any exception answers 0x80010105.
  HRESULT call(RPCOLEMESSAGE& message, IRpcChannelBuffer& channel);

  // Both end it: later calls answer 0x80010108, and the object is given back as soon as none is inside.

  void retire();
  /// Returns when that has happened, whoever does it. Calls that this thread is in are not waited for.
  void disconnect();

  /// What is being offered: of one object, or for null of all.
  static std::vector<std::shared_ptr<Export>> list(IUnknown* object = nullptr);

private:
  Export(Ref<IRpcStubBuffer> stub, IUnknown* object);

  /// Tells the object at once, also when a call is inside.
  void end(std::unique_lock<std::mutex>& lock);
  void giveBack(std::unique_lock<std::mutex>& lock);

  const Ref<IRpcStubBuffer> stub_;
  IUnknown* const object_;
  std::mutex mutex_;  // guards all below
  std::condition_variable changed_;
  unsigned calls_ = 0;
  bool isOver_ = false;
  Ref<IExternalConnection> connection_;  // until it is over
  DWORD givenBackBy_ = 0;                // thread
  bool isGivenBack_ = false;
};

}  // namespace platform
