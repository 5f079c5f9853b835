#pragma once
#include "ui/prefs/quality/Media.h"

namespace kiv {

/// What the window says about the settings: texts, and numbers of pictures.
struct Summary {
  CString quality, media, size, orientation, layout, duplex;
  UINT qualityPicture = 0, paperPicture = 0, layoutPicture = 0;  // 0 is none

  /// What depends on the product. Read once: the window paints more often than that changes.
  struct Product {
    Product();
    UINT better, best;  // names of the two highest qualities
    bool detectsMedia;
    PhotoPaperNames photoPapers;
  };

  Summary(const PrinterSettings& settings, const Product& product);

private:
  void describeQuality(const PrinterSettings& settings, const Product& product);
  void describeMedia(const PrinterSettings& settings, const Product& product);
  void describePaper(const PrinterSettings& settings);
  void describeLayout(const PrinterSettings& settings);
};

}  // namespace kiv
