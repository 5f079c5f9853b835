/*
 * Holds the classes that this process offers and serves them to others. Resuming gives each
 * suspended class a socket and a Listener thread, which turns accepted clients into links with an
 * Offer as first object; the Offer checks rights and lets the table create. When the last reason
 * goes, all classes are suspended and their listeners stopped. One mutex guards the list and the
 * reasons. Factories are called and listener threads joined outside it, because both can come back
 * to the table.
 */
#include "platform/com/ClassTable.h"

#include <sys/socket.h>

#include <algorithm>
#include <thread>
#include <vector>

#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/com/ClassSocket.h"
#include "platform/com/Launch.h"
#include "platform/com/Link.h"
#include "platform/com/Rights.h"
#include "platform/com/Turn.h"
#include "platform/include/objbase.h"
#include "platform/include/rpcproxy.h"
#include "platform/sockets/Conversation.h"

namespace platform {
namespace {

/// The class as a client sees it before it has an object.
class Offer final : public Counted<IRpcStubBuffer> {
public:
  Offer(REFCLSID clsid, uid_t user) : clsid_(clsid), user_(user) {}

  HRESULT QueryInterface(REFIID, void** object) override { return none(object); }
  HRESULT Connect(IUnknown*) override { return S_OK; }
  void Disconnect() override {}

  HRESULT Invoke(RPCOLEMESSAGE* message, IRpcChannelBuffer* channel) override {
    ndr::Input request(*message);
    IID iid{};
    // A request that is too short yields no bytes. The check below then ends the call before the
    // empty id is used.
    if (BYTE* bytes = request.space(sizeof iid)) std::memcpy(&iid, bytes, sizeof iid);
    bool isRemote = request.number();
    if (request.isSpoilt()) return ndr::kBadData;
    if (!mayUseClass(clsid_, user_, isRemote)) return E_ACCESSDENIED;
    Ref<IUnknown> object;
    if (HRESULT code = ClassTable::own().create(clsid_, iid, object.out()); FAILED(code)) return code;
    ULONG number;
    // The object travels among the message's references; the answer's buffer holds only its
    // number.
    if (HRESULT code = NdrMarshalInterface(message, iid, object.get(), &number); FAILED(code)) return code;
    // GetBuffer takes the size from here, so it must be set first.
    message->cbBuffer = sizeof number;
    if (HRESULT code = channel->GetBuffer(message, iid); FAILED(code)) return code;
    ndr::Output(*message).number(number);
    return S_OK;
  }

private:
  const CLSID clsid_;
  const uid_t user_;
};

}  // namespace

class ClassTable::Listener {
public:
  Listener(REFCLSID clsid, Descriptor socket)
      : clsid_(clsid), socket_(std::move(socket)), thread_([this] { run(); }) {}
  ~Listener() {
    // The shutdown makes accept4 fail with EINVAL, which ends run(). Without it the join would
    // wait for ever.
    stop();
    thread_.join();
  }
  /// Nobody can connect any more. Also for the listener's own thread.
  void stop() { shutdown(socket_, SHUT_RDWR); }

private:
  void run() {
    // Only the wait for the first client is limited. When it ends without one, visit() locks and
    // unlocks the factory once, which lets a server that nobody uses notice it; after that the
    // thread waits without limit.
    for (Deadline firstClient = patienceWithClients();;) {
      if (waitForInput({socket_}, firstClient) != 0) {
        ClassTable::own().visit(clsid_);
        firstClient = Deadline(INFINITE);
        continue;
      }
      Descriptor client(accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC));
      if (client) {
        // The client's user is determined here, before the link takes the descriptor, and holds
        // for all requests on that link.
        auto offer = Export::make(Ref<IRpcStubBuffer>(new Offer(clsid_, userBehind(client))));
        Link::make(std::move(client), Link::End::kServer, std::move(offer));
      } else if (errno == EINVAL) {
        return;  // shut down
      } else if (errno == EMFILE || errno == ENFILE || errno == ENOMEM) {
        // A connection that could not be accepted keeps the socket readable, so without a pause
        // this loop would spin.
        std::this_thread::sleep_for(std::chrono::milliseconds(10));  // until somebody closes something
      }
    }
  }

  const CLSID clsid_;
  const Descriptor socket_;
  // Declared last, because the thread starts in the constructor and uses the members above.
  std::thread thread_;
};

ClassTable& ClassTable::own() {
  return immortal<ClassTable>();
}

DWORD ClassTable::add(REFCLSID clsid, std::shared_ptr<IClassFactory> factory, DWORD context) {
  std::scoped_lock lock(mutex_);
  classes_.push_back({++lastCookie_, clsid, std::move(factory), context});
  return lastCookie_;
}

