#pragma once
// For stories of laser products, whose printers stand behind print servers and get their ports in dialogs.

#include <gmock/gmock.h>

#include <fstream>
#include <optional>

#include "framework/settings/RegistryKey.h"
#include "setup/Installation.h"

namespace kiv {

/// The laser product "qm__" is installed, its host registered and its monitor in the spooler. The test program has to
/// NEED product spoolsv spool netdev.
class LaserStory : public testing::Test {
protected:
  static constexpr char kMonitor[] = "Quenlor L200 Port";
  inline static const std::string kProduct = "Software\\QuenlorLaser\\Kiv\\Local\\qm__\\";
  inline static const std::string kShared = "Software\\QuenlorLaser\\Kiv\\Shared\\";

  LaserStory() {
    installProduct({"system"}, computer(), "qm__");
    RegistryKey log(kProduct + "Logger", true);
    log.setValue("startLog", DWORD{1});
    log.setValue("Clocktime_In_Header", DWORD{0});
    run("qm__duze.exe -resume");
    computer().setClockSpeed(100);  // the installation waits for 5 seconds here and there
    run("qm__duze.exe -addmonitor");
    startSpooler();
    computer().setClockSpeed(1);
  }

  static platform::Computer& computer() { return platform::Computer::own(); }
  void startSpooler() {
    spooler_.emplace(computer().start("spoolsv"));
    spooler_->waitForOutput("ready");
    while (spool("monitors").find("qm__zivo.dll     works") == std::string::npos) Sleep(50);
  }

  /// Print servers on this computer's network. Of each the last part of its address, the last digit of its hardware
  /// address, and the socket that the printer is plugged into: switchOn({{20, 'C', 3}}).
  struct PrintServer {
    int address;
    char hardware;
    int socket;
  };
  void switchOn(const std::vector<PrintServer>& servers) {
    constexpr int kFirstPort = 9100;
    std::string command = "netdev";
    for (const auto& [address, hardware, socket] : servers)
      command += " " + computer().address(address) + ",0200001A2B3" + hardware + "," +
                 std::to_string(socket) + ",12AB3456";
    servers_.emplace(computer().start(command));
    for (const auto& [address, hardware, socket] : servers)
      servers_->waitForOutput("on, at " + computer().address(address) + " port " +
                              std::to_string(kFirstPort - 1 + socket));
  }

  /// Gives the one printer at that address a port, without a dialog.
  static void addPort(const std::string& name, int address) {
    const std::string command = "xcv \"XcvMonitor " + std::string(kMonitor) + "\" ";
    ASSERT_EQ(spool(command + "DiscoverPrintServer <Address>" + computer().address(address) + "</Address>"),
              "");
    ASSERT_EQ(spool(command + "AddPort \"" + name + "\""), "");
  }

  /// What the system knows of a printer; empty when it does not.
  static std::string getRecord(DWORD handle) {
    std::string record;
    if (registryKeyExists(kShared + "PrinterStore", HKEY_LOCAL_MACHINE))
      RegistryKey(kShared + "PrinterStore").getValue(std::to_string(handle), record);
    return record;
  }

  /// What the printer with that hardware address has received; empty when there are not so many documents.
  static std::string getDocument(char hardware, int number = 1) {
    std::ifstream file(computer().file(std::string("C:\\netdev\\0200001A2B3") + hardware + "\\document-" +
                                       std::to_string(number) + ".prn"),
                       std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
  }

  std::optional<platform::Program> spooler_, servers_;
};

}  // namespace kiv
