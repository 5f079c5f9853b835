#pragma once
#include "transports/ip/TextMap.h"

namespace kiv {

/// The models of all products on this computer, as it was when the table was made: the maker's and the
/// brand's. A model's id is its vendor's, in the high half, and its own.
class ModelTable {
public:
  /// Skips what it cannot read.
  ModelTable();
  /// False, and the name as it was, for other models.
  bool getModelName(DWORD id, std::string& name) const { return models_.get(id, name); }

private:
  void addProducts(const std::string& path);

  IdNameMap models_;
};

}  // namespace kiv
