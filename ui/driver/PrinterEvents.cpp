#include "ui/driver/PrinterEvents.h"

#include <icm.h>
#include <winspool.h>
#include <winuser.h>

#include <algorithm>
#include <array>
#include <vector>

#include "driver/settings/DriverFiles.h"
#include "driver/settings/PrinterKey.h"
#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/base/OsVersion.h"
#include "framework/base/StringBuilder.h"
#include "framework/settings/RegistryKey.h"
#include "framework/settings/SecurityEveryone.h"
#include "ui/driver/PrinterInfo.h"
#include "ui/driver/Product.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/setup/Options.h"
#include "ui/driver/setup/PendingRestart.h"
#include "ui/driver/setup/ProgramGroup.h"
#include "ui/driver/setup/Programs.h"
#include "ui/driver/setup/UsageFile.h"
#include "ui/driver/strings/resource.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

const std::string kPrint = "SYSTEM\\CurrentControlSet\\Control\\Print\\";
const std::string kCurrentVersion = "Software\\Microsoft\\Windows\\CurrentVersion\\";

std::string getSystemFolder() {
  char folder[MAX_PATH];
  GetSystemDirectoryA(folder, sizeof folder);
  return std::string(folder) + '\\';
}

/// Makes a key that no printer has yet, which all users may write: status programs keep there what they learn. Printers
/// can be renamed, so it has a name of its own: OFN1, OFN11, OFN111...
std::string makePrinterKey(const std::string& registryBase) {
  const RegistryKey all = RegistryKey::secured(registryBase + "\\IjPrtSettings");
  SecurityEveryone everyone(true);
  char keyClass[] = "SW?";
  for (std::string name = "OFN1";; name += '1') {
    HKEY opened;
    DWORD disposition;
    const LONG code = RegCreateKeyExA(all.getHandle(), name.c_str(), 0, keyClass, REG_OPTION_NON_VOLATILE,
                                      KEY_WRITE, everyone.getSecurityAttributes(), &opened, &disposition);
    if (code != ERROR_SUCCESS) throw Win32Exception("makePrinterKey()", code, SourcePlace::here());
    RegCloseKey(opened);
    // Another printer that is being added may look for one at the same time: it belongs to who made it.
    if (disposition == REG_CREATED_NEW_KEY) return name;
  }
}

class Setup {
public:
  Setup(HANDLE printer, bool mayAsk)
      : printer_(printer), info_(printer), record_(GetPrinterDevMode(info_)), mayAsk_(mayAsk) {
    name_ = toNarrowString(std::u16string(info_->pPrinterName));
    name_ = name_.substr(0, name_.rfind(','));
    name_ = name_.substr(name_.rfind('\\') + 1);
  }

  void run() {
    if (!isOwnInstaller()) {
      if (const Refusal* refusal = findRefusal()) {
        say(refusal->caption, refusal->text);
        DeletePrinter(printer_);
        throw Win32Exception("Setup::run(): the printer is refused", refusal->reason, SourcePlace::here());
      }
      isRestartPending_ = isRestartPending();
      const std::string alignment = files_ + "AUAL.OUT";
      if (record_.needsAlignmentFile && GetFileAttributesA(alignment.c_str()) == INVALID_FILE_ATTRIBUTES)
        return;
      if (options_.becomesDefault) SetDefaultPrinterW(info_->pPrinterName);
    }
    for (void (Setup::*step)() :
         {&Setup::describePrinter, &Setup::describeProduct, &Setup::presetSupplies, &Setup::makeKey,
          &Setup::setAttributes, &Setup::nameMonitor, &Setup::showStatus, &Setup::detectEdges,
          &Setup::continueAfterRestart, &Setup::addToMenu, &Setup::setProcessor, &Setup::installSounds,
          &Setup::installHost, &Setup::setColours, &Setup::setAttributes, &Setup::installSupplies,
          &Setup::publish, &Setup::countUse})
      guard([&] { (this->*step)(); });
    if (isRestartPending_) say(IDS_RESTART, IDS_RESTART_NEEDED);
  }

private:
  struct Refusal {
    UINT caption, text;
    DWORD reason;
  };

  void say(UINT caption, UINT text) const {
    if (!mayAsk_) return;
    MessageBoxA(nullptr, StringLibrary::getText(text).c_str(), StringLibrary::getText(caption).c_str(),
                MB_OK | MB_ICONINFORMATION | MB_SYSTEMMODAL);
  }

  /// The product's own installation says so beforehand, once for each printer. It has checked all, and shows its own
  /// windows.
  bool isOwnInstaller() {
    guard([&] {
      const std::string path = base_ + "\\CustomInstall";
      DWORD value = 0;
      if (!registryKeyExists(path, HKEY_LOCAL_MACHINE)) return;
      RegistryKey key(path);
      if (!key.getValue(product_, value) || (value != 1 && value != 3)) return;
      key.setValue(product_, DWORD{0});
      isOwnInstaller_ = true;
    });
    return isOwnInstaller_;
  }

