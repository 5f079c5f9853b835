#pragma once
#include <memory>
#include <vector>

#include "ui/util/controls/CTransparentBmp.h"

namespace kiv {

/// A percentage made of pictures: three digits and a percent sign. Its parent draws it.
class CProgressPercentageCtrl : public CStatic {
public:
  /// From the current resources: 300 to 311.
  void InitializeBmps();
  /// Takes the place of the window.
  void Initialize();
  void UpdatePercent(int percent) { percent_ = percent; }
  /// On a context of the parent.
  void DrawPercentageCtrl(CDC* dc);

protected:
  BOOL OnEraseBkgnd(CDC*) { return FALSE; }
  DECLARE_MESSAGE_MAP()

private:
  // Behind the ten digits.
  enum { kBlank = 10, kPercentSign, kPictures };

  std::vector<std::unique_ptr<CTransparentBmp>> pictures_;
  CRect place_;
  int percent_ = 0;
};

}  // namespace kiv
