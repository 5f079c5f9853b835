#pragma once
#include <winddi.h>

#include "driver/journal/Drawing.h"

namespace kiv::journal {

/// Brings the system's objects into a drawing. What can fail answers false, and then nothing is to be drawn with it.
class Recorder {
public:
  explicit Recorder(Drawing& drawing) : drawing_(drawing) {}

  void setMix(MIX mix);
  /// Of a fill's options.
  void setFillMode(FLONG options) { drawing_.setFillMode(options & FP_WINDINGMODE ? WINDING : ALTERNATE); }
  /// Null is the page's corner.
  void setBrushOrigin(const POINTL* origin) { drawing_.setBrushOrigin(origin ? *origin : POINT{}); }

  bool selectBrush(BRUSHOBJ* brush);
  bool selectPen(const LINEATTRS& line, XFORMOBJ* transform, BRUSHOBJ* brush);
  /// Raises 87 for curves without an end.
  void DrvDoClipQEMF(CLIPOBJ* clip);
  /// `offset`: where the path's corner lies on the page.
  void DrvCommonPathQEMF(PATHOBJ* path, POINT offset = {});

private:
  Drawing& drawing_;
};

}  // namespace kiv::journal
