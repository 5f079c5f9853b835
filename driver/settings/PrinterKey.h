#pragma once
#include <optional>
#include <string>

#include "framework/settings/RegistryKey.h"

namespace kiv {

/// What is kept of a printer, below HKEY_LOCAL_MACHINE. Several programs and libraries meet here, some of them of other
/// makers: the values keep their names. This class only reads them. What is missing, the key itself too, is as good as
/// not set.
class PrinterKey {
public:
  // The printer's status program writes these. The driver, its windows and vrkadwer.dll read them.

  static constexpr char kCartridge1[] = "CartID1", kCartridge2[] = "CartID2";        // ids: see Alignment.h
  static constexpr char kMedia1[] = "AutoMediaType", kMedia2[] = "AutoMediaType2";   // that lie in the trays
  static constexpr char kPortType[] = "PortType", kSerialNumber[] = "SerialNumber";  // as a PORTINFO has them
  // And how the cartridges are aligned: Alignment.cpp has the names.

  // Others write these; the driver reads them.

  static constexpr char kTray[] = "TraySelect";  // that the printer has chosen
  static constexpr char kBaseId[] = "BasePrinter ID";

  /// The driver's own.
  static constexpr char kLifePages[] = "LifePages";

  // In keys below it, "GUI\\TSA", "GUI\\WVT" and "GUI\\RLQ": the status windows write them, and the driver reads them.

  static constexpr char kIsBidirectional[] = "Bidi", kIsMinimized[] = "Job Progress Minimized",
                        kCompletesInColour[] = "CompleteToPrint";

  /// In the model's key. The driver's own.
  static constexpr char kDetectsEdges[] = "Edge Detect";

  /// Not here but in the printer's driver data: what its key is called.
  static constexpr char kNameOfKey[] = "OriginalFriendlyName";

  explicit PrinterKey(const std::string& path);

  explicit operator bool() const { return key_.has_value(); }
  DWORD getNumber(const char* name, DWORD otherwise = 0);
  std::string getText(const char* name);

private:
  std::optional<RegistryKey> key_;
};

/// Where a printer keeps what is learned about it, below the product's own key. Its name stays when a person renames
/// the printer.
std::string findSettingsKey(const std::string& registryBase, HANDLE printer);

}  // namespace kiv
