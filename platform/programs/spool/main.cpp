// spool COMMAND...     prints and looks after the queue from a shell; spool --help lists the commands
//
// The exit code is 0 only when the command has done what it says; for a document that is waited for, when the printer
// has taken it whole.

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <functional>
#include <iterator>
#include <stdexcept>
#include <string>
#include <system_error>
#include <utility>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/base/Root.h"
#include "platform/include/winuser.h"
#include "platform/programs/spool/Interruption.h"
#include "platform/programs/spool/PicturePage.h"
#include "platform/programs/spool/TestPage.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Spooler.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

using Words = std::vector<std::string>;

std::string sentence(DWORD code) {
  char text[256];
  DWORD size = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code, 0, text, sizeof text, nullptr);
  std::string whole(text, size);
  return size ? whole.substr(0, whole.find_first_of(".\r\n")) : "error " + std::to_string(code);
}

void check(DWORD code) {
  if (code == RPC_S_SERVER_UNAVAILABLE) throw std::runtime_error("the spooler does not run: start spoolsv");
  if (code) throw std::runtime_error(sentence(code));
}
void check(BOOL worked) {
  if (!worked) check(GetLastError());
}

/// What people write and read is UTF-8, what the spooler knows is the computer's code page.
std::string local(const std::string& text) {
  return fromUtf8(text);
}
/// Anybody names documents, and none of their names may write on the terminal what it likes.
void say(std::string text) {
  constexpr std::string_view kControls = "\x7F\x81\x8D\x8F\x90\x9D";
  auto isControl = [&](char letter) {
    return static_cast<unsigned char>(letter) < ' ' || kControls.find(letter) != kControls.npos;
  };
  std::ranges::replace_if(text, isControl, '.');
  puts(toUtf8(text).c_str());
}

std::string cut(std::string text, size_t width) {
  text.resize(std::max(text.size(), width), ' ');
  return text + ' ';
}

std::string option(const Words& words, const char* name) {
  auto found = std::ranges::find(words, name);
  return found == words.end() || found + 1 == words.end() ? "" : local(found[1]);
}

/// For as long as the handle is needed.
struct Printer {
  explicit Printer(const std::string& name) { check(OpenPrinterW(toUtf16(name).data(), &handle, nullptr)); }
  ~Printer() { ClosePrinter(handle); }
  Printer(const Printer&) = delete;
  HANDLE handle;
};

/// What the spooler knows about it. Texts that it lacks are empty.
class PrinterRecord {
public:
  explicit PrinterRecord(const Printer& printer) {
    DWORD size = 0;
    while (!GetPrinterW(printer.handle, 2, bytes_.data(), static_cast<DWORD>(bytes_.size()), &size)) {
      if (GetLastError() != ERROR_INSUFFICIENT_BUFFER) check(GetLastError());
      bytes_.resize(size);
    }
  }
  const PRINTER_INFO_2W& get() const { return *reinterpret_cast<const PRINTER_INFO_2W*>(bytes_.data()); }

private:
  std::vector<BYTE> bytes_;
};

// ---- documents ----

std::string describe(const JobRecord& job) {
  constexpr const char* kStates[] = {"queued", "printing", "sent",     "printed",
                                     "error",  "deleting", "cancelled"};
  std::string text = kStates[std::min<size_t>(static_cast<size_t>(job.state), std::size(kStates) - 1)];
  if (job.isHeld) text += ", held";
  std::string reason = explain(job);
  return reason.empty() ? text : text + ": " + reason;
}

std::string progress(const JobRecord& job) {
  return std::to_string(job.sent) + " of " + std::to_string(job.size);
}

int listJobs(const Words&) {
  SpoolerCall call(SpoolerRequest::kJobs, std::string_view(), 0u);
  check(call.code());
  for (MessageReader jobs = call.answer(); !jobs.isAtEnd();) {
    JobRecord job = jobs.read<JobRecord>();
    say(cut(std::to_string(job.id()), 5) + cut(job.printer, 16) + cut(job.document, 24) +
        cut(progress(job), 24) + describe(job));
  }
  return 0;
}

