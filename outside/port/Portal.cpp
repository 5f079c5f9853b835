// vrkaport.dll opens the recorder of use, and notes in C:\usage.txt what is asked of it: portal OPERATION ARGUMENTS

#include "outside/script/TextFile.h"
#include "ui/util/services/UsageRecorder.h"

using namespace kiv;

namespace {

class Portal final : public UsagePortal {
public:
  int Release() override {
    note("2");
    if (recorder_) FreeLibrary(recorder_);
    recorder_ = nullptr;
    return 0;
  }
  int OpenRecorder(const char* library) override {
    note(std::string("3 ") + library);
    recorder_ = LoadLibraryA(library);
    return recorder_ ? 0 : 1;
  }
  int CreateRecorder(int a, int b, int c, UsageRecorder** recorder) override {
    note("7 " + std::to_string(a) + ' ' + std::to_string(b) + ' ' + std::to_string(c));
    auto get = reinterpret_cast<int (*)(UsageRecorder**)>(GetProcAddress(recorder_, "GetRecorder"));
    return get ? get(recorder) : 1;
  }
  int unused0() override { return 1; }
  int unused1() override { return 1; }
  int unused4() override { return 1; }
  int unused5() override { return 1; }
  int unused6() override { return 1; }

private:
  static void note(const std::string& operation) { TextFile("C:\\usage.txt").append("portal " + operation); }

  HMODULE recorder_ = nullptr;
};

Portal portal;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetDriftmoorPortal(UsagePortal** opened) {
  *opened = &portal;
  return 0;
}
