#include "ui/status/centre/Topics.h"

#include <algorithm>

#include "ui/status/pages/MainWindow.h"
#include "ui/util/links/CGUIUrlLink.h"
#include "ui/util/services/Help.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

using Action = int (*)(CTSATabDlg& centre, int topic);

// ---- the main window ----------------------------------------------------------------------------------------

template <MainWindow::Page page>
int openAt(CTSATabDlg& centre, int) {
  return centre.open(std::make_unique<MainWindow>(centre, page));
}
template <MainWindow::Page page>
int turnTo(CTSATabDlg& centre, int) {
  centre.mainWindow()->ShowPage(page);
  return 1;
}

/// The features, with one of their lists open.
int openList(CTSATabDlg& centre, int topic) {
  return centre.open(std::make_unique<MainWindow>(centre, MainWindow::kFeatures, topic - 105));
}

// ---- other windows ------------------------------------------------------------------------------------------

template <class Window>
int openBeside(CTSATabDlg& centre, int) {
  return centre.open(std::make_unique<Window>(centre));
}
template <class Window>
int runAlone(CTSATabDlg& centre, int) {
  return centre.run(std::make_unique<Window>(centre));
}

// ---- what leaves no window ----------------------------------------------------------------------------------

template <int result>
int answer(CTSATabDlg&, int) {
  return result;
}

int showContents(CTSATabDlg&, int) {
  constexpr DWORD kContents = 219;
  WinHelpA(nullptr, getHelpFile(), HELP_CONTEXT, kContents);
  return 0;
}

int showCountedHelp(CTSATabDlg& centre, int) {
  constexpr DWORD kSupplies = 984;
  ZunoWinHelp(nullptr, getHelpFile(), HELP_CONTEXT, kSupplies, centre.serialNumber());
  return 0;
}

int showPrivacy(CTSATabDlg&, int) {
  CGUIUrlLink().FollowLink(shared().product.getText("IDO_PRIVACY_SUBURL"), TRUE);
  return 1;
}

// ---- the table ----------------------------------------------------------------------------------------------

const struct Row {
  std::initializer_list<int> topics;
  Action open;  // without a main window
  Action show;  // with one
} kTopics[] = {
    {{100, 302}, openAt<MainWindow::kHome>, turnTo<MainWindow::kHome>},
    {{101}, openAt<MainWindow::kFeatures>, turnTo<MainWindow::kFeatures>},
    {{106, 107, 108}, openList, turnTo<MainWindow::kHome>},
    {{102, 224, 225, 301}, openAt<MainWindow::kTroubleshooting>, turnTo<MainWindow::kTroubleshooting>},
    {{103}, openAt<MainWindow::kInk>, turnTo<MainWindow::kInk>},
    {{104}, openAt<MainWindow::kContact>, turnTo<MainWindow::kContact>},
    {{105, 223}, openAt<MainWindow::kAdvanced>, turnTo<MainWindow::kAdvanced>},

    {{201, 202, 219}, showContents, showContents},
    {{204, 207, 210}, showContents, turnTo<MainWindow::kInk>},
    {{218}, showCountedHelp, showCountedHelp},
    {{214}, answer<1>, answer<1>},
    {{222}, answer<0>, answer<1>},
    {{500}, answer<1>, turnTo<MainWindow::kHome>},
    {{800}, showPrivacy, showPrivacy},
};

const Row& find(int topic) {
  for (const Row& row : kTopics)
    if (std::ranges::find(row.topics, topic) != row.topics.end()) return row;
  return kTopics[0];
}

}  // namespace

int openTopic(CTSATabDlg& centre, int topic) {
  return find(topic).open(centre, topic);
}

void showTopic(CTSATabDlg& centre, int topic) {
  find(topic).show(centre, topic);
}

}  // namespace kiv
