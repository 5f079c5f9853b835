/*
 * Opens a dialog with a web link on a played desk and checks where the link takes the mouse, what
 * it paints and what following it opens. A test sets prepare and follow before open(), which
 * starts the modal dialog and notes the link's corner. After that the mouse is moved in
 * coordinates counted from this corner, and the dialog's state is read with ask(). The last two
 * tests do without the dialog and use their links directly.
 */
#include <afxdlgs.h>

#include "platform/computer/Desk.h"
#include "tests/kit/Pixels.h"
#include "tests/kit/PlayedPictures.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/controls/handCursor.h"
#include "ui/util/links/CGUIUrlLink.h"
#include "ui/util/links/CLink.h"
#include "ui/util/links/CMemDC.h"
#include "ui/util/links/PlayedWeb.h"

namespace kiv {
namespace {

constexpr UINT kPage = 1, kLink = 7, kPicture = 901, kCall = WM_APP;
constexpr COLORREF kGreen = 0x00FF00, kBlue = 0xFF0000, kWhite = 0xFFFFFF;

class Page : public CDialog {
public:
  Page() : CDialog(kPage) {}

  /// On its own thread.
  template <class Body>
  auto ask(Body body) {
    // The answer starts as a default value, so the body has to return something. SendMessage comes
    // back only after OnCall has run the body, which keeps the references to these locals valid.
    decltype(body()) answer{};
    std::function<void()> call = [&] { answer = body(); };
    SendMessage(kCall, 0, reinterpret_cast<LPARAM>(&call));
    return answer;
  }

  std::unique_ptr<CGUIUrlLink> link = std::make_unique<CGUIUrlLink>();
  // OnInitDialog calls prepare unchecked, so it must be set before the dialog opens; the fixture's
  // constructor does that.
  std::function<void()> prepare, follow = [] {};
  // Atomic because the dialog's thread counts while the test's thread reads.
  std::atomic<int> clicks = 0;

private:
  BOOL OnInitDialog() override {
    link->SubclassDlgItem(kLink, this);
    link->MoveWindow(CRect(CPoint(30, 40), CSize(200, 20)));
    // Sixteen rows of eight red and eight green pixels. The object lives only as long as this
    // function runs, so prepare() has to load the picture here.
    const PlayedPictures pictures({{kPicture, PlayedPictures::Rows(16, "rrrrrrrrgggggggg")}});
    prepare();
    link->SetTextStart(40, 0);
    return CDialog::OnInitDialog();
  }
  BOOL OnEraseBkgnd(CDC* screen) {
    CMemDC context(screen);
    context->FillSolidRect(CRect(0, 0, 1000, 1000), kWhite);
    // A click may have destroyed the link while its page goes on painting.
    if (link) link->DrawButton(context);
    return FALSE;
  }
  void OnClick() {
    ++clicks;
    follow();
  }
  LRESULT OnCall(WPARAM, LPARAM body) {
    (*reinterpret_cast<std::function<void()>*>(body))();
    return 0;
  }
  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(Page, CDialog)
  ON_WM_ERASEBKGND()
  ON_BN_CLICKED(kLink, &Page::OnClick)
  ON_MESSAGE(kCall, &Page::OnCall)
END_MESSAGE_MAP()

class Link : public PlayedWeb {
protected:
  Link() {
    page_.emplace();
    page_->prepare = [this] { page_->link->Initialize(kPicture, kPicture, kPicture, kGreen, 0); };
  }
  // Closing the window ends DoModal, and the wait keeps page_ alive until the dialog has returned.
  // It needs the future that open() stores.
  ~Link() override {
    if (window_) window_->close();
    result_.wait();
  }

  void open() {
    result_ = desk_.run([&] { return page_->DoModal(); });
    window_ = desk_.window("Page");
    // The offsets 30 and 40 are those at which OnInitDialog places the link.
    corner_ = {window_->inside().x + 30, window_->inside().y + 40};
  }
  // Counted from the link's corner.
  platform::DeskWindow& hover(int x, int y) { return window_->hoverAt(corner_.x + x, corner_.y + y); }
  platform::DeskWindow& press(int x, int y) { return window_->press(corner_.x + x, corner_.y + y); }
  platform::DeskWindow& release(int x, int y) { return window_->release(corner_.x + x, corner_.y + y); }
  std::string colour(int x, int y) { return window_->colour(corner_.x + x, corner_.y + y); }

  /// Coming from beside it.
  bool isOver(int x, int y) {
    hover(-10, -10).hoverAt(corner_.x + x, corner_.y + y);
    // Cursor and capture are asked for on the dialog's thread, because GetCapture knows only the
    // windows of the thread that calls it.
    const bool hasHand = page_->ask([] { return handCursor() && GetCursor() == handCursor(); });
    const bool hasMouse = page_->ask([&] { return GetCapture() == page_->link->m_hWnd; });
    EXPECT_EQ(hasHand, hasMouse) << x << ", " << y;
    return hasHand;
  }
  int captionWidth() {
    return page_->ask(
        [&] { return static_cast<int>(CClientDC(page_->link.get()).GetTextExtent("Support").cx); });
  }

