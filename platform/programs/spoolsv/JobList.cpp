#include "platform/programs/spoolsv/JobList.h"

#include <fcntl.h>
#include <sys/eventfd.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <stdexcept>
#include <system_error>

#include "platform/base/LastError.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

using std::chrono::nanoseconds;
using Lock = std::unique_lock<std::mutex>;

constexpr size_t kListed = 100;  // finished jobs
// Finished ones whose sender has not heard so yet. Each port of another computer waits for one; the rest are of
// computers that never came back.
constexpr size_t kAwaited = 1000;
constexpr mode_t kOwnersOnly = 0600;
constexpr DWORD kPatience = 4000;  // milliseconds without a byte, until people are told
constexpr DWORD kLongestPatience = 30'000;
constexpr int kMostLosses = 3;
// Milliseconds behind a document's last byte. By then most printers have ended it, or were given up. One that has not
// lacks paper or prints many pages of text, and may finish it by itself.
constexpr DWORD kLongestEnd = 110'000;

bool isSame(std::string_view one, std::string_view other) {
  return foldCase(one) == foldCase(other);
}

}  // namespace

JobList::JobList(std::string folder) : folder_(std::move(folder)) {
  if (mkdir(folder_.c_str(), 0700) != 0 && errno != EEXIST)
    throw std::system_error(errno, std::generic_category(), folder_);
  // Those that start in the same instant do not find each other by a call. A disk that knows no locks stops nobody.
  lock_ = Descriptor(::open(folder_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (flock(lock_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
    throw std::runtime_error("it runs already");
  std::vector<std::filesystem::path> files;
  for (auto& file : std::filesystem::directory_iterator(folder_)) files.push_back(file.path());
  for (auto& file : files) {
    if (file.extension() != ".job") continue;
    Entry entry{.job = {}, .record = RecordFile(file)};
    MessageReader message(entry.record.last());
    entry.job = message.read<OldJobRecord>();
    if (!message.isAtEnd())
      for (auto* text : {&entry.ticket, &entry.receipt.port, &entry.receipt.ticket}) *text = message.text();
    if (!message.isAtEnd()) entry.job.datatype = message.text();
    if (!message.isAtEnd()) entry.job.account = message.number();
    const JobRecord& job = entry.job;
    if (!message.isWhole() || path(job.number, "job") != file) continue;
    last_ = std::max(last_, job.number);
    // The power went before the disk had all of it, and so before anybody was told that it is queued.
    std::error_code missing;
    if (job.state == JobState::kQueued &&
        std::filesystem::file_size(path(job.number, "data"), missing) != job.size)
      continue;
    entry.isOld = job.state == JobState::kSent;
    if (job.state == JobState::kDeleting) entry.wish = Wish::kCancel;
    if (job.state == JobState::kError) entry.failure = job.trouble;
    removeUnwanted(entry);  // the last spooler may not have come to that
    add(std::move(entry));
  }
  // Documents without a record were never taken whole, nor were those whose first record is not.
  for (auto& file : files)
    if (!jobs_.contains(std::strtoull(file.stem().c_str(), nullptr, 10))) std::filesystem::remove(file);
}

std::string JobList::path(uint64_t number, const char* kind) const {
  std::string digits = std::to_string(number);
  return folder_ + '/' + std::string(10 - std::min<size_t>(digits.size(), 10), '0') + digits + '.' + kind;
}

// ---- documents that come ----

std::unique_ptr<JobList::Draft> JobList::begin(JobRecord job, std::string ticket) {
  GetLocalTime(&job.submitted);
  {
    Lock lock(mutex_);
    // Ids come back after 65535 jobs, but not while one of that id is listed.
    do job.number = ++last_;
    while (ids_.contains(job.id()));
  }
  Descriptor data(
      ::open(path(job.number, "data").c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, kOwnersOnly));
  if (!data) return fail<std::unique_ptr<Draft>>(codeOfErrno(errno));
  return std::unique_ptr<Draft>(new Draft(*this, std::move(job), std::move(ticket), std::move(data)));
}

JobList::Draft::~Draft() {
  if (isQueued_) return;
  for (const char* kind : {"job", "data"}) unlink(list_.path(job_.number, kind).c_str());
}

DWORD JobList::Draft::write(std::string_view bytes) {
  while (!bytes.empty()) {
    ssize_t count = ::write(data_, bytes.data(), bytes.size());
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return codeOfErrno(errno);
    bytes.remove_prefix(static_cast<size_t>(count));
    job_.size += static_cast<uint64_t>(count);
  }
  return ERROR_SUCCESS;
}

DWORD JobList::Draft::queue(DWORD& id) {
  Lock lock(list_.mutex_);
  Entry entry{.job = job_, .ticket = ticket_, .record = RecordFile(list_.path(job_.number, "job"))};
  if (!list_.save(entry)) return codeOfErrno(errno);
  isQueued_ = true;
  id = job_.id();
  list_.changed(list_.add(std::move(entry)));
  return ERROR_SUCCESS;
}

void JobList::Draft::secure() {
  // Piece by piece: a quick printer may spare the disk the rest.
  constexpr uint64_t kPiece = 8 << 20;
  for (uint64_t at = 0; at + kPiece < job_.size; at += kPiece) {
    sync_file_range(data_, static_cast<off_t>(at), kPiece,
                    SYNC_FILE_RANGE_WRITE | SYNC_FILE_RANGE_WAIT_AFTER);
    if (list_.isThrough(job_.number)) return;
  }
  if (fdatasync(data_) != 0) perror(("spoolsv: " + list_.path(job_.number, "data")).c_str());
  list_.secureRecord(job_.number);
}

bool JobList::isThrough(uint64_t number) {
  Lock lock(mutex_);
  auto entry = jobs_.find(number);
  return entry == jobs_.end() || isDone(entry->second);
}

void JobList::secureRecord(uint64_t number) const {
  for (const std::string& name : {path(number, "job"), folder_})
    if (Descriptor file(::open(name.c_str(), O_RDONLY | O_CLOEXEC)); file && fsync(file) != 0)
      perror(("spoolsv: " + name).c_str());
}

// ---- questions and commands ----

std::vector<JobRecord> JobList::find(std::string_view printer, DWORD id) {
  Lock lock(mutex_);
  std::vector<JobRecord> found;
  if (id != 0) {
    if (Entry* entry = at(id, printer)) found.push_back(seen(*entry));
    return found;
  }
  for (auto& [number, entry] : jobs_)
    if (printer.empty() || isSame(entry.job.printer, printer)) found.push_back(seen(entry));
  return found;
}

std::set<std::string> JobList::findPausedPrinters() {
  Lock lock(mutex_);
  std::set<std::string> printers;
  for (auto& [number, entry] : jobs_)
    if (entry.job.state == JobState::kPrinting && entry.job.isHeld) printers.insert(entry.job.printer);
  return printers;
}

JobRecord JobList::seen(const Entry& entry) {
  JobRecord job = entry.job;
  job.hasBegun = job.hasBegun || job.sent > 0 || entry.receipt;
  const bool isOnItsWay = job.state == JobState::kPrinting && !job.isHeld && !entry.keepsPrinterWaiting;
  const bool isRecalled = job.state == JobState::kDeleting && entry.isAtWork && !entry.receipt;
  bool isStill = (isOnItsWay || isRecalled) &&
                 GetTickCount() - entry.moved >= std::clamp(3 * entry.rest, kPatience, kLongestPatience);
  if (isStill && !job.trouble) job.trouble = kStandsStill;
  if (job.state == JobState::kSent && entry.isOld) job.trouble = kEndNotHeard;
  if (!isStill && job.trouble == ERROR_INSUFFICIENT_BUFFER) job.trouble = 0;  // printers pause
  return job;
}

// A slow printer works on what is on its way for a while, and only then the next step goes there.
void JobList::noteMove(Entry& entry) {
  const DWORD now = GetTickCount();
  entry.rest = std::clamp(now - entry.moved, entry.rest, kLongestPatience);
  entry.moved = now;
}

JobList::Entry& JobList::add(Entry entry) {
  uint64_t number = entry.job.number;
  ids_[entry.job.id()] = number;
  if (!entry.ticket.empty()) tickets_[entry.ticket] = number;
  Entry& added = jobs_.insert_or_assign(number, std::move(entry)).first->second;
  file(added);
  return added;
}

/// Where it belongs now, and nowhere else.
void JobList::file(const Entry& entry) {
  const JobRecord& job = entry.job;
  auto put = [&](std::set<uint64_t>& numbers, bool belongs) {
    belongs ? void(numbers.insert(job.number)) : void(numbers.erase(job.number));
  };
  bool isQueued = job.state == JobState::kQueued && !job.isHeld;
  bool isToBeRecalled = job.state == JobState::kDeleting && !entry.isAtWork;
  put(due_[job.printer], isQueued || isToBeRecalled);
  if (due_[job.printer].empty()) due_.erase(job.printer);
  bool mayGo = isDone(entry) && !entry.isAtWork;
  put(done_[false], mayGo && entry.ticket.empty());
  put(done_[true], mayGo && !entry.ticket.empty());
}

JobList::Entry* JobList::at(DWORD id, std::string_view printer) {
  auto number = ids_.find(id);
  if (number == ids_.end()) return nullptr;
  Entry& entry = jobs_.at(number->second);
  return printer.empty() || isSame(entry.job.printer, printer) ? &entry : nullptr;
}

bool JobList::isDone(const Entry& entry) const {
  JobState state = entry.job.state;
  return state == JobState::kPrinted || state == JobState::kCancelled ||
         (state == JobState::kSent && entry.isOld);
}

DWORD JobList::control(std::string_view printer, DWORD id, DWORD command, bool isFromMonitor) {
  Lock lock(mutex_);
  Entry* entry = at(id, printer);
  if (!entry) return ERROR_INVALID_PARAMETER;
  uint64_t number = entry->job.number;
  // What matters is that nothing comes out again, or against somebody's will: the second mark adds nothing to that.
  bool matters = command != JOB_CONTROL_LAST_PAGE_EJECTED || entry->job.state != JobState::kSent;
  DWORD code = obey(*entry, command, isFromMonitor);
  lock.unlock();
  if (code == ERROR_SUCCESS && matters) secureRecord(number);
  return code;
}

DWORD JobList::obey(Entry& entry, DWORD command, bool isFromMonitor) {
  JobState state = entry.job.state;
  bool isPrinting = state == JobState::kPrinting, isMarked = isPrinting || state == JobState::kSent;
  bool countsMarks = !entry.isLost && !entry.failure && entry.wish == Wish::kNone;
  if (entry.receipt) {
    if (command != JOB_CONTROL_CANCEL && command != JOB_CONTROL_DELETE) return ERROR_NOT_SUPPORTED;
    if (state == JobState::kDeleting) entry.receipt = {};
    entry.wish = Wish::kCancel;
    settle(entry, entry.receipt || entry.isAtWork ? JobState::kDeleting : JobState::kCancelled);
    return ERROR_SUCCESS;
  }
  switch (command) {
    case JOB_CONTROL_SENT_TO_PRINTER:
      if (isPrinting && countsMarks) settle(entry, JobState::kSent);
      return ERROR_SUCCESS;
    case JOB_CONTROL_LAST_PAGE_EJECTED:
      if (isMarked && countsMarks) settle(entry, JobState::kPrinted);
      return ERROR_SUCCESS;
    case JOB_CONTROL_PAUSE:
    case JOB_CONTROL_RESUME:
      if (isDone(entry)) return ERROR_INVALID_PARAMETER;
      // One that is to begin again can be held until then.
      if (command == JOB_CONTROL_PAUSE && isMarked && entry.isWritten && countsMarks)
        return ERROR_NOT_SUPPORTED;
      entry.job.isHeld = command == JOB_CONTROL_PAUSE;
      entry.moved = GetTickCount();
      settle(entry, state);
      return ERROR_SUCCESS;
    case JOB_CONTROL_CANCEL:
    case JOB_CONTROL_DELETE:
      if (isDone(entry)) return ERROR_INVALID_PARAMETER;
      entry.wish = Wish::kCancel;
      // One that is through may be forgotten at once.
      if (state != JobState::kDeleting)
        settle(entry, isPrinting ? JobState::kDeleting : JobState::kCancelled);
      return ERROR_SUCCESS;
    case JOB_CONTROL_RESTART:
      if (state == JobState::kDeleting) return ERROR_INVALID_PARAMETER;
      if (!isFromMonitor) entry.losses = 0;
      if (isPrinting) {
        if (isFromMonitor)
          entry.isLost = true;
        else
          entry.wish = Wish::kRestart;
        changed(entry);
      } else if (access(path(entry.job.number, "data").c_str(), F_OK) != 0) {
        return ERROR_FILE_NOT_FOUND;
      } else {
        settle(entry, JobState::kQueued);
      }
      return ERROR_SUCCESS;
    default:
      return ERROR_INVALID_PARAMETER;
  }
}

// What counts from here on is written down before anybody hears of it.
bool JobList::settle(Entry& entry, JobState state) {
  JobRecord& job = entry.job;
  job.state = state;
  if (state == JobState::kQueued) {
    job.sent = 0;
    job.hasBegun = false;
    job.pages = job.printedPages = entry.failure = 0;
    entry.isOld = entry.isLost = entry.isExcused = false;
    entry.wish = Wish::kNone;
  }
  if (state == JobState::kPrinted || state == JobState::kDeleting || state == JobState::kCancelled)
    job.isHeld = false;
  if (state != JobState::kPrinting) job.trouble = state == JobState::kError ? entry.failure : 0;
  // On a full disk it is true in memory at least: better than a document that cannot go on.
  bool isSaved = save(entry);
  if (!isSaved) perror(("spoolsv: " + path(job.number, "job")).c_str());
  removeUnwanted(entry);
  changed(entry);
  for (bool isAwaited : {false, true}) forgetOldest(isAwaited);
  return isSaved;
}

JobState JobList::stateToKeep(const Entry& entry) {
  const JobState state = entry.job.state;
  if (state == JobState::kPrinting) return JobState::kQueued;
  return state == JobState::kDeleting && !entry.receipt ? JobState::kCancelled : state;
}

// At once, and not when its turn is over: without paper a printer may keep a cancelled document for days. Who prints it
// just then has the file open, or hears before he reads that he may not go on.
void JobList::removeUnwanted(const Entry& entry) const {
  const JobState state = stateToKeep(entry);
  if (state == JobState::kPrinted || state == JobState::kCancelled)
    unlink(path(entry.job.number, "data").c_str());
}

bool JobList::save(Entry& entry) {
  JobRecord kept = entry.job;
  kept.state = stateToKeep(entry);
  if (kept.state == JobState::kQueued) kept.sent = kept.trouble = 0;
  Message message(OldJobRecord{kept}, entry.ticket, entry.receipt.port, entry.receipt.ticket, kept.datatype,
                  kept.account);
  return entry.record.write(message.bytes());
}

void JobList::changed(Entry& entry) {
  file(entry);
  if (entry.bell >= 0 && (entry.wish != Wish::kNone || entry.isLost || entry.job.isHeld))
    eventfd_write(entry.bell, 1);
  ++entry.version;
  changed_.notify_all();
}

void JobList::forgetOldest(bool isAwaited) {
  for (auto& done = done_[isAwaited]; done.size() > (isAwaited ? kAwaited : kListed);) {
    auto job = jobs_.extract(*done.begin());
    done.erase(done.begin());
    ids_.erase(job.mapped().job.id());
    tickets_.erase(job.mapped().ticket);
    // The record goes first: without it nobody takes the document for a new one.
    for (const char* kind : {"job", "data"}) unlink(path(job.key(), kind).c_str());
  }
}

std::optional<JobRecord> JobList::follow(DWORD id, uint64_t& version, bool& isLast,
                                         std::chrono::milliseconds patience) {
  Lock lock(mutex_);
  Entry* entry = nullptr;
  changed_.wait_for(lock, patience, [&] { return !(entry = at(id, "")) || entry->version != version; });
  if (!entry) return std::nullopt;
  version = entry->version;
  isLast = isDone(*entry) || entry->job.state == JobState::kError;
  return seen(*entry);
}

Lock JobList::leave() {
  Lock lock(mutex_);
  for (auto& [number, entry] : jobs_) {
    // Also one that is to begin again: all programs are told to end, and the host may have been quicker.
    const bool isWithPrinter = entry.job.state == JobState::kPrinting && entry.isWritten;
    const bool isLong = GetTickCount() - entry.moved >= kLongestEnd;
    if (isWithPrinter && isLong && entry.wish == Wish::kNone) settle(entry, JobState::kError);
  }
  return lock;
}

void JobList::lookAgain() {
  Lock lock(mutex_);
  ++looks_;
  changed_.notify_all();
}

DWORD JobList::findTicket(const std::string& ticket) {
  Lock lock(mutex_);
  auto number = tickets_.find(ticket);
  return number == tickets_.end() ? 0 : jobs_.at(number->second).job.id();
}

void JobList::forgetTicket(DWORD id) {
  Lock lock(mutex_);
  Entry* entry = at(id, "");
  if (!entry) return;
  tickets_.erase(std::exchange(entry->ticket, ""));
  settle(*entry, entry->job.state == JobState::kError ? JobState::kCancelled : entry->job.state);
}

// ---- the ports' side ----

std::optional<JobRecord> JobList::next(const std::function<bool(const std::string&)>& belongs,
                                       uint64_t& looks) {
  Lock lock(mutex_);
  for (;; changed_.wait(lock)) {
    if (looks != looks_) {
      looks = looks_;
      return std::nullopt;
    }
    uint64_t first = 0;
    for (auto& [printer, numbers] : due_)
      if ((!first || *numbers.begin() < first) && belongs(printer)) first = *numbers.begin();
    if (!first) continue;
    Entry& entry = jobs_.at(first);
    if (entry.job.state == JobState::kQueued) entry.job.state = JobState::kPrinting;
    entry.isAtWork = true;
    entry.isWritten = false;
    entry.moved = GetTickCount();
    changed(entry);
    return entry.job;
  }
}

Descriptor JobList::open(uint64_t number) {
  return Descriptor(::open(path(number, "data").c_str(), O_RDONLY | O_CLOEXEC));
}

bool JobList::mayGoOn(uint64_t number) {
  Lock lock(mutex_);
  return mayGoOn(lock, jobs_.at(number));
}

bool JobList::mayGoOn(Lock& lock, const Entry& entry) {
  auto isOver = [&] { return entry.wish != Wish::kNone || entry.isLost; };
  changed_.wait(lock, [&] { return !entry.job.isHeld || isOver(); });
  return !isOver();
}

void JobList::noteBegun(uint64_t number, bool hasBegun) {
  Lock lock(mutex_);
  jobs_.at(number).job.hasBegun = hasBegun;
}

void JobList::progress(uint64_t number, uint64_t sent, DWORD trouble) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  if (entry.job.sent != sent) noteMove(entry);
  entry.job.sent = sent;
  entry.job.trouble = trouble;
  changed(entry);
}

void JobList::finishWriting(uint64_t number) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  entry.isWritten = true;
  if (entry.wish == Wish::kNone && !entry.isLost) entry.job.isHeld = false;  // too late, under the last piece
  changed(entry);
}

void JobList::rest(uint64_t number, DWORD milliseconds) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  uint64_t looks = looks_;
  bool wasHeld = entry.job.isHeld;
  // A wish that only another computer can fulfil is no reason to hurry: that one has just been tried.
  auto isWoken = [&] {
    return (entry.wish != Wish::kNone && !entry.receipt) || entry.job.isHeld != wasHeld || looks != looks_;
  };
  for (Deadline deadline(milliseconds); !deadline.passed() && !isWoken();)
    changed_.wait_for(lock, deadline.nextLook(), isWoken);
}

JobList::Watch::Watch(JobList& list, uint64_t number, int bell) : list_(list), number_(number) {
  Lock lock(list.mutex_);
  Entry& entry = list.jobs_.at(number);
  entry.bell = bell;
  list.changed(entry);  // it may have happened already
}

JobList::Watch::~Watch() {
  Lock lock(list_.mutex_);
  list_.jobs_.at(number_).bell = -1;
}

void JobList::keepPrinterWaiting(uint64_t number, bool isWaiting) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  entry.keepsPrinterWaiting = isWaiting;
  entry.moved = GetTickCount();
}

