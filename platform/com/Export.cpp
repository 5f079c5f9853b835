/*
 * Lets calls into an object until it is over, and gives the object back once the last call is out.
 * call() counts who is inside; retire() and disconnect() set isOver_, and whoever then finds
 * nobody inside runs giveBack(), which works only once. A chain for each thread records the calls
 * it is in, so that disconnect() does not wait for its own. A process-wide list of weak pointers
 * serves list() and keeps no export alive.
 */
#include "platform/com/Export.h"

#include "platform/base/Immortal.h"
#include "platform/include/winbase.h"

namespace platform {
namespace {

struct AllExports {
  std::mutex mutex;
  std::vector<std::pair<Export*, std::weak_ptr<Export>>> exports;
};

/// The calls that a thread is in, the innermost first.
struct Inside {
  const Export* const object;
  // Links itself in front while it is built, so entries must go in the reverse order, as locals on
  // one thread do.
  const Inside* const outer = std::exchange(innermost, this);
  ~Inside() { innermost = outer; }

  static unsigned count(const Export* object) {
    unsigned calls = 0;
    for (auto* call = innermost; call; call = call->outer) calls += call->object == object;
    return calls;
  }
  static thread_local const Inside* innermost;
};
thread_local const Inside* Inside::innermost = nullptr;

}  // namespace

Export::Export(Ref<IRpcStubBuffer> stub, IUnknown* object) : stub_(std::move(stub)), object_(object) {
  if (object && SUCCEEDED(object->QueryInterface(IID_IExternalConnection, connection_.outVoid())))
    connection_->AddConnection(EXTCONN_STRONG, 0);
}

std::shared_ptr<Export> Export::make(Ref<IRpcStubBuffer> stub, IUnknown* object) {
  std::shared_ptr<Export> made(new Export(std::move(stub), object));
  auto& all = immortal<AllExports>();
  std::scoped_lock lock(all.mutex);
  all.exports.emplace_back(made.get(), made);
  return made;
}

Export::~Export() {
  auto& all = immortal<AllExports>();
  std::scoped_lock lock(all.mutex);
  // Found by address, since the weak pointer has expired by the time the destructor runs.
  std::erase_if(all.exports, [this](auto& entry) { return entry.first == this; });
}

HRESULT Export::call(RPCOLEMESSAGE& message, IRpcChannelBuffer& channel) {
  {
    std::scoped_lock lock(mutex_);
    if (isOver_) return RPC_E_DISCONNECTED;
    ++calls_;
  }
  HRESULT code = RPC_E_SERVERFAULT;
  try {
    Inside here{this};
    code = stub_->Invoke(&message, &channel);
  } catch (...) {
  }
  std::unique_lock lock(mutex_);
  --calls_;
  if (isOver_) {
    changed_.notify_all();
    if (calls_ == 0) giveBack(lock);
  }
  return code;
}

void Export::giveBack(std::unique_lock<std::mutex>& lock) {
  if (givenBackBy_) return;
  givenBackBy_ = GetCurrentThreadId();
  // Unlocked, because Disconnect may run the object's own code, which may come back here;
  // givenBackBy_ is already set and turns a second comer away.
  lock.unlock();
  stub_->Disconnect();
  lock.lock();
  isGivenBack_ = true;
  changed_.notify_all();
}

void Export::end(std::unique_lock<std::mutex>& lock) {
  isOver_ = true;
  // Taken out under the lock, so that only one caller of end() releases the connection.
  Ref<IExternalConnection> connection = std::move(connection_);
  lock.unlock();
  if (connection) connection->ReleaseConnection(EXTCONN_STRONG, 0, TRUE);
  connection = Ref<IExternalConnection>();
  lock.lock();
}

void Export::retire() {
  std::unique_lock lock(mutex_);
  end(lock);
  if (calls_ == 0) giveBack(lock);
}

void Export::disconnect() {
  std::unique_lock lock(mutex_);
  end(lock);
  // With one call from this thread and one from another, 2 <= 1 fails and it waits; when the other
  // leaves, 1 <= 1 lets it go on.
  changed_.wait(lock, [&] { return calls_ <= Inside::count(this); });
  giveBack(lock);
  // An object may disconnect itself when it goes.
  changed_.wait(lock, [&] { return isGivenBack_ || givenBackBy_ == GetCurrentThreadId(); });
}

std::vector<std::shared_ptr<Export>> Export::list(IUnknown* object) {
  std::vector<std::shared_ptr<Export>> found;
  auto& all = immortal<AllExports>();
  std::scoped_lock lock(all.mutex);
  for (auto& [address, entry] : all.exports)
    if (auto live = entry.lock(); live && (!object || live->object_ == object)) found.push_back(live);
  return found;
}

}  // namespace platform
