#pragma once

namespace kiv {

/// The layout page, as its option pages see it: each call brings its layout into force and shows the options for it.
class LayoutChoice {
public:
  virtual void OnBannerLayout() = 0;
  virtual void OnMirrorLayout() = 0;
  virtual void OnNUpLayout() = 0;
  virtual void OnPosterLayout() = 0;
  virtual void OnBookletLayout() = 0;
  virtual void OnBorderlessLayout() = 0;

protected:
  ~LayoutChoice() = default;
};

}  // namespace kiv