/// False when it is too late for that.
bool cancel(DWORD id) {
  SpoolerCall wish(SpoolerRequest::kSetJob, std::string_view(), id, DWORD{JOB_CONTROL_CANCEL});
  if (wish.code()) return false;
  // Without paper the printer keeps what it has, until somebody brings some.
  SpoolerCall question(SpoolerRequest::kJobs, std::string_view(), id);
  MessageReader jobs = question.answer();
  const bool hasBegun = !question.code() && !jobs.isAtEnd() && jobs.read<JobRecord>().hasBegun;
  say(hasBegun ? "the document is cancelled; what the printer has of it may still come out"
               : "the document is cancelled");
  return true;
}

/// One line that changes on a terminal; elsewhere a line for each new state. Who interrupts it wants no more paper.
int follow(DWORD id) {
  bool isTerminal = isatty(STDOUT_FILENO);
  std::string before;
  JobRecord job;
  bool isOver = false;
  for (SpoolerCall call(SpoolerRequest::kFollow, id); !isOver && call.code() == ERROR_SUCCESS;
       call.receive()) {
    MessageReader answer = call.answer();
    job = answer.read<JobRecord>();
    std::string line = describe(job);
    if (isTerminal) printf("\r\33[K%s bytes, %s", progress(job).c_str(), toUtf8(line).c_str());
    if (!isTerminal && line != before) say(progress(job) + " bytes, " + line);
    fflush(stdout);
    before = line;
    isOver =
        job.state == JobState::kPrinted || job.state == JobState::kCancelled || job.state == JobState::kError;
    const bool isInterrupted = !isOver && waitForInput({Interruption::file(), call.file()}) == 0;
    if (isInterrupted && isTerminal) puts("");
    // One that is through meanwhile says so next.
    if (isInterrupted && cancel(id)) return 1;
  }
  if (isTerminal) puts("");
  // The printer has it all when it was sent, whatever becomes of the spooler.
  if (!isOver && job.state == JobState::kPrinting && job.sent == job.size)
    throw std::runtime_error(
        "the spooler has ended, and the printer has it all: look in the tray, and at the jobs when it runs "
        "again");
  if (!isOver && job.state != JobState::kSent)
    throw std::runtime_error("the spooler has ended; it prints the document when it runs again");
  if (job.state == JobState::kSent && std::exchange(job.trouble, kEndNotHeard) != kEndNotHeard)
    say(progress(job) + " bytes, " + describe(job));
  return job.state == JobState::kPrinted || job.state == JobState::kSent ? 0 : 1;
}

/// What a command that prints ends with. `queue` gives the document away, and answers its job.
int finish(const Words& words, const std::function<DWORD()>& queue) {
  const bool isAwaited = std::ranges::find(words, "--wait") != words.end();
  if (isAwaited) Interruption::expect();  // it may print from then on
  const DWORD job = queue();
  say("job " + std::to_string(job));
  fflush(stdout);
  return isAwaited ? follow(job) : 0;
}

std::string nameOf(const std::string& path) {
  return local(path.substr(path.rfind('/') + 1));
}

int print(const Words& words) {
  Descriptor file(open(words[1].c_str(), O_RDONLY | O_CLOEXEC));
  if (!file) throw std::system_error(errno, std::generic_category(), words[1]);
  std::string type = option(words, "--type");
  SpoolerCall call(SpoolerRequest::kPrint, std::string_view(local(words[0])),
                   std::string_view(nameOf(words[1])), std::string_view(type.empty() ? "RAW" : type));
  check(call.code());
  std::string piece(65536, '\0');
  for (ssize_t size; (size = read(file, piece.data(), piece.size())) != 0;) {
    if (size < 0) throw std::system_error(errno, std::generic_category(), words[1]);
    if (!call.send({piece.data(), static_cast<size_t>(size)})) break;
  }
  return finish(words, [&] {
    call.send({});
    check(call.receive());
    return call.answer().number();
  });
}

/// A page that is drawn here, as the user prints from all programs. Nothing of it is printed unless it is ended.
class DrawnPage {
public:
  explicit DrawnPage(const std::string& printer) : record_(Printer(printer)) {
    if (!*this->printer().pDriverName)
      throw std::runtime_error("the printer has no driver: it prints ready documents only");
    context_ = CreateDCW(nullptr, toUtf16(printer).c_str(), nullptr, nullptr);
    check(context_ != nullptr);
  }
  ~DrawnPage() {
    if (job_ > 0) AbortDoc(context_);
    DeleteDC(context_);
  }
  DrawnPage(const DrawnPage&) = delete;

