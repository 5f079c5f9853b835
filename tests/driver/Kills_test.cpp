// What may end in the middle does: spooler, print processor and host are killed, cables pulled, printers switched off
// and on. Each document is whole on paper, once, or the queue says that something is wrong with it.

#include <cstring>
#include <random>
#include <set>

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

/// Its number decides how far below the page's edge the same picture lies, on two pages.
TEST_PROGRAM(drawsANumber) {
  constexpr int kStep = 8;
  const Noise noise(300, 150);
  Drawing drawing;
  bool isDone = drawing.start();
  for (int page = 0; isDone && page < 2; ++page)
    isDone = drawing.page([&] { noise.draw(drawing, 100, kStep * std::stoi(words[1])); });
  return isDone && drawing.end() ? 0 : 1;
}

/// A document as if its picture began at the page's edge, and how far below that it does.
std::pair<std::string, DWORD> liftPicture(std::string document) {
  constexpr std::string_view kPage("\x1B*p\0", 4), kLine("\x1B*l\0", 4);
  std::optional<DWORD> first;
  for (size_t at = 2; at + 12 <= document.size();) {
    const std::string_view command = std::string_view(document).substr(at, 4);
    DWORD line, size;
    std::memcpy(&line, &document[at + 4], sizeof line);
    std::memcpy(&size, &document[at + 8], sizeof size);
    if (command == kLine) {
      if (!first) first = line;
      line -= *first;
      std::memcpy(&document[at + 4], &line, sizeof line);
      at += size;
    }
    at += command == kLine ? 12 : command == kPage ? 4 + 6 * sizeof(DWORD) : 4;
  }
  return {document, first.value_or(0)};
}

class Kills : public DriverStory {
protected:
  enum Trouble { kSpooler, kProcessor, kHost, kCable, kPower, kTroubles };

  Kills() { plugIn("--bytes no"); }

  void make(Trouble trouble) {
    switch (trouble) {
      case kSpooler:
        spooler_->kill();
        return void(spooler_.emplace(startSpooler()));
      case kProcessor:
        for (const auto& [process, program] : computer().getProcesses())
          if (program == "prochost.exe") computer().kill(process);
        return;
      case kHost:
        return killHost();
      case kCable:
        device_->order("unplug");
        return device_->order("plug");
      default:
        return device_->order("power on");
    }
  }
  /// How often each picture is whole on paper, by the place where it lies.
  static std::map<DWORD, int> countWhole(const std::string& picture) {
    std::map<DWORD, int> counts;
    for (const std::string& document : getDocuments())
      if (const auto [lifted, place] = liftPicture(document); lifted == picture) ++counts[place];
    return counts;
  }
};

TEST_F(Kills, LoseNoDocumentUnsaid) {
  constexpr int kAtOnce = 3;
  const int documents = getenv("TEST_LONG") ? 500 : 15;
  std::minstd_rand random(std::random_device{}());
  const auto [picture, top] = liftPicture(print("drawsANumber 0"));
  const size_t size = picture.size();
  ASSERT_GT(size, 100'000u);

  std::map<DWORD, std::string> ends;  // what the queue says, by place
  std::set<DWORD> mayComeTwice;       // see README.md
  computer().setClockSpeed(30);
  for (int next = 1; next <= documents;) {
    // The printer stops somewhere, and so all that is behind it. Then there is time for trouble.
    device_->order("jam " + std::to_string(1 + random() % size));
    std::vector<std::pair<int, DWORD>> queued;
    for (int i = 0; i < kAtOnce && next <= documents; ++i, ++next) {
      draw("drawsANumber " + std::to_string(next));
      queued.emplace_back(++jobs_, top + 8 * static_cast<DWORD>(next));
    }
    Sleep(random() % 1000);
    const auto trouble = static_cast<Trouble>(random() % kTroubles);
    make(trouble);
    device_->order("jam 0");
    for (const auto& [job, place] : queued) {
      ends[place] = waitForEnd(job);
      if (trouble == kSpooler || trouble == kHost) mayComeTwice.insert(place);
    }
  }
  computer().setClockSpeed(1);
  EXPECT_GT(std::ranges::count(ends, "printed", &std::pair<const DWORD, std::string>::second), documents / 2)
      << "only one of those that wait is in the middle";
  std::map<DWORD, int> whole = countWhole(picture);
  for (const auto& [place, end] : ends) {
    EXPECT_TRUE(end == "printed" ? whole[place] > 0 : end == "error") << place << ' ' << end;
    EXPECT_LE(whole[place], mayComeTwice.contains(place) ? 2 : 1) << place;
  }
}

}  // namespace
}  // namespace kiv
