/*
 * Runs one process's end of a link. A thread reads signals from the socket; each line that arrives
 * and is admitted gets a thread of its own, which finds the object by its reference, calls it and
 * sends the answer. Outgoing calls borrow lines with takeLine and bring them back with returnLine.
 * One mutex guards the tables of given objects, free lines and served lines. hangUp only sets
 * isOver_ and shuts the socket; the reading thread then leaves its loop, empties the tables and
 * retires the objects outside the lock.
 */
#include "platform/com/Link.h"

#include <poll.h>
#include <sys/socket.h>

#include <cerrno>
#include <cstring>
#include <new>

#include "platform/base/Immortal.h"
#include "platform/com/Apartment.h"
#include "platform/com/Rights.h"
#include "platform/include/rpcndr.h"
#include "platform/include/winbase.h"
#include "platform/sockets/SocketFolder.h"
#include "platform/sockets/Visitors.h"

namespace platform {
namespace {

struct AllLinks {
  std::mutex mutex;
  std::vector<std::weak_ptr<Link>> links;
};

/// Lines that nobody needs now are kept for the next burst of calls, but not any number of them.
constexpr size_t kMostFree = 32;

bool startThread(LPTHREAD_START_ROUTINE body, void* parameter) {
  HANDLE thread = CreateThread(nullptr, 0, body, parameter, 0, nullptr);
  return thread && CloseHandle(thread);
}

/// What a stub answers through.
class AnswerChannel final : public IRpcChannelBuffer {
public:
  explicit AnswerChannel(Line& line) : line_(line) {}

  HRESULT GetBuffer(RPCOLEMESSAGE* message, REFIID) override {
    message->Buffer = line_.prepare(message->cbBuffer);
    return message->Buffer ? S_OK : HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA);
  }
  HRESULT SendReceive(RPCOLEMESSAGE*, ULONG*) override { return E_UNEXPECTED; }
  HRESULT FreeBuffer(RPCOLEMESSAGE*) override { return S_OK; }

  // It lives as long as the call.
  HRESULT QueryInterface(REFIID, void** object) override {
    *object = nullptr;
    return E_NOINTERFACE;
  }
  // The counts are fixed because the channel is a local variable of Link::serve: no Release may
  // delete it.
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }

private:
  Line& line_;
};

}  // namespace

bool Link::admit(std::shared_ptr<void>& place) const {
  if (end_ == End::kClient) return true;
  place = immortal<Visitors>().admit(userBehind(signals_));
  return place != nullptr;
}

std::shared_ptr<Link> Link::make(Descriptor signals, End end, std::shared_ptr<Export> offer) {
  std::shared_ptr<Link> link(new Link(std::move(signals), end));
  if (!link->admit(link->place_)) return nullptr;
  // This comes before the thread starts, so the first object has its reference before a line can
  // ask for it: lastGiven_ goes from 0 to 1, which is kFirst. The client's end counts that same
  // reference as held from the beginning.
  if (offer) link->give(std::move(offer));
  if (end == End::kClient) link->hold(1);
  {
    auto& all = immortal<AllLinks>();
    std::scoped_lock lock(all.mutex);
    std::erase_if(all.links, [](auto& entry) { return entry.expired(); });
    all.links.push_back(link);
  }
  // The thread gets a shared_ptr of its own on the heap, which keeps the link alive until run
  // returns, even if everybody else has let go. If no thread starts, own still frees it.
  auto own = std::make_unique<std::shared_ptr<Link>>(link);
  auto body = [](void* given) -> DWORD {
    std::unique_ptr<std::shared_ptr<Link>> link(static_cast<std::shared_ptr<Link>*>(given));
    (*link)->run();
    return 0;
  };
  if (!startThread(body, own.get())) return nullptr;
  own.release();
  return link;
}

std::vector<std::shared_ptr<Link>> Link::list() {
  std::vector<std::shared_ptr<Link>> found;
  auto& all = immortal<AllLinks>();
  std::scoped_lock lock(all.mutex);
  for (auto& entry : all.links)
    if (auto live = entry.lock()) found.push_back(live);
  return found;
}

// ---- what the other side may use ------------------------------------------------------------------------

