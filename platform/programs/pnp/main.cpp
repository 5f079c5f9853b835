// pnp install INF DEVICE COINSTALLER [--fail CODE]
// pnp remove INF DEVICE COINSTALLER
//
// Does around a co-installer what the system does when a device is installed or removed, and tells what it answers. The
// device is named like USB\VID_12AB&PID_3456\AB12 and need not be plugged in. With --fail the installation itself fails
// with that code, which the co-installer gets to know. Other options are for the co-installer, which may read the
// command line. The exit code is its last answer.

#include <setupapi.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/inf/InfFile.h"
#include "platform/usb/DriverSelection.h"

namespace {

struct Order {
  DI_FUNCTION function;
  std::string inf, device, coInstaller;
  DWORD result = ERROR_SUCCESS;  // of the installation
};

class CoInstallerCalls {
public:
  explicit CoInstallerCalls(const Order& order)
      : function_(order.function), set_(platform::selectDriver(order.device, order.inf, device_)) {
    HMODULE module = LoadLibraryA(order.coInstaller.c_str());
    call_ = reinterpret_cast<Entry*>(GetProcAddress(module, "CoInstaller"));
    if (!module || !call_) throw std::runtime_error(order.coInstaller + " is no co-installer");
  }
  ~CoInstallerCalls() { SetupDiDestroyDeviceInfoList(set_); }
  CoInstallerCalls(const CoInstallerCalls&) = delete;

  DWORD call() {
    DWORD answer = call_(function_, set_, &device_, &context_);
    printf("the co-installer answers 0x%08X\n", answer);
    return answer;
  }
  /// Again, after the step itself.
  DWORD callAfter(DWORD result) {
    context_.PostProcessing = TRUE;
    context_.InstallResult = result;
    return call();
  }

private:
  using Entry = DWORD CALLBACK(DI_FUNCTION, HDEVINFO, PSP_DEVINFO_DATA, PCOINSTALLER_CONTEXT_DATA);

  const DI_FUNCTION function_;
  SP_DEVINFO_DATA device_{};
  const HDEVINFO set_;
  Entry* call_ = nullptr;
  COINSTALLER_CONTEXT_DATA context_{};
};

// A device works as soon as it is plugged in: between the calls there is nothing to do.
DWORD carryOut(const Order& order) {
  platform::InfFile::open(order.inf);
  CoInstallerCalls coInstaller(order);
  DWORD answer = coInstaller.call();
  return answer == ERROR_DI_POSTPROCESSING_REQUIRED ? coInstaller.callAfter(order.result) : answer;
}

}  // namespace

int main(int count, char** words) {
  std::vector<std::string> given;
  DWORD failure = ERROR_SUCCESS;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    if (word == "--fail" && i + 1 < count)
      failure = static_cast<DWORD>(strtoul(words[++i], nullptr, 0));
    else if (!word.starts_with('-'))
      given.push_back(word);
  }
  if (given.size() != 4 || (given[0] != "install" && given[0] != "remove")) {
    fputs("pnp install|remove INF DEVICE COINSTALLER [--fail CODE]\n", stderr);
    return 1;
  }
  try {
    return static_cast<int>(carryOut(
        {given[0] == "install" ? DIF_INSTALLDEVICE : DIF_REMOVE, given[1], given[2], given[3], failure}));
  } catch (const std::exception& error) {
    fprintf(stderr, "pnp: %s: %s\n", given[1].c_str(), error.what());
    return 1;
  }
}
