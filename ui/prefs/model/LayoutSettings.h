#pragma once
#include <afxwin.h>

#include <algorithm>
#include <array>

#include "ui/prefs/model/SettingsValues.h"

namespace kiv {

class LayoutSettings {
public:
  /// The sheets of a poster, row by row: 1 for each that is printed.
  using PosterPages = std::array<LONG, 16>;
  static constexpr PosterPages kAllPosterPages{1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};
  static bool hasAny(const PosterPages& pages) { return std::ranges::find(pages, 1) != pages.end(); }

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

  /// Rows and columns of a square poster, 2 to 4; 0 for any other one. Saved settings may say anything.
  LONG getPosterSize() const {
    const LONG rows = GetPosterRows();
    return rows == GetPosterColumns() && rows >= 2 && rows <= 4 ? rows : 0;
  }
  /// That of the poster whose sheets somebody has chosen; 0 when nobody has.
  SETTING(PosterGrid, now_.posterGrid)

  /// Another size starts with all its sheets, and the way back finds the choice again.
  void setPosterSize(LONG size) {
    SetPosterRows(size);
    SetPosterColumns(size);
    SetPosterPagesToSave(GetPosterGrid() == size ? now_.posterChoice : kAllPosterPages);
    if (GetLayout() == LCDEVMODE::kPoster && !hasAny(GetPosterPagesToDisplay()))
      SetPosterPagesToDisplay(kAllPosterPages);
  }
  /// "2, 5-9", counted from 1; empty when all are printed.
  CString describePosterPages() const;
  /// For the poster as it is.
  void choosePosterPages(const PosterPages& pages) {
    now_.posterChoice = pages;
    SetPosterGrid(getPosterSize());
    SetPosterPagesToSave(pages);
    SetPosterPagesToDisplay(pages);
  }

  /// The next poster is a whole one again.
  void forgetPosterPages() {
    SetPosterGrid(0);
    now_.posterChoice = kAllPosterPages;
    SetPosterPagesToSave(kAllPosterPages);
    SetPosterPagesToDisplay({});
  }

  /// Of a poster that was put aside.
  void takePosterPages(const SettingsValues& before) {
    SetPosterGrid(before.posterGrid);
    now_.posterChoice = before.posterChoice;
    SetPosterPagesToSave(std::to_array(before.record.dmPosterPagesToSave));
    SetPosterPagesToDisplay(std::to_array(before.record.dmPosterPagesToDisplay));
  }

  PosterPages GetPosterPagesToSave() const { return std::to_array(now_.record.dmPosterPagesToSave); }
  void SetPosterPagesToSave(const PosterPages& pages) {
    std::ranges::copy(pages, now_.record.dmPosterPagesToSave);
  }
  /// Those that are shown as chosen.
  PosterPages GetPosterPagesToDisplay() const { return std::to_array(now_.record.dmPosterPagesToDisplay); }
  void SetPosterPagesToDisplay(const PosterPages& pages) {
    std::ranges::copy(pages, now_.record.dmPosterPagesToDisplay);
  }

  bool isTwoSided() const { return GetDuplex() == DMDUP_VERTICAL || GetDuplex() == DMDUP_HORIZONTAL; }

private:
  SettingsValues& now_;
};

}  // namespace kiv
