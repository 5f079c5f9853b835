#pragma once
#include <array>
#include <map>
#include <string>

#include "driver/PageSetup.h"
#include "driver/render/PrintEngine.h"

namespace kiv {

/// Counts what a printer prints: pages by paper, media, quality and cartridge, and ink. The counts add up in a file of
/// the Windows folder, which has a section for each printer at each port; what cannot be written is lost.
class UsageCounters {
public:
  UsageCounters(const DriverDevMode& settings, const std::string& port);
  /// Writes down what the document has added.
  ~UsageCounters();
  UsageCounters(const UsageCounters&) = delete;

  void beginPage(const PageSetup& setup);
  void endPage(const DropCounts& drops);
  void addJob() { ++counts_["TPJ"]; }

private:
  static constexpr size_t kInks = 16;

  struct Page {
    int paperSize, mediaType, printMode;
  };

  /// Drops are counted by the thousand; what remains is lost.
  void countDrops();

  const std::string file_, section_;
  std::map<std::string, uint64_t> counts_;
  std::array<uint64_t, kInks> drops_ = {};
  Page page_ = {};
};

}  // namespace kiv
