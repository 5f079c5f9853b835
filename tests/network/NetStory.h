#pragma once
#include <gmock/gmock.h>

#include <fstream>

#include "framework/threads/Thread.h"
#include "tests/kit/ToldClient.h"
#include "tests/network/NetProduct.h"

namespace kiv {

/// The first of ten all-in-ones on the network is the one that the story is about. A neighbour's computer keeps the
/// other nine busy all the while. At the end nobody must have anything to complain about.
class NetStory : public NetProduct, protected ToldClient, public testing::WithParamInterface<int> {
protected:
  using KivFixture::Lines;

  NetStory() {
    RegistryKey(kRoot + "Shared\\Settings", true)
        .setValue("HostInfo",
                  std::string("<CodePage>1252</CodePage><PcName>PC1</PcName><PinNumber>0000</PinNumber>"));
    connect(neighboursComputer_, 2);
    neighbour_.emplace(neighboursComputer_.start("neighbour"));
    device_.waitForOutput("10: found by");  // so what a story does to the next answer is not done to his
    take();
  }
  ~NetStory() override {
    computer().setClockSpeed(1);
    neighbour_->tell("enough");
    EXPECT_EQ(neighbour_->wait(), 0u) << neighbour_->output();
    device_.tell("quit");
    EXPECT_LE(device_.wait(), 1u) << "1 is for its complaints";
    for (const std::string& complaint : told("FAILURE"))
      if (!isExcused_(complaint)) ADD_FAILURE() << complaint;
  }

  /// The lines of the devices that have this text in them, behind so many characters of their output.
  Lines told(const std::string& text, size_t before = 0) {
    Lines lines;
    std::istringstream output(device_.output().substr(before));
    for (std::string line; std::getline(output, line);)
      if (line.find(text) != line.npos) lines.push_back(line);
    return lines;
  }

  /// What the device has got from places whose names begin so ("connection 1", an address), or with '>' sent there.
  static Lines transfers(const std::string& place, char direction = '<') {
    std::ifstream file(computer().file("C:\\netdev\\0200001A2B3C\\bytes.txt"));
    Lines transfers;
    for (std::string line; std::getline(file, line);)
      if (size_t at = line.find(direction); at != line.npos && line.find(' ' + place) < at)
        transfers.push_back(line.substr(at + 2));
    return transfers;
  }
  /// All in one.
  static std::string sent(const std::string& place) {
    std::string all;
    for (const std::string& bytes : transfers(place)) all += (all.empty() ? "" : " ") + bytes;
    return all;
  }
  static std::string getDocument(int number) {
    return computer().read("C:\\netdev\\0200001A2B3C\\document-" + std::to_string(number) + ".prn");
  }
  /// An address of this network as records have it.
  static DWORD numberOf(int last) {
    DWORD number = 0;
    std::istringstream parts(computer().address(last));
    for (std::string part; std::getline(parts, part, '.');) number = number << 8 | std::stoi(part);
    return number;
  }

  /// Asks the printer something, whose answer the device is told meanwhile: a segment for each piece.
  int exchange(Library& system, const Lines& pieces, std::string& reply) {
    device_.order("drop");
    const size_t before = device_.output().size();
    int code = -1;
    Thread client([&](ThreadRun&) {
      const std::string request = parse("A5 00 03 50 01 00");
      BYTE buffer[16];
      LONG length = 0;
      code = system.call<api::KivExchangeNpaPrinter>(
          7, kDevice, reinterpret_cast<const BYTE*>(request.data()), 6, buffer, 16, &length);
      reply = toHexString(buffer, length);
      return ERROR_SUCCESS;
    });
    client.start();
    while (told("1: the answer is dropped", before).empty() && !client.join(5)) continue;
    for (const std::string& piece : pieces) {
      device_.order("raw printer " + piece);
      client.join(5);  // for the host to read it by itself
    }
    client.join(INFINITE);
    return code;
  }

  platform::Program device_ = startDevices();
  std::function<bool(const std::string& complaint)> isExcused_ = [](auto&) { return false; };

private:
  platform::Computer neighboursComputer_;
  std::optional<platform::Program> neighbour_;
};

}  // namespace kiv

/// Each story of the suite is told twice: over loopback, and in a network with real broadcasts.
#define ON_BOTH_NETWORKS(Suite)                                  \
  INSTANTIATE_TEST_SUITE_P(Loopback, Suite, testing::Values(0)); \
  INSTANTIATE_TEST_SUITE_P(OnLan, Suite, testing::Values(0))
