#pragma once
#include <afxwin.h>
#include <winspool.h>

#include <memory>
#include <string>
#include <vector>

namespace kiv {

/// How large a printer's papers are, as its driver says. Asked once, and kept as long as the same printer is meant: a
/// driver makes a device context for each of its papers to know that.
class CPrinterData : public CObject {
public:
  struct EndOfBlock {
    void operator()(void* block) const { ::operator delete(block); }
  };
  /// Null when it fails. The texts lie in the same block. Without a handle the printer is opened for the call.
  static std::unique_ptr<PRINTER_INFO_2W, EndOfBlock> GetPrinterInfo2(const char* printer,
                                                                      HANDLE handle = nullptr);
  /// The settings that hold for a new document. The caller gives them to GlobalFree.
  static BOOL GetPrinterDevMode(const char* printer, HGLOBAL* settings, HANDLE handle = nullptr);

  /// In dots, of which the resolution says how many make an inch. Right and bottom are the width and the height.
  BOOL GetPrintableArea(const char* printer, short paper, CRect& area, CPoint& resolution);
  /// The same paper, printed to its borders. The code becomes that one's, or -1 when there is none.
  BOOL GetBorderlessPaperSize(const char* printer, short& paper, CRect& area);

private:
  struct Paper {
    short code;
    CSize physical;
    CRect area;
  };
  BOOL LoadPaperSizeData(const char* printer);

  std::string printer_;
  std::vector<Paper> papers_;
  CPoint resolution_;
};

}  // namespace kiv
