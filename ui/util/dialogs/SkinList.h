#pragma once
#include <vector>

#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// The appearances that the job status window can have: libraries of pictures, found by their names. Those that came
/// with the product lie beside the caller's files and come first; behind them those for all printers of the computer.
class SkinList {
public:
  /// Looks for them; the folder ends in "\".
  void find(QnlProduct& product, const CString& callersFolder);

  int count() const { return static_cast<int>(names_.size()); }
  /// -1 when there is none of that name.
  int indexOf(const CString& name) const;
  const CString& name(int index) const { return names_[static_cast<size_t>(index)]; }
  /// Where a library of that place in the list lies.
  CString folder(int index) const { return index < ownCount_ ? ownFolder_ : sharedFolder_; }

private:
  void add(QnlProduct& product, const char* beginning, const CString& folder);

  std::vector<CString> names_;
  int ownCount_ = 0;
  CString ownFolder_, sharedFolder_;
};

}  // namespace kiv