  const PRINTER_INFO_2W& printer() const { return record_.get(); }
  HDC context() const { return context_; }

  /// By a quarter, before it begins.
  void turn() {
    const LPDEVMODEW settings = printer().pDevMode;
    settings->dmOrientation =
        settings->dmOrientation == DMORIENT_LANDSCAPE ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE;
    settings->dmFields |= DM_ORIENTATION;
    check(ResetDCW(context_, settings) != nullptr);
  }
  void begin(const std::u16string& title) {
    DOCINFOW document{};
    document.cbSize = sizeof document;
    document.lpszDocName = title.c_str();
    job_ = StartDocW(context_, &document);
    check(job_ > 0 && StartPage(context_) > 0);
  }
  /// Answers the job.
  DWORD end() {
    check(EndPage(context_) > 0 && EndDoc(context_) > 0);
    return static_cast<DWORD>(std::exchange(job_, 0));
  }

private:
  const PrinterRecord record_;
  HDC context_ = nullptr;
  int job_ = 0;
};

int printTestPage(const Words& words) {
  DrawnPage page(local(words[0]));
  page.begin(u"Test page");
  TestPage(page.context()).draw(page.printer());
  return finish(words, [&] { return page.end(); });
}

int printPicture(const Words& words) {
  std::ifstream file(words[1], std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(file), {});
  if (!file) throw std::system_error(errno, std::generic_category(), words[1]);
  const auto picture = PictureFile::open(std::as_bytes(std::span(bytes)));
  DrawnPage page(local(words[0]));
  if (PicturePage(page.context(), picture->size()).isLargerTurned()) page.turn();
  page.begin(toUtf16(nameOf(words[1])));
  PicturePage(page.context(), picture->size()).draw(*picture);
  return finish(words, [&] { return page.end(); });
}

template <DWORD command>
int control(const Words& words) {
  DWORD job = 0;
  const char* end = words[0].data() + words[0].size();
  if (std::from_chars(words[0].data(), end, job).ptr != end || job == 0)
    throw std::runtime_error("a job has a number; spool jobs lists them");
  SpoolerCall call(SpoolerRequest::kSetJob, std::string_view(), job, command);
  if (call.code() == ERROR_INVALID_PARAMETER) throw std::runtime_error("there is no such job, or it is done");
  if (call.code() == ERROR_NOT_SUPPORTED)
    throw std::runtime_error(
        command == JOB_CONTROL_PAUSE
            ? "it is too late for that: the printer has all of it, or the computer that shares the printer"
            : "the computer that shares the printer has it: here it can only be cancelled");
  if (call.code() == ERROR_FILE_NOT_FOUND) throw std::runtime_error("its document is not kept any more");
  check(call.code());
  return 0;
}

// ---- ports, monitors, printers ----

int listPorts(const Words&) {
  SpoolerCall call(SpoolerRequest::kPorts);
  check(call.code());
  for (MessageReader ports = call.answer(); !ports.isAtEnd();) {
    auto port = ports.read<PortRecord>();
    say(cut(port.name, 32) + cut(port.monitor, 24) + port.description);
  }
  return 0;
}

int listMonitors(const Words&) {
  SpoolerCall call(SpoolerRequest::kMonitors);
  check(call.code());
  for (MessageReader monitors = call.answer(); !monitors.isAtEnd();) {
    auto monitor = monitors.read<MonitorRecord>();
    say(cut(monitor.name, 32) + cut(monitor.library, 16) + (monitor.code ? sentence(monitor.code) : "works"));
  }
  return 0;
}

/// A monitor's own command, with a text as its input; answers the monitor's status.
DWORD runCommand(const std::string& object, const std::string& command, const std::string& text,
                 std::string& output) {
  PRINTER_DEFAULTSA defaults{nullptr, nullptr, isAdministrator() ? SERVER_ACCESS_ADMINISTER : 0};
  HANDLE printer;
  check(OpenPrinterA((',' + object).data(), &printer, &defaults));
  std::u16string input = toUtf16(text);
  auto inputSize = static_cast<DWORD>(text.empty() ? 0 : (input.size() + 1) * sizeof(WCHAR));
  DWORD needed = 0, status = 0;
  std::u16string answer;
  do {
    answer.resize(needed / sizeof(WCHAR) + 1);
    check(XcvDataW(printer, toUtf16(command).c_str(), reinterpret_cast<LPBYTE>(input.data()), inputSize,
                   reinterpret_cast<LPBYTE>(answer.data()), static_cast<DWORD>(answer.size() * sizeof(WCHAR)),
                   &needed, &status));
  } while (status == ERROR_INSUFFICIENT_BUFFER && needed > answer.size() * sizeof(WCHAR));
  ClosePrinter(printer);
  output = fromUtf16(answer.c_str());
  return status;
}

