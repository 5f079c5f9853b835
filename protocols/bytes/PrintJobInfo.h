#pragma once
#include <windows.h>

#include <atomic>
#include <string>

namespace kiv {

/// A flag for two threads; copying takes over its value.
class SharedFlag {
public:
  SharedFlag(bool value = false) : value_(value) {}
  SharedFlag(const SharedFlag& other) : value_(other.value_.load()) {}
  SharedFlag& operator=(const SharedFlag& other) { return value_ = other.value_.load(), *this; }
  operator bool() const { return value_; }

private:
  std::atomic<bool> value_;
};

/// All that is known about one print job, on its way from the spooler to the printer. The print monitor and
/// the system library keep one each.
class PrintJobInfo {
public:
  PrintJobInfo() = default;
  PrintJobInfo(DWORD spoolerJobId, DWORD printerJobId, std::string queue, std::u16string wideName,
               std::string host, std::string document, std::string user, std::string account)
      : spoolerJobId_(spoolerJobId),
        printerJobId_(printerJobId),
        texts_{std::move(queue), std::move(host), std::move(document), std::move(user), std::move(account)},
        wideName_(std::move(wideName)) {}
  virtual ~PrintJobInfo() = default;
  PrintJobInfo(const PrintJobInfo&) = default;
  PrintJobInfo& operator=(const PrintJobInfo&) = default;

  DWORD getSpoolerJobId() const { return spoolerJobId_; }
  DWORD getJobId() const { return spoolerJobId_; }
  /// What the printer calls the job; 0 until it has answered its start.
  DWORD getPrinterJobId() const { return printerJobId_; }
  void setPrinterJobId(DWORD id) { printerJobId_ = id; }

  std::string getText1() const { return texts_[0]; }  // the queue
  std::string getText2() const { return texts_[1]; }  // the computer
  std::string getText3() const { return texts_[2]; }  // the document
  std::string getText4() const { return texts_[3]; }  // the user
  std::string getText5() const { return texts_[4]; }  // the account
  void setText2(std::string text) { texts_[1] = std::move(text); }
  void setText3(std::string text) { texts_[2] = std::move(text); }
  void setText4(std::string text) { texts_[3] = std::move(text); }
  void setText5(std::string text) { texts_[4] = std::move(text); }
  /// The spooler's queue, in the print monitor only.
  std::u16string getWideName() const { return wideName_; }

  /// The print data held the printer's end-of-job marker.
  bool isJobComplete() const { return jobComplete_; }
  void setJobComplete(bool complete) { jobComplete_ = complete; }
  /// Print data has been written.
  bool isJobStarted() const { return jobStarted_; }
  void setJobStarted(bool started) { jobStarted_ = started; }
  /// The spooler knows that the job has left it. Two threads of the print monitor ask.
  bool isSentToPrinter() const { return sentToPrinter_; }
  void setSentToPrinter(bool sent) { sentToPrinter_ = sent; }

private:
  DWORD spoolerJobId_ = 0;
  DWORD printerJobId_ = 0;
  std::string texts_[5];
  std::u16string wideName_;
  bool jobComplete_ = false;
  bool jobStarted_ = false;
  SharedFlag sentToPrinter_;
};

}  // namespace kiv
