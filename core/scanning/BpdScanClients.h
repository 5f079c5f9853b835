#pragma once
#include <deque>

#include "api/Events.h"
#include "core/device/ClientCallback.h"
#include "core/device/ClientList.h"
#include "framework/devices/Connectable.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// The clients of a Bpd scanner, and the thread that tells them its news, one by one and in their order.
///
/// Nobody else calls them. A client may well end his scan or close the scanner when he is told something, or
/// wait for another thread that does: then he waits for answers of the scanner, for its state lock, and for
/// whoever has that one. None of them may wait for him.
class BpdScanClients {
public:
  struct Client : ClientCallback<AsyncDataCallback> {
    Client(const ClientCallback& client) : ClientCallback(client) {}

    /// Held while he is called. Copies of the registration share it.
    std::shared_ptr<CriticalSection> calling = std::make_shared<CriticalSection>();
  };

  struct News {
    ScanDataKind kind;
    LONG jobOwner;
    DWORD handle;
    Data data;
  };

  explicit BpdScanClients(Connectable& scanner) : scanner_(scanner) {}

  ClientList<Client>& get() { return clients_; }
  /// Takes the client away, and waits until he is not being called any more: he may unload his callback then. When he
  /// is called on this very thread, he is not waited for. The caller holds no lock.
  void remove(LONG clientId);
  /// For the scanner's last close: what the clients have not heard yet is dropped. One who takes his time keeps
  /// the scanner, and is left alone.
  void stop();

  bool isWanted(ScanDataKind kind) const;
  /// Returns at once.
  void tell(News news);
  /// Returns when the clients have heard everything. For the transport's thread: so the scanner sends no faster
  /// than they take it. While a client's call waits for the scanner it returns at once.
  void keepPace();

  /// A client's call that may wait for the scanner, for its length. He has heard at its end what came of it,
  /// unless somebody takes his time.
  class Call {
  public:
    explicit Call(BpdScanClients& clients) : clients_(clients) { clients.count(1); }
    ~Call();
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;

  private:
    BpdScanClients& clients_;
  };

private:
  /// What the thread works on; it may outlive the scanner's use.
  struct Line {
    Event added{false};
    Event isEmpty{true, true};  // and the last news has been told
    std::atomic<DWORD> threadId = 0;
    CriticalSection lock;
    std::deque<News> news GUARDED_BY(lock);

    void add(News added);
    bool take(News& next);
    void clear();
  };

  std::shared_ptr<Line> getLine();
  void count(int calls);
  DWORD run(Line& line, ThreadRun& run);
  void tellAll(const News& news);
  void tell(const Client& client, const News& news);

  Connectable& scanner_;
  ClientList<Client> clients_;
  Event isCalled_;  // while there are calls
  CriticalSection lock_;
  int calls_ GUARDED_BY(lock_) = 0;
  std::shared_ptr<Line> line_ GUARDED_BY(lock_);  // from the first news to the last close, like its thread
  std::unique_ptr<Thread> thread_;
};

}  // namespace kiv
