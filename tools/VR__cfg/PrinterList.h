#pragma once
#include <set>
#include <vector>

#include "client/loader/KivClient.h"
#include "ui/network/GuiInterface.h"

namespace kiv {

class ModelTable;

/// The printers that a transport has found, as the GUI shows them, and their ports by their whole names. It never calls
/// the GUI, so nothing comes between the steps of an operation.
class PrinterList {
public:
  PrinterList(KivClient& client, bool ownModelOnly) : client_(client), ownModelOnly_(ownModelOnly) {}

  /// Searches, and lists anew all that the system knows. Answers the enumeration's code. One list at a time.
  int enumerate(const std::string& transport);
  /// The ports of the list are not new from now on.
  void keepAsInitial();

  std::vector<GuiPrinterRecord> getRecords() const;
  /// The port that a record's field stands for; the name itself unless that is just one.
  std::string getWholePortName(const std::string& shown) const;
  /// In the list's order, as far as they can be handed to an installer.
  std::vector<std::string> getNewPorts() const;

private:
  struct Printer {
    GuiPrinterRecord record;
    std::string portName;
  };

  static int enumCallback(LONG clientId, DWORD handle);
  int add(DWORD handle, const ModelTable& models);
  int getLong(DWORD handle, const char* key, DWORD& value);
  bool isDeviceInOwnSubnet(DWORD handle);

  KivClient& client_;
  const bool ownModelOnly_;
  std::vector<Printer> printers_;
  std::set<std::string> initialPorts_;
};

}  // namespace kiv
