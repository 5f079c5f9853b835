// The options of each layout, in a window that stands for the layout page.

#include <gmock/gmock.h>

#include <set>

#include "tests/kit/keepPicture.h"
#include "ui/prefs/layout/OptionsPropSheet.h"
#include "ui/prefs/paper/PaperSizeList.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/PlayedWindow.h"
#include "ui/util/dialogs/CallersResources.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;
using testing::ElementsAre;

struct LayoutWindow : PlayedWindow, LayoutChoice, SettingsWindow {
  static constexpr CSize kSize{296, 234};

  LayoutWindow() : PlayedWindow("Layouts", kSize) {}

  void prepare(const std::function<void(PrinterSettings&)>& change) {
    settings.window = this;
    settings.portType = 3;
    settings.job.SetOrientation(DMORIENT_PORTRAIT);
    change(settings);
    options.SetSettings(&settings, this);
    options.embed(*this, {{}, kSize});
  }

  BOOL PreTranslateMessage(MSG* message) override {
    return ::IsChild(options, message->hwnd) && WalkPreTranslateTree(options, message);
  }

  void OnBannerLayout() override { chosen.push_back("banner"); }
  void OnMirrorLayout() override { chosen.push_back("mirror"); }
  void OnNUpLayout() override { chosen.push_back("several pages"); }
  void OnPosterLayout() override { chosen.push_back("poster"); }
  void OnBookletLayout() override { chosen.push_back("booklet"); }
  void OnBorderlessLayout() override { chosen.push_back("borderless"); }

  int askConflict(const ConflictQuestion&) override { return 0; }
  void UpdateTabButton() override {}
  void redraw() override {}

  PrinterSettings settings;
  OptionsPropSheet options;
  std::vector<std::string> chosen;
};

/// Found like those of a module's own, behind the dialogs and texts.
class Pictures {
public:
  Pictures() {
    Computer::own().install("prpb.dll", "prpb.dll");
    module_ = LoadLibraryA("prpb.dll");
    new CDynLinkLibrary(module_);
  }
  ~Pictures() { FreeLibrary(module_); }
  Pictures(const Pictures&) = delete;

private:
  HMODULE module_;
};

class Layouts : public testing::Test {
protected:
  explicit Layouts(const PlayedOptions& product = PlayedOptions()) : options_(product.load()) {}

  /// For A4 upright, with these changes.
  DeskWindow show(
      PageLayout page, const std::function<void(PrinterSettings&)>& change = [](auto&) {}) {
    window_.call([&](LayoutWindow& layouts) {
      if (!layouts.options.m_hWnd) layouts.prepare(change);
      layouts.options.show(page);
    });
    return desk_.window("Layouts");
  }
  void call(const std::function<void(LayoutWindow&)>& what) { window_.call(what); }

  void expectColours(COLORREF colour, std::initializer_list<POINT> points) {
    const Pixels pixels = window_.pixels();
    for (POINT point : points) EXPECT_EQ(pixels.at(point.x, point.y), colour) << point.x << ", " << point.y;
  }
  /// How many of the six lines lead to a layout.
  int countWays() {
    constexpr int kRows[] = {76, 105, 134, 163, 193, 222};
    call([&](LayoutWindow& layouts) {
      hasBorderless_ = layouts.options.ForwardToPage1(kRows);
      layouts.options.Invalidate();
    });
    const Pixels pixels = window_.pixels();
    return static_cast<int>(
        std::ranges::count_if(kRows, [&](int y) { return pixels.at(5, y) == GetSysColor(COLOR_BTNSHADOW); }));
  }

  const OutsideLibrary options_;
  const CallersResources texts_{"prpr.dll"};
  const Pictures pictures_;
  platform::Desk desk_;
  Opened<LayoutWindow> window_{desk_};
  BOOL hasBorderless_ = FALSE;
};
struct LayoutsOfB : Layouts {
  LayoutsOfB() : Layouts(PlayedOptions(PlayedOptions::kOffice)) {}
};
/// Of a product that takes each size of paper.
struct LayoutsOfAllSizes : Layouts {
  LayoutsOfAllSizes() : Layouts(product()) {}

