/*
 * Leads the user through the install helper's screens, which a separately loaded library draws,
 * and acts on the choices. The constructor loads the library, initializes it and looks up its
 * DisplayDialog; if a step fails, the pointer stays null and the screens are passed over. The
 * choices are recorded as settings, open the firewall and start the configuration utility. Dialogs
 * that need data while they are open ask through CBp2p and CBpin, which find the command line's
 * options in a static.
 */
#include "tools/VR__ihlp/InstallGui.h"

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/threads/Application.h"
#include "tools/VR__ihlp/FirewallExceptions.h"
#include "tools/VR__ihlp/InstalledPath.h"
#include "tools/VR__ihlp/PeerScreen.h"
#include "tools/VR__ihlp/PinScreen.h"
#include "tools/common/InstallToPort.h"

namespace kiv {
namespace {

using namespace dialog;

/// A name that the line does not give is empty.
struct Options {
  bool isInstall = false;
  std::string file, port;
} options;

// The host reads them too.
constexpr char kProgramExceptions[] = "ProgramFirewallExceptionsEnabled";
constexpr char kPeerExceptions[] = "PeerToPeerFirewallExceptionsEnabled";

// Writes the same value to every setting named, so that related ones cannot differ.
void record(std::initializer_list<const char*> settings, bool isAllowed) {
  for (const char* setting : settings)
    LocalizedSettings().setLong("Settings\\", setting, isAllowed, kProductKey);
}

/// The frame of a callback, which returns into the window loop of a foreign library: works with the dialog's item.
template <class Item, class Work>
int answer(void* item, Answer onFailure, Work work) {
  // The answer for failure stands unless the work runs to its end: it is given when either pointer
  // is null and when the work raises, since no exception may pass through the library's window
  // loop.
  int given = onFailure;
  if (Item* found = item ? *static_cast<Item**>(item) : nullptr) guard([&] { given = work(found); });
  return given;
}

int defaultScreenCallback(int, void*, int) {
  return kNo;
}

int CBp2p(int question, void* item, int) {
  if (question != kCheckShare) return kNo;
  return answer<char>(item, kNoSuchPrinter,
                      [](auto* name) { return chooseSharedPrinter(name, options.file); });
}

int CBpin(int question, void* item, int) {
  if (question == kFillPin)
    return answer<PinScreenRecord>(item, kNo, [](auto* record) { return fillPinRecord(*record); });
  // Questions other than these two need no work and are accepted.
  if (question != kApplyPin) return kAccepted;
  return answer<PinScreenRecord>(item, kNotApplied,
                                 [](auto* record) { return applyPinRecord(*record, options.port); });
}

}  // namespace

InstallGui::InstallGui(const CommandLine& commandLine) {
  TraceScope trace(category::kInstallHelper, [&] {
    return StringBuilder("InstallGui::InstallGui()") << " option=" << commandLine.getText();
  });
  options = {commandLine.has("/install"), commandLine.getArgument("/n "), commandLine.getArgument("/port")};
  // Without a ready library the pointer remains null, which each screen checks before it shows a
  // dialog.
  if (!load() || !initialize()) return;
  guard([this] { displayDialog_ = library_.getFunction<DisplayDialog>("DisplayDialog"); });
  if (!displayDialog_ && commandLine.has("/name"))
    log(category::kInstallHelper, kLogDetail,
        "InstallGui::InstallGui() could not get procedure address for display dialog");
}

InstallGui::~InstallGui() {
  // Depends on loading alone, so Terminate is also called after an Initialize that has failed.
  if (isLoaded_) guard([this] { library_.getFunction<void()>("Terminate")(); });
}

bool InstallGui::load() {
  std::string name = Localize::getInstance().getLocalId() + "ins.dll";
  int code = guard([&] { library_.init(name); });
  if (code != ERROR_SUCCESS)
    log(category::kInstallHelper, kLogError,
        [&] { return StringBuilder("InstallGui::load()") << " dllName= " << name << " error=" << code; });
  return isLoaded_ = code == ERROR_SUCCESS;
}

bool InstallGui::initialize() {
  bool isReady = false;
  // If the function is missing, guard() ends the attempt and the library counts as not ready.
  guard([&] { isReady = library_.getFunction<int()>("Initialize")() != 0; });
  return isReady;
}

int InstallGui::show(const char* screen, const char* name, Kind kind, Callback* callback) {
  int choice = displayDialog_(kind, callback);
  log(category::kInstallHelper, kLogDetail, [&] {
    return StringBuilder("InstallGui::")
           << screen << "() " << name << " result=0x" << StringBuilder(static_cast<DWORD>(choice), 16).str();
  });
  return choice;
}

void InstallGui::startInstallScreens() {
  // A port chosen in an earlier run must not pass for a choice of this one.
  guard([] { forgetInstallToPort(); });
  // Another round follows only when the user goes back from the peer screen; every other way out
  // of networkScreen() answers false.
  while (displayDialog_ && networkScreen()) {
  }
}

bool InstallGui::networkScreen() {
  TraceScope trace(category::kInstallHelper, "InstallGui::networkScreen()");
  int choice = show("networkScreen", "INS_NET_SETUP", kNetSetup, defaultScreenCallback);
  switch (choice) {
    case kNetworkAllowed:
    case kNetworkDeclined:
      // A refusal is recorded as well, so that an older permission does not stay in force.
      record({kProgramExceptions}, choice == kNetworkAllowed);
      if (choice == kNetworkAllowed) AllowProgramThruFirewall();
      // Allowed or declined, the user has chosen the network, so the utility starts in both cases.
      // The plain choice enters below and leaves the settings as they are.
      [[fallthrough]];
    case kNetwork:
      runConfigurationUtility();
      return false;
    case kPeerAllowed:
    case kPeerDeclined:
      // Peer clients need both exceptions, hence two settings here and one above.
      record({kProgramExceptions, kPeerExceptions}, choice == kPeerAllowed);
      if (choice == kPeerAllowed) AllowComThruFirewall();
      [[fallthrough]];
    case kPeer:
      return peerToPeerScreen();
    default:
      return false;
  }
}

bool InstallGui::peerToPeerScreen() {
  return show("peerToPeerScreen", "INS_PEER_SETUP", kPeerSetup, CBp2p) == kBack;
}

void InstallGui::runConfigurationUtility() {
  TraceScope trace(category::kInstallHelper, "InstallGui::runConfigurationUtility()");
  std::string line = getInstalledPath("cfg");
  if (options.isInstall) line += " /install";
  if (!options.file.empty()) line += " /n " + options.file;
  // Waits, so the helper does not go on before the user has finished with the utility.
  Application(line).startAndWait();
}

void InstallGui::printerSharingScreen() {
  TraceScope trace(category::kInstallHelper, "InstallGui::printerSharingScreen()");
  if (!displayDialog_) return;
  // Both are off before the first question, so leaving at either screen means no.
  record({kPeerExceptions, kProgramExceptions}, false);
  // Starts as kBack to enter the loop; the same value from the second screen leads to the first
  // one again.
  int choice = kBack;
  while (choice == kBack) {
    if (show("printerSharingScreen", "INS_PRINTER_SHARING", kPrinterSharing, defaultScreenCallback) != kShare)
      return;
    choice = show("printerSharingScreen", "INS_PEER_SUPPORT", kPeerSupport, defaultScreenCallback);
  }
  // Whatever else was chosen, the refusal recorded at the start stands.
  if (choice != kPeerAllowed) return;
  record({kPeerExceptions, kProgramExceptions}, true);
  AllowComThruFirewall();
  AllowProgramThruFirewall();
}

void InstallGui::pinNumberScreen() {
  TraceScope trace(category::kInstallHelper, "InstallGui::pinNumberScreen()");
  if (displayDialog_) show("pinNumberScreen", "INS_PIN_ENTRY", kPinEntry, CBpin);
}

}  // namespace kiv
