#pragma once
#include "protocols/xml/MapElem.h"

namespace kiv {

/// A client's scan settings, like <Scan.Param.Resolution>300</Scan.Param.Resolution>, as the tree that a
/// scanner takes with a job. What the numbers mean is between the client and the scanner.
std::unique_ptr<MapElem> makeScanParameters(const std::string& settings);

}  // namespace kiv
