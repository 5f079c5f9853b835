#pragma once
#include <array>
#include <bit>
#include <optional>

#include "tools/ToolsStory.h"
#include "ui/network/GuiInterface.h"

namespace kiv {

/// The configuration utility with the scripted GUI, whose hands and eyes the story is.
class ConfigStory : public ToolsStory {
protected:
  template <class Condition>
  static void waitUntil(Condition condition) {
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(100); !condition(); Sleep(5))
      if (std::chrono::steady_clock::now() > end)
        throw std::runtime_error("still only:\n" + readFile("C:\\cu.log"));
  }
  static bool isLogged(const std::string& text) { return std::ranges::count(readLog(), text) > 0; }

  /// Returns when the GUI has the printers.
  Lines start(const std::string& options = "") {
    launch(options);
    return seeUpTo("CUUpdateStatus 0");
  }
  void launch(const std::string& options = "") {
    addLine("C:\\cu.txt", "");
    utility_.emplace(computer().start("VR__cfg.exe " + options));
  }
  /// The calls that the GUI gets because of a step, and last the step with its answer.
  Lines perform(const std::string& step) {
    addLine("C:\\cu.txt", step);
    return seeUpTo(step + " = ");
  }
  std::string answerTo(const std::string& step) { return perform(step).back().substr(step.size() + 3); }
  /// The exit code. The utility may be started again.
  uint32_t end(const std::string& step = "close") {
    EXPECT_EQ(answerTo(step), "1");
    const uint32_t code = utility_->wait();
    std::filesystem::remove(computer().file("C:\\cu.txt"));
    return code;
  }

  /// The GUI's calls since the last look; the records and subnets that they brought are kept apart.
  Lines seeUpTo(const std::string& last) {
    Lines calls;
    waitUntil([&] {
      for (const Lines lines = readLines("C:\\cu.log"); seen_ < lines.size();) {
        const std::string& line = lines[seen_++];
        if (line.starts_with("CURefresh")) records_.clear(), subnets_.clear();
        if (line.starts_with("record "))
          records_.push_back(line.substr(7));
        else if (line.starts_with("subnet "))
          subnets_.push_back(getField(fromBytes<GuiSubnet>(line.substr(7)).address));
        else if (!line.starts_with("CUFilterDllMsg"))
          calls.push_back(line);
        if (line.starts_with(last)) return true;
      }
      return false;
    });
    return calls;
  }
  GuiPrinterRecord record(size_t index) const { return fromBytes<GuiPrinterRecord>(records_.at(index)); }
  std::vector<DWORD> handles() const {
    std::vector<DWORD> handles;
    for (size_t i = 0; i < records_.size(); ++i) handles.push_back(record(i).handle);
    return handles;
  }

  std::optional<platform::Program> utility_;
  Lines records_, subnets_;  // of the last CURefresh: the bytes, and the addresses

private:
  template <class Record>
  static Record fromBytes(const std::string& text) {
    std::array<BYTE, sizeof(Record)> bytes;
    for (size_t i = 0; i < bytes.size(); ++i)
      bytes[i] = static_cast<BYTE>(std::stoi(text.substr(3 * i, 2), nullptr, 16));
    return std::bit_cast<Record>(bytes);
  }

  size_t seen_ = 0;
};

}  // namespace kiv