uint32_t Link::give(std::shared_ptr<Export> object) {
  std::unique_lock lock(mutex_);
  uint32_t reference = ++lastGiven_;
  // isOver_ is read under the same lock that run takes to empty given_. So an object either gets
  // into the table in time for run to retire it, or is retired here.
  if (!isOver_) {
    given_.emplace(reference, std::move(object));
    return reference;
  }
  // Nobody will give it back any more.
  lock.unlock();
  object->retire();
  return reference;
}

std::shared_ptr<Export> Link::find(uint32_t reference) {
  std::scoped_lock lock(mutex_);
  auto found = given_.find(reference);
  return found == given_.end() ? nullptr : found->second;
}

void Link::takeBack(uint32_t reference) {
  std::shared_ptr<Export> object;
  {
    std::scoped_lock lock(mutex_);
    // An unknown reference, or one given back twice, extracts nothing, so no object is retired a
    // second time.
    if (auto found = given_.extract(reference)) object = std::move(found.mapped());
  }
  if (object) object->retire();
  leaveIfUnused();
}

// ---- what this side uses --------------------------------------------------------------------------------

std::unique_ptr<Line> Link::takeLine() {
  {
    std::scoped_lock lock(mutex_);
    if (isOver_) return nullptr;
    if (!free_.empty()) {
      auto line = std::move(free_.back());
      free_.pop_back();
      return line;
    }
  }
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return nullptr;
  // The message carries its own reference to the other end, so this copy can close when the
  // function returns. Were it to stay open, this side would not notice that the other one has
  // closed the line.
  Descriptor own(ends[0]), other(ends[1]);
  if (!send({Signal::kLine}, other)) return nullptr;
  return std::make_unique<Line>(shared_from_this(), std::move(own));
}

void Link::returnLine(std::unique_ptr<Line> line) {
  line->clear();
  std::scoped_lock lock(mutex_);
  if (!isOver_ && free_.size() < kMostFree) free_.push_back(std::move(line));
}

void Link::hold(size_t references) {
  std::scoped_lock lock(mutex_);
  held_ += references;
}

void Link::giveBack(uint32_t reference) {
  // The signal goes out before the count falls: at zero leaveIfUnused, here or on another thread,
  // may shut the socket.
  send({Signal::kGivenBack, reference});
  {
    std::scoped_lock lock(mutex_);
    --held_;
  }
  leaveIfUnused();
}

void Link::leaveIfUnused() {
  std::unique_lock lock(mutex_);
  // With held_ at 1 and nothing given, giveBack brings it to 0 and the link ends; one object still
  // in given_ would keep it. The lock goes before hangUp, which takes it again.
  bool isUnused = end_ == End::kClient && held_ == 0 && given_.empty();
  lock.unlock();
  if (isUnused) hangUp();
}

// A process that dies closes one socket after the other.
bool Link::hasGone() const {
  constexpr int kPatience = 1000;
  pollfd other{signals_, POLLRDHUP, 0};
  int found;
  do {
    found = poll(&other, 1, kPatience);
  } while (found < 0 && errno == EINTR);
  // A timeout gives 0, which means that the other side is still there. A hang-up gives 1 and a
  // poll that fails gives -1; both count as gone.
  return found != 0;
}

void Link::hangUp() {
  {
    std::scoped_lock lock(mutex_);
    isOver_ = true;
  }
  shutdown(signals_, SHUT_RDWR);  // which ends the thread that reads them, and it cleans up
}

// ---- signals --------------------------------------------------------------------------------------------

bool Link::send(const Signal& signal, int file) {
  iovec bytes{const_cast<Signal*>(&signal), sizeof signal};
  alignas(cmsghdr) char control[CMSG_SPACE(sizeof file)]{};
  msghdr message{};
  message.msg_iov = &bytes;
  message.msg_iovlen = 1;
  if (file >= 0) {
    message.msg_control = control;
    message.msg_controllen = sizeof control;
    cmsghdr* header = CMSG_FIRSTHDR(&message);
    header->cmsg_level = SOL_SOCKET;
    header->cmsg_type = SCM_RIGHTS;
    header->cmsg_len = CMSG_LEN(sizeof file);
    std::memcpy(CMSG_DATA(header), &file, sizeof file);
  }
  ssize_t sent;
  do {
    sent = sendmsg(signals_, &message, MSG_NOSIGNAL);
  } while (sent < 0 && errno == EINTR);
  return sent == sizeof signal;
}

