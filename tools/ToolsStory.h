#pragma once
// For stories of the support programs. The test program has to NEED ${tools_story_needs}.

#include "tests/kit/SystemStory.h"

namespace kiv {

/// The product is installed for the model Demo_100 and its host is registered. Its network is the files of
/// outside/transport/, and has no devices yet. The configuration utility has the GUI of outside/cu/.
class ToolsStory : public SystemStory {
protected:
  using Lines = std::vector<std::string>;
  inline static const std::string kShared = "Software\\VornInkJet\\Kiv\\Shared\\";
  inline static const std::string kCustomInstall = "Software\\VornInkJet\\CustomInstall\\vr__";

  ToolsStory() {
    computer().install("filed_transport.dll", "VR__vud3.dll");
    computer().install("scripted_cu.dll", "vr__cu.dll");
    RegistryKey(kProduct + "Runtime").setValue("DefaultModelName", std::string("Demo_100"));
    run("VR__duze.exe -resume");
  }

  /// A line of C:\vud3.txt: a printer of the product's model in the network 192.168.1.0. The first one is 18433 at
  /// 192.168.1.50, on the port Demo_100_1A2B3C_P1.
  struct NetworkPrinter {
    DWORD handle = 18433;
    DWORD address = 3232235826;
    std::string mac = "0200001A2B3C";
    std::string port = "Demo_100_1A2B3C_P1";
    DWORD pid = 13398;

    std::string text() const {
      return "<Device>CpdPrinter</Device><Handle>" + std::to_string(handle) + "</Handle><IpAddress>" +
             std::to_string(address) + "</IpAddress><IpMask>4294967040</IpMask><MacAddress>" + mac +
             "</MacAddress><Pid>" + std::to_string(pid) + "</Pid><Portname>" + port +
             "</Portname><Subnet>3232235776</Subnet><Transport>VUD3</Transport><Vid>4779</Vid>";
    }
  };
  static void switchOn(const NetworkPrinter& printer) { addLine("C:\\vud3.txt", printer.text()); }
  /// One like the first, one that has no address of this network and so no port, and one of another model.
  static void switchOnThreeMore() {
    switchOn({18434, 3232235827, "0200001A2B3D", "Demo_100_1A2B3D_P1"});
    switchOn({18435, 2851997961, "0200001A2B3E", ""});
    switchOn({18436, 3232235829, "0200001A2B3F", "Other_P1", 1});
  }

  static void addLine(const std::string& path, const std::string& line) {
    std::ofstream(computer().file(path), std::ios::binary | std::ios::app) << line + "\r\n";
  }
  static bool exists(const std::string& path) { return std::filesystem::exists(computer().file(path)); }
  /// Empty when there is no such file.
  static std::string readFile(const std::string& path) { return computer().read(path); }
  /// Those that are complete, without their ends.
  static Lines readLines(const std::string& path) {
    const std::string text = readFile(path);
    Lines lines;
    for (size_t begin = 0, end; (end = text.find("\r\n", begin)) != text.npos; begin = end + 2)
      lines.push_back(text.substr(begin, end - begin));
    return lines;
  }
  /// "(none)" when the key or the value is missing.
  static std::string getText(const std::string& key, const char* name) {
    std::string text = "(none)";
    if (registryKeyExists(key, HKEY_LOCAL_MACHINE)) RegistryKey(key).getValue(name, text);
    return text;
  }
};

}  // namespace kiv
