#pragma once
#include <string>

#include "driver/settings/ProductFacts.h"

namespace kiv {

/// From the libraries that came with the driver; they stay as long as it is loaded.
const ProductFacts& getProductFacts();
/// The folder of all files of the drivers, with a "\" at its end.
std::string getDriverFolder();

/// "Vorn"
std::string getMakerName();
/// "Vorn X100 Series"
std::string getProductName();
/// What plays this driver's journals.
std::string getPrintProcessorName();
/// Below HKEY_LOCAL_MACHINE.
std::string getRegistryBase();
/// In the Windows folder; empty when the product's use is not counted.
std::string getUsageFileName();

}  // namespace kiv
