#pragma once
// The network transport ZEZ1, a plug-in of the system library. It stands on what all transports have in common and on
// what all programs on the network share; only the system library calls it, through the plug-in's exports.
//
//   Zez1Discoverer          searches for printers
//   Zez1Configurer          gives them addresses
//   Zez1ConnectionManager   connects them:   Zez1Session         outlives the printer's absence
//                                            Zez1NpaProtocol
//                                            Zez1Protocol        loses no byte and prints none twice
//                                            Zez1UdpAdapter
//
// Its folders: search/ has the first two, connections/ the rest, with what goes over the wire in Zez1Frame.h.
