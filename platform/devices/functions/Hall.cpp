#include "platform/devices/functions/Hall.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"
#include "platform/files/Paths.h"

namespace platform {

struct Hall::Commands {
  using Text = const std::string&;

  static std::pair<InternetPlace, std::string> placeAndRest(Text text) {
    size_t end = std::min(text.find(' '), text.size());
    return {placeIn(text.substr(0, end)), text.substr(end)};
  }

  static constexpr Command<Hall> kAll[] = {
      {"datagram", "FROM TO BYTES",
       "from any place to any other: datagram 127.7.0.66:9100 127.7.0.1:5001 00*5000",
       [](Hall& hall, Text first, Text rest) {
         auto inside = hall.loop_.enter();
         auto [to, bytes] = placeAndRest(rest);
         hall.datagrams_.send(placeIn(first), to, bytesOf(bytes));
       }},
      {"first", "FROM BYTES", "the next host that gets an answer gets these bytes before it, from that place",
       [](Hall& hall, Text first, Text rest) {
         auto inside = hall.loop_.enter();
         hall.datagrams_.sendFirst(placeIn(first), bytesOf(rest));
       }},
      {"storm", "FROM TO COUNT", "so many datagrams that are nonsense, or nearly right",
       [](Hall& hall, Text first, Text rest) {
         auto inside = hall.loop_.enter();
         auto [to, count] = placeAndRest(rest);
         hall.datagrams_.storm(placeIn(first), to, numberIn(count.substr(std::min<size_t>(count.size(), 1))));
       }},
      {"help", "", "this list", nullptr},
      {"quit", "", "the end; the exit code is 1 when a host has made a mistake", nullptr},
  };
};

void Hall::begin() {
  {
    auto inside = loop_.enter();
    attendNetworks();
  }
  std::thread([this] { loop_.run(); }).detach();
  for (auto& device : devices_) device->begin();
}

std::string Hall::nextName(size_t count) const {
  return count > 1 ? std::to_string(devices_.size() + 1) + ": " : "";
}

uint32_t Hall::freeAddress(uint32_t address, uint32_t mask, const std::function<bool(uint32_t)>& isTaken) {
  address = (address & mask) + 100;
  while (isTaken(address)) ++address;
  return address;
}

void Hall::obey(const std::string& line) {
  size_t number = 1, colon = line.find(": ");
  std::string words = line;
  if (colon != line.npos && line.find_first_not_of("0123456789") == colon) {
    number = numberIn(line.substr(0, colon));
    words = line.substr(colon + 2);
  }
  if (number == 0 || number > devices_.size()) throw std::invalid_argument("there is no such device");
  if (!devices_[number - 1]->obey(words) && !platform::obey<Hall>(Commands::kAll, *this, words))
    throw std::invalid_argument("there is no such command; \"help\" lists them");
  auto inside = loop_.enter();
  attendNetworks();
}

std::string Hall::help() {
  return helpOf<Hall>(Commands::kAll);
}

bool Hall::hasFailures() const {
  return std::any_of(devices_.begin(), devices_.end(),
                     [](auto& device) { return device->diary().hasFailures(); });
}

int playDevices(int count, char** words, const std::string& name, const std::string& about,
                std::string (*help)(),
                std::unique_ptr<Hall> (*make)(const std::vector<std::string>& devices,
                                              const std::string& folder)) try {
  std::string folder = "C:\\" + name;
  std::vector<std::string> devices;
  bool wantsHelp = count < 2;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    wantsHelp = wantsHelp || word == "--help" || word == "-h";
    if (word == "--folder" && i + 1 < count)
      folder = words[++i];
    else
      devices.push_back(word);
  }
  const std::string commands = help() + Hall::help();
  if (wantsHelp) {
    printf(
        "%s [--folder PATH] DEVICE...\n%s\n"
        "Each document is in a file of its own, in a folder with the device's number (below C:\\%s), and "
        "every byte in\n"
        "bytes.txt beside them.\n\n"
        "While it runs, type what the first one is to do, or \"2: off\" for the second:\n%s",
        name.c_str(), about.c_str(), name.c_str(), commands.c_str());
    return 0;
  }
  // Its threads use it to the end of the process.
  static const std::unique_ptr<Hall> hall = make(devices, linuxPath(folder));
  takeCommands([&](const std::string& line) {
    line == "help" ? void(fputs(commands.c_str(), stdout)) : hall->obey(line);
  });
  return hall->hasFailures();
} catch (const std::exception& error) {
  fprintf(stderr, "%s: %s. See %s --help\n", name.c_str(), error.what(), name.c_str());
  return 2;
}

}  // namespace platform
