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
