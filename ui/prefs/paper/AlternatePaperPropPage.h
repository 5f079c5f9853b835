#pragma once
#include "ui/prefs/paper/PaperPage.h"

namespace kiv {

/// The kind of paper as the printer's material: envelopes and banners stand beside glossy paper and card stock. No tab
/// leads here; the page only shows what is chosen, until a product wants it.
class AlternatePaperPropPage : public PaperPage {
  DECLARE_DYNAMIC(AlternatePaperPropPage)
public:
  AlternatePaperPropPage();

  void UpdateFromSettings() override;

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

  const Kind* getKind() const override;
  void showSizes() override;
  void press(int control) override;

private:
  void OnMedia(UINT control);
  void OnShape(UINT control);

  void choose(LONG media);
  /// Ends what the material before has brought.
  void leaveMedia();

  transbkstatic heading_;
};

}  // namespace kiv