  static PlayedOptions product() {
    const PlayedOptions usual;
    PlayedOptions all;
    for (const auto& [name, value] : usual.options())
      for (const char* sizes : {"IDO_PS_", "IDO_BS_", "IDO_ES_", "IDO_E2ES_"})
        if (name.starts_with(sizes)) all.set(name, 1);
    return all;
  }
};

TEST_F(Layouts, ReachTheirPageByTwoLines) {
  DeskWindow seen = show(PageLayout::kSeveralPages);
  call([](LayoutWindow& layouts) {
    layouts.options.ForwardToPage4(115, 133);
    layouts.options.Invalidate();
  });
  keepPicture(seen, "preferences-several-pages");
  expectColours(GetSysColor(COLOR_BTNSHADOW), {{10, 115}, {24, 60}, {24, 150}, {150, 10}});
  expectColours(GetSysColor(COLOR_BTNHIGHLIGHT), {{10, 133}, {288, 100}, {150, 225}});
  expectColours(GetSysColor(COLOR_BTNFACE), {{24, 124}});
}

TEST_F(Layouts, LeadFromTheNormalOneToAllOthers) {
  DeskWindow seen = show(PageLayout::kNormal);
  EXPECT_EQ(countWays(), 6);
  EXPECT_TRUE(hasBorderless_);
  keepPicture(seen, "preferences-normal-layout");
  for (int id : {IDC_TO_BANNER, IDC_TO_MIRROR, IDC_TO_PAGES_PER_SHEET, IDC_TO_POSTER, IDC_TO_BOOKLET,
                 IDC_TO_BORDERLESS})
    seen.click(id);
  call([](LayoutWindow& layouts) {
    EXPECT_THAT(std::exchange(layouts.chosen, {}),
                ElementsAre("banner", "mirror", "several pages", "poster", "booklet", "borderless"));
    layouts.settings.paper.SetPaperSize(DMPAPER_USER);
  });
  seen.click(IDC_TO_POSTER).click(IDC_TO_MIRROR);
  call([](LayoutWindow& layouts) { EXPECT_THAT(layouts.chosen, ElementsAre("mirror")); });
}

TEST_F(LayoutsOfB, LeaveOutWhatThePrinterCannot) {
  DeskWindow seen = show(PageLayout::kNormal, [](PrinterSettings& settings) { settings.portType = 10; });
  EXPECT_EQ(countWays(), 5);
  EXPECT_FALSE(hasBorderless_);
  EXPECT_FALSE(seen.isVisible(IDC_TO_BORDERLESS));
  EXPECT_FALSE(seen.isEnabled(IDC_TO_BOOKLET));
}

TEST_F(Layouts, ChooseTheBannersPaper) {
  DeskWindow seen =
      show(PageLayout::kBanner, [](PrinterSettings& settings) { settings.paper.SetPaperSize(kA4Banner); });
  keepPicture(seen, "preferences-banner");
  EXPECT_EQ(seen.flaws(), "");
  EXPECT_EQ(seen.text(IDC_BANNER_PAPER), "Use banner paper, A4");
  seen.choose(IDC_BANNER_SIZE, "Letter banner 8.5 x 11 in");
  EXPECT_EQ(seen.text(IDC_BANNER_PAPER), "Use banner paper, Letter");
  call([](LayoutWindow& layouts) {
    EXPECT_EQ(layouts.settings.paper.GetPaperSize(), kLetterBanner);
    EXPECT_EQ(layouts.settings.paper.GetBannerPaperSize(), kLetterBanner);
  });
}

