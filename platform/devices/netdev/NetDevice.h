#pragma once
#include <map>
#include <vector>

#include "platform/devices/functions/Hall.h"
#include "platform/devices/netdev/Channel.h"
#include "platform/devices/netdev/Message.h"
#include "platform/devices/netdev/Settings.h"

namespace platform {

/// A printer, scanner and button panel behind a network adapter.
///
///             off                    on
///   on ---------------> off ------------------> on       connections are reset; jobs stay
///             off silent             on
///   on ---------------> silent ---------------> on       like a pulled cable: connections stay, too
class NetDevice : public NetworkDevice, public Line {
public:
  /// Its documents are in a folder with its number. The name stands before the lines that it tells.
  NetDevice(NetworkLoop& loop, Datagrams& datagrams, const NetworkSettings& settings,
            const std::string& folder, const std::string& name);
  void begin() override;
  bool obey(const std::string& line) override;
  static std::string help();

  const NetworkSettings& settings() const { return settings_; }
  Diary& diary() override { return functions_.diary(); }

  // What comes to all devices of a network, inside the loop.

  void answerQuery(InternetPlace host);
  /// A request for this one. `free` is an address for a device that is to take one itself. Throws std::system_error
  /// when it cannot have its new one.
  void configure(InternetPlace host, const AddressRequest& request, uint32_t free);

  std::optional<std::string> take(UsbPipeName pipe, std::chrono::milliseconds limit) override;
  void send(UsbPipeName pipe, const std::string& bytes) override;
  bool waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) override;

private:
  struct Commands;
  struct Host {
    InternetPlace place;
    std::string name;
  };

  uint16_t port() const { return static_cast<uint16_t>(9099 + settings_.usbPort); }
  uint32_t portBit() const { return 1u << (settings_.usbPort - 1); }

  void press(const std::string& button);
  void restart();

  // All others inside the loop:

  void switchOn();
  void switchOff();
  void resetConnections();
  void beReachable();
  void fallSilent();
  void move(const std::string& address);
  void settle(const NetworkSettings& settings);
  void say(const std::string& function, const std::string& bytes);
  void makeNoise(const std::string& function, size_t count);

  void welcome();
  bool wantsInput(const Connection& connection);
  void read(Connection& connection);
  void greet(Connection& connection);
  void beAlive(const std::weak_ptr<Connection>& connection);
  void hangUp(Connection& connection);
  void write(Connection& connection, const std::string& bytes);

  void took(InternetPlace host, const std::string& datagram);
  void registerHost(InternetPlace host, const ControlMessage& message);
  void answer(InternetPlace host, const std::string& bytes);
  void bringCrowd(InternetPlace host);
  void sendDatagram(InternetPlace host, const std::string& bytes, bool isAnswer);
  size_t refusal();

  Datagrams& datagrams_;
  Functions functions_;

  // Guarded by the loop:
  NetworkSettings settings_;
  bool isOn_ = false;
  bool isSilent_ = false;
  bool hasTickles_ = true;
  std::string alias_;
  Segments segments_;
  Noise noise_;
  size_t stub_ = 0;  // so much of the next answer is sent before it
  size_t refusal_ = 0, refusals_ = 0;
  size_t crowd_ = 0, forgeries_ = 0;
  DeviceSocket listener_;
  DeviceSocket alive_;  // as long as it answers "ping"
  std::vector<std::shared_ptr<void>> watches_;
  int connections_ = 0;
  std::vector<std::shared_ptr<Connection>> strangers_;  // that have no channel, or not yet
  Channel channels_[3];                                 // by function
  std::map<std::string, Host> hosts_;                   // registered for buttons, by their ids
  uint32_t nextButton_ = 42;
  std::map<uint32_t, std::string> unacknowledged_;  // buttons, and who has been told of them
};

}  // namespace platform
