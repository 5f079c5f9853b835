#include "ui/scan/ApplicationState.h"

namespace kiv {

ApplicationState& application() {
  static ApplicationState state;
  return state;
}

void ApplicationState::showCurrentImage(Resolution* drawn) {
  canvas.ClearCanvas();
  if (currentImage) canvas.DrawImage(currentImage.get(), drawn);
}

}  // namespace kiv
