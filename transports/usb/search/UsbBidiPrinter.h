#pragma once
#include "framework/base/Data.h"
#include "transports/usb/search/UsbPrinter.h"

namespace kiv {

/// The record of a printer that can be asked for its serial number: nothing else tells two printers of a model
/// apart, and which scanner belongs to which of them.
class UsbBidiPrinter : public UsbPrinter {
public:
  /// The number that developers have set for all printers of the kind, or else the one that the device store
  /// has, or else the printer's own answer, for which a connection is opened. Empty when there is none; a printer that
  /// has left the question unanswered is not asked again for a minute.
  ///
  /// The store does not count when the record's own number, which is what Windows says, is another: then somebody has
  /// plugged another unit into the port.
  std::string findSerialNumber() const;

  /// As long as it lives, its thread asks no printer and believes Windows. For the read thread of a printer that was
  /// lost: there nobody could read an answer.
  class Unasked {
  public:
    Unasked();
    ~Unasked();
    Unasked(const Unasked&) = delete;
  };

protected:
  /// How a kind of printers is asked.
  struct Question {
    const char* developmentSetting;
    bool needsNpaMode;  // the printer has to be told first that commands will come
    Data request;
    /// False when that is not the answer. A broken answer leaves the number as it is.
    bool (*readAnswer)(const Data& reply, std::string& number);
  };

  UsbBidiPrinter(const std::string& properties, const char* usbName, Question question)
      : UsbPrinter(properties), question_(std::move(question)) {
    setUsbName(usbName);
  }

private:
  std::string askPrinter() const;

  const Question question_;
};

}  // namespace kiv
