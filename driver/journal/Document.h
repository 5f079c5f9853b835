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
/// The device contexts of a document come and go (ResetDC), the journal stays. So each call is told what its page is
/// like. All that can fail answers a code; 0 is success.
class Document {
public:
  /// `hasOptions`: the printer wants what ProductFacts::kPrinterHasOptions says.
  Document(Output::Write write, bool hasOptions);

  DWORD beginPage(PageSetup& setup);
  DWORD endPage(const PageSetup& setup);
  /// Two-sided documents get the pages that people need to turn the paper: an instruction, when it is wanted, and an
  /// empty one. `instruction` is a bitmap for the former, as resources have them.
  DWORD end(PageSetup setup, std::string instruction = "");

  /// From here on pages are like the other ones. What holds for the whole document stays as it was.
  void change(PageSetup& from, PageSetup& to);
  /// The next page brings its settings.
  void noteChange() { hasNewSettings_ = true; }

  bool isPageOpen() const { return isPageOpen_; }
  /// Whether the end brings a page that tells how to turn the paper.
  bool wantsInstruction(const PageSetup& setup) const;
  /// What is drawn on the open page.
  Drawing& drawing() { return drawing_; }

private:
  struct Page {
    DWORD offset;
    DWORD content, colours, halftoning;
  };

  bool isTurned(const PageSetup& setup) const;
  void writeHead(PageSetup& setup);
  void writeSettings(PageSetup& setup);
  void startPage(PageSetup& setup);
  /// Ends the open page: what was drawn on it is known now.
  void DrvAutoPageDataQEMF(const PageSetup& setup);
  void addInstruction(PageSetup& setup, std::string bitmap);
  void drawInstruction(const PageSetup& setup, std::string bitmap);
  void makeBannerAlike();
  void writeTable();

  Output output_;
  Drawing drawing_{output_};
  const bool hasOptions_;
  bool isPageOpen_ = false;
  bool hasColours_ = false, hasHalftoning_ = false;  // for each page in the table
  bool hasNewSettings_ = true;
  std::vector<Page> pages_;
};

}  // namespace kiv::journal
