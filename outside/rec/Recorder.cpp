// vrkarec.dll notes in C:\usage.txt what is recorded: recorder OPERATION ARGUMENTS

#include "outside/script/TextFile.h"
#include "ui/util/services/UsageRecorder.h"

using namespace kiv;

namespace {

class Recorder final : public UsageRecorder {
public:
  int Release() override { return note("2"); }
  int SetSerialNumber(const char* serialNumber) override { return note(std::string("3 ") + serialNumber); }
  int Commit() override { return note("5"); }
  int WriteDate(WORD item, int a, int b) override { return note("6", item, a, b); }
  int WriteText(WORD item, const char* text, DWORD length) override {
    return note("7 " + std::to_string(item) + ' ' + text, length);
  }
  int WriteNumber(WORD item, int value, DWORD count) override { return note("8", item, value, count); }
  int unused0() override { return 1; }
  int unused1() override { return 1; }
  int unused4() override { return 1; }

private:
  template <class... Numbers>
  static int note(const std::string& operation, Numbers... numbers) {
    TextFile("C:\\usage.txt").append(("recorder " + operation + ... + (' ' + std::to_string(numbers))));
    return 0;
  }
};

Recorder recorder;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetRecorder(UsageRecorder** opened) {
  *opened = &recorder;
  return 0;
}