  const OutsideLibrary loaded_ = sellFromShop().load();
  platform::Desk desk_;
  std::optional<Page> page_;
  std::optional<platform::DeskWindow> window_;
  std::future<INT_PTR> result_;
  CPoint corner_;
};

TEST_F(Link, IsItsPictureAndItsCaption) {
  open();
  const int width = captionWidth();
  // The opaque half of the picture covers x from 0 to 7, and the caption begins at 40. If it is 50
  // wide, 89 is its last hit and 90 the first miss; 8 and 39 lie in the gap between picture and
  // caption.
  for (const CPoint point : {CPoint(7, 5), CPoint(40, 10), CPoint(39 + width, 10)})
    EXPECT_TRUE(isOver(point.x, point.y)) << point.x;
  for (const CPoint point : {CPoint(8, 5), CPoint(39, 10), CPoint(40 + width, 10)})
    EXPECT_FALSE(isOver(point.x, point.y)) << point.x;
  EXPECT_EQ(colour(0, 0), "FF0000");
  EXPECT_EQ(colour(8, 0), "FFFFFF");
  EXPECT_GT(page_->ask([&] { return Pixels(*page_).count(kBlue); }), 20);
}

TEST_F(Link, IsClickedWhereTheMouseGoesDownAndUp) {
  open();
  press(41, 10);
  release(41, 10);
  EXPECT_EQ(page_->clicks, 1);
  // Neither a press on the caption that ends outside the link nor one that begins in the gap at 39
  // may count as a click.
  press(41, 10);
  release(100, 80);
  EXPECT_EQ(page_->clicks, 1);
  press(39, 10);
  release(41, 10);
  EXPECT_EQ(page_->clicks, 1);
}

TEST_F(Link, IsDrawnOnCleanGround) {
  page_->prepare = [this] { page_->link->Initialize(kPicture, kGreen); };
  open();
  auto countBlue = [&] { return page_->ask([&] { return Pixels(*page_).count(kBlue); }); };
  const int blue = countBlue();
  EXPECT_GT(blue, 20);
  // Painting the caption over itself can thicken smoothed edges, which would change the number of
  // pure blue pixels.
  for (int i = 0; i < 20; ++i) hover(130 + i, 10);
  EXPECT_EQ(countBlue(), blue);
}

TEST_F(Link, MayGoWhenItIsClicked) {
  // The link is destroyed while its own click is being reported, so nothing that runs afterwards
  // may touch it.
  page_->follow = [this] { page_->link.reset(); };
  open();
  press(41, 10);
  release(41, 10);
  EXPECT_EQ(page_->clicks, 1);
  EXPECT_FALSE(window_->has(kLink));
}

TEST_F(Link, OrdersInkInTheBrowser) {
  page_->follow = [this] { page_->link->FollowLink("supplies", &ink_, "AB12", TRUE); };
  open();
  keepPicture(*window_, "link");
  press(41, 10);
  release(41, 10);
  EXPECT_EQ(opened(), kOrder);
}

TEST_F(PlayedWeb, HasLinksThatPaintThemselves) {
  const auto options = options_.load();
  CWnd parent;
  parent.CreateEx(0, nullptr, "Parent", WS_POPUP | WS_VISIBLE, CRect(0, 0, 200, 20), nullptr, 0);
  CUrlLink link;
  link.Create("Home", WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 20), &parent, kLink);
  const PlayedPictures pictures({{kPicture, PlayedPictures::Rows(16, "rrrrrrrrgggggggg")}});
  link.Initialize(kPicture, kPicture, kPicture, kGreen, 0);
  // No message loop runs here, so UpdateWindow has to bring about the painting before the pixels
  // are counted.
  parent.UpdateWindow();
  link.UpdateWindow();
  // Eight red columns in 16 rows make 128 pixels; the green half is transparent.
  EXPECT_EQ(Pixels(parent).count(RGB(255, 0, 0)), 8 * 16);
  EXPECT_GT(Pixels(parent).count(kBlue), 20);
  EXPECT_TRUE(link.HitTest(CPoint(7, 5)));

  link.FollowLink(0);
  EXPECT_EQ(opened(), "-nohome|http://www.vorn.example/");
}

TEST_F(PlayedWeb, HasHelpBesideIt) {
  const auto options = options_.load();
  AFX_MANAGE_STATE(AfxGetStaticModuleState());
  CWinApp application;
  application.m_pszHelpFilePath = "C:\\my help.hlp";
  // The expected 65541 is topic 5 plus 0x10000. The loop waits until the file holds the whole
  // line.
  CGUIHelpLink().FollowLink(5);
  while (computer_.read("C:\\help.txt") != "1 65541 C:\\my help.hlp\r\n") Sleep(10);
}

}  // namespace
}  // namespace kiv
