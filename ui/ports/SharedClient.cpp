/*
 * Shares one client among its holders through a weak pointer, which does not keep it alive.
 */
#include "ui/ports/SharedClient.h"

#include "framework/base/Guarded.h"
#include "ui/ports/PortsApp.h"

namespace kiv {
namespace {

Guarded<std::weak_ptr<KivClient>> shared;

}  // namespace

std::shared_ptr<KivClient> SharedClient::acquire() {
  return shared.change([](std::weak_ptr<KivClient>& known) {
    auto client = known.lock();
    // Looked up and made in one change, so two callers cannot make two.
    if (!client) known = client = std::make_shared<KivClient>(portsApp().getModule(), "", false);
    return client;
  });
}

std::shared_ptr<KivClient> SharedClient::find() {
  return shared.get().lock();
}

}  // namespace kiv
