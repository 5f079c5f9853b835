#include "platform/gui/windows/Foreign.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <map>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "platform/base/FileLock.h"
#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/gui/screen/Door.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Window.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Message.h"
#include "platform/threads/ExitProcess.h"
#include "platform/threads/Stopped.h"

namespace platform {
namespace {

enum Kind : uint32_t { kSend = 1, kPost, kBroadcast, kFind };

constexpr DWORD kPatience = 2000;
constexpr size_t kLongestRequest = 4096;

std::atomic<DWORD> ownNumber = 0;

uint64_t numberOf(HWND window) {
  return reinterpret_cast<uintptr_t>(window);
}
HWND handleOf(uint64_t number) {
  return reinterpret_cast<HWND>(static_cast<uintptr_t>(number));
}

// Without an answer: 0.
uint64_t hear(Conversation& other, const Deadline& patience) {
  auto answer = other.receive(patience, sizeof(uint64_t));
  return answer ? MessageReader(*answer).longNumber() : 0;
}
uint64_t ask(DWORD process, const Message& request) {
  auto other = Conversation::with(doorOf(process));
  return other.isOpen() && other.send(request.bytes()) ? hear(other, Deadline(INFINITE)) : 0;
}

constexpr char kFolder[] = "windows/";

/// What stands behind the number in the names of this process's circle.
std::string ownCircle() {
  return '~' + std::to_string(circleOf()) + '.';
}

/// Where the processes of this one's circle listen, by their numbers; this one among them. Others would not answer.
std::map<DWORD, std::string> allDoors(const SocketFolder& folder = SocketFolder(kFolder)) {
  std::map<DWORD, std::string> doors;
  for (const std::string& name : folder.names()) {
    char* rest;
    const auto number = static_cast<DWORD>(std::strtoul(name.c_str(), &rest, 10));
    if (number && std::string_view(rest).starts_with(ownCircle())) doors[number] = name;
  }
  return doors;
}

/// For who must not wait: not open, and errno, when nobody listens there. Also when as many stand before a stopped
/// process as the system lets in: whoever waited there would wait as long as it does.
Conversation callAtOnce(const SocketFolder& folder, const std::string& door) {
  return Conversation(folder.connect(door, SOCK_STREAM | SOCK_NONBLOCK));
}

bool standsStill(const Conversation& other) {
  ucred peer{};
  socklen_t size = sizeof peer;
  getsockopt(other.file(), SOL_SOCKET, SO_PEERCRED, &peer, &size);
  return isStopped(peer.pid);
}

Message requestFor(Kind kind, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return Message(uint32_t{kind}, numberOf(window), message, uint64_t{wParam}, static_cast<uint64_t>(lParam));
}

/// Whether the parameters mean here what they meant there. Addresses do not, and must not come from others.
bool canTravel(UINT message) {
  enum { numbers, text, buffer, memory };
  static constexpr std::pair<UINT, int> kAll[] = {
#define MESSAGE(number, name, parameters) {number, parameters},
#include "platform/include/winuser/messages.def"
  };
  auto known = std::ranges::find(kAll, message, &std::pair<UINT, int>::first);
  return known == std::end(kAll) || known->second == numbers;
}

uint64_t answer(MessageReader request) {
  auto kind = request.number();
  if (kind == kFind) {
    std::string className = request.text(), title = request.text();
    bool anyClass = request.number(), anyTitle = request.number();
    return numberOf(
        findOwnWindow(anyClass ? nullptr : className.c_str(), anyTitle ? nullptr : title.c_str()));
  }
  HWND window = handleOf(request.longNumber());
  UINT message = request.number();
  auto wParam = static_cast<WPARAM>(request.longNumber());
  auto lParam = static_cast<LPARAM>(request.longNumber());
  if (!request.isWhole() || !canTravel(message)) return 0;
  if (kind == kSend) return static_cast<uint64_t>(sendToOwn(window, message, wParam, lParam));
  if (kind == kPost) return postToOwn(window, message, wParam, lParam);
  if (kind == kBroadcast) broadcastToOwn(message, wParam, lParam);
  return 0;
}

void reply(Conversation& caller, const std::string& request) {
  caller.send(Message(answer(MessageReader(request))).bytes());
}

void serve(Conversation caller) {
  if (!caller.isOpen() || !caller.isTrusted()) return;  // a stranger who says nothing would stay for ever
  auto request = caller.receive(Deadline(INFINITE), kLongestRequest);
  if (!request || screen::answer(caller, *request)) return;
  if (MessageReader(*request).number() != kPost) return reply(caller, *request);
  // The message may end this process: no window gets it before the answer is on its way.
  WindowsHold hold;
  reply(caller, *request);
}

std::string& ownDoor() {
  return immortal<std::string>();
}

std::vector<DWORD> otherProcesses() {
  auto others = processesWithWindows();
  std::erase(others, ownNumber);
  return others;
}

}  // namespace

std::string doorOf(DWORD process) {
  return kFolder + allDoors()[process];
}

std::vector<DWORD> processesWithWindows() {
  std::vector<DWORD> processes;
  for (const auto& [process, door] : allDoors()) processes.push_back(process);
  return processes;
}

bool isForeign(HWND window) {
  return numberOf(window) >> 16 != ownNumber;
}

DWORD joinProcesses() {
  static const DWORD number = []() -> DWORD {
    constexpr DWORD kProcesses = 0x7FFF;
    FolderLock alone(kFolder);
    const auto taken = allDoors();
    auto first = static_cast<DWORD>(getpid());
    for (DWORD i = 0; i < kProcesses; ++i) {
      DWORD number = (first + i) % kProcesses + 1;
      if (taken.contains(number)) continue;
      // Nobody can know the last part before, and take the name first.
      const std::string door =
          kFolder + std::to_string(number) + ownCircle() + std::to_string(std::random_device()());
      Descriptor calls = listenAs(door);
      if (!calls) return 0;
      std::thread([calls = std::move(calls)] {
        for (;;) std::thread(serve, acceptFrom(calls)).detach();
      }).detach();
      ownDoor() = runPath(door);
      setLastAct([] { unlink(ownDoor().c_str()); });
      return ownNumber = number;
    }
    return 0;
  }();
  return number;
}

HWND findForeignWindow(const char* className, const char* title) {
  Message request(uint32_t{kFind}, std::string_view(className ? className : ""),
                  std::string_view(title ? title : ""), uint32_t{!className}, uint32_t{!title});
  const SocketFolder folder(kFolder);
  std::vector<Conversation> asked;
  for (const auto& [process, door] : allDoors(folder)) {
    if (process == ownNumber) continue;
    auto other = callAtOnce(folder, door);
    // It was killed. No name comes again.
    if (!other.isOpen() && errno == ECONNREFUSED) unlink((folder.path + door).c_str());
    if (other.isOpen() && !standsStill(other) && other.send(request.bytes()))
      asked.push_back(std::move(other));
  }
  const Deadline patience(kPatience);  // with all of them together
  for (Conversation& other : asked)
    if (uint64_t found = hear(other, patience)) return handleOf(found);
  return nullptr;
}

void broadcastToOthers(UINT message, WPARAM wParam, LPARAM lParam) {
  for (DWORD process : otherProcesses())
    ask(process, requestFor(kBroadcast, nullptr, message, wParam, lParam));
}

// The conversation has a thread of its own: the calling one waits for the answer as for any other message's.
LRESULT sendToOther(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  auto sent = std::make_shared<SentMessage>(nullptr);
  std::thread([=] {
    auto process = static_cast<DWORD>(numberOf(window) >> 16);
    sent->answer(static_cast<LRESULT>(ask(process, requestFor(kSend, window, message, wParam, lParam))));
  }).detach();
  MessageQueue::own()->waitFor(*sent);
  return sent->result;
}

void tellOtherProcesses(std::string_view request) {
  for (DWORD process : otherProcesses())
    if (auto other = Conversation::with(doorOf(process)); other.isOpen()) other.send(request);
}

bool postToOther(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const SocketFolder folder(kFolder);
  auto other = callAtOnce(folder, allDoors(folder)[static_cast<DWORD>(numberOf(window) >> 16)]);
  if (!other.isOpen() || !other.send(requestFor(kPost, window, message, wParam, lParam).bytes()))
    return false;
  // A stopped one takes it when it goes on.
  return standsStill(other) || hear(other, Deadline(kPatience));
}

}  // namespace platform
