/*
 * Keeps the connection to one computer's host on a thread of its own. The constructor starts the
 * thread and waits until connect reports through the shared Link, with success or a code. The
 * thread then sleeps until the destructor asks it to stop, and lets go of the connection itself.
 * When activation fails, the loader client is asked to start the system over there, and activation
 * is tried once more.
 */
#include "client/COMServer.h"

#include "client/PeerToPeerLoaderClient.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

constexpr DWORD kConnectLimit = 60000;

HRESULT createServer(const std::string& host, ComPointer<IKiv>& server) {
  const ServerGuids& guids = ServerGuids::getInstance();
  std::u16string name = toWideString(host);
  COSERVERINFO computer{};
  // A null name means this computer to COM. Only the pointer is passed, so the string must outlive
  // the activation.
  if (!host.empty()) computer.pwszName = name.data();
  MULTI_QI object{&guids.serverInterface, nullptr, S_OK};
  HRESULT result = CoCreateInstanceEx(guids.serverClass, nullptr, CLSCTX_ALL, &computer, 1, &object);
  if (result == S_OK) server = ComPointer<IKiv>(static_cast<IKiv*>(object.pItf));
  return result;
}

void setComSecurity() {
  HRESULT result = initializeComSecurity();
  if (FAILED(result) && result != RPC_E_TOO_LATE)
    log(category::kCOMServer, kLogDetail, [&] {
      return StringBuilder("SetComSecurity() CoInitializeSecurity() hr=0x")
             << StringBuilder(static_cast<DWORD>(result), 16).str();
    });
}

}  // namespace

COMServer::COMServer(const std::string& host)
    : link_(std::make_shared<Link>(host)), thread_([link = link_](ThreadRun& run) -> DWORD {
        connect(*link, run);
        return 0;
      }) {
  thread_.start();
  if (link_->connected.wait(kConnectLimit)) return;
  int code = link_->connected.getCode();
  // Does not wait for the thread, which may still be stuck in the activation; its lambda holds a
  // share of the Link.
  thread_.stop(0);
  throw Win32Exception("COMServer::COMServer()", code ? code : ERROR_TIMEOUT, "ComServer");
}

COMServer::~COMServer() {
  guard([this] {
    thread_.requestStop();
    thread_.join(INFINITE);
  });
}

void COMServer::connect(Link& link, ThreadRun& run) {
  int code = guard([&] {
    ComInitialize apartment;
    setComSecurity();
    if (HRESULT result = activate(link); result != S_OK) throw ComException("CoCreateInstanceEx()", result);
    link.connected.set();
    WaitForSingleObject(run.getStopEvent(), INFINITE);
    // Released while the apartment still exists, and before the system on the other computer is
    // stopped.
    link.server = {};
    if (link.remoteStarted) PeerToPeerLoaderClient::getInstance()->stopRemote(link.host);
  });
  // Wakes the constructor at once after a failure; without it the full 60 seconds would pass.
  if (code != ERROR_SUCCESS) link.connected.set(code);
}

HRESULT COMServer::activate(Link& link) {
  HRESULT result = createServer(link.host, link.server);
  if (result == S_OK) return result;
  // Windows 9x starts no server for another computer, and the system may just not run there.
  if (PeerToPeerLoaderClient::getInstance()->startRemote(link.host) != ERROR_SUCCESS) return result;
  result = createServer(link.host, link.server);
  link.remoteStarted = result == S_OK;
  // Without a connection nobody would stop it, and the user over there would not get his dialling back.
  if (!link.remoteStarted) PeerToPeerLoaderClient::getInstance()->stopRemote(link.host);
  return result;
}

}  // namespace kiv
