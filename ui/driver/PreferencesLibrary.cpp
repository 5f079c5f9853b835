#include "ui/driver/PreferencesLibrary.h"

#include <winuser.h>

#include <atomic>
#include <utility>

#include "driver/settings/DriverFiles.h"
#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "framework/libraries/OutsideLibrary.h"
#include "framework/threads/Event.h"

namespace kiv {
namespace {

/// The library as it is bound. Only who has the turn (below) changes it; whoever has a use reads it.
struct Binding {
  bool isBound = false;

  OutsideLibrary library;  // stays when nobody uses it: loading it takes longer than starting it
  OutsideLibrary pictures;
  int (*getTextSize)(int id, LCDEVMODE* settings);
  int (*loadText)(char* buffer, int id, LCDEVMODE* settings);
  void (*start)();
  void (*edit)(LCDEVMODE* settings, STATUSINFO* status, PORTINFO* port, INKINFO* ink);
  void (*makeDefaults)(LCDEVMODE* settings);
  void (*end)();

  /// Answers 0, or why not.
  DWORD LoadPropertiesDll() {
    const DriverFiles& files = DriverFiles::own();
    if (!library) library = OutsideLibrary(files.path("PRP.DLL").c_str());
    if (!library) return GetLastError();
    auto find = [&](const char* name, auto*& function) {
      function = library.find<std::remove_reference_t<decltype(*function)>>(name);
      return function != nullptr;
    };
    if (!find("PPGetStringSize", getTextSize) || !find("PPLoadString", loadText) || !find("PPInit", start) ||
        !find("PPStart", edit) || !find("PPDefaultGenDevMode", makeDefaults) || !find("PPTerminate", end))
      return GetLastError();
    start();
    isBound = true;
    if (!pictures) pictures = OutsideLibrary(files.path("PRPB.DLL").c_str());
    return ERROR_SUCCESS;
  }
};

Binding& binding() {
  static Binding shared;
  return shared;
}

/// Who uses the library. The first use starts it and the last one ends it, each alone: that is a turn.
///
///   no use --first--> turn --started, or failed--> uses --last--> turn --ended--> no use
class Uses {
public:
  enum class Part { kFirst, kOther, kNone };

  /// kNone for who has waited long enough for another one's turn, or comes in the middle of his own: the library has
  /// opened a window then, whose messages have led here.
  Part begin() {
    constexpr DWORD kPatience = 20'000;  // a start takes a moment, unless somebody is being asked
    const DWORD thread = GetCurrentThreadId(), arrival = GetTickCount();
    for (;;) {
      const auto [owner, count] = state_.change([&](State& state) {
        const State before = state;
        if (!state.owner && state.uses++ == 0) takeTurn(state, thread);
        return before;
      });
      if (!owner) return count ? Part::kOther : Part::kFirst;
      const DWORD waited = GetTickCount() - arrival;
      if (owner == thread || waited >= kPatience) return Part::kNone;
      turnIsOver_.wait(kPatience - waited);
    }
  }
  /// Whether it was the last one.
  bool end() {
    return state_.change([&](State& state) {
      if (--state.uses) return false;
      takeTurn(state, GetCurrentThreadId());
      return true;
    });
  }
  void endTurn() {
    state_.change([&](State& state) {
      state.owner = 0;
      turnIsOver_.set();
    });
  }

private:
  struct State {
    DWORD owner = 0;  // the thread that starts or ends the library
    int uses = 0;
  };

  void takeTurn(State& state, DWORD thread) {
    state.owner = thread;
    turnIsOver_.reset();
  }

  Guarded<State> state_;
  Event turnIsOver_{true, true};
};

Uses& uses() {
  static Uses all;
  return all;
}

std::atomic<bool> isEditing;

/// Answers whether the use counts.
bool beginUse() {
  const Uses::Part part = uses().begin();
  if (part != Uses::Part::kFirst) return part == Uses::Part::kOther;
  DWORD failure = ERROR_PROC_NOT_FOUND;
  guard([&] { failure = binding().LoadPropertiesDll(); });
  uses().endTurn();
  if (failure != ERROR_SUCCESS) {
    const std::string sentence = "Can not find function.  Using defaults.  Error: " + std::to_string(failure);
    MessageBoxA(nullptr, sentence.c_str(), sentence.c_str(), MB_OK);
  }
  return true;
}

}  // namespace

PreferencesLibrary::PreferencesLibrary() : isUse_(beginUse()) {}

PreferencesLibrary::~PreferencesLibrary() {
  if (!isUse_ || !uses().end()) return;
  if (std::exchange(binding().isBound, false)) binding().end();
  uses().endTurn();
}

PreferencesLibrary::operator bool() const {
  return isUse_ && binding().isBound;
}

std::string PreferencesLibrary::LoadPrpString(int id) const {
  if (!*this) return "";
  const Binding& shared = binding();
  LCDEVMODE settings{};
  const int size = shared.getTextSize(id, &settings);
  if (size < 0) return "";
  std::string text(static_cast<size_t>(size) + 1, '\0');
  shared.loadText(text.data(), id, &settings);
  text.resize(text.find('\0') < text.size() ? text.find('\0') : static_cast<size_t>(size));
  return text;
}

HMODULE PreferencesLibrary::pictures() const {
  return *this ? binding().pictures.handle() : nullptr;
}

bool PreferencesLibrary::edit(LCDEVMODE& settings, STATUSINFO& status, PORTINFO& port, INKINFO& ink) const {
  constexpr LONG kCancelled = 3;
  if (!*this || isEditing.exchange(true)) return false;
  binding().edit(&settings, &status, &port, &ink);
  isEditing = false;
  return settings.dmReturnState != kCancelled;
}

}  // namespace kiv
