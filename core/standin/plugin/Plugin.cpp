// A transport plug-in like any other, except that a test plays the devices, and that it notices every misuse.

#include <cstring>

#include "core/standin/plugin/StandInManagers.h"
#include "framework/devices/ConnectionOwner.h"
#include "protocols/bytes/Notification.h"

using namespace kiv;

namespace {

/// Plays when no test does: nothing answers, and everything succeeds.
class Nobody : public StandInPlayer {
public:
  void play(StandInCall&) override {}
  void complain(const char*) override {}
  const char* getInfo() override { return ""; }
};

/// Passes on to whoever plays at the moment.
class Transport : public StandInTransport, public StandInPlayer {
public:
  void setPlayer(StandInPlayer* player) override {
    // The managers report what is still out before player_ changes, so the complaints reach the
    // player who is leaving. After the change they would go to nobody_, which drops them.
    if (!player) {
      connections.finish();
      visitors.finish();
    }
    player_ = player ? player : &nobody_;
  }
  bool say(DWORD handle, const BYTE* bytes, DWORD size) override {
    // The lambda is mutable because doAccept takes a reference that is not const. It runs later,
    // on the thread of the connection's inbox.
    return deliver(handle,
                   [block = Data(bytes, size)](Connectable& device) mutable { device.doAccept(block); });
  }
  bool notify(DWORD handle, DWORD category, DWORD id) override {
    return deliver(handle, [=](Connectable& device) {
      Notification notice{0, category, id, Data()};
      device.doHook(notice);
    });
  }
  bool loseConnection(DWORD handle) override {
    // The cast is unchecked: the device at side 0 has to be a ConnectionOwner.
    return deliver(handle,
                   [](Connectable& device) { static_cast<ConnectionOwner&>(device).doOnConnectionLost(); });
  }
  void settle(DWORD handle) override {
    // The shared pointer keeps the connection alive during the wait, even if its last reference is
    // given back meanwhile. An unknown handle returns at once.
    if (auto connection = connections.find(handle)) connection->settle();
  }
  void find(const char* properties) override { discoverer.notify(std::string(properties)); }
  int countConnections() override { return connections.count(); }
  void setPatience(DWORD milliseconds) override { connections.setPatience(milliseconds); }

  // The player is loaded anew for each call, so a new one takes over with the next call, while a
  // call already under way stays with the old one.
  void play(StandInCall& call) override { player_.load()->play(call); }
  void complain(const char* misuse) override { player_.load()->complain(misuse); }
  const char* getInfo() override { return player_.load()->getInfo(); }

  // The managers hold this object as their player, so they need not hear of a change. They are
  // built before player_, which works because their constructors only keep the reference.
  StandInConnectionManager connections{*this};
  StandInVisitorManager visitors{*this};
  StandInDiscoverer discoverer{*this};

private:
  bool deliver(DWORD handle, Inbox::Delivery delivery) {
    auto connection = connections.find(handle);
    // False for an unknown handle as well as for a connection that is closed.
    return connection && connection->deliver(std::move(delivery));
  }

  Nobody nobody_;
  // Not null at any time, since setPlayer puts nobody_ in the place of null; the calls above rely
  // on that.
  std::atomic<StandInPlayer*> player_ = &nobody_;
};

Transport transport;

// The size is reported before the check, so a caller can ask first and come back with room. "abc"
// needs 4 bytes with its end: a size of 3 fails and leaves the buffer untouched.
int copyText(const std::string& text, char* buffer, DWORD size, DWORD* needed) {
  *needed = static_cast<DWORD>(text.size() + 1);
  if (size < *needed) return ERROR_INSUFFICIENT_BUFFER;
  memcpy(buffer, text.c_str(), *needed);
  return ERROR_SUCCESS;
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) StandInTransport* StandIn() {
  return &transport;
}

__declspec(dllexport) int TransportInitialize() {
  return ERROR_SUCCESS;
}
__declspec(dllexport) int TransportUninitialize() {
  return ERROR_SUCCESS;
}
__declspec(dllexport) int TransportInstall() {
  return ERROR_SUCCESS;
}
__declspec(dllexport) int TransportUninstall() {
  return ERROR_SUCCESS;
}
__declspec(dllexport) int TransportGetInfo(char* buffer, DWORD size, DWORD* needed) {
  return copyText(transport.getInfo(), buffer, size, needed);
}
__declspec(dllexport) int TransportGetName(char* buffer, DWORD size, DWORD* needed) {
  std::string name = transport.getInfo();
  // Takes the text of the first element: "<Name>Foo</Name>" becomes "<Name>Foo" here and "Foo"
  // below. Text without any tag passes whole, because npos + 1 is 0.
  name = name.substr(0, name.find("</"));
  return copyText(name.substr(name.find('>') + 1), buffer, size, needed);
}

__declspec(dllexport) ConnectionManager* TransportGetConnectionManager() {
  return &transport.connections;
}
__declspec(dllexport) VisitorManager* TransportGetVisitorManager() {
  return &transport.visitors;
}
__declspec(dllexport) Discoverer* TransportGetDiscoverer() {
  return &transport.discoverer;
}

}  // extern "C"
