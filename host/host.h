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