// A client that is killed while its server starts leaves the launch to the next one, who finds nobody yet and starts
// another. Both would get clients, and their devices the data of two jobs at once: so the second one stays out.
HRESULT ClassTable::resume() {
  std::vector<std::shared_ptr<Listener>> stopped;  // they go after the lock
  std::scoped_lock lock(mutex_);
  for (Class& entry : classes_) {
    if (!entry.isSuspended) continue;
    // Has to span both the search and the listening: otherwise two servers could each find nobody
    // and both begin.
    Turn turn("offer", entry.clsid);
    if (connectToClass(root(), entry.clsid)) return CO_E_OBJISREG;
    Descriptor socket = listenForClass(entry.clsid);
    if (!socket) return HRESULT_FROM_WIN32(codeOfErrno(errno));
    // An old listener must not be destroyed here: its destructor joins a thread that may be
    // waiting in visit() for this very lock.
    stopped.push_back(
        std::exchange(entry.listener, std::make_shared<Listener>(entry.clsid, std::move(socket))));
    entry.isSuspended = false;
  }
  return S_OK;
}

HRESULT ClassTable::revoke(DWORD cookie) {
  // Receives the entry so that it outlives the lock, for the same reason as in resume().
  std::list<Class> gone;
  {
    std::scoped_lock lock(mutex_);
    auto found = std::ranges::find(classes_, cookie, &Class::cookie);
    if (found == classes_.end()) return CO_E_OBJNOTREG;
    gone.splice(gone.end(), classes_, found);
  }
  return S_OK;  // here the listener ends, and the factory is given back
}

ULONG ClassTable::addReason() {
  std::scoped_lock lock(mutex_);
  return ++reasons_;
}

ULONG ClassTable::removeReason() {
  std::scoped_lock lock(mutex_);
  // A surplus call stays at 0 and does not wrap around.
  if (reasons_ > 0) --reasons_;
  if (reasons_ > 0) return reasons_;
  for (Class& entry : classes_) {
    entry.isSuspended = true;
    if (entry.listener) entry.listener->stop();  // the next server may come before this one has gone
  }
  return 0;
}

// The pointer is good only while the caller holds the mutex. A suspended class counts as absent.
const ClassTable::Class* ClassTable::findResumed(REFCLSID clsid) const {
  auto found = std::ranges::find_if(
      classes_, [&](const Class& entry) { return entry.clsid == clsid && !entry.isSuspended; });
  return found == classes_.end() ? nullptr : &*found;
}

HRESULT ClassTable::create(REFCLSID clsid, REFIID iid, IUnknown** object) {
  std::shared_ptr<IClassFactory> factory;
  {
    std::scoped_lock lock(mutex_);
    // The copied pointer keeps the factory alive if the class is revoked during the call below,
    // which runs without the lock since a new object may add its reason.
    if (auto* found = findResumed(clsid)) factory = found->factory;
  }
  if (!factory) return CO_E_SERVER_STOPPING;
  Ref<IUnknown> made;
  if (HRESULT code = factory->CreateInstance(nullptr, iid, made.outVoid()); FAILED(code)) return code;
  // The last reason may have gone meanwhile. From now on the new object is one.
  std::scoped_lock lock(mutex_);
  // If the class was suspended meanwhile, the object is dropped. It was declared before the lock,
  // so it is released after the lock is let go, and its end may remove a reason.
  if (!findResumed(clsid)) return CO_E_SERVER_STOPPING;
  *object = made.release();
  return S_OK;
}

void ClassTable::visit(REFCLSID clsid) {
  std::shared_ptr<IClassFactory> factory;
  {
    std::scoped_lock lock(mutex_);
    if (auto* found = findResumed(clsid)) factory = found->factory;
  }
  if (!factory) return;
  factory->LockServer(TRUE);
  factory->LockServer(FALSE);
}

bool ClassTable::isInside(REFCLSID clsid) {
  std::scoped_lock lock(mutex_);
  auto* found = findResumed(clsid);
  return found && (found->context & CLSCTX_INPROC_SERVER);
}

}  // namespace platform

using namespace platform;

HRESULT WINAPI CoRegisterClassObject(REFCLSID clsid, IUnknown* object, DWORD context, DWORD flags,
                                     LPDWORD cookie) {
  if (!object || !cookie) return E_INVALIDARG;
  IClassFactory* factory = nullptr;
  HRESULT code = object->QueryInterface(IID_IClassFactory, reinterpret_cast<void**>(&factory));
  if (FAILED(code)) return code;
  // Takes over the reference from QueryInterface and releases it with the last holder, be it the
  // table or a creation still under way.
  std::shared_ptr<IClassFactory> owned(factory, [](IClassFactory* factory) { factory->Release(); });
  *cookie = ClassTable::own().add(clsid, std::move(owned), context);
  // Without the flag, all classes still suspended are resumed, not just this one.
  return flags & REGCLS_SUSPENDED ? S_OK : CoResumeClassObjects();
}

HRESULT WINAPI CoResumeClassObjects() {
  return ClassTable::own().resume();
}
HRESULT WINAPI CoRevokeClassObject(DWORD cookie) {
  return ClassTable::own().revoke(cookie);
}
ULONG WINAPI CoAddRefServerProcess() {
  return ClassTable::own().addReason();
}
ULONG WINAPI CoReleaseServerProcess() {
  return ClassTable::own().removeReason();
}
