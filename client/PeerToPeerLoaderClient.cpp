#include "client/PeerToPeerLoaderClient.h"

#include "framework/base/CriticalSection.h"
#include "framework/base/Exception.h"
#include "framework/settings/Localize.h"

namespace kiv {
namespace {

CriticalSection lock;  // guards the instance, also while its library is bound
std::shared_ptr<PeerToPeerLoaderClient> instance;

}  // namespace

std::shared_ptr<PeerToPeerLoaderClient> PeerToPeerLoaderClient::getInstance() {
  CriticalSectionLock hold(lock);
  if (!instance) instance.reset(new PeerToPeerLoaderClient);
  return instance;
}

void PeerToPeerLoaderClient::destroyInstance() {
  std::shared_ptr<PeerToPeerLoaderClient> gone;
  CriticalSectionLock hold(lock);
  gone.swap(instance);
}

PeerToPeerLoaderClient::PeerToPeerLoaderClient() {
  bindError_ = guard([this] {
    library_.init(Localize::getInstance().getLocalId() + "rura.dll");
    isBound_ = true;
    isReady_ = library_.getFunction<int()>("Initialize")() == ERROR_SUCCESS;
  });
}

PeerToPeerLoaderClient::~PeerToPeerLoaderClient() {
  if (isReady_) guard([this] { library_.getFunction<int()>("Uninitialize")(); });
}

int PeerToPeerLoaderClient::startRemote(const std::string& host) {
  return isReady_ ? call("StartRemoteKiv", host) : bindError_;
}

int PeerToPeerLoaderClient::stopRemote(const std::string& host) {
  return isBound_ ? call("StopRemoteKiv", host) : bindError_;
}

int PeerToPeerLoaderClient::call(const char* name, const std::string& host) {
  return guard([&] {
    return library_.getFunction<int(const char*)>(name)(host.c_str() + (host.starts_with("\\\\") ? 2 : 0));
  });
}

}  // namespace kiv
