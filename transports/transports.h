#pragma once
// The plug-ins of the system library: each finds the devices on one kind of connection, and connects them. They stand
// on the framework and the protocols; the system library calls them by the functions in common/TransportExports.h.
//
//   usb/ vud3/ zez1/          the plug-ins; usb.h, vud3.h and zez1.h have a map of each
//   ip/                       what those on the network need: sockets, addresses, searches; see IpLibrary.h
//   common/                   compiled into each of them:
//     TransportLifetime         a plug-in's start and its end
//     ConnectionStack           a connection, with its components from the device down to the wire
//     Reader                    the thread that brings up what a device sends, and keeps the device meanwhile
//     RecoverableLink           what lies below a session that outlives the absence of its device
//     NamedVisitor, VisitAs     what the system library has done inside a connection
//     OverlappedFile, Transfer  reads and writes that can end early
//     protocols/                the components between the device and its wire; see Protocol.h
