/*
 * Runs a search for print servers in a thread while a timer moves the progress bar. The first
 * paint posts kDiscover, which starts the thread; the thread posts kDiscovered when it is through,
 * and either that or Cancel leads to finish. There result_ is set and a short timer started, whose
 * tick ends the dialog. As result_ is 0 until then, it also tells whether the outcome is still
 * open.
 */
#include "ui/ports/WaitDlg.h"

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/ports/SharedClient.h"
#include "ui/ports/UtilRuZi.h"
#include "ui/ports/resource.h"

namespace kiv {
namespace {

constexpr UINT kDiscover = WM_USER + 456;
constexpr UINT kDiscovered = WM_USER + 461;

constexpr UINT_PTR kStep = 1, kEnd = 2;
constexpr UINT kStepTime = 500, kEndTime = 100;

template <class Text>
void note(Text text) {
  log(category::kPortMonitorUI, kLogDetail, text);
}

struct Kind {
  const char *name, *failure;
  const char* descriptor;
};
constexpr Kind kHosts{"hostname", " IpAddress/HostName Discovery FAILED. rc = ", property::kAddress};
constexpr Kind kSubnets{"subnet", " Subnet Discovery FAILED. rc = ", property::kSubnets};

/// Asks one question about all of them, each followed by ";".
void discover(KivClient& client, const Kind& kind, std::string targets, DWORD resolve) {
  if (targets.empty()) return;
  note([&] { return StringBuilder("WaitDlg::DiscoverDevicesThreadFunc: ") << kind.name << "s=" << targets; });
  targets.pop_back();
  std::string question;
  setWriteableStringProperty(question, kind.descriptor, targets);
  setWriteableStringProperty(question, property::kDiscoveryMethod, "9200UnicastDiscoverer");
  setWriteableLongProperty(question, property::kResolveAddresses, resolve);
  int code = client.discovery(kPrintServers, question.c_str());
  note([&] {
    return code ? StringBuilder(kind.failure) << code
                : StringBuilder("Discovery has completed successfully from ") << kind.name << "!";
  });
}

void discoverAll(const DiscoverDevices::Targets& targets) {
  auto client = SharedClient::acquire();
  std::string hosts, subnets;
  for (const auto& [address, mask] : targets) {
    if (mask.empty())
      hosts += address + ";";
    else
      subnets += address + ":" + mask + ";";
  }
  discover(*client, kHosts, hosts, 0);
  DWORD resolve = 0;
  LocalizedSettings().getLong(kPortSettings, "ResolveIpAddress", resolve, kSharedKey);
  discover(*client, kSubnets, subnets, resolve);
}

}  // namespace

IMPLEMENT_DYNAMIC(WaitDlg, CDialog)

BEGIN_MESSAGE_MAP(WaitDlg, CDialog)
  ON_WM_PAINT()
  ON_WM_TIMER()
  ON_MESSAGE(kDiscover, &WaitDlg::OnDiscoverPrinter)
  ON_MESSAGE(kDiscovered, &WaitDlg::OnDiscovered)
END_MESSAGE_MAP()

WaitDlg::~WaitDlg() {
  if (search_) search_->giveUp();
}

void WaitDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PROGRESS, bar_);
}

BOOL WaitDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  bar_.SetRange(0, 100);
  // With a step every 500 ms the bar is full after 50 steps, or 25 seconds, and then starts again.
  bar_.SetStep(2);
  return TRUE;
}

void WaitDlg::OnPaint() {
  // Waiting for the first paint lets the dialog appear before the search begins; later paints post
  // nothing.
  if (!std::exchange(isPainted_, true)) PostMessage(kDiscover);
  // The default procedure validates the window; without it WM_PAINT would come again and again.
  Default();
}

LRESULT WaitDlg::OnDiscoverPrinter(WPARAM, LPARAM) {
  TraceScope trace(category::kPortMonitorUI, "WaitDlg::OnDiscoverPrinter");
  // A second kDiscover must not replace the running thread, nor may one start a search after
  // Cancel.
  if (search_ || result_) return 0;
  // The thread may be given up: it has all that it needs for itself.
  search_ = std::make_unique<Thread>([targets = targets_, dialog = m_hWnd](ThreadRun& run) -> DWORD {
    int code = guard([&] { discoverAll(targets); });
    // Posted whatever the code is, but only while the thread is still owned: later the window's
    // handle may no longer be valid.
    run.whileOwned([&] { PostMessageA(dialog, kDiscovered, 0, 0); });
    return static_cast<DWORD>(code);
  });
  search_->start();
  SetTimer(kStep, kStepTime);
  return 0;
}

LRESULT WaitDlg::OnDiscovered(WPARAM, LPARAM) {
  // When Cancel came first, the result stays IDCANCEL even if the search ends in the last 100 ms.
  if (search_ && !result_) finish(IDOK);
  return 0;
}

void WaitDlg::OnCancel() {
  TraceScope trace(category::kPortMonitorUI, "WaitDlg::OnBnClickedCancel");
  if (!result_) finish(IDCANCEL);
}

/// For a moment people see that it is done.
void WaitDlg::finish(int result) {
  result_ = result;
  GetDlgItem(IDCANCEL)->EnableWindow(FALSE);
  bar_.SetPos(100);
  // Another step from 100 would set the bar back to its start.
  KillTimer(kStep);
  SetTimer(kEnd, kEndTime);
}

void WaitDlg::OnTimer(UINT_PTR id) {
  if (id == kStep) bar_.StepIt();
  if (id == kEnd) EndDialog(result_);
}

}  // namespace kiv
