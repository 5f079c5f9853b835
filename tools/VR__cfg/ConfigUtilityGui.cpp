/*
 * Binds the GUI library's functions by name on first use and sends each call through one gate,
 * which answers 1 unless the library is loaded and not yet terminated. It also feeds the thread's
 * messages to the GUI's filter or to their windows. Since a call may lead back into this object,
 * the open flag is looked at again after messages, and the tables of an outer refresh outlive an
 * inner one.
 */
#include "tools/VR__cfg/ConfigUtilityGui.h"

#include <utility>

#include "framework/log/Logger.h"
#include "tools/VR__cfg/RemoteSubnets.h"

namespace kiv {
namespace {

constexpr LONG kNoGui = 1;

// An empty table goes out as a null pointer, whatever data() would give.
template <class Item>
Item* arrayOf(std::vector<Item>& items) {
  return items.empty() ? nullptr : items.data();
}

// Looks before it takes, because GetMessage alone would block on an empty queue.
bool takeMessage(MSG& message) {
  return PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE) && GetMessageA(&message, nullptr, 0, 0) != -1;
}

void dispatch(const MSG& message) {
  TranslateMessage(&message);
  DispatchMessageA(&message);
}

}  // namespace

int ConfigUtilityGui::load(const std::string& fileName) {
  module_ = LoadLibraryA(fileName.c_str());
  isOpen_ = module_ != nullptr;
  return isOpen_ ? ERROR_SUCCESS : GetLastError();
}

void ConfigUtilityGui::unload() {
  isOpen_ = false;
  if (module_) FreeLibrary(std::exchange(module_, nullptr));
}

// Only a success is remembered: a missing function is looked up and logged again at each call.
template <class Function>
Function* ConfigUtilityGui::find(EntryPoint<Function>& entry) {
  if (!entry.function) entry.function = reinterpret_cast<Function*>(GetProcAddress(module_, entry.name));
  if (!entry.function)
    log(category::kCfgUtil, kLogError,
        [&] { return StringBuilder("Unable in find function ") << entry.name << " in config utility dll"; });
  return entry.function;
}

template <class Function, class... Arguments>
LONG ConfigUtilityGui::call(EntryPoint<Function>& entry, Arguments... arguments) {
  if (!isOpen_) return kNoGui;
  Function* function = find(entry);
  return function ? function(arguments...) : static_cast<LONG>(ERROR_INTERNAL_ERROR);
}

LONG ConfigUtilityGui::init(bool isInstalling, GuiMessageHandler* handler) {
  return call(init_, nullptr, 0, nullptr, 0, isInstalling, handler);
}

LONG ConfigUtilityGui::refresh(std::vector<GuiPrinterRecord> records, const std::string& discoveryDefaults) {
  Tables fresh{std::move(records), listRemoteSubnets(discoveryDefaults)};
  // Only the outermost refresh may drop old tables; an inner one adds its own behind them. A list
  // keeps the outer references valid meanwhile.
  if (!isRefreshing_) tables_.clear();
  auto& [printers, subnets] = tables_.emplace_back(std::move(fresh));
  const bool wasRefreshing = std::exchange(isRefreshing_, true);
  const LONG answer = call(refresh_, arrayOf(printers), static_cast<LONG>(printers.size()), arrayOf(subnets),
                           static_cast<LONG>(subnets.size()));
  isRefreshing_ = wasRefreshing;
  return answer;
}

LONG ConfigUtilityGui::updateStatus(bool isBusy) {
  constexpr int kMessages = 5;
  constexpr UINT kNudge = 1;
  const LONG answer = call(updateStatus_, isBusy);
  // Each round posts a message first, so that taking one does not wait. It stops early when a
  // message has closed the GUI.
  for (int i = 0; i < kMessages && isOpen_; ++i) {
    PostThreadMessageA(GetCurrentThreadId(), kNudge, 0, 0);
    if (MSG message; takeMessage(message)) dispatch(message);
  }
  return answer;
}

bool ConfigUtilityGui::serveMessage() {
  MSG message;
  if (!takeMessage(message)) return false;
  // The low byte of 1359 is not 0 either: a GUI without a filter consumes everything.
  const bool isConsumed = static_cast<BYTE>(call(filterDllMsg_, &message)) != 0;
  if (!isConsumed) dispatch(message);
  return true;
}

// Closed first: windows that are destroyed like to ask for the end once more.
void ConfigUtilityGui::terminate() {
  if (!std::exchange(isOpen_, false)) return;
  if (gui::CUTerminate* function = find(terminate_)) function();
}

}  // namespace kiv