int addPort(const Words& words) {
  std::string output;
  check(runCommand("XcvMonitor " + local(words[0]), "AddPort", local(words[1]), output));
  return 0;
}

/// Opens a dialog of the port's monitor. A monitor wants a window to put it before; this one never shows.
template <BOOL(WINAPI* open)(LPSTR server, HWND window, LPSTR name)>
int askInWindow(const Words& words) {
  HWND window =
      CreateWindowExA(0, "STATIC", "spool", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  check(window != nullptr);
  check(open(nullptr, window, local(words[0]).data()));
  return 0;
}

int xcv(const Words& words) {
  std::string output;
  check(runCommand(local(words[0]), local(words[1]), words.size() > 2 ? local(words[2]) : "", output));
  if (!output.empty()) say(output);
  return 0;
}

int listPrinters(const Words&) {
  check(MachineKey(printPath("Printers")).code());
  for (const PrinterSettings& printer : allPrinters()) say(cut(printer.name, 32) + printer.port);
  return 0;
}

int addPrinter(const Words& words) {
  std::string name = local(words[0]), port = option(words, "--port"), share = option(words, "--share"),
              driver = option(words, "--driver");
  if (port.empty()) throw std::runtime_error("say which --port it is on; spool ports lists them");
  if (name.empty() || name.find_first_of("\\,") != name.npos)
    throw std::runtime_error("a printer's name has neither \\ nor a comma in it");
  if (share.find('\\') != share.npos) throw std::runtime_error("--share takes the bare name, without a \\");
  if (auto other = findSharedPrinter(share); other && foldCase(other.name) != foldCase(name))
    throw std::runtime_error(other.name + " is shared under that name already");

  std::u16string wideName = toUtf16(name), widePort = toUtf16(port), wideShare = toUtf16(share),
                 wideDriver = toUtf16(driver);
  auto setMonitor = [&] {
    check(
        MachineKey::create(printPath("Printers\\" + name)).set("Monitor", option(words, "--monitor")).code());
  };
  // One that is there keeps what cannot be said here.
  auto describe = [&](PRINTER_INFO_2W printer) {
    printer.pPrinterName = wideName.data();
    printer.pPortName = widePort.data();
    printer.pShareName = wideShare.data();
    if (!driver.empty()) printer.pDriverName = wideDriver.data();
    printer.Attributes = 0;
    printer.pDevMode = nullptr;
    return printer;
  };
  if (findPrinter(name)) {
    setMonitor();  // first: documents that wait go to the port as soon as the printer has it
    const Printer printer(name);
    const PrinterRecord before(printer);
    PRINTER_INFO_2W record = describe(before.get());
    check(SetPrinterW(printer.handle, 2, reinterpret_cast<LPBYTE>(&record), 0));
  } else {
    PRINTER_INFO_2W record = describe({});
    HANDLE printer = AddPrinterW(nullptr, 2, reinterpret_cast<LPBYTE>(&record));
    check(printer != nullptr);
    ClosePrinter(printer);
    setMonitor();
  }
  SpoolerCall again(SpoolerRequest::kLookAgain);  // when it does not run, it finds the printer later
  return 0;
}

// ---- what its driver says ----

int listCapabilities(const Words& words) {
  const std::u16string name = toUtf16(local(words[0]));
  auto ask = [&](WORD what, void* output = nullptr) {
    const int answer = DeviceCapabilitiesW(name.c_str(), nullptr, what, static_cast<LPWSTR>(output), nullptr);
    check(answer >= 0);
    return static_cast<size_t>(answer);
  };
  // Texts stand in places of one length.
  auto askForTexts = [&](WORD what, size_t place) {
    std::u16string all(ask(what) * place, u'\0');
    std::vector<std::string> texts(ask(what, all.data()));
    for (size_t i = 0; i < texts.size(); ++i) texts[i] = fromUtf16(all.substr(i * place, place).c_str());
    return texts;
  };
  std::vector<POINT> sizes(ask(DC_PAPERSIZE)), resolutions(ask(DC_ENUMRESOLUTIONS));
  ask(DC_PAPERSIZE, sizes.data());
  ask(DC_ENUMRESOLUTIONS, resolutions.data());
  const std::vector<std::string> papers = askForTexts(DC_PAPERNAMES, 64);
  for (size_t i = 0; i < std::min(papers.size(), sizes.size()); ++i) {
    char size[48];
    snprintf(size, sizeof size, "%.1f x %.1f mm", sizes[i].x / 10.0, sizes[i].y / 10.0);
    say("paper       " + cut(papers[i], 32) + size);
  }
  for (const std::string& tray : askForTexts(DC_BINNAMES, 24)) say("tray        " + tray);
  for (const POINT& dots : resolutions) say("resolution  " + std::to_string(dots.x) + " dpi");
  return 0;
}

/// What the printer is set to for this user, and what becomes of that in the driver's window.
int changePreferences(const Words& words) {
  std::u16string name = toUtf16(local(words[0]));
  const Printer printer(local(words[0]));
  const PrinterRecord record(printer);
  const LPDEVMODEW now = record.get().pDevMode;
  auto askDriver = [&](LPDEVMODEW output, DWORD mode) {
    const LONG answer = DocumentPropertiesW(nullptr, printer.handle, name.data(), output, now,
                                            now ? mode : mode & ~DM_MODIFY);
    if (answer < 0) throw std::runtime_error("the printer has no driver with preferences");
    return answer;
  };
  std::vector<BYTE> before(static_cast<size_t>(askDriver(nullptr, 0))), after = before;
  askDriver(reinterpret_cast<LPDEVMODEW>(before.data()), DM_COPY | DM_MODIFY);
  after = before;
  // Some drivers answer OK also when their own window was cancelled.
  const bool isChanged =
      askDriver(reinterpret_cast<LPDEVMODEW>(after.data()), DM_PROMPT | DM_COPY | DM_MODIFY) == IDOK &&
      after != before;
  if (isChanged) {
    PRINTER_INFO_9W own{reinterpret_cast<LPDEVMODEW>(after.data())};
    check(SetPrinterW(printer.handle, 9, reinterpret_cast<LPBYTE>(&own), 0));
  }
  say(isChanged ? "saved" : "unchanged");
  return 0;
}

int showProperties(const Words& words) {
  if (!PrinterProperties(nullptr, Printer(local(words[0])).handle))
    throw std::runtime_error("the printer has no driver with properties");
  return 0;
}

int deletePrinter(const Words& words) {
  check(DeletePrinter(Printer(local(words[0])).handle));
  return 0;
}

int addDriver(const Words& words) {
  std::u16string name = toUtf16(local(words[0])), drawing = toUtf16(local(words[1])),
                 forPrograms = toUtf16(local(words[2]));
  DRIVER_INFO_2W record{3, name.data(), nullptr, drawing.data(), nullptr, forPrograms.data()};
  check(AddPrinterDriverW(nullptr, 2, reinterpret_cast<LPBYTE>(&record)));
  return 0;
}

/// What the computer's power says to all windows. A monitor may switch its printers off then.
int tellPower(const Words& words) {
  constexpr std::pair<const char*, WPARAM> kEvents[] = {
      {"suspend", PBT_APMSUSPEND}, {"standby", PBT_APMSTANDBY}, {"low", PBT_APMBATTERYLOW}};
  auto event = std::ranges::find_if(kEvents, [&](auto& known) { return words[0] == known.first; });
  if (event == std::end(kEvents)) throw std::runtime_error("the power events are suspend, standby and low");
  SendMessageA(HWND_BROADCAST, WM_POWERBROADCAST, event->second, 0);
  return 0;
}

// ---- the commands ----

struct Command {
  const char* words;
  const char* arguments;
  size_t least;  // arguments that it needs
  int (*run)(const Words& arguments);
  const char* help;
};

constexpr Command kCommands[] = {
    {"print", "PRINTER FILE [--type DATATYPE] [--wait]", 2, print,
     "prints a file, ready for the printer or of another type; with --wait, returns when it is printed"},
    {"picture", "PRINTER FILE [--wait]", 2, printPicture,
     "draws a JPEG or PNG picture, as large as the page allows"},
    {"testpage", "PRINTER [--wait]", 1, printTestPage,
     "prints a page that shows what the printer and its driver do"},
    {"jobs", "", 0, listJobs, "documents, and how far they are"},
    {"hold", "JOB", 1, control<JOB_CONTROL_PAUSE>, "lets a document wait"},
    {"release", "JOB", 1, control<JOB_CONTROL_RESUME>, "lets it go on"},
    {"cancel", "JOB", 1, control<JOB_CONTROL_CANCEL>, "it shall not be printed"},
    {"restart", "JOB", 1, control<JOB_CONTROL_RESTART>, "prints it from its beginning again"},
    {"ports", "", 0, listPorts, "where printers can be"},
    {"port add", "MONITOR PORT", 2, addPort, "a new port: a file or \\\\PC\\SHARE for \"Local Port\""},
    {"port new", "MONITOR", 1, askInWindow<AddPortA>, "asks for a new port in the monitor's own dialog"},
    {"port configure", "PORT", 1, askInWindow<ConfigurePortA>,
     "shows a port's settings in its monitor's dialog"},
    {"port delete", "PORT", 1, askInWindow<DeletePortA>, "has its monitor delete a port"},
    {"printers", "", 0, listPrinters, "the printers, and their ports"},
    {"printer add", "PRINTER --port PORT [--monitor MONITOR] [--share SHARE] [--driver DRIVER]", 1,
     addPrinter, "a new printer, or another port for it"},
    {"printer delete", "PRINTER", 1, deletePrinter, "takes a printer away"},
    {"preferences", "PRINTER", 1, changePreferences,
     "how this user's documents come out, in the driver's window"},
    {"properties", "PRINTER", 1, showProperties, "what the printer has, in the driver's window"},
    {"capabilities", "PRINTER", 1, listCapabilities, "its papers, trays and resolutions"},
    {"driver add", "DRIVER LIBRARY LIBRARY", 3, addDriver,
     "a printer driver: the library that draws, and the one that programs see"},
    {"monitors", "", 0, listMonitors, "the print monitors, and whether they work"},
    {"xcv", "OBJECT COMMAND [TEXT]", 2, xcv,
     "a monitor's own command: xcv \"XcvMonitor Local Port\" DeletePort NAME"},
    {"power", "suspend|standby|low", 1, tellPower,
     "tells programs and monitors that the computer is about to sleep"},
};

/// Looks at what stands behind the arguments that the command needs. To pass over a word there would be to do something
/// else than was asked.
void checkOptions(const Command& command, const Words& words) {
  const std::string known = command.arguments;
  auto knows = [&](const std::string& part) { return known.find(part) != known.npos; };
  if (knows("[TEXT]")) return;
  for (size_t at = command.least; at < words.size(); ++at) {
    const std::string& word = words[at];
    const bool isAlone = knows('[' + word + ']'), hasMore = word.starts_with("--") && knows(word + ' ');
    if (!isAlone && !(hasMore && ++at < words.size()))
      throw std::runtime_error("what does " + local(word) + " mean here? See spool --help");
  }
}

int run(const Command& command, const Words& words) try {
  checkOptions(command, words);
  return command.run(words);
} catch (const std::exception& error) {
  fprintf(stderr, "spool: %s\n", toUtf8(error.what()).c_str());
  return 1;
}

int help(int code) {
  FILE* stream = code ? stderr : stdout;
  for (auto& command : kCommands)
    fprintf(stream, "spool %-52s %s\n", (std::string(command.words) + ' ' + command.arguments).c_str(),
            command.help);
  return code;
}

}  // namespace

int main(int count, char** given) {
  Words words(given + 1, given + count);
  if (!words.empty() && (words[0] == "--help" || words[0] == "-h")) return help(0);
  for (auto& command : kCommands) {
    std::string_view name = command.words;
    auto used = static_cast<size_t>(std::ranges::count(name, ' ')) + 1;
    std::string begin = words.empty() ? "" : words[0] + (used > 1 && words.size() > 1 ? ' ' + words[1] : "");
    if (begin != name || words.size() < used + command.least) continue;
    const int code = run(command, Words(words.begin() + static_cast<ptrdiff_t>(used), words.end()));
    Interruption::obey();
    return code;
  }
  return help(2);
}
