#pragma once
// The byte and text formats that are spoken with devices, and those in which devices are remembered. Whoever talks to
// devices, or passes on what is said, compiles them in. Bytes from outside come through ByteReader, or through a parser
// with a fuzz target. Each folder builds only on those before it:
//
//   bytes/        reading and writing bytes, and the small fixed records
//   xml/          trees of named values, as XML and back
//   properties/   what is known of a device: its properties, and the store that keeps them
//   npa/          NPA packets: commands to a printer, its cache, its alerts
//   esc/          ESC commands: what scanners and older printers speak
//   objectstore/  the messages by which newer devices read and write their properties
