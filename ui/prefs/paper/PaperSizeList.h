#pragma once
#include <afxcmn.h>

#include <optional>
#include <span>
#include <vector>

#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// The sizes of paper that the product offers, each with a small picture, in a list view of a page or dialog. What is
/// clicked there, or reached by a key, becomes the paper size; a person is asked for one of her own.
///
///   sizes_.Init(settings, list);
///   sizes_.FillEnvelopeSizes();
///   sizes_.SelectCurrent();
///
/// The page hands over clicks and keys, and shows afterwards what has come of them.
class PaperSizeList {
public:
  /// The list is a window of the page, with LVS_SHAREIMAGELISTS: the pictures stay here.
  void Init(PrinterSettings* settings, CListCtrl* list);

  void FillPlainSizes();
  void FillBannerSizes();
  void FillBorderlessSizes();
  void FillEnvelopeSizes();
  /// For what takes only the two usual ones: the second tray, booklets.
  void FillLetterA4Sizes();

  /// Selects no row when the size is not there.
  void SelectCurrent();

  /// On NM_CLICK and NM_RCLICK; -1 is a click beside all rows.
  void OnClick(int row);
  /// For PreTranslateMessage: acts on all keys and letters that mark a row where the list has the focus, and keeps them
  /// from it.
  bool takesKey(const MSG& message);

  struct Row;

  // What the product offers now, for lists of another kind.

  struct Offer {
    LONG size;
    UINT text;
  };
  static std::vector<Offer> getPlainOffers(const PrinterSettings& settings);
  static std::vector<Offer> getBorderlessOffers(const PrinterSettings& settings);

private:
  void fill(std::span<const Row> rows);
  void choose(int row);
  void select(int row);
  LONG getSize(int row) const { return static_cast<LONG>(list_->GetItemData(row)); }
  int getLastSize() const;

  // The row to which a key leads, which may lie beyond the ends; -1 when no size begins with the letter.
  std::optional<int> findByKey(WPARAM key) const;
  int findByLetter(char letter) const;

  void EditCustomSize(LONG before);
  void RememberSize();

  PrinterSettings* settings_ = nullptr;
  CListCtrl* list_ = nullptr;
  CImageList portrait_, landscape_;
};

}  // namespace kiv
