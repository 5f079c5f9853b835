// The installation's dialogs without windows, for tests. Each takes its Step from C:\ins.txt as that file grows; without
// the file from the terminal; with neither, or with a step for another dialog, it is cancelled. A file whose first line
// is "refuse" makes Initialize fail.
//
// C:\ins.log has a line for each call, and for each question to the program with its answer and its item:
//
//   DisplayDialog 7
//   question 10 = 0x400 \\ANNEX\Ink
//   result 0x80

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "outside/ins/Step.h"
#include "outside/script/Console.h"
#include "outside/script/Script.h"

namespace kiv {
namespace {

using namespace dialog;

const TextFile kLog("C:\\ins.log");
Script script("C:\\ins.txt");
bool isInitialized = false;

struct Text {
  int kind, answer;
  const char* text;
};
constexpr int kShown = -1;  // in place of an answer: what the dialog itself says

constexpr Text kTexts[] = {
    {kNetSetup, kShown,
     "Where is the printer?\n"
     "  6 16                       on the network\n"
     "  6 0x10002                  the same, and let its programs through the firewall (6 0x10003: do not)\n"
     "  6 8                        on another computer, which shares it\n"
     "  6 0x10006                  the same, and open the firewall for that (6 0x10007: do not)"},
    {kPeerSetup, kShown,
     "Which computer shares it, and under which name?\n"
     "  7 1 \\\\PC\\SHARE\n"
     "  7 128                      back"},
    {kPeerSetup, kNoSuchComputer, "there is no such computer"},
    {kPeerSetup, kNoSuchPrinter, "that computer does not answer, or shares no such printer"},
    {kPeerSetup, kNoNetwork, "there is no network"},
    {kPeerSetup, kOtherModel, "that is a printer of another model"},
    {kPinEntry, kShown,
     "How shall the printers' panels list this computer, and which four digits shall they ask for (0000: "
     "none)?\n"
     "  16 1 NAME PIN CODEPAGE"},
    {kPinEntry, kNo, "a printer knows another computer by that name"},
    {kPinEntry, kNotApplied, "no printer can be reached, or name or PIN cannot be used"},
    {kPrinterSharing, kShown,
     "Shall other computers use this one's printer?\n"
     "  31 0x10004                 yes"},
    {kPeerSupport, kShown,
     "May the firewall be opened for them?\n"
     "  32 0x10006                 yes\n"
     "  32 128                     back"},
};

void tell(int kind, int answer) {
  for (const Text& known : kTexts)
    if (known.kind == kind && known.answer == answer) console::say(known.text);
}

std::string hex(int number) {
  return "0x" + StringBuilder(static_cast<DWORD>(number), 16).str();
}

class Dialog {
public:
  Dialog(int kind, Callback* callback) : kind_(kind), callback_(callback) {}

  int show() { return isScripted_ ? followScript() : console::isThere() ? askPerson() : kCancelled; }

private:
  int followScript() {
    std::optional<Step> step = Step::read(kind_, script.wait());
    if (!step) return kLog.append("not understood"), kCancelled;
    if (PinScreenRecord old{}; step->record) ask(kFillPin, old);
    submit(*step);
    return step->result;
  }

  /// Like a window, it stays until what was entered is accepted.
  int askPerson() {
    tell(kind_, kShown);
    console::say("  " + std::to_string(kind_) + " 0" + std::string(kind_ < 10 ? 24 : 23, ' ') + "cancel");
    if (PinScreenRecord old{}; kind_ == kPinEntry && ask(kFillPin, old) == kAccepted)
      console::say("now: " + console::printable(old.pcName) + ", code page " + std::to_string(old.codePage));
    while (auto words = console::ask()) {
      std::optional<Step> step = Step::read(kind_, *words);
      int answer = step ? submit(*step) : kShown;
      if (answer == kAccepted) return step->result;
      tell(kind_, answer);
    }
    return kCancelled;
  }

  int submit(Step& step) {
    if (step.record) return ask(kApplyPin, *step.record);
    return step.share ? ask(kCheckShare, step.share->data(), [&] { return *step.share; }) : kAccepted;
  }

  /// A PIN that a person has typed, or that he keeps, is in no file that everybody can read.
  int ask(Question question, PinScreenRecord& record) {
    return ask(question, &record, [&] { return isScripted_ ? showBytes(&record, sizeof record) : "****"; });
  }

  template <class Item, class Describe>
  int ask(Question question, Item* item, Describe describe) {
    int answer = callback_(question, &item, 0);
    kLog.append("question " + std::to_string(question) + " = " + hex(answer) + ' ' + describe());
    return answer;
  }

  const int kind_;
  Callback* const callback_;
  const bool isScripted_ = script.exists();
};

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
    if (isInitialized && callback) result = Dialog(kind, callback).show();
    kLog.append("result " + hex(result));
  });
  return result;
}

__declspec(dllexport) void Terminate() {
  isInitialized = false;
  guard([] { kLog.append("Terminate"); });
}

}  // extern "C"
