#pragma once
// The transport of USB devices, a plug-in of the system library. It stands on the framework, the protocols and
// what all transports have in common; only the system library calls it, through the plug-in's exports.
//
//   Usb1DiscovererManager      a search: who is plugged in, and which interfaces are of one device
//     UsbDiscoverer ...        one for each kind of interface
//   UsbDevices                 what searches have found, by handle
//     UsbDevice                one interface: its ids, path and pipes
//
//   Usb1ConnectionManager      shares the one connection of each device
//     Usb1StackFactory ...     one for each kind of connection; Usb1ConnectionKinds.cpp shows what they make
//   Usb1VisitorManager         what can be done inside a connection, by name: Usb1Visitors.h
//
//   Usb1Main                   owns all this, for the device families that the product supports
//
// The first half is in search/, the second one in connections/. They need each other: a search asks printers for their
// serial numbers through connections, and a connection searches for a device that was lost.
//
// A search takes no lock that somebody may hold while he asks for one, and nobody waits for a search but the
// thread that runs it: a second one answers 170. So connections may search while they are made, and read
// threads when their device is lost.
//
// Locks, in the order in which they may be taken:
//
//   1  one for the start and end of the transport
//   2  one for the connections (Usb1ConnectionManager), then one for their factories, while they are made or taken
//      apart
//   3  the turn at an adapter, which is waited for only so long
//   4  all others: lists of filters, visitors and devices
//
// That of the discoverers is held while they look, and they may ask a printer through a connection; it has no place
// in this order. Only the one search under way takes it, and the transport's start and end.
