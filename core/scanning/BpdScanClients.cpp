#include "core/scanning/BpdScanClients.h"

#include "framework/log/Logger.h"

namespace kiv {
namespace {

constexpr DWORD kPatience = 100;  // with clients who take their time, at the end of a call

}  // namespace

void BpdScanClients::remove(LONG clientId) {
  std::shared_ptr<Client> client = clients_.find(clientId);
  clients_.remove(clientId);
  if (client) CriticalSectionLock wait(*client->calling);
}

void BpdScanClients::Line::add(News more) {
  {
    CriticalSectionLock lock(this->lock);
    news.push_back(std::move(more));
    isEmpty.reset();
  }
  added.set();
}

bool BpdScanClients::Line::take(News& next) {
  CriticalSectionLock lock(this->lock);
  if (news.empty()) {
    isEmpty.set();
    return false;
  }
  next = std::move(news.front());
  news.pop_front();
  return true;
}

void BpdScanClients::Line::clear() {
  CriticalSectionLock lock(this->lock);
  news.clear();
  isEmpty.set();
}

void BpdScanClients::stop() {
  std::unique_ptr<Thread> thread;
  {
    CriticalSectionLock lock(lock_);
    if (line_) line_->clear();
    line_ = nullptr;
    thread = std::move(thread_);
  }
  if (thread) thread->stop(kPatience);
}

bool BpdScanClients::isWanted(ScanDataKind kind) const {
  bool isWanted = false;
  clients_.forEach([&](const Client& client) { isWanted |= (client.mask & kind) != 0; });
  return isWanted;
}

void BpdScanClients::tell(News news) {
  CriticalSectionLock lock(lock_);
  if (!thread_) {
    auto line = std::make_shared<Line>();
    auto thread = std::make_unique<Thread>(
        [this, line, held = scanner_.hold()](ThreadRun& run) { return this->run(*line, run); });
    thread->launch();
    line_ = std::move(line);
    thread_ = std::move(thread);
  }
  line_->add(std::move(news));
}

std::shared_ptr<BpdScanClients::Line> BpdScanClients::getLine() {
  CriticalSectionLock lock(lock_);
  return line_;
}

void BpdScanClients::keepPace() {
  std::shared_ptr<Line> line = getLine();
  if (!line) return;
  const HANDLE events[] = {line->isEmpty.getHandle(), isCalled_.getHandle()};
  WaitForMultipleObjects(2, events, FALSE, INFINITE);
}

void BpdScanClients::count(int calls) {
  CriticalSectionLock lock(lock_);
  calls_ += calls;
  if (calls_ > 0)
    isCalled_.set();
  else
    isCalled_.reset();
}

BpdScanClients::Call::~Call() {
  clients_.count(-1);
  std::shared_ptr<Line> line = clients_.getLine();
  if (line && line->threadId != GetCurrentThreadId()) line->isEmpty.wait(kPatience);
}

DWORD BpdScanClients::run(Line& line, ThreadRun& run) {
  line.threadId = GetCurrentThreadId();
  const HANDLE events[] = {run.getStopEvent(), line.added.getHandle()};
  while (!run.isStopping()) {
    News news;
    if (line.take(news))
      tellAll(news);
    else
      WaitForMultipleObjects(2, events, FALSE, INFINITE);
  }
  return ERROR_SUCCESS;
}

void BpdScanClients::tellAll(const News& news) {
  clients_.forEach([&](const Client& client) {
    if (!(client.mask & news.kind)) return;
    CriticalSectionLock calling(*client.calling);
    std::shared_ptr<Client> now = clients_.find(client.clientId);
    if (now && now->calling == client.calling) tell(client, news);  // else he has just gone
  });
}

/// What a client raises is his own affair.
void BpdScanClients::tell(const Client& client, const News& news) {
  auto logData = [&](const char* what, LONG number) {
    if (news.kind != SCAN_DATA) return;
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("BpdScanAsyncDataTask::handleScanDataCallbacks() ") << what << number; });
  };
  logData("scan data cliendID=", client.clientId);
  guard([&] {
    int answer = client.callback(client.clientId, news.jobOwner, news.handle, news.kind, news.data.data(),
                                 static_cast<DWORD>(news.data.size()));
    logData("callback returned ", answer);
  });
}

}  // namespace kiv
