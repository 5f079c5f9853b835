// The installation's dialogs without windows, for tests. Each takes its Step from C:\ins.txt as that file grows;
// without the file, or with a step for another dialog, it is cancelled. A file whose first line is "refuse" makes
// Initialize fail.
//
// C:\ins.log has a line for each call, and for each question to the program with its answer and its item:
//
//   DisplayDialog 7
//   question 10 = 0x400 \\ANNEX\Ink
//   result 0x80

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "outside/ins/Step.h"
#include "outside/script/Script.h"

namespace kiv {
namespace {

using namespace dialog;

const TextFile kLog("C:\\ins.log");
Script script("C:\\ins.txt");
bool isInitialized = false;

std::string hex(int number) {
  return "0x" + StringBuilder(static_cast<DWORD>(number), 16).str();
}

/// Asks the program, and tells the item as it is then.
template <class Item, class Describe>
void ask(Callback* callback, Question question, Item* item, Describe describe) {
  const int answer = callback(question, &item, 0);
  kLog.append("question " + std::to_string(question) + " = " + hex(answer) + ' ' + describe());
}
void ask(Callback* callback, Question question, PinScreenRecord& record) {
  ask(callback, question, &record, [&] { return showBytes(&record, sizeof record); });
}

int show(int kind, Callback* callback) {
  if (!script.exists()) return kCancelled;
  std::optional<Step> step = Step::read(kind, script.wait());
  if (!step) return kLog.append("not understood"), kCancelled;
  if (step->record) {
    PinScreenRecord old{};
    ask(callback, kFillPin, old);
    ask(callback, kApplyPin, *step->record);
  }
  if (step->share) ask(callback, kCheckShare, step->share->data(), [&] { return *step->share; });
  return step->result;
}

}  // namespace
}  // namespace kiv

using namespace kiv;

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) int Initialize() {
  guard([] {
    kLog.append("Initialize");
    isInitialized = script.peek() != std::vector<std::string>{"refuse"};
  });
  return isInitialized;
}

__declspec(dllexport) int DisplayDialog(int kind, dialog::Callback* callback) {
  int result = kCancelled;
  guard([&] {
    kLog.append("DisplayDialog " + std::to_string(kind));
    if (isInitialized && callback) result = show(kind, callback);
    kLog.append("result " + hex(result));
  });
  return result;
}

__declspec(dllexport) void Terminate() {
  isInitialized = false;
  guard([] { kLog.append("Terminate"); });
}

}  // extern "C"
