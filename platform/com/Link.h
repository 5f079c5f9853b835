#pragma once
// Two processes that use each other's objects:
//
//   client                                                       server
//     link ============ signals: new lines, references given back ===== link
//     line ------------ one call at a time --------------------> a thread that serves it
//     line ------------ another one at the same time ----------> another thread
//     a thread that serves it <---------- call back ------------ line
//
// The client finds the server by the name of a class (ClassSocket.h). All else comes through the link: to make
// a line, a process sends the other one its end. So nobody else can reach an object, and no name is left over
// when a process is killed. Each side counts what it has given to the other, and takes it back when the link
// breaks: the kernel sees to that, however a process ends.
//
// No lock is held while an object is called, given or taken back.

#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <vector>

#include "platform/com/Export.h"
#include "platform/com/Line.h"

namespace platform {

class Link : public std::enable_shared_from_this<Link> {
public:
  /// The client's end closes the link when neither side has anything of the other any more.
  enum class End { kClient, kServer };

  /// Null when the system has no room for its thread. A server offers the class that the client has named: it
  /// is the reference kFirst.
  static std::shared_ptr<Link> make(Descriptor signals, End end, std::shared_ptr<Export> offer = nullptr);
  static constexpr uint32_t kFirst = 1;

  // What the other side may use.

  uint32_t give(std::shared_ptr<Export> object);
  void takeBack(uint32_t reference);
  /// Null for what it does not have.
  std::shared_ptr<Export> find(uint32_t reference);

  // What this side uses.

  /// One that is free, or a new one. Null when the other side has gone.
  std::unique_ptr<Line> takeLine();
  void returnLine(std::unique_ptr<Line> line);
  /// So many references have come.
  void hold(size_t references);
  void giveBack(uint32_t reference);

  /// For who has lost a line: whether the other process has ended, which may take a moment to show.
  bool hasGone() const;
  /// Ends it on both sides.
  void hangUp();
  /// All of this process.
  static std::vector<std::shared_ptr<Link>> list();

  /// Serves the calls that come on a line, until one side ends it.
  void serve(Descriptor socket);

private:
  struct Signal {
    enum : uint32_t { kLine, kGivenBack } what;
    uint32_t reference = 0;
  };
  class Served;

  Link(Descriptor signals, End end) : signals_(std::move(signals)), end_(end) {}
  /// For one more file that this side has open for the other one; false when that one's account has enough. Servers
  /// count, for they have the links and lines of everybody.
  bool admit(std::shared_ptr<void>& place) const;
  void run();
  bool send(const Signal& signal, int file = -1);
  /// The next one, with the file that came along; false when the other side has gone.
  bool receive(Signal& signal, Descriptor& file);
  void serveOnThread(Descriptor socket);
  void leaveIfUnused();

  const Descriptor signals_;
  const End end_;
  std::shared_ptr<void> place_;

  std::mutex mutex_;  // guards all below
  std::map<uint32_t, std::shared_ptr<Export>> given_;
  uint32_t lastGiven_ = 0;
  size_t held_ = 0;
  std::vector<std::unique_ptr<Line>> free_;
  std::set<Line*> served_;
  bool isOver_ = false;
};

}  // namespace platform
