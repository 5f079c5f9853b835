#pragma once
// What the system library can have done inside a connection. Each visitor acts on one kind of component; its
// data's status tells how that went.

#include "framework/devices/TransportNames.h"
#include "transports/common/NamedVisitor.h"
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

template <class Own>
using Usb1NamedVisitor = NamedVisitor<Own, Usb1Visitor>;

/// Exchanges an NPA packet with a printer.
class Usb1NpaPrintVisitor : public Usb1NamedVisitor<Usb1NpaPrintVisitor> {
public:
  static constexpr auto& kName = visitor::kNpaData;
  void doAtUsb1NpaProtocol(Connectable& component, Connectable* from) override;
};

/// Exchanges an ESC command with a scanner.
class Usb1EscVisitor : public Usb1NamedVisitor<Usb1EscVisitor> {
public:
  static constexpr auto& kName = visitor::kEscCommand;
  void doAtUsb1EscProtocol(Connectable& component, Connectable* from) override;
};

/// Exchanges a message with the object store of a scanner.
class Usb1ObjectStoreDataVisitor : public Usb1NamedVisitor<Usb1ObjectStoreDataVisitor> {
public:
  static constexpr auto& kName = visitor::kObjectStoreData;
  void doAtUsb1ObjectStoreProtocol(Connectable& component, Connectable* from) override;
};

/// Writes to a printer that may not take the data: after the setting "NpaWriteTimeout" it is given up.
class Usb1NonBlockingWriteVisitor : public Usb1NamedVisitor<Usb1NonBlockingWriteVisitor> {
public:
  static constexpr auto& kName = visitor::kNonBlockingWrite;
  void doAtUsb1PrintAdapter(Connectable& component, Connectable* from) override;
};

/// Writes the packet that makes a printer listen to NPA commands.
class Usb1ActivateNpaModePrintVisitor : public Usb1NamedVisitor<Usb1ActivateNpaModePrintVisitor> {
public:
  static constexpr auto& kName = visitor::kStartNpaMode;
  void doAtUsb1PrintAdapter(Connectable& component, Connectable* from) override;
};

/// Puts a 1 into the last four bytes: these printers always listen to NPA commands.
class Usb1GetNpaModePrintVisitor : public Usb1NamedVisitor<Usb1GetNpaModePrintVisitor> {
public:
  static constexpr auto& kName = visitor::kGetNpaMode;
  void doAtUsb1PrintAdapter(Connectable& component, Connectable* from) override;
};

/// Has the next close not wait for the printer's last answer.
class Usb1SettingsPrintAdapterVisitor : public Usb1NamedVisitor<Usb1SettingsPrintAdapterVisitor> {
public:
  static constexpr auto& kName = visitor::kUsb1AdapterParms;
  void doAtUsb1PrintAdapter(Connectable& component, Connectable* from) override;
};

/// Sets what its data says, a tag text:
///
///   readLoopbackRspTrap   drop the echo of the packet that ends reading; "true" when it is missing
///   flushPrintData        throw away the rest of a long write that is under way
class Usb1SettingsPrintProtocolVisitor : public Usb1Visitor {
public:
  static constexpr auto& kName = visitor::kUsb1ProtocolParms;

  Usb1SettingsPrintProtocolVisitor() : Usb1SettingsPrintProtocolVisitor(kName) {}
  std::unique_ptr<Usb1Visitor> clone() const override {
    return std::make_unique<Usb1SettingsPrintProtocolVisitor>();
  }
  void doAtUsb1PrintProtocol(Connectable& component, Connectable* from) override;

protected:
  explicit Usb1SettingsPrintProtocolVisitor(const char* name) : Usb1Visitor(name) {}
};

/// Brings its own data, and has the print data thrown away.
class Usb1FlushPrintBufferVisitor : public Usb1SettingsPrintProtocolVisitor {
public:
  static constexpr auto& kName = visitor::kFlushPrintBuffer;

  Usb1FlushPrintBufferVisitor() : Usb1SettingsPrintProtocolVisitor(kName) { setData(&parameters_); }
  std::unique_ptr<Usb1Visitor> clone() const override {
    return std::make_unique<Usb1FlushPrintBufferVisitor>();
  }

private:
  Data parameters_{std::string("<flushPrintData>true</flushPrintData>")};
};

}  // namespace kiv
