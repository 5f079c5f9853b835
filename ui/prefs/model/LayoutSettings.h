#pragma once
#include <algorithm>

#include "ui/prefs/model/SettingsValues.h"

namespace kiv {

class LayoutSettings {
public:
  // What GetLayout answers. Banners and borderless paper are kinds of paper; the record only repeats them here for the
  // driver's summary.
  static constexpr LONG kNormal = 0, kSeveralPages = 1, kBooklet = 2, kBanner = 3, kPoster = 4,
                        kBorderless = 7;
  static constexpr int kPosterPages = 16;

  explicit LayoutSettings(SettingsValues& values) : now_(values) {}

  SETTING(Layout, now_.record.dmJFOption)
  SETTING(Mirror, now_.record.dmMirror)
  SETTING(Duplex, now_.record.dmDuplex)
  SETTING(SavedDuplex, now_.savedDuplex)
  SETTING(Color, now_.record.dmColor)
  SETTING(WebSmoothing, now_.record.dmWebSmoothing)
  SETTING(NupPages, now_.record.dmNupPages)
  SETTING(NupPageBorders, now_.record.dmNupPageBorders)
  SETTING(BookletSheetsPerBundle, now_.record.dmBookletSheetsPerBundle)
  SETTING(ShowOnStartup, now_.showOnStartup)
  SETTING(ShowProcessWindow, now_.showProcessWindow)

  SETTING(PosterRows, now_.record.dmPosterRows)
  SETTING(PosterColumns, now_.record.dmPosterColumns)
  SETTING(PosterCropMarks, now_.record.dmPosterCropMarks)

  /// Rows and columns of the square poster for which its pages were chosen, 2 to 4; 0 when none is chosen.
  SETTING(PosterGrid, now_.posterGrid)

  // Pages of a poster, row by row: 1 for those to print, and for those that are shown as chosen.

  LONG GetPosterPageToSave(int index) const { return now_.record.dmPosterPagesToSave[index]; }
  void SetPosterPagesToSave(const LONG* pages) {
    std::copy_n(pages, kPosterPages, now_.record.dmPosterPagesToSave);
  }
  LONG GetPosterPageToDisplay(int index) const { return now_.record.dmPosterPagesToDisplay[index]; }
  void SetPosterPagesToDisplay(const LONG* pages) {
    std::copy_n(pages, kPosterPages, now_.record.dmPosterPagesToDisplay);
  }

  bool isTwoSided() const { return GetDuplex() == 2 || GetDuplex() == 3; }

private:
  SettingsValues& now_;
};

}  // namespace kiv
