/*
 * Loads a string resource by its number; a failed load leaves the text empty.
 */
#include "ui/util/dialogs/getText.h"

namespace kiv {

CString getText(UINT id) {
  CString text;
  text.LoadString(id);
  return text;
}

}  // namespace kiv
