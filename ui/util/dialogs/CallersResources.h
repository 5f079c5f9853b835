#pragma once
#include "ui/util/options/PlayedOptions.h"

namespace kiv {

/// For a test: a library of dialogs and texts, such as "tsar.dll", from which this program's windows are made
/// meanwhile, as those of a caller are.
class CallersResources {
public:
  explicit CallersResources(const std::string& built)
      : library_(install(built).c_str()), before_(AfxGetResourceHandle()) {
    AfxSetResourceHandle(GetModuleHandleA(built.c_str()));
  }
  ~CallersResources() { AfxSetResourceHandle(before_); }
  CallersResources(const CallersResources&) = delete;

private:
  static std::string install(const std::string& built) {
    platform::Computer::own().install(built, built);
    return built;
  }

  const OutsideLibrary library_;
  const HINSTANCE before_;
};

}  // namespace kiv
