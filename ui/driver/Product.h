#pragma once
#include <string>

#include "driver/settings/ProductFacts.h"

namespace kiv {

/// From the libraries that came with the driver.
ProductFacts loadProductFacts();

/// "Vorn X100 Series"
std::string getProductName(const ProductFacts& facts);
/// What plays this driver's journals.
std::string getPrintProcessorName(const ProductFacts& facts);

}  // namespace kiv