  static const Refusal* findRefusal() {
    constexpr DWORD kRestartNeeded = 3017;
    static constexpr Refusal kNotAllowed{IDS_NOT_ALLOWED, IDS_NOT_ALLOWED_TEXT, ERROR_ACCESS_DENIED},
        kUninstalled{IDS_RESTART, IDS_UNINSTALLED_TEXT, kRestartNeeded},
        kOldSystem{IDS_OLD_SYSTEM, IDS_OLD_SYSTEM_TEXT, ERROR_NOT_SUPPORTED};
    HKEY printers;
    if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, (kPrint + "Printers").c_str(), 0, KEY_ALL_ACCESS, &printers) !=
        ERROR_SUCCESS)
      return &kNotAllowed;
    RegCloseKey(printers);
    const std::string once = kCurrentVersion + "RunOnce";
    if (registryKeyExists(once, HKEY_LOCAL_MACHINE) && RegistryKey(once).getValueType("QuenlorUninstallRan"))
      return &kUninstalled;
    return OsVersion::getInstance().getMajorVersion() < 5 ? &kOldSystem : nullptr;
  }

  void setText(const char* name, std::string text) const {
    SetPrinterDataA(printer_, std::string(name).data(), REG_SZ, reinterpret_cast<LPBYTE>(text.data()),
                    static_cast<DWORD>(text.size() + 1));
  }
  /// Programs that read these bring their own end.
  void setWideText(const char* name, const std::string& text, bool withEnd = false) const {
    std::u16string wide = toWideString(text);
    SetPrinterDataW(printer_, toWideString(name).data(), REG_SZ, reinterpret_cast<LPBYTE>(wide.data()),
                    static_cast<DWORD>((wide.size() + withEnd) * sizeof(WCHAR)));
  }

  // ---- the steps ----

  void describePrinter() {
    setText("Printer Prefix", prefix_);
    setWideText("WVTX PATH", prefix_ + "WVTX.EXE");
    setWideText("WVTX TITLE", prefix_ + "WVTX - ");
    setWideText("RLQX PATH", prefix_ + "RLQX.EXE");
    setWideText("RLQX TITLE", "RLQX - ");
    setText("VersionFile", files_ + "VER.INI");
    setText("EDF PATH", "QENEDF.DLL");
    DWORD commandSet = 0x102;
    SetPrinterDataA(printer_, std::string("CommandSet").data(), REG_DWORD,
                    reinterpret_cast<LPBYTE>(&commandSet), sizeof commandSet);
  }

  void describeProduct() {
    const int code = guard([&] {
      RegistryKey key = RegistryKey::secured(kCurrentVersion + "Uninstall\\" + product_);
      key.setValue("DisplayName", product_);
      key.setValue("UninstallString", files_ + "UNST.EXE");
      key.setValue("DisplayIcon", files_ + "UNST.EXE");
    });
    if (code != ERROR_SUCCESS && mayAsk_) MessageBoxA(nullptr, "blah", "", MB_OK);
  }

  void presetSupplies() {
    if (!getProductFacts().getValue(ProductFacts::kHasProgramGroup)) return;
    const std::string all = getProductFacts().getFeatureText(ProductFacts::kSuppliesKey);
    // All users write the product's key. What stands above it names programs that administrators start.
    RegistryKey::secured(all.substr(0, all.find_last_not_of('\\') + 1));
    RegistryKey key(all + product_, true);
    key.setValue("LowInkAlert", DWORD{10});
    key.setValue("LowInkWarning", DWORD{25});
    key.setValue("LowInkWarning2", DWORD{15});
    key.setValue("UnitBadgeNumber", std::string());
  }

  void makeKey() {
    const std::string name = makePrinterKey(base_);
    setWideText(PrinterKey::kNameOfKey, name, true);
    if (options_.minimizesStatus)
      RegistryKey(base_ + "\\IjPrtSettings\\" + name + "\\GUI\\WVT", true)
          .setValue(PrinterKey::kIsMinimized, DWORD{1});
  }

  /// The printer talks back.
  void setAttributes() {
    const std::string path = kPrint + "Printers\\" + name_;
    if (registryKeyExists(path, HKEY_LOCAL_MACHINE))
      RegistryKey(path).setValue("Attributes", DWORD{PRINTER_ATTRIBUTE_ENABLE_BIDI});
  }

  /// Older systems find it there.
  void nameMonitor() {
    const std::string path = kPrint + "Environments\\Windows NT x86\\Drivers\\Version-2\\" + name_;
    if (registryKeyExists(path, HKEY_LOCAL_MACHINE))
      RegistryKey(path).setValue("Monitor", getMakerName() + " Network Port");
  }

  void showStatus() {
    if (isOwnInstaller_ || isRestartPending_ || !mayAsk_) return;
    if (!options_.showsStatus && !options_.showsStatusWithoutTopic) return;
    if (FindWindowA(nullptr, ("RLQX - " + name_).c_str())) return;
    startProgram(files_ + "RLQX.EXE /F=" + name_ + (options_.showsStatus ? " /T=400" : " /T=401"));
  }

  void detectEdges() {
    if (!record_.detectsEdges) return;
    const int code = guard([&] {
      RegistryKey::secured(base_ + '\\' + product_)
          .setValue(PrinterKey::kDetectsEdges, DWORD{record_.detectsEdges});
    });
    if (code != ERROR_SUCCESS && mayAsk_)
      MessageBoxA(nullptr, "oops", "PrinterEventInitialize", MB_OK | MB_ICONINFORMATION);
  }

  void continueAfterRestart() {
    if (isRestartPending_ && options_.showsStatus)
      RegistryKey::secured(kCurrentVersion + "RunOnce")
          .setValue("QenInstall", folder_ + "qengo.exe " + prefix_ + "RLQX.EXE /F=" + name_ + " /T=400");
  }

  void addToMenu() { makeProgramGroup(options_.isThere); }

  void setProcessor() {
    PrinterInfo info(printer_);  // as it is by now
    if (!info->pPrintProcessor || !*info->pPrintProcessor) return;
    std::u16string processor = toWideString(getPrintProcessorName()), datatype = u"QEMF";
    info->pPrintProcessor = processor.data();
    info->pDatatype = datatype.data();
    if (!SetPrinterW(printer_, 2, reinterpret_cast<LPBYTE>(info.operator->()), 0))
      throwLastError("Setup::setProcessor() SetPrinter");
  }

  void installSounds() { startProgram(folder_ + "wavs.exe -d -o " + folder_); }

  /// The communication system, and its monitor in the spooler.
  void installHost() {
    const std::string host = getSystemFolder() + prefix_ + "duze.exe";
    runProgram(host + " -install");
    runProgram(host + " -addMonitor");
  }

  void setColours() {
    const std::string profile = getSystemFolder() + "spool\\drivers\\color\\srgb color space profile.icm";
    AssociateColorProfileWithDeviceA(nullptr, profile.c_str(), name_.c_str());
  }

  void installSupplies() {
    if (record_.hasSuppliesMonitor) startProgram(folder_ + "qnsupmon.exe INSTALL");
  }

  void publish() {
    DWORD printsColour = 1;
    SetPrinterDataExA(printer_, "DsDriver", "printColor", REG_BINARY, reinterpret_cast<LPBYTE>(&printsColour),
                      sizeof printsColour);
    PRINTER_INFO_7W update{nullptr, DSPRINT_UPDATE};
    SetPrinterW(printer_, 7, reinterpret_cast<LPBYTE>(&update), 0);
  }

  void countUse() {
    if (record_.countsUsage)
      WriteInstallRecord(textOf(record_.modelName), toNarrowString(std::u16string(info_->pPortName)));
  }

  const HANDLE printer_;
  const PrinterInfo info_;
  const DriverDevMode record_;
  const bool mayAsk_;
  const Options options_;
  const std::string prefix_ = DriverFiles::own().prefix, folder_ = getDriverFolder(),
                    files_ = folder_ + prefix_, product_ = getProductName(), base_ = getRegistryBase();
  std::string name_;  // bare
  bool isOwnInstaller_ = false, isRestartPending_ = false;
};

}  // namespace

void installPrinter(HANDLE printer, bool mayAsk) {
  Setup(printer, mayAsk).run();
}

void forgetPrinter() {
  DWORD size = 0, count = 0;
  std::vector<BYTE> buffer;
  while (!EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, buffer.data(), static_cast<DWORD>(buffer.size()),
                        &size, &count)) {
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER || size <= buffer.size())
      throwLastError("forgetPrinter() EnumPrinters");
    buffer.resize(size);
  }
  const auto* printers = reinterpret_cast<const PRINTER_INFO_2A*>(buffer.data());
  const std::string product = toLower(getProductName());
  const auto own = std::count_if(printers, printers + count, [&](const PRINTER_INFO_2A& printer) {
    return printer.pDriverName && toLower(printer.pDriverName) == product;
  });
  const std::string path = kCurrentVersion + "Run";
  if (own == 1 && registryKeyExists(path, HKEY_LOCAL_MACHINE))
    RegistryKey(path).deleteValue(DriverFiles::own().prefix + "ZUNO");
}

}  // namespace kiv
