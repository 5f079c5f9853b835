#pragma once
#include <afxdlgs.h>

#include <functional>
#include <memory>

#include "ui/prefs/model/LayoutSettings.h"
#include "ui/util/controls/COwnButton.h"

namespace kiv {

/// The poster itself, as a button for each sheet: its part of the picture while it is printed, grey when it is left
/// out.
class PosterSheetsPage : public CPropertyPage {
  DECLARE_DYNAMIC(PosterSheetsPage)
public:
  using Sheets = LayoutSettings::PosterPages;

  /// For a poster of two, three or four rows and columns. Any other one shows two, and none of its sheets can be
  /// chosen.
  PosterSheetsPage(LONG size, std::function<void()> onChange);

  /// Behind the last sheet all are 0.
  const Sheets& getSelected() const { return selected_; }
  void select(const Sheets& sheets);
  void selectAll(bool areSelected);

  BOOL PreTranslateMessage(MSG* message) override;

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  struct Grid;
  static const Grid& gridFor(LONG size);

  void OnSheet(UINT control);
  void showSheets();

  const Grid& grid_;
  const bool canChoose_;
  const std::function<void()> onChange_;
  Sheets selected_{};
  std::array<COwnButton, std::tuple_size_v<Sheets>> buttons_;
};

}  // namespace kiv
