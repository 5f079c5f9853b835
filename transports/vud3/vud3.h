#pragma once
// The network transport VUD3, a plug-in of the system library. It stands on what all transports have in common and on
// what all programs on the network share; only the system library calls it, through the plug-in's exports.
//
//   Vud3Discoverer          a search: the HcpDiscoverer asks who is there; reports each function of each device
//   Vud3Configurer          gives a device another address
//   Vud3ConnectionManager   the connections to printers, scanners and panels, shared among their users
//   Vud3HidReportListener   the buttons of all devices, and what these know about this computer
//
// Its folders: search/ has the first two, which ask with the host-configuration protocol in hcp/, and connections/ the
// others. hcp/ needs nothing of the rest.
//
// No thread holds a lock while it hands something up. One that reads waits for nobody; every other wait ends when the
// connection is closed. Locks are taken in this order: a session's turn, a protocol's request, and those that guard
// single values.
