/*
 * Holds the one shared Preferences object, built on the first call, and derives display texts from
 * the resources and the product's settings.
 */
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

Preferences& preferences() {
  static Preferences shared;
  return shared;
}

CString getPlainText(UINT id) {
  CString text = getText(id);
  text.Remove('&');
  return text;
}

UINT getBetterQualityText() {
  QnlProduct& product = preferences().product;
  // The better quality is named photo or highest only when the best-quality setting equals 0.
  if (!product.CompareSetting("IDO_SUPPORT_BESTPRINTQUALITY", DWORD{0})) return TXT_BETTER;
  return product.CompareSetting("IDO_SUPPORT_PHOTOPRINTQUALITY", 1) ? TXT_PHOTO : TXT_HIGHEST;
}

}  // namespace kiv