DWORD JobList::setPages(std::string_view printer, DWORD id, DWORD count) {
  Lock lock(mutex_);
  Entry* entry = at(id, printer);
  if (!entry) return ERROR_INVALID_PARAMETER;
  entry->job.pages = count;
  changed(*entry);
  return ERROR_SUCCESS;
}

void JobList::turnPage(uint64_t number) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  JobRecord& job = entry.job;
  ++job.printedPages;
  if (job.printedPages <= job.pages) job.sent = job.size * job.printedPages / job.pages;
  changed(entry);
}

void JobList::finishPages(uint64_t number) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  bool isWanted = entry.wish == Wish::kNone && !entry.isLost;
  if (isWanted) entry.job.sent = entry.job.size;
  changed(entry);
}

void JobList::showTrouble(uint64_t number, DWORD trouble) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  if (!trouble) noteMove(entry);
  entry.job.trouble = trouble;
  changed(entry);
}

void JobList::giveUp(uint64_t number, DWORD code) {
  Lock lock(mutex_);
  jobs_.at(number).failure = code;
}

void JobList::lose(uint64_t number) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  entry.isLost = entry.isExcused = true;
}

bool JobList::mayBeginAgain(uint64_t number) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  if (!entry.isLost || entry.isExcused || entry.wish != Wish::kNone) return entry.isLost;
  if (entry.losses == kMostLosses) return entry.isLost = false;
  ++entry.losses;
  return true;
}

