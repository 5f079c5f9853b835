// vr__inst KIND [CODE=ANSWER,ANSWER...]...     shows a dialog of the installation and answers what it asks
// vr__inst progress install|uninstall COUNT    shows how far it is, and takes so many steps, a second apart
//
// Answers are given in turn, and the last one stays; without one it is 0. For some questions they say more:
//
//   1           the number that the question wants to be pointed to
//   6 and 7     the texts of a list: 7=a,b
//   12          takes a moment
//   14 to 17    what was found out: value/recommended/minimum/required/TEXT
//
// It prints each question, and "result 0x..." when the dialog has ended. The window with the progress stays until the
// program is stopped.

#include <windows.h>
#include <winuser.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "framework/libraries/OutsideLibrary.h"
#include "ui/install/InstallDialogs.h"

namespace kiv {
namespace {

using namespace dialog;

/// What is said to one kind of question.
class Answers {
public:
  explicit Answers(const std::string& list = "") {
    std::istringstream stream(list);
    for (std::string text; std::getline(stream, text, ',');) texts_.push_back(text);
  }

  const std::string& take() {
    static const std::string kNothing = "0";
    if (texts_.empty()) return kNothing;
    if (next_ < texts_.size()) ++next_;
    return texts_[next_ - 1];
  }
  bool areGiven() const { return !texts_.empty(); }
  /// Null behind the last one.
  const char* takeText() { return next_ < texts_.size() ? texts_[next_++].c_str() : nullptr; }

private:
  std::vector<std::string> texts_;
  size_t next_ = 0;
};

std::map<int, Answers> answers;

int toNumber(const std::string& text) {
  return static_cast<int>(std::strtoul(text.c_str(), nullptr, 0));
}

template <class Item>
Item*& itemAt(void* item) {
  return *static_cast<Item**>(item);
}

int giveNumber(const std::string& answer, void* item) {
  static int32_t number;
  number = toNumber(answer);
  itemAt<int32_t>(item) = &number;
  return 1;
}

int giveCheck(const std::string& answer, SystemCheckRecord& record) {
  char text[sizeof record.text] = "";
  std::sscanf(answer.c_str(), "%d/%d/%d/%d/%259[^\n]", &record.value, &record.recommended, &record.minimum,
              &record.required, text);
  std::memcpy(record.text, text, sizeof text);
  return 1;
}

/// What the question brings along, for people to read. Never a PIN.
std::string describe(int question, void* item, int number) {
  switch (question) {
    case kNextCheckItem:
    case kNextLine:
      return " " + std::to_string(number);
    case kChosen:
    case kCheckShare: {
      const char* text = itemAt<const char>(item);
      return std::string(" ") + (text ? text : "(none)");
    }
    case kApplyPin: {
      const auto* record = itemAt<PinScreenRecord>(item);
      return std::string(" ") + record->pcName + ", code page " + std::to_string(record->codePage) +
             (IsWindowVisible(FindWindowA(nullptr, "Name and PIN")) ? "" : ", out of sight");
    }
  }
  return "";
}

int answerTo(int question, void* item) {
  Answers& given = answers[question];
  switch (question) {
    case kApplyPin:
      Sleep(10);  // printers hear of it, and tests can hold the clock
      break;
    case kHasSecondWay:
      return given.areGiven() && giveNumber(given.take(), item);
    case kNextCheckItem:
    case kNextLine:
      return (itemAt<const char>(item) = given.takeText()) != nullptr;
    case kCheckSystem:
    case kCheckSystem + 1:
    case kCheckSystem + 2:
    case kCheckSystem + 3:
      return giveCheck(given.take(), *itemAt<SystemCheckRecord>(item));
  }
  return toNumber(given.take());
}

int callback(int question, void* item, int number) {
  const std::string data = describe(question, item, number);
  const int answer = answerTo(question, item);
  std::printf("question %d%s = 0x%x\n", question, data.c_str(), static_cast<unsigned>(answer));
  std::fflush(stdout);
  return answer;
}

int showDialog(const OutsideLibrary& library, int kind) {
  const int result = library.find<DisplayDialog>("DisplayDialog")(kind, callback);
  std::printf("result 0x%x\n", static_cast<unsigned>(result));
  return 0;
}

int showProgress(const OutsideLibrary& library, bool isInstallation, int steps) {
  auto* progress = library.find<HWND(int, int)>("Progress");
  const int type = isInstallation ? kInstallProgress : kUninstallProgress;
  const HWND window = progress(kShow, type);
  if (!window) return 1;
  constexpr UINT kSecond = 1000;
  SetTimer(nullptr, 0, kSecond, nullptr);
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    if (message.message == WM_TIMER && !message.hwnd && steps > 0 && steps--) progress(kUpdate, type);
    if (IsDialogMessageA(window, &message)) continue;
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return 0;
}

int run(const std::vector<std::string>& words) {
  const OutsideLibrary library("vr__ins.dll");
  if (!library || !library.find<int()>("Initialize")()) {
    std::fputs("vr__inst: the dialogs cannot be loaded\n", stderr);
    return 1;
  }
  const bool isProgress = words[0] == "progress";
  for (size_t i = 1; i < words.size() && !isProgress; ++i) {
    const size_t sign = words[i].find('=');
    if (sign != std::string::npos) answers[toNumber(words[i])] = Answers(words[i].substr(sign + 1));
  }
  const int code = isProgress ? showProgress(library, words[1] == "install", toNumber(words[2]))
                              : showDialog(library, toNumber(words[0]));
  library.find<void()>("Terminate")();
  return code;
}

}  // namespace
}  // namespace kiv

int main(int count, char** words) {
  if (count < 2 || (words[1] == std::string("progress") && count != 4)) {
    std::fputs("vr__inst KIND [CODE=ANSWER,ANSWER...]...\nvr__inst progress install|uninstall COUNT\n",
               stderr);
    return 2;
  }
  return kiv::run({words + 1, words + count});
}
