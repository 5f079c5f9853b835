#pragma once
#include <list>
#include <vector>

#include "ui/network/GuiInterface.h"

namespace kiv {

/// The GUI library, bound by name. Each operation may bring the GUI's messages into the handler before it returns, and
/// with them any other operation of this object.
///
/// Operations answer what the GUI does; 1 while there is none, which is also after `terminate`; 1359 when it lacks
/// the entry point.
class ConfigUtilityGui {
public:
  ConfigUtilityGui() = default;
  ~ConfigUtilityGui() { unload(); }
  ConfigUtilityGui(const ConfigUtilityGui&) = delete;
  ConfigUtilityGui& operator=(const ConfigUtilityGui&) = delete;

  /// 0 or a Win32 code.
  int load(const std::string& fileName);
  void unload();

  LONG init(bool isInstalling, GuiMessageHandler* handler);
  /// Shows the printers, and the remote subnets that the discovery defaults name.
  LONG refresh(std::vector<GuiPrinterRecord> printers, const std::string& discoveryDefaults);
  /// Also lets a few messages through, so that the windows show it before the program is deaf for a while.
  LONG updateStatus(bool isBusy);
  /// Takes the next message of this thread, if there is one, to the GUI or to its window.
  bool serveMessage();
  void terminate();

private:
  template <class Function>
  struct EntryPoint {
    const char* name;
    Function* function = nullptr;
  };
  struct Tables {
    std::vector<GuiPrinterRecord> printers;
    std::vector<GuiSubnet> subnets;
  };

  template <class Function>
  Function* find(EntryPoint<Function>& entry);
  template <class Function, class... Arguments>
  LONG call(EntryPoint<Function>& entry, Arguments... arguments);

  HMODULE module_ = nullptr;
  bool isOpen_ = false;  // loaded, and not terminated
  EntryPoint<gui::CUInit> init_{"CUInit"};
  EntryPoint<gui::CUFilterDllMsg> filterDllMsg_{"CUFilterDllMsg"};
  EntryPoint<gui::CUUpdateStatus> updateStatus_{"CUUpdateStatus"};
  EntryPoint<gui::CURefresh> refresh_{"CURefresh"};
  EntryPoint<gui::CUTerminate> terminate_{"CUTerminate"};

  // What the GUI was given last. More than one when it asked for a refresh in the middle of one: it goes on reading
  // the first, and nobody knows which of them it keeps.
  std::list<Tables> tables_;
  bool isRefreshing_ = false;
};

}  // namespace kiv
