#pragma once
// The documents and how far each is. They lie in spool/, and outlive the spooler however it ends:
//
//   0000000007.data   the document, until it is printed or cancelled. What another computer may have stays until that
//                     one has heard of the cancelling
//   0000000007.job    a RecordFile with its JobRecord; behind that, when another computer has a part in it, its ticket
//                     and the port and ticket of its receipt, and then its datatype and its owner's account. Those of
//                     older spoolers end earlier
//
// Only what must not be forgotten is written down: that a document was sent, printed, cancelled or held. So one that
// was printing when the spooler was killed is queued again, from its first byte; and one that was sent never is.
//
// However many wait, nothing takes longer for that: what is asked for often has an index.
//
// A power cut may come, too. Whoever brings a document, marks, holds or cancels one is answered when the disk has it;
// nobody else waits for the disk, so a printer begins at once.

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/programs/spoolsv/RecordFile.h"
#include "platform/spooler/Spooler.h"

namespace platform {

class JobList {
public:
  /// Takes up what an earlier spooler has left there. Throws when it cannot, or while another one is at work there.
  explicit JobList(std::string folder);

  // ---- for callers: none of these waits for a printer ----

  /// A document on its way in. It is queued as a whole or not at all.
  class Draft {
  public:
    ~Draft();
    const std::string& printer() const { return job_.printer; }
    DWORD id() const { return job_.id(); }
    /// Answers a code.
    DWORD write(std::string_view bytes);
    /// Answers a code. From a 0 on the document may print, and outlives the spooler.
    DWORD queue(DWORD& id);
    /// Returns when it would outlive a power cut as well, or is through.
    void secure();

  private:
    friend class JobList;
    Draft(JobList& list, JobRecord job, std::string ticket, Descriptor data)
        : list_(list), job_(std::move(job)), ticket_(std::move(ticket)), data_(std::move(data)) {}
    JobList& list_;
    JobRecord job_;
    const std::string ticket_;
    Descriptor data_;
    bool isQueued_ = false;
  };
  /// Of the new document only what its sender says of it counts. Null with the last error set. One from another
  /// computer has a ticket.
  std::unique_ptr<Draft> begin(JobRecord job, std::string ticket = "");

  /// In the order of their coming. An empty name and the id 0 fit all. One that prints and has not moved for a while,
  /// longer than it is used to, is in trouble: kStandsStill.
  std::vector<JobRecord> find(std::string_view printer, DWORD id);
  /// Those whose document was held in its middle: it keeps the port.
  std::set<std::string> findPausedPrinters();
  /// What SetJob does; answers a code. 87 when the printer has no such job, or it is done.
  ///
  /// A monitor that has a document begin again says that it was lost on its way; anybody else wants that at once.
  ///
  /// What another computer may have can only be cancelled (else 50), and is "deleting" until that one has heard of it.
  /// Nor can one be held of which the printer's monitor has all, unless it is to begin again.
  /// A second cancelling gives up on telling it.
  DWORD control(std::string_view printer, DWORD id, DWORD command, bool isFromMonitor = false);
  /// The record once it differs from the one before (the first call: at once), or after so long. None when
  /// there is no such job. `isLast`: nothing will change it any more by itself.
  std::optional<JobRecord> follow(DWORD id, uint64_t& version, bool& isLast,
                                  std::chrono::milliseconds patience);
  /// Printers, ports or monitors are not what they were: whoever waits for them looks again.
  void lookAgain();
  /// The spooler is about to end, and was told so. A printer that has said nothing for long behind a document's last
  /// byte may still finish it, be it that it gets paper: the next spooler leaves such a document to a person.
  /// Nothing changes any more as long as the caller keeps what he gets.
  [[nodiscard]] std::unique_lock<std::mutex> leave();

  // ---- for documents from other computers (HandOver.h) ----

  /// The id of the job with that ticket; 0 when there is none.
  DWORD findTicket(const std::string& ticket);
  /// Its sender knows how it has ended, and decides what becomes of one in error.
  void forgetTicket(DWORD id);

  // ---- for the thread of a port, with the number of the job that it prints ----

