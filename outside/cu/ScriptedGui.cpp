#include "outside/cu/ScriptedGui.h"

#include <algorithm>

namespace kiv {
namespace {

constexpr UINT kStepMessage = WM_USER;

template <class Item>
std::string describe(std::span<Item> array) {
  return (array.data() ? " array " : " null ") + std::to_string(array.size());
}

std::string join(const std::vector<std::string>& words) {
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
  return text;
}

/// Cut to fit, a mistyped address could become a good one.
bool fitsAnAddress(const std::string& text) {
  return text.size() < sizeof(GuiSubnet::address);
}

bool isKeptForBusy(const std::vector<std::string>& step) {
  return step.size() > 1 && step[0] == "busy";
}

}  // namespace

void ScriptedGui::init(std::span<GuiPrinterRecord> printers, std::span<GuiSubnet> subnets, bool isInstalling,
                       GuiMessageHandler* handler) {
  keep("CUInit" + describe(printers) + describe(subnets) + (isInstalling ? " 1" : " 0"), printers, subnets);
  handler_ = handler;
  hasScript_ = script_.get().exists();
  while (isKeptForBusy(peekScript())) perform(takeStep());
}

bool ScriptedGui::filter(const MSG& message) {
  if (message.hwnd || message.message != kStepMessage) return false;
  isAtWork_ = true;
  if (const Step step = takeStep(); !step.empty()) {
    log_.append("CUFilterDllMsg " + join(step));
    perform(step);
  }
  isAtWork_ = false;
  return true;
}

void ScriptedGui::updateStatus(bool isBusy) {
  log_.append(isBusy ? "CUUpdateStatus 1" : "CUUpdateStatus 0");
  if (isBusy && !whenBusy_.empty()) {
    const Step step = std::move(whenBusy_.front());
    whenBusy_.pop_front();
    perform(step);
  }
  if (!isBusy && !announcer_) {
    announcer_ = std::make_unique<Thread>(
        [this, guiThread = GetCurrentThreadId()](ThreadRun& run) { return announceSteps(run, guiThread); });
    announcer_->start();
  }
}

void ScriptedGui::refresh(std::span<GuiPrinterRecord> printers, std::span<GuiSubnet> subnets) {
  keep("CURefresh" + describe(printers) + describe(subnets), printers, subnets);
}

void ScriptedGui::terminate() {
  log_.append("CUTerminate");
  announcer_.reset();
}

void ScriptedGui::keep(const std::string& call, std::span<GuiPrinterRecord> printers,
                       std::span<GuiSubnet> subnets) {
  printers_ = printers;
  log_.append(call);
  for (const GuiPrinterRecord& printer : printers)
    log_.append("record " + showBytes(&printer, sizeof printer));
  for (const GuiSubnet& subnet : subnets) log_.append("subnet " + showBytes(&subnet, sizeof subnet));
}

// Again and again until the step is taken: when the status changes, the program takes messages past the filter.
DWORD ScriptedGui::announceSteps(ThreadRun& run, DWORD guiThread) {
  constexpr DWORD kPause = 100;
  do {
    if (!isAtWork_ && (!hasScript_ || !peekScript().empty()))
      PostThreadMessageA(guiThread, kStepMessage, 0, 0);
  } while (run.sleep(kPause));
  return ERROR_SUCCESS;
}

ScriptedGui::Step ScriptedGui::peekScript() {
  return script_.get().peek();
}

ScriptedGui::Step ScriptedGui::takeStep() {
  return hasScript_ ? script_.change([](Script& script) { return script.take(); }) : Step{"close"};
}

void ScriptedGui::perform(const Step& step) {
  if (isKeptForBusy(step)) {
    whenBusy_.emplace_back(step.begin() + 1, step.end());
    return;
  }
  const std::optional<LONG> answer = send(step);
  log_.append(join(step) + " = " + (answer ? std::to_string(*answer) : "not understood"));
}

std::optional<LONG> ScriptedGui::send(const Step& step) {
  const std::string& verb = step[0];
  const std::span arguments = std::span(step).subspan(1);
  if (verb == "refresh" && arguments.empty()) return handler_(kGuiRefresh, nullptr, 0);
  if (verb == "close" && arguments.empty()) return handler_(kGuiClose, nullptr, 0);
  if (verb == "subnets" && std::ranges::all_of(arguments, fitsAnAddress)) {
    std::vector<GuiSubnet> subnets;
    for (const std::string& address : arguments) setField(subnets.emplace_back().address, address);
    return handler_(kGuiSetSubnets, subnets.data(), static_cast<LONG>(subnets.size()));
  }
  // Like a list control, it hands back the very record that it was given.
  GuiPrinterRecord* printer = arguments.empty() ? nullptr : findPrinter(arguments[0]);
  if (verb == "address" && printer && arguments.size() == 2 && fitsAnAddress(arguments[1])) {
    setField(printer->ipAddress, arguments[1]);
    return handler_(kGuiSetAddress, printer, 0);
  }
  if (verb == "install" && printer && arguments.size() == 1 && printer->portName[0])
    return handler_(kGuiInstallToPort, printer->portName, 0);
  return std::nullopt;
}

GuiPrinterRecord* ScriptedGui::findPrinter(const std::string& handle) const {
  for (GuiPrinterRecord& printer : printers_)
    if (std::to_string(printer.handle) == handle) return &printer;
  return nullptr;
}

}  // namespace kiv
