#pragma once
#include "api/Callbacks.h"
#include "bce/Bce.h"
#include "bce/OldProgram.h"
#include "client/loader/recorder/RecorderFixture.h"

namespace kiv::bce {

/// An old program on a client library that the test plays. Unless told otherwise all calls succeed, and the printers
/// are Cpd printers on USB.
class BceFixture : public RecorderFixture {
protected:
  static constexpr Device kPrinter = 0x2001;

  BceFixture() : RecorderFixture("VR__vevo.dll") {
    part_ = [this](const RecordedCall& call) { return succeed(call); };
    platform::Computer::own().install("VR__comm.dll", "VR__comm.dll");
    program_.emplace();
  }
  ~BceFixture() override {
    program_.reset();
    EXPECT_FALSE(GetModuleHandleA("VR__comm.dll"));
  }

  template <class... Values>
  LONG call(const char* name, Values... values) const {
    return program_->call(name, values...);
  }
  void begin() { ASSERT_EQ(program_->call<WORD>("BceRegisterApp", 0), 1); }
  void end() { call("BceUnregisterApp", 0); }

  /// The client library's part.
  LONG succeed(const RecordedCall& call) {
    std::string name(call.name + 3);
    if (call.data)
      sent_.assign(reinterpret_cast<const char*>(call.data), static_cast<size_t>(call.numbers.at(0)));
    if (call.callback) number_ = call.numbers.at(0);
    if (name == "RegisterForAlertsPrinter") onAlert_ = reinterpret_cast<AlertCallback*>(call.callback);
    if (name == "RegisterForNotificationsPrinter")
      onNotification_ = reinterpret_cast<NotificationCallback*>(call.callback);
    if (codes_.contains(name)) return codes_[name];

    if (name == "EnumSpecificPrinter") *static_cast<DWORD*>(call.out) = kPrinter;
    if (name == "GetStringPrinter") {
      std::string key(call.texts.at(0));
      const std::string& value = key.starts_with("<Name>Device")  ? device_
                                 : key.starts_with("<Name>Trans") ? transport_
                                                                  : portName_;
      if (value.empty()) return ERROR_NOT_FOUND;
      strcpy(static_cast<char*>(call.buffer), value.c_str());
    }
    if (name == "GetByteArrayPrinter") memcpy(call.buffer, "\x00\x00\x1A\x2B\x3C\x4D", 6);
    if (name == "WritePrinter") *static_cast<LONG*>(call.out) = call.numbers.at(0);
    if (name == "ExchangeNpaPrinter" || name == "GetCachePrinter") {
      memcpy(call.buffer, reply_.data(), reply_.size());
      *static_cast<LONG*>(call.out) = static_cast<LONG>(reply_.size());
    }
    return ERROR_SUCCESS;
  }

  std::map<std::string, LONG> codes_;  // "OpenPrinter": what it answers
  std::string device_ = "CpdPrinter", transport_ = "USB1", portName_ = "USB001";
  std::string reply_;  // to exchanges and for the cache
  std::string sent_;   // with the last exchange or document
  LONG number_ = 0;    // the last one that was sent with a call: a mask, a category
  AlertCallback* onAlert_ = nullptr;
  NotificationCallback* onNotification_ = nullptr;
  std::optional<OldProgram> program_;
};

}  // namespace kiv::bce
