#pragma once
#include <vector>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/resources/summary.h"

namespace kiv {

/// Whose pixels are fine enough for the best quality.
inline bool isPhotoMedia(LONG type) {
  return type == LCDEVMODE::kGlossyPaper ||
         (type >= LCDEVMODE::kPhotoPaper && type <= LCDEVMODE::kLastPhotoPaper);
}

/// Wherever they live.
inline bool canPeopleChoose(LONG type) {
  return isPhotoMedia(type) || findNamedMedia(type);
}

/// The maximum resolution takes long, and only photo paper shows it.
inline bool allowsMaximumResolution(const PrinterSettings& settings) {
  const LONG quality = settings.job.GetPrintQuality(), media = settings.paper.GetMediaType();
  return (quality == LCDEVMODE::kAutomatic || quality == LCDEVMODE::kBetter) &&
         (media == LCDEVMODE::kDetectedPaper || isPhotoMedia(media));
}

/// What photo papers are called: each region has its own four, and some products sell two under their maker's name.
struct PhotoPaperNames {
  PhotoPaperNames();
  bool areRegional, areMakers;

  UINT get(LONG type, LONG region) const;
};

/// What people can choose, in this order.
std::vector<Media> getOfferedMedia(const PhotoPaperNames& photoPapers, LONG region);

/// The text for any paper. What is not known is plain.
UINT getMediaName(LONG type, const PhotoPaperNames& photoPapers, LONG region);

}  // namespace kiv
