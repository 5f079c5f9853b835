#pragma once
#include "transports/common/StackFactory.h"
#include "transports/vud3/hcp/HcpConfigurationSession.h"
#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"
#include "transports/vud3/hcp/HcpUdpAdapter.h"

namespace kiv {

/// Makes the connections of the host-configuration protocol. They are for those who ask the questions, so it
/// is not among the factories that the transport offers. Raises what the network refuses.
template <class Top>
class HcpConnectionFactory : public StackFactory {
public:
  Connectable* doMake(Connectable* owner, const std::string& connectionName,
                      const std::string& transportString) override {
    auto adapter = std::make_unique<HcpUdpAdapter>(transportString);
    HcpUdpAdapter& wire = *adapter;
    auto stack = ConnectionStack::make(std::make_unique<Top>(), std::move(adapter));
    stack->top().setName(connectionName);
    stack->top().setSide(0, owner);
    wire.startReading();
    return keep(std::move(stack));
  }
};

using HcpDiscoveryConnectionFactory = HcpConnectionFactory<HcpDiscoveryProtocol>;
using HcpConfigurationConnectionFactory = HcpConnectionFactory<HcpConfigurationSession>;

}  // namespace kiv
