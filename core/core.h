#pragma once
// The system library: one object for each device, shared by all programs that use the device at once. It
// stands on the framework and the protocols; only the exports of the library call it.
//
//   Printers, Scanners, Hids     one handle object for each device handle that anybody uses
//     PrinterHandle ...          which client has it open, and whose job runs
//       Printer ...              the device: its family's states, its properties, its long-lived tasks
//         Task                   one exchange with the device, or one step of a job
//           Transports           the connections and visitors of the plug-ins
//
// Its folders, from the exports down: calls/ asks handles/, which ask printing/, scanning/ and panels/, which stand on
// device/. Three calls go back: a record loads its device (DeviceRecords), a search makes one to write its record
// (DeviceFactory), and a scan tells the printer beside it (CpdScanner).
//
// Who owns what. Everything got is held by an object and given back when that goes, on every way out:
//
//   a device in use              what DeviceRegistry::find and acquire answer
//   a connection, and its use    Connection
//   a visitor                    visit(), exchange()
//   a place among the observers  Attachment, for tasks that live on a stack
//
// Whoever leaves last deletes. A delivery of a transport can sit in a client's callback, and the client may
// wait there for a close of this same device. So nobody waits for a delivery: it holds the device
// (Connectable::hold), and when the device was closed meanwhile, the delivery's end deletes it, with the
// tasks that live as long as the device. Hence
//   - the last close gives back all that the device has of its transport, detaches the long-lived tasks and
//     makes them forget their clients: nothing is delivered any more;
//   - a destructor frees memory and calls nobody. It may run on any thread, also after the library's end.
//
// Locks, in the order in which they may be taken:
//
//   0  one for each client of a Bpd scanner, while he is called (BpdScanClients). Who takes his registration away
//      waits for that one call, and nobody else does
//   1  one for the changes of a printer's alert registrations, with the exchanges that they need
//   2  one for the property writes of a printer, and one for the end of its queue
//   3  a device's state lock (StateMachine). It puts the work of a job in order, and tasks wait for the device
//      under it, for minutes at worst: so a printer's other clients go past it (JobGate). Behind it comes the turn
//      at a Bpd printer's connection
//   4  the transports' own, and the start of a plug-in
//   5  one for the clients of each button panel and kind of event (HidClients). They are called under it,
//      also when the first open of the panel tells them that it is there
//   6  all others: registries, open counts, texts, caches, lists of clients and observers. They are held for
//      a few steps in memory, or to read a record; no client, device or transport is called under them
//
// A client's function may be called under the locks 0, 3 and 5. The host's only leave a copy for the client's process
// and return at once. But scan data waits for the client whose scan it is, on a thread that has no lock of the others.
//
// Who may wait for whom:
//
//   a client's thread      for any lock, but never for another client's print job; for the device, as long as the
//                          transport's limits allow; and for threads that it started, such as the worker of an
//                          exchange or the writer of a job
//   such a worker          for the device. It never takes a state lock that is held while it is waited for
//   a transport's thread   for nobody, but a panel's for the clients of that panel, and a Bpd scanner's for
//                          its clients as BpdScanClients says. It takes locks of the last two kinds only,
//                          sends nothing itself, and changes a state by StateMachine::replace
