#pragma once
// The host: one process with the system library, where the programs of all users share the devices. It stands on the
// framework, the protocols, the description of the calls, and sharing/. Clients reach it through COM.
//
//   program/main.cpp         what the program is started for
//   ServerProcess            offers the host's class, and ends the process when nobody needs it any more
//     CoKivFactory           makes a CoKiv for each client
//       CoKiv                the public calls
//         ClientConnection   what the client has got, to be taken back when he goes, be it that he was killed
//         KivSystem          the only road into the system library, which is loaded while somebody needs it
//   EventClients             where the system library's events arrive, on the devices' threads
//     Outbox                 keeps them for one client's process, and tells him on a thread of its own
//   Service                  the same process as a service
//   Setup                    the same program as a tool of the installation
//
// Locks, in the order in which they may be taken:
//
//   1  one for each kind of list, while the system library makes it (CoKiv). That may take a search, and whoever wants
//      the same list waits for what it finds
//   2  one for the system library, while that starts and ends (KivSystem); then come the library's own
//   3  one for what a client has got (ClientConnection)
//   4  one for what he is to hear (Outbox)
//   5  all others, for a few steps in memory
//
// A device's thread that brings an event takes the last two kinds only. No client is called under any of them.
