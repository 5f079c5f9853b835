#pragma once
// Compiled into every program and module, on the Windows layer alone; everybody may use it. Each folder builds only on
// those before it:
//
//   base/       errors, locks, bytes, counted objects: what has no thread, no file and no registry
//   threads/    threads with one owner, and what they wait for; child processes
//   settings/   whose product this is, and what the registry says about it
//   log/        the product's one log, by categories
//   libraries/  modules bound by name, COM, the firewall
//   devices/    what the system library and its transport plug-ins share: observers, connections, visitors, searches
//
// tracer/ and plugin/ are modules for its tests.
