#pragma once
#include <vector>

#include "driver/PageSetup.h"
#include "driver/journal/Drawing.h"
#include "driver/journal/Output.h"

namespace kiv::journal {

/// A document's journal while it is written:
///
///              beginPage            endPage
///   no page -------------> a page ----------> no page ---> end
///
/// The device contexts of a document come and go (ResetDC), the journal stays. So each call is told what its page is like.
/// All that can fail answers a code; 0 is success.
class Document {
public:
  /// `hasOptions`: the printer wants what the configuration's item 10201 says.
  Document(Output::Write write, bool hasOptions);

  DWORD beginPage(PageSetup& setup);
  DWORD endPage(const PageSetup& setup);
  /// Two-sided documents get the pages that people need to turn the paper: an instruction, when it is wanted, and an empty one.
  DWORD end(PageSetup& setup);

  /// From here on pages are like the other ones. What holds for the whole document stays as it was.
  void change(PageSetup& from, PageSetup& to);

  /// A bitmap as resources have it, for the page that tells how to turn the paper.
  void setInstruction(std::string bitmap) { instruction_ = std::move(bitmap); }

  bool isPageOpen() const { return isPageOpen_; }
  /// What is drawn on the open page.
  Drawing& drawing() { return drawing_; }

private:
  struct Page {
    DWORD offset;
    DWORD content, colours, halftoning;
  };

  void writeHead(PageSetup& setup);
  void writeSettings(PageSetup& setup);
  void startPage(const PageSetup& setup);
  void finishPage(const PageSetup& setup);
  void addInstruction(PageSetup& setup);
  void drawInstruction(const PageSetup& setup);
  void makeBannerAlike();
  void writeTable();

  Output output_;
  Drawing drawing_{output_};
  const bool hasOptions_;
  bool isPageOpen_ = false;
  bool hasColours_ = false, hasHalftoning_ = false;  // for each page in the table
  std::optional<DWORD> nextPage_;                    // where it begins, when its settings stand already
  std::vector<Page> pages_;
  std::string instruction_;
};

}  // namespace kiv::journal
