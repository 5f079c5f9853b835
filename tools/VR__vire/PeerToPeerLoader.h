#pragma once
// The interface of the loader server, as its callers have to know it too. No request has any data, and each reply is
// one signed number of 32 bits: 0, or a code.

#include <rpc.h>

namespace kiv::PeerToPeerLoader {

constexpr char kProtocol[] = "ncacn_ip_tcp";
constexpr RPC_SYNTAX_IDENTIFIER kId = {
    {0x7D775E13, 0xBC1E, 0x49EC, {0xA6, 0x27, 0x95, 0xEA, 0xBE, 0x6D, 0x52, 0x8B}}, {1, 0}};

enum Operation : UINT {
  kStartKivSystem,  // for every computer, without a login
  kStopKivSystem,   // likewise
  kStopServer,      // for the server's own; others get 5
};

/// With the stubs; in the server alone.
extern const RPC_SERVER_INTERFACE kServerInterface;

}  // namespace kiv::PeerToPeerLoader