bool Link::receive(Signal& signal, Descriptor& file) {
  iovec bytes{&signal, sizeof signal};
  alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))];
  msghdr message{};
  message.msg_iov = &bytes;
  message.msg_iovlen = 1;
  message.msg_control = control;
  message.msg_controllen = sizeof control;
  ssize_t count;
  do {
    count = recvmsg(signals_, &message, MSG_CMSG_CLOEXEC);
  } while (count < 0 && errno == EINTR);
  // Files are taken over before the length is checked, so one that comes with a short message has
  // an owner too. With a header of 16 bytes and one file, cmsg_len is 20: the inner loop reads at
  // 16 and stops at 20.
  for (cmsghdr* header = CMSG_FIRSTHDR(&message); count > 0 && header;
       header = CMSG_NXTHDR(&message, header)) {
    if (header->cmsg_level != SOL_SOCKET || header->cmsg_type != SCM_RIGHTS) continue;
    for (size_t at = CMSG_LEN(0); at + sizeof(int) <= header->cmsg_len; at += sizeof(int)) {
      int given;
      std::memcpy(&given, reinterpret_cast<char*>(header) + at, sizeof given);
      file = Descriptor(given);  // of several, which nobody here sends, one is left
    }
  }
  return count == sizeof signal;
}

void Link::run() {
  Signal signal{};
  for (Descriptor file; receive(signal, file); file = Descriptor()) {
    // Without a file there was no room for it here. The other side misses an answer, and goes on with what it has.
    if (signal.what == Signal::kLine) {
      if (file) serveOnThread(std::move(file));
    } else if (signal.what == Signal::kGivenBack) {
      takeBack(signal.reference);
    } else {
      break;
    }
  }
  hangUp();  // whoever has sent something else learns it
  decltype(given_) given;
  decltype(free_) free;
  {
    std::scoped_lock lock(mutex_);
    given.swap(given_);
    free.swap(free_);
    // The pointers are valid here because Served takes a line out under this same lock before the
    // line is destroyed.
    for (Line* line : served_) line->hangUp();
  }
  for (auto& [reference, object] : given) object->retire();
}

// ---- the server's side of lines -------------------------------------------------------------------------

void Link::serveOnThread(Descriptor socket) {
  struct Work {
    std::shared_ptr<Link> link;
    Descriptor socket;
    std::shared_ptr<void> place;
  };
  std::shared_ptr<void> place;
  if (!admit(place)) return;
  auto work = std::make_unique<Work>(Work{shared_from_this(), std::move(socket), std::move(place)});
  auto body = [](void* given) -> DWORD {
    std::unique_ptr<Work> work(static_cast<Work*>(given));
    Apartment::joinAsServer();
    work->link->serve(std::move(work->socket));
    return 0;
  };
  if (startThread(body, work.get())) work.release();
}

class Link::Served {
public:
  Served(Link& link, Line& line) : link_(link), line_(line) {
    std::scoped_lock lock(link_.mutex_);
    link_.served_.insert(&line_);
    // run may have gone through served_ already and would then miss this line, so a latecomer is
    // hung up here.
    if (link_.isOver_) line_.hangUp();
  }
  ~Served() {
    std::scoped_lock lock(link_.mutex_);
    link_.served_.erase(&line_);
  }

private:
  Link& link_;
  Line& line_;
};

void Link::serve(Descriptor socket) try {
  const ServedAccount caller(userBehind(signals_));
  Line line(shared_from_this(), std::move(socket));
  Served served(*this, line);
  AnswerChannel channel(line);
  while (line.receive()) {
    RPCOLEMESSAGE message{&line, line.bytes(), line.frame().size, line.frame().what};
    auto object = find(line.frame().object);
    HRESULT code = object ? object->call(message, channel) : RPC_E_DISCONNECTED;
    // The share is dropped before the answer goes out, so that a caller who has the answer does
    // not find the object kept alive by a call that is over.
    object.reset();
    // A failed call is answered with its code alone and the line stays open, also after
    // RPC_E_DISCONNECTED. An answer that cannot be sent ends the loop.
    if (!(SUCCEEDED(code) ? line.send(0) : line.sendOnly(static_cast<uint32_t>(code)))) break;
    line.clear();
  }
} catch (const std::bad_alloc&) {
  // Only the caller has asked for so much, and only the caller loses the line.
}

}  // namespace platform
