#pragma once
// The documents and how far each is. They lie in spool/, and outlive the spooler however it ends:
//
//   0000000007.data   the document
//   0000000007.job    its JobRecord, replaced as a whole
//
// Only what must not be forgotten is written down: that a document was sent, printed, cancelled or held. So one that
// was printing when the spooler was killed is queued again, from its first byte; and one that was sent never is.
//
// A power cut may come, too. Whoever brings a document or marks one is answered when the disk has it; nobody else waits
// for the disk, so a printer begins at once.

#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <vector>

#include "platform/laws/Descriptor.h"
#include "platform/spooler/Spooler.h"

namespace platform {

class JobList {
public:
  /// Takes up what an earlier spooler has left there. Throws std::system_error.
  explicit JobList(std::string folder);

  // ---- for callers: none of these waits for a printer ----

  /// A document on its way in. It is queued as a whole or not at all.
  class Draft {
  public:
    ~Draft();
    /// Answers a code.
    DWORD write(std::string_view bytes);
    /// Answers a code. From a 0 on the document may print, and outlives the spooler.
    DWORD queue(DWORD& id);
    /// Returns when it would outlive a power cut as well, or is through.
    void secure();

  private:
    friend class JobList;
    Draft(JobList& list, JobRecord job, Descriptor data)
        : list_(list), job_(std::move(job)), data_(std::move(data)) {}
    JobList& list_;
    JobRecord job_;
    Descriptor data_;
    bool isQueued_ = false;
  };
  /// Null with the last error set.
  std::unique_ptr<Draft> begin(std::string printer, std::string document, std::string user,
                               std::string machine);

  /// In the order of their coming. An empty name and the id 0 fit all.
  std::vector<JobRecord> find(std::string_view printer, DWORD id);
  /// What SetJob does; answers a code. 87 when the printer has no such job, or it is done.
  DWORD control(std::string_view printer, DWORD id, DWORD command);
  /// The record once it differs from the one before (the first call: at once), or after some seconds. None when
  /// there is no such job. `isLast`: nothing will change it any more by itself.
  std::optional<JobRecord> follow(DWORD id, uint64_t& version, bool& isLast);
  /// Printers, ports or monitors are not what they were: whoever waits for them looks again.
  void lookAgain();

  // ---- for the thread of a port, with the number of the job that it prints ----

  /// Waits for the next document that belongs there, and then it is printing. None after lookAgain().
  std::optional<JobRecord> next(const std::function<bool(const std::string& printer)>& belongs,
                                uint64_t& looks);
  Descriptor open(uint64_t number);
  /// False when the document should not go on now. Waits while it is held.
  bool mayGoOn(uint64_t number);
  /// So many bytes are through. A code is shown until there is another; 0 clears it.
  void progress(uint64_t number, uint64_t sent, DWORD trouble);
  /// Sleeps, unless somebody wants something else or things have changed.
  void rest(uint64_t number, DWORD milliseconds);
  /// What the monitor says of the document from now on does not count: the printer has lost it.
  void lose(uint64_t number);
  /// The document's turn is over: it is what the monitor has said, or cancelled, or queued again when it was lost, has
  /// never begun or shall start anew. With none of these it is in error.
  void endTurn(uint64_t number, bool hasBegun);

private:
  enum class Wish { kNone, kCancel, kRestart };
  struct Entry {
    JobRecord job;
    Wish wish = Wish::kNone;
    bool isLost = false;
    bool isOld = false;     // was sent by an earlier spooler: nobody will say more about it
    bool isAtWork = false;  // between next() and endTurn()
    uint64_t version = 1;   // counts its changes
  };

  std::string path(uint64_t number, const char* kind) const;
  /// Waits for the disk, so without the lock.
  void secureRecord(uint64_t number) const;
  bool isThrough(uint64_t number);
  // All with the lock held:
  DWORD obey(Entry& entry, DWORD command);
  Entry* at(DWORD id, std::string_view printer);
  void settle(Entry& entry, JobState state);
  bool save(const JobRecord& job) const;
  void changed(Entry& entry);
  void forgetOldest();
  bool isDone(const Entry& entry) const;

  const std::string folder_;
  std::mutex mutex_;  // guards all below; files are written with it held, documents are not
  std::condition_variable changed_;
  std::map<uint64_t, Entry> jobs_;  // by number
  uint64_t last_ = 0;               // number given
  uint64_t looks_ = 0;              // how often lookAgain() was called
};

}  // namespace platform
