#pragma once
#include <condition_variable>
#include <optional>

#include "platform/devices/functions/Document.h"
#include "platform/devices/functions/Supplies.h"
#include "platform/devices/functions/Wire.h"

namespace platform {

/// What a host can ask it.
struct Identity {
  bool isCpd = true;
  std::string serialNumber = "AB12";
  uint8_t inkStyle = 0;  // see Supplies
};

/// The printer as a host meets it: packets, each a write of its own, and between them what is to be printed.
///
///            start of a job            end of a job
///   ready -------------------> job N ---------------> ready
///     data: a failure            data: into its document
class Printer {
public:
  Printer(const Identity& identity, Wire& wire, Diary& diary)
      : identity_(identity), wire_(wire), diary_(diary), supplies_{.style = identity.inkStyle} {}

  /// Connections join what hosts write. How much of this is its first packet, or the data before the next one; 0 when
  /// more has to come to tell.
  static size_t firstPieceOf(std::string_view stream);

  /// Takes what the host sends, for ever.
  void run();

  /// While it is busy it asks for patience in place of answers, and nothing is printed.
  void setBusy(bool busy);
  /// Takes no more once a document has so many bytes; 0 lets it go on.
  void jamAfter(size_t bytes);
  /// Rests for so long behind each so many bytes of a document, as printers do while their head moves; 0 goes on.
  void restAfter(size_t bytes, std::chrono::milliseconds rest);
  /// So many times it is asked in vain whether all is printed, after the end of each job.
  void lingerFor(size_t questions);
  /// Whether it answers to the end of a job, as to all else.
  void confirmEnds(bool doesConfirm);
  void setNextJob(size_t number);
  /// Switched off and on again: it has forgotten everything, and says so.
  void restart();
  /// Somebody has pressed a button, which hosts may want to know.
  void buttonPressed();
  /// Does something to its ink, cartridges or troubles, of which hosts may want to know, too.
  void change(const std::function<void(Supplies&)>& step);

private:
  struct Exchange {
    const char* request;  // its flags and what follows
    const char* name;
    const char* answer;  // likewise
    /// Does what the packet says, or tells why it cannot be right.
    std::string (Printer::*accept)(const std::string& packet) = nullptr;
  };
  static const Exchange kExchanges[];

  void took(const std::string& bytes);
  void exchange(const std::string& packet);
  void refuse(const std::string& packet);
  void reply(const std::string& body);
  std::string named(const std::string& name, const std::string& packet) const;
  void waitUntilReady(std::unique_lock<std::mutex>& lock);
  /// How often it has to rest for what it has of the document.
  size_t restsUntilNow() const { return document_ && pace_ ? document_->size() / pace_ : 0; }

  std::string startJob(const std::string& packet);
  std::string endJob(const std::string& packet);
  std::string nameJob(const std::string& packet);
  std::string registerForButtons(const std::string& packet);
  std::string registerForStatus(const std::string& packet);
  std::string forgetChanges(const std::string& packet);
  std::string unwrap(const std::string& packet);
  void print(const std::string& bytes);

  const Identity identity_;
  Wire& wire_;
  Diary& diary_;

  std::mutex lock_;  // guards what follows
  std::condition_variable changed_;
  bool isBusy_ = false, confirmsEnds_ = true;
  size_t jam_ = 0, pace_ = 0, lingering_ = 0, questionsLeft_ = 0;
  std::chrono::milliseconds rest_{};
  bool tellsButtons_ = false, tellsStatus_ = false;
  Supplies supplies_;
  size_t job_ = 0;  // the last one's number
  bool hasJob_ = false;
  size_t documents_ = diary_.lastNumber("document-");  // what an earlier device has made stays
  std::optional<Document> document_;                   // made with its first data
  bool hasGivenUp_ = false;                            // and has told the host so, for its many zeros
  std::string refused_;                                // wrapped data that must come again
};

}  // namespace platform
