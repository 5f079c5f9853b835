#include "measure/Bench.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <set>

#include "platform/computer/SecondProcess.h"
#include "platform/computer/TestProgram.h"

using Clock = std::chrono::steady_clock;

Bench::Bench(std::string name, std::string what, std::function<void()> ours, std::string bareWhat,
             std::function<void()> bare, std::function<void()> prepare, std::function<void()> cleanUp)
    : name(std::move(name)),
      what(std::move(what)),
      ours(std::move(ours)),
      bareWhat(std::move(bareWhat)),
      bare(std::move(bare)),
      prepare(std::move(prepare)),
      cleanUp(std::move(cleanUp)) {
  all().push_back(this);
}

std::vector<Bench*>& Bench::all() {
  static std::vector<Bench*> benches;
  return benches;
}

namespace {

double nanosecondsEach(const std::function<void()>& work, int times) {
  auto start = Clock::now();
  for (int i = 0; i < times; ++i) work();
  return std::chrono::duration<double, std::nano>(Clock::now() - start).count() / times;
}

// As often as fits into some 20 ms.
int timesFor(const std::function<void()>& work) {
  int times = 1;
  while (times < 1 << 24 && nanosecondsEach(work, times) * times < 2e7) times *= 2;
  return times;
}

double median(std::vector<double> values) {
  std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
  return values[values.size() / 2];
}

std::string duration(double nanoseconds) {
  char text[32];
  if (nanoseconds < 1e3)
    snprintf(text, sizeof text, "%.0f ns", nanoseconds);
  else if (nanoseconds < 1e6)
    snprintf(text, sizeof text, "%.1f us", nanoseconds / 1e3);
  else
    snprintf(text, sizeof text, "%.1f ms", nanoseconds / 1e6);
  return text;
}

// What ends the work leaves its name as the last word.
void measure(const Bench& bench) {
  printf("%-18s ", bench.name.c_str());
  fflush(stdout);
  if (bench.prepare) bench.prepare();
  int oursTimes = timesFor(bench.ours), bareTimes = timesFor(bench.bare);
  std::vector<double> ours, bare;
  // What takes seconds is its own average, and gets fewer rounds.
  const auto enough = Clock::now() + std::chrono::seconds(20);
  for (int round = 0; round < 15 && (round < 3 || Clock::now() < enough); ++round) {
    ours.push_back(nanosecondsEach(bench.ours, oursTimes));
    bare.push_back(nanosecondsEach(bench.bare, bareTimes));
  }
  if (bench.cleanUp) bench.cleanUp();
  double a = median(ours), b = median(bare);
  printf("%-50s %10s   %-50s %10s %7.2f\n", bench.what.c_str(), duration(a).c_str(), bench.bareWhat.c_str(),
         duration(b).c_str(), a / b);
}

/// Only whether it can still be done.
void tryOut(const Bench& bench) {
  puts(bench.name.c_str());
  fflush(stdout);
  if (bench.prepare) bench.prepare();
  bench.ours();
  bench.bare();
  if (bench.cleanUp) bench.cleanUp();
}

}  // namespace

int main(int count, char** arguments) {
  if (auto program = platform::TestProgram::find(arguments[0]))
    return static_cast<int>(program({arguments, arguments + count}));
  if (!platform::SecondProcess::isThis()) {
    platform::SecondProcess second;
    return static_cast<int>(second.run(platform::Computer(), {arguments, arguments + count}));
  }
  auto chosen = [&](const Bench& bench) {
    return count == 1 || std::any_of(arguments + 1, arguments + count,
                                     [&](char* name) { return bench.name.find(name) != bench.name.npos; });
  };
  auto& all = Bench::all();
  std::sort(all.begin(), all.end(), [](Bench* a, Bench* b) { return a->name < b->name; });
  if (count == 2 && arguments[1] == std::string("--try")) {
    std::set<std::string> kinds;
    for (Bench* bench : all)
      if (kinds.insert(bench->name.substr(0, bench->name.find('/'))).second) tryOut(*bench);
    return 0;
  }
  printf("%-18s %-50s %10s   %-50s %10s %7s\n", "name", "what", "ours", "bare minimum", "", "ratio");
  int measured = 0;
  for (Bench* bench : all)
    if (chosen(*bench)) measure(*bench), ++measured;
  if (measured == 0) fprintf(stderr, "bench: nothing of that name; there are:\n");
  if (measured == 0)
    for (Bench* bench : all) fprintf(stderr, "  %s\n", bench->name.c_str());
  return measured == 0;
}
