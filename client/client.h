#pragma once
// The client library, by which programs share the devices with all others. It has none itself: each call goes to the
// host of the computer that gave the client its id. It stands on the framework, the protocols and the description of
// the calls. Programs bind it by the class in loader/.
//
//   Exports                the public calls, and what is special about some of them
//     CallFrame            what they have in common: each works on a thread of its own, and leaves a trace
//       Clients            which computer gave which id
//       COMServers         the connections to the hosts, one for each computer
//         COMServer        kept by a thread; PeerToPeerLoaderClient starts the host where COM cannot
//     PrintBuffers         documents on their way to the host, with a PrintBuffer each
//     Lists                enumerations: the host answers a whole list, and the program's function is called here
//     EventHandlers        what the hosts tell, by kinds of events
//       EventSink          queues it, so that no host waits, and calls the program's functions on a thread of its own
//     HostProgram          steps of the installation, which are the host program's
//   ClientLifetime         from the first start to the last end
//
// Locks, in the order in which they may be taken:
//
//   1  those of a KivClient: for its id, while a host is asked for it, and for the library, while that starts and ends
//   2  one for the start and end of the library (ClientLifetime)
//   3  one for each document, while its data goes to the host (PrintBuffer)
//   4  one for the connections, while one is made or ended (COMServers)
//   5  one for what starts a host where COM cannot, while its library is bound (PeerToPeerLoaderClient)
//   6  all others, for a few steps in memory
//
// Under the first four another computer may be called: they are the program's own, so only its own calls wait. None is
// held while a function of the program runs. But the end of the library waits for those that are told of events, so
// these must not start or end it themselves.
