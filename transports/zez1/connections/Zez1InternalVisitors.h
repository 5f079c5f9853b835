#pragma once
// What the components of this transport tell each other along their connections. The sender makes the visitor for one
// use.

#include "framework/base/Data.h"
#include "transports/ip/SocketAddress.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// Goes up when the printer does not answer any more. The session keeps the loss to itself and starts to recover.
class Zez1ConnectionLostVisitor : public Zez1Visitor {
public:
  explicit Zez1ConnectionLostVisitor(Connectable& sender)
      : Zez1Visitor("Zez1ConnectionLostVisitor", sender) {}
  void doAtZez1Session(Connectable& component, Connectable* from) override;
};

/// Goes down from a session that is to close, and ends what threads are waiting for there. It takes no lock that they
/// hold.
class Zez1StopWaitingVisitor : public Zez1Visitor {
public:
  explicit Zez1StopWaitingVisitor(Connectable& sender) : Zez1Visitor("Zez1StopWaitingVisitor", sender) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
};

/// Goes down with a command, which the protocol writes and the printer answers.
class Zez1CommandVisitor : public Zez1Visitor {
public:
  Zez1CommandVisitor(Connectable& sender, Data& command)
      : Zez1Visitor("Zez1CommandVisitor", sender), command_(command) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;

private:
  Data& command_;
};

/// Goes down when the printer has answered a command.
class Zez1AnsweredVisitor : public Zez1Visitor {
public:
  explicit Zez1AnsweredVisitor(Connectable& sender) : Zez1Visitor("Zez1AnsweredVisitor", sender) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
};

/// Asks the adapter from which port it sends: by that a device knows its host.
class Zez1LocalPortVisitor : public Zez1Visitor {
public:
  explicit Zez1LocalPortVisitor(Connectable& sender) : Zez1Visitor("Zez1LocalPortVisitor", sender) {}
  void doAtZez1UdpAdapter(Connectable& component, Connectable* from) override;
  void setPort(WORD port) { port_ = port; }
  /// 0 when there was no adapter.
  WORD getPort() const { return port_; }

private:
  WORD port_ = 0;
};

/// Goes down from a device that asks for its connection once more, or from a session that has looked for it: where it
/// is by now.
class Zez1AddressVisitor : public Zez1Visitor {
public:
  Zez1AddressVisitor(Connectable& sender, DWORD address)
      : Zez1Visitor("Zez1AddressVisitor", sender), address_(address) {}
  void doAtZez1UdpAdapter(Connectable& component, Connectable* from) override;

private:
  const DWORD address_;
};

/// Goes down from a session that its last user has closed, and not its recovery.
class Zez1GiveUpVisitor : public Zez1Visitor {
public:
  explicit Zez1GiveUpVisitor(Connectable& sender) : Zez1Visitor("Zez1GiveUpVisitor", sender) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
};

/// Closes the session that a device keeps for another socket of this computer, if that socket is gone.
class Zez1OrphanVisitor : public Zez1Visitor {
public:
  Zez1OrphanVisitor(Connectable& sender, const SocketAddress& owner)
      : Zez1Visitor("Zez1OrphanVisitor", sender), owner_(owner) {}
  void doAtZez1UdpAdapter(Connectable& component, Connectable* from) override;

private:
  const SocketAddress owner_;
};

/// Asks all devices of a network who they are.
class Zez1DiscoveryVisitor : public Zez1Visitor {
public:
  explicit Zez1DiscoveryVisitor(Connectable& sender) : Zez1Visitor("Zez1DiscoveryVisitor", sender) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
};

/// Gives a device another address, see makeZez1Configuration.
class Zez1ConfigurationVisitor : public Zez1Visitor {
public:
  Zez1ConfigurationVisitor(Connectable& sender, Data macAddress, DWORD address, std::string nickname)
      : Zez1Visitor("Zez1ConfigurationVisitor", sender),
        macAddress_(std::move(macAddress)),
        address_(address),
        nickname_(std::move(nickname)) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;

private:
  const Data macAddress_;
  const DWORD address_;
  const std::string nickname_;
};

/// Tells a printer at its new address that it is to keep that.
class Zez1NpaAddressVisitor : public Zez1Visitor {
public:
  Zez1NpaAddressVisitor(Connectable& sender, DWORD address)
      : Zez1Visitor("Zez1SetIpAddressVisitor", sender), address_(address) {
    setResult(ERROR_WRITE_FAULT);
  }
  void doAtZez1NpaProtocol(Connectable& component, Connectable* from) override;

private:
  const DWORD address_;
};

}  // namespace kiv