TEST_F(Layouts, PutSeveralPagesOnASheet) {
  DeskWindow seen = show(PageLayout::kSeveralPages, [](PrinterSettings& settings) {
    settings.layout.SetNupPages(5);
    settings.layout.SetNupPageBorders(7);
  });
  EXPECT_EQ(seen.flaws(), "");
  EXPECT_TRUE(seen.isChecked(IDC_2_PAGES));
  EXPECT_TRUE(seen.isChecked(IDC_PAGE_BORDERS));
  const platform::Area four = seen.area(IDC_4_PAGES_PICTURE);
  seen.clickAt(four.x + 5, four.y + 5).key("Alt+G");
  EXPECT_TRUE(seen.isChecked(IDC_4_PAGES));
  call([](LayoutWindow& layouts) {
    EXPECT_EQ(layouts.settings.layout.GetNupPages(), 4);
    EXPECT_EQ(layouts.settings.layout.GetNupPageBorders(), 0);
  });
}

TEST_F(Layouts, OfferTheProductsBorderlessPapers) {
  DeskWindow seen =
      show(PageLayout::kBorderless, [](PrinterSettings& settings) { settings.paper.SetPaperSize(kHagaki); });
  keepPicture(seen, "preferences-borderless");
  EXPECT_EQ(seen.flaws(), "");
  EXPECT_THAT(seen.rows(IDC_BORDERLESS_SIZE),
              ElementsAre("Letter 8.5 x 11 in", "Legal 8.5 x 14 in", "A4 210 x 297 mm", "Photo 4 x 6 in",
                          "Photo 3.5 x 5 in", "Photo 5 x 7 in"));
  EXPECT_EQ(seen.chosen(IDC_BORDERLESS_SIZE), "Letter 8.5 x 11 in");
  seen.choose(IDC_BORDERLESS_SIZE, "Photo 4 x 6 in");
  call([](LayoutWindow& layouts) {
    EXPECT_EQ(layouts.settings.paper.GetPaperSize(), kPhotoBorderless);
    EXPECT_EQ(layouts.settings.paper.GetBorderlessPaperSize(), kPhotoBorderless);
  });
}

// Who adds a size to the driver's table adds it to these lists, too.
TEST_F(LayoutsOfAllSizes, OfferThePapersThatTheDriverKnows) {
  constexpr LONG kPhotoPaper = 293;  // of older printers
  std::set<LONG> known = {kPhotoPaper}, offered;
  for (const Paper& paper : Paper::all()) known.insert(paper.code);

  DeskWindow seen = show(PageLayout::kBorderless);
  std::vector<std::string> borderless;
  call([&](LayoutWindow& layouts) {
    layouts.settings.paper.SetMediaType(LCDEVMODE::kGlossyPaper);
    CListCtrl list;
    layouts.add(list, "SysListView32", 1, {0, 0, 9, 9}, LVS_REPORT | LVS_SHAREIMAGELISTS);
    PaperSizeList sizes;
    sizes.Init(&layouts.settings, &list);
    for (auto fill : {&PaperSizeList::FillPlainSizes, &PaperSizeList::FillBannerSizes,
                      &PaperSizeList::FillEnvelopeSizes, &PaperSizeList::FillBorderlessSizes}) {
      (sizes.*fill)();
      borderless.clear();
      for (int row = 0; row < list.GetItemCount(); ++row) {
        offered.insert(static_cast<LONG>(list.GetItemData(row)));
        borderless.push_back(list.GetItemText(row, 0).GetString());
      }
    }
    list.DestroyWindow();
  });
  EXPECT_EQ(offered, known);
  EXPECT_THAT(seen.rows(IDC_BORDERLESS_SIZE), testing::UnorderedElementsAreArray(borderless));
}

TEST_F(Layouts, ExplainThemselves) {
  for (auto [page, name] : {std::pair(PageLayout::kBooklet, "booklet"), {PageLayout::kMirror, "mirror"}}) {
    DeskWindow seen = show(page);
    EXPECT_EQ(seen.flaws(), "");
    keepPicture(seen, std::string("preferences-") + name);
  }
}

}  // namespace
}  // namespace kiv
