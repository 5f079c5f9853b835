#include "core/standin/StandIn.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "framework/base/Lowercase.h"
#include "framework/base/StringBuilder.h"
#include "framework/settings/LocalizedSettings.h"
#include "platform/computer/Computer.h"

namespace kiv {
namespace {

/// Takes the first, but leaves the last.
template <class Script>
Script take(std::deque<Script>& scripts) {
  // The queue must not be empty. Codes 5 and 0 give 5 once and then 0 for each later call.
  Script script = scripts.front();
  if (scripts.size() > 1) scripts.pop_front();
  return script;
}

/// Inside a call, the call itself waits for what is said; a test's own block is waited for at once.
class InCall {
public:
  // was_ is set before this body runs, so a nested call puts back true and only the outermost puts
  // back false.
  InCall() { isTrue = true; }
  ~InCall() { isTrue = was_; }

  static inline thread_local bool isTrue = false;

private:
  const bool was_ = isTrue;
};

// Compares as unsigned, so bytes from 0x80 up count as text, while a zero or a tab makes the whole
// block hex.
bool isText(std::string_view bytes) {
  return bytes.starts_with('<') &&
         std::ranges::all_of(bytes, [](unsigned char c) { return c >= ' ' || c == '\r' || c == '\n'; });
}

}  // namespace

std::string showBytes(const BYTE* bytes, size_t count) {
  std::string_view text(reinterpret_cast<const char*>(bytes), count);
  if (isText(text)) return std::string(text);
  std::string shown;
  for (size_t at = 0, end; at < count; at = end) {
    // A run that reaches the end gives npos, which min cuts to count. Twenty bytes 41 become "20 *
    // 41"; runs of fifteen or fewer are shown byte by byte.
    end = std::min(text.find_first_not_of(text[at], at), count);
    size_t times = end - at;
    if (times < 16) end = at + 1;
    if (at > 0) shown += ' ';
    if (times >= 16) shown += std::to_string(times) + " * ";
    shown += toHexString(bytes + at, 1);
  }
  return shown;
}

std::string parseBytes(const std::string& shown) {
  std::istringstream words(shown);
  std::string bytes;
  size_t times = 1;
  for (std::string word; words >> word;) {
    // Looks past one blank for a star, which makes the word a decimal count; stepping over the
    // blank does no harm, as >> skips blanks anyway.
    if (words.peek() == ' ' && words.seekg(1, std::ios::cur).peek() == '*') {
      times = std::stoul(word);
      words >> word >> word;
    }
    // Only the first pair is repeated, because exchange puts times back to 1: "3 * 41 42" gives 41
    // 41 41 42. Pairs may also stand together, as in "a500".
    for (size_t at = 0; at < word.size(); at += 2)
      bytes +=
          std::string(std::exchange(times, 1), static_cast<char>(std::stoi(word.substr(at, 2), nullptr, 16)));
  }
  return bytes;
}

StandIn::StandIn(const std::string& name, const std::string& type)
    : fileName_("vr__" + toLower(name) + ".dll"),
      info_("<Transport>" + name + "</Transport><TransportType>" + type + "</TransportType>") {
  platform::Computer::own().install("standin.dll", fileName_);
  for (auto [its, key] : {std::pair("LOCAL_TRANSPORT", "Local"), std::pair("NETWORK_TRANSPORT", "Network")})
    if (type == its)
      LocalizedSettings().setString(std::string("Transports\\") + key, name, fileName_, kProductKey);
  module_ = LoadLibraryA(fileName_.c_str());
  FARPROC standIn = GetProcAddress(module_, "StandIn");
  transport_ = reinterpret_cast<StandInTransport* (*)()>(reinterpret_cast<void*>(standIn))();
  transport_->setPlayer(this);
}

StandIn::~StandIn() {
  // Taking the player away makes the plug-in complain about what was not given back, so this comes
  // before the complaints are read; the library goes last, as transport_ comes from it.
  transport_->setPlayer(nullptr);
  for (const std::string& complaint : complaints()) ADD_FAILURE() << complaint;
  FreeLibrary(module_);
}

void StandIn::answer(const std::string& request, const Lines& replies) {
  CriticalSectionLock lock(lock_);
  // Keyed by the bytes, not the text, since play looks up the raw request, which has to match as a
  // whole.
  replies_[parseBytes(request)].push_back(replies);
}

void StandIn::setResults(const std::string& what, std::deque<int> codes) {
  CriticalSectionLock lock(lock_);
  codes_[what] = std::move(codes);
}

void StandIn::findDevice(const std::string& properties, bool inSpecificSearches) {
  CriticalSectionLock lock(lock_);
  devices_[properties] = inSpecificSearches;
}

void StandIn::onCall(std::function<void(StandInCall&)> part) {
  CriticalSectionLock lock(lock_);
  part_ = std::move(part);
}

bool StandIn::sayAndGoOn(DWORD handle, const std::string& block) {
  std::string bytes = parseBytes(block);
  return transport_->say(handle, reinterpret_cast<const BYTE*>(bytes.data()),
                         static_cast<DWORD>(bytes.size()));
}

bool StandIn::say(DWORD handle, const std::string& block) {
  return settle(handle, sayAndGoOn(handle, block));
}

bool StandIn::notify(DWORD handle, DWORD category, DWORD id) {
  return settle(handle, transport_->notify(handle, category, id));
}

bool StandIn::loseConnection(DWORD handle) {
  return settle(handle, transport_->loseConnection(handle));
}

bool StandIn::settle(DWORD handle, bool isHeard) {
  if (isHeard && !InCall::isTrue) transport_->settle(handle);
  return isHeard;
}

StandIn::Lines StandIn::heard(DWORD handle) {
  CriticalSectionLock lock(lock_);
  return std::exchange(heard_[handle], {});
}

void StandIn::complain(const char* misuse) {
  CriticalSectionLock lock(lock_);
  complaints_.push_back(misuse);
}

StandIn::Lines StandIn::complaints() {
  CriticalSectionLock lock(lock_);
  return std::exchange(complaints_, {});
}

void StandIn::play(StandInCall& call) {
  InCall inCall;
  std::string what = call.what, request(reinterpret_cast<const char*>(call.bytes), call.size);
  Lines replies, devices;
  std::function<void(StandInCall&)> part;
  {
    CriticalSectionLock lock(lock_);
    if (what != "open" && what != "close")
      heard_[call.handle].push_back(request.empty() ? what : what + " " + showBytes(call.bytes, call.size));
    for (auto& [device, inSpecificSearches] : devices_)
      if (what == "discover" || (what == "discoverSpecific" && inSpecificSearches)) devices.push_back(device);
    call.result = takeCode(what);
    replies = takeReplies(request);
    part = part_;
  }
  // An empty script counts as none here. a5 00 06 50 05 01 00 00 07 comes back as a5 00 06 40 05
  // 01 00 00 07; a visitor with a failing code gets no echo.
  if (replies.empty() && what == "npaDataVisitor" && call.result == 0 && request.size() > 3) {
    request[3] = 0x40;
    replies = {showBytes(reinterpret_cast<const BYTE*>(request.data()), request.size())};
  }
  for (const std::string& device : devices) transport_->find(device.c_str());
  for (const std::string& reply : replies) sayAndGoOn(call.handle, reply);
  // Comes last, so the part sees the scripted result in call and can still change it.
  part(call);
}

StandIn::Lines StandIn::takeReplies(const std::string& request) {
  auto scripts = replies_.find(request);
  return scripts == replies_.end() ? Lines() : take(scripts->second);
}

int StandIn::takeCode(const std::string& what) {
  auto codes = codes_.find(what);
  return codes == codes_.end() ? 0 : take(codes->second);
}

}  // namespace kiv
