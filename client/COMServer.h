#pragma once
#include "api/IKiv.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// The connection to the host program of one computer. A thread of its own makes it, and stays in the
/// multithreaded apartment for as long as it lasts: with the apartment's last thread all connections of the
/// process would end.
///
/// A host that has died stays connected to: every call then answers its code, until KivGetClientId makes a new
/// connection.
class COMServer {
public:
  /// The empty name is this computer. Takes 60 seconds at most, and raises a Win32Exception with the whole
  /// HRESULT when there is no host.
  explicit COMServer(const std::string& host);
  /// Stops the system on the other computer when it was started for this connection.
  ~COMServer();
  COMServer(const COMServer&) = delete;
  COMServer& operator=(const COMServer&) = delete;

  ComPointer<IKiv> getServer() const { return link_->server; }

private:
  /// What the thread and the connection share. A thread that is given up, because the other computer does not
  /// answer, finds its way out with this alone.
  struct Link {
    explicit Link(const std::string& name) : host(name) {}

    const std::string host;
    Event connected;
    ComPointer<IKiv> server;  // written before `connected` is set; let go by the thread
    bool remoteStarted = false;
  };

  static void connect(Link& link, ThreadRun& run);
  static HRESULT activate(Link& link);

  const std::shared_ptr<Link> link_;
  Thread thread_;
};

}  // namespace kiv