void JobList::endTurn(uint64_t number, bool hasBegun) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  entry.isAtWork = false;
  if (entry.wish == Wish::kCancel)
    return void(settle(entry, entry.receipt ? JobState::kDeleting : JobState::kCancelled));
  if (entry.wish == Wish::kRestart || entry.isLost || (!hasBegun && !entry.failure))
    return void(settle(entry, JobState::kQueued));
  if (entry.job.state != JobState::kPrinting) return changed(entry);
  settle(entry, JobState::kError);
  lock.unlock();
  secureRecord(number);  // a person decides, also behind a power cut
}

JobList::Receipt JobList::receiptOf(uint64_t number) {
  Lock lock(mutex_);
  return jobs_.at(number).receipt;
}

DWORD JobList::entrust(uint64_t number, const Receipt& receipt) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  if (!mayGoOn(lock, entry)) return ERROR_CANCELLED;
  entry.receipt = receipt;
  if (!save(entry)) {
    DWORD code = codeOfErrno(errno);
    entry.receipt = {};
    return code;
  }
  lock.unlock();
  secureRecord(number);
  return ERROR_SUCCESS;
}

void JobList::takeBack(uint64_t number) {
  Lock lock(mutex_);
  jobs_.at(number).receipt = {};
}

bool JobList::conclude(uint64_t number, JobState state, DWORD trouble) {
  Lock lock(mutex_);
  Entry& entry = jobs_.at(number);
  bool isThrough = state == JobState::kPrinted || state == JobState::kSent;
  if (!isThrough && state != JobState::kCancelled)
    state = entry.wish == Wish::kCancel ? JobState::kCancelled : JobState::kError;
  entry.receipt = {};
  entry.wish = Wish::kNone;
  entry.failure = trouble;
  entry.isAtWork = false;
  entry.isOld = state == JobState::kSent;
  bool isSaved = settle(entry, state);
  lock.unlock();
  secureRecord(number);
  return isSaved;
}

}  // namespace platform
