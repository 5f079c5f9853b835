#pragma once
// What the components of this transport tell each other along their connections. The sender makes the visitor
// for one use; it is the component that the visitor comes from, so it goes on in the direction in which it
// was sent. They run on the sender's thread and take no lock of their own.

#include "transports/ip/SocketAddress.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// Goes up when the link to the device is lost. The protocol forgets what it has half received, a scan
/// session what it has gathered, and the device learns of it; its answer is the result. A print session keeps
/// the loss to itself and starts to recover.
class Vud3ConnectionLostVisitor : public Vud3Visitor {
public:
  explicit Vud3ConnectionLostVisitor(Connectable& sender) : Vud3Visitor("ConnectionLost") {
    setDevice(&sender);
  }
  void doAtDevice(Connectable& component, Connectable* from) override;
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  void doAtVud3PrintSession(Connectable& component, Connectable* from) override;
  void doAtVud3ScanSession(Connectable& component, Connectable* from) override;
};

/// Opens the stack below the HID session at the top of a connection, for the scan session of the same device;
/// the result is that of the open.
class Vud3ConnectionOpener : public Vud3Visitor {
public:
  explicit Vud3ConnectionOpener(Connectable& hidConnection) : Vud3Visitor("Vud3ConnectionOpener") {
    setDevice(hidConnection.getSide(0));
  }
  void doAtVud3HidSession(Connectable& component, Connectable* from) override;
};

/// Gives back what a Vud3ConnectionOpener has opened.
class Vud3ConnectionCloser : public Vud3Visitor {
public:
  explicit Vud3ConnectionCloser(Connectable& hidConnection) : Vud3Visitor("Vud3ConnectionCloser") {
    setDevice(hidConnection.getSide(0));
  }
  void doAtVud3HidSession(Connectable& component, Connectable* from) override;
};

/// Goes down to the TCP adapter: whether the device has taken the channel. Only then a loss is one. With
/// false it also ends what threads are waiting for down there, so it is sent before any lock is taken that
/// they may hold.
class Vud3ConnectedVisitor : public Vud3Visitor {
public:
  Vud3ConnectedVisitor(Connectable& sender, bool connected) : connected_(connected) { setDevice(&sender); }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  void doAtVud3TcpAdapter(Connectable& component, Connectable* from) override;
  /// How many of the last bytes the device never got. Known once the channel has ended.
  size_t getLost() const { return lost_; }

private:
  const bool connected_;
  size_t lost_ = 0;
};

/// Goes down to the TCP adapter of a printer that seems lost. It gets nothing more, but may be there after all and
/// still take what is on its way.
class Vud3LastDataVisitor : public Vud3Visitor {
public:
  explicit Vud3LastDataVisitor(Connectable& sender) : Vud3Visitor("Vud3LastDataVisitor") {
    setDevice(&sender);
  }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  void doAtVud3TcpAdapter(Connectable& component, Connectable* from) override;
  /// How much that is.
  size_t getLeft() const { return left_; }
  /// For how many milliseconds it has said nothing.
  DWORD getSilence() const { return silence_; }

private:
  size_t left_ = 0;
  DWORD silence_ = 0;
};

/// Goes down to the TCP adapter and waits there until the device has all that was written, or the time is over. The
/// result tells whether it has.
class Vud3ArrivalVisitor : public Vud3Visitor {
public:
  explicit Vud3ArrivalVisitor(Connectable& sender, DWORD patience = INFINITE)
      : Vud3Visitor("Vud3ArrivalVisitor"), patience_(patience) {
    setDevice(&sender);
  }
  void doAtVud3TcpAdapter(Connectable& component, Connectable* from) override;

private:
  const DWORD patience_;
};

/// Goes down with a command, which the protocol writes and the device answers.
class Vud3CommandVisitor : public Vud3Visitor {
public:
  Vud3CommandVisitor(Connectable& sender, Data& command)
      : Vud3Visitor("Vud3CommandVisitor"), command_(command) {
    setDevice(&sender);
  }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  /// Panels take none.
  void doAtVud3HidConnection(Connectable& component, Connectable*) override { component.doWrite(command_); }

private:
  Data& command_;
};

/// Goes down when a job is over, whatever has become of it: nobody wants the device to get the rest.
class Vud3JobOverVisitor : public Vud3Visitor {
public:
  explicit Vud3JobOverVisitor(Connectable& sender) : Vud3Visitor("Vud3JobOverVisitor") { setDevice(&sender); }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
};

/// Goes down to the TCP adapter, from a device that asks for its connection once more or a session that has looked for
/// it: where it is by now. That counts from the next open on.
class Vud3AddressVisitor : public Vud3Visitor {
public:
  Vud3AddressVisitor(Connectable& sender, DWORD address) : address_(address) { setDevice(&sender); }
  void doAtVud3TcpAdapter(Connectable& component, Connectable* from) override;

private:
  const DWORD address_;
};

/// Points the socket of the report listener at a device.
class Vud3ListenerTargetVisitor : public Vud3Visitor {
public:
  Vud3ListenerTargetVisitor(Connectable& sender, const SocketAddress& target) : target_(target) {
    setDevice(&sender);
  }
  void doAtVud3UdpListener(Connectable& component, Connectable* from) override;

private:
  const SocketAddress target_;
};

/// Goes up before each datagram: who has sent it, and whether he is the one who was asked something. Nobody else can
/// answer that.
class Vud3ReportSourceVisitor : public Vud3Visitor {
public:
  Vud3ReportSourceVisitor(Connectable& sender, const SocketAddress& source, bool isAsked)
      : source_(source), isAsked_(isAsked) {
    setDevice(&sender);
  }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  void doAtVud3HidReportListener(Connectable& component, Connectable* from) override;

private:
  const SocketAddress source_;
  const bool isAsked_;
};

/// What a device learns about this computer.
struct Vud3HostRegistration {
  std::string pcName;
  std::string pin;
  WORD codePage = 0;
  Data uniqueId;  // 6 bytes
};

/// Registers this computer with the device that the listener points at, or takes the registration back; the
/// result is that of the exchange.
class Vud3RegisterHostVisitor : public Vud3Visitor {
public:
  Vud3RegisterHostVisitor(Connectable& sender, Vud3HostRegistration host) : host_(std::move(host)) {
    setDevice(&sender);
  }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;

protected:
  const Vud3HostRegistration host_;
};

class Vud3UnregisterHostVisitor : public Vud3RegisterHostVisitor {
public:
  using Vud3RegisterHostVisitor::Vud3RegisterHostVisitor;
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
};

}  // namespace kiv