  /// Waits for the next document that belongs there, and then it is printing. None after lookAgain().
  std::optional<JobRecord> next(const std::function<bool(const std::string& printer)>& belongs,
                                uint64_t& looks);
  Descriptor open(uint64_t number);
  /// False when the document should not go on now. Waits while it is held.
  bool mayGoOn(uint64_t number);
  /// Whether the printer may have a part of it.
  void noteBegun(uint64_t number, bool hasBegun);
  /// So many bytes are through. A code is shown until there is another; 0 clears it.
  void progress(uint64_t number, uint64_t sent, DWORD trouble);
  /// What the monitor says of the document from now on does not count either, and it waits for a person: it cannot be
  /// made ready for the printer, or the disk does not give it.
  void giveUp(uint64_t number, DWORD code);
  /// The monitor has all of it that it gets, and nothing is left to hold.
  void finishWriting(uint64_t number);
  /// Sleeps, unless somebody wants something else or things have changed.
  void rest(uint64_t number, DWORD milliseconds);
  /// What the monitor says of the document from now on does not count: it is lost, and the printer has no part in that.
  void lose(uint64_t number);
  /// A lost document begins again after a rest: then this answers true. But when a printer has lost it three times in a
  /// row, only a person can have it begin again; it might lie in the tray, time after time.
  bool mayBeginAgain(uint64_t number);
  /// The document's turn is over: it is what the monitor has said, or cancelled, or queued again when it was lost, has
  /// never begun or shall start anew. With none of these it is in error.
  void endTurn(uint64_t number, bool hasBegun);

  // While a print processor works on it:

  /// As long as this lives, an eventfd becomes readable whenever mayGoOn() would answer false, or wait.
  class Watch {
  public:
    Watch(JobList& list, uint64_t number, int bell);
    ~Watch();
    Watch(const Watch&) = delete;

  private:
    JobList& list_;
    const uint64_t number_;
  };
  /// Whether the printer has to wait at the moment, and not the document.
  void keepPrinterWaiting(uint64_t number, bool isWaiting);
  /// 87 when the printer has no such job.
  DWORD setPages(std::string_view printer, DWORD id, DWORD count);
  /// One more page is on its way: the document is through by so much.
  void turnPage(uint64_t number);
  void finishPages(uint64_t number);
  /// As progress(), when the bytes are not those of the document.
  void showTrouble(uint64_t number, DWORD trouble);

  /// Where a document may have arrived, and how to ask for it there.
  struct Receipt {
    std::string port, ticket;
    explicit operator bool() const { return !ticket.empty(); }
  };
  Receipt receiptOf(uint64_t number);
  /// From a 0 on the other computer may have the document. Waits while it is held; 1223 when it should not go on.
  DWORD entrust(uint64_t number, const Receipt& receipt);
  /// It has not arrived there after all.
  void takeBack(uint64_t number);
  /// Ends the turn as the document has ended there. Answers whether that is on the disk.
  bool conclude(uint64_t number, JobState state, DWORD trouble);

private:
  enum class Wish { kNone, kCancel, kRestart };
  struct Entry {
    JobRecord job;
    std::string ticket{};  // under which it came from another computer, until that one knows its end
    Receipt receipt{};
    Wish wish = Wish::kNone;
    bool isLost = false;
    bool isExcused = false;  // not by the printer
    int losses = 0;          // by the printer, in a row
    DWORD failure = 0;       // of its print processor
    DWORD moved = 0;         // when it last did
    DWORD rest = 0;          // the longest behind which it went on
    bool keepsPrinterWaiting = false;
    int bell = -1;
    bool isOld = false;      // was sent by an earlier spooler: nobody will say more about it
    bool isAtWork = false;   // between next() and endTurn()
    bool isWritten = false;  // to its monitor, in this turn
    uint64_t version = 1;    // counts its changes
    RecordFile record;
  };

  std::string path(uint64_t number, const char* kind) const;
  /// Waits for the disk, so without the lock.
  void secureRecord(uint64_t number) const;
  bool isThrough(uint64_t number);
  // All with the lock held:
  Entry& add(Entry entry);
  void file(const Entry& entry);
  static JobRecord seen(const Entry& entry);
  static void noteMove(Entry& entry);
  DWORD obey(Entry& entry, DWORD command, bool isFromMonitor);
  Entry* at(DWORD id, std::string_view printer);
  bool settle(Entry& entry, JobState state);
  /// What the next spooler takes the document for.
  static JobState stateToKeep(const Entry& entry);
  static bool save(Entry& entry);
  void removeUnwanted(const Entry& entry) const;
  void changed(Entry& entry);
  void forgetOldest(bool isAwaited);
  bool mayGoOn(std::unique_lock<std::mutex>& lock, const Entry& entry);
  bool isDone(const Entry& entry) const;

  const std::string folder_;
  Descriptor lock_;   // on the folder; it ends with the process
  std::mutex mutex_;  // guards all below; files are written with it held, documents are not
  std::condition_variable changed_;
  std::map<uint64_t, Entry> jobs_;  // by number
  std::map<DWORD, uint64_t> ids_;
  std::map<std::string, uint64_t> tickets_;
  std::map<std::string, std::set<uint64_t>> due_;  // by printer: those that next() gives
  std::set<uint64_t> done_[2];                     // those that may be forgotten; the second ones are awaited
  uint64_t last_ = 0;                              // number given
  uint64_t looks_ = 0;                             // how often lookAgain() was called
};

}  // namespace platform
