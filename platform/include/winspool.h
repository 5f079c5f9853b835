#pragma once
// Printers, documents, ports and print monitors. The program `spoolsv` keeps the documents, prints them and knows the
// ports; the registry lists all else below HKLM\SYSTEM\CurrentControlSet\Control\Print:
//
//   Printers\NAME    "Port"; "Monitor", the language monitor between spooler and port, if any; "Share Name";
//                    "Printer Driver", "Print Processor", "Datatype", "Default DevMode", "Attributes" and what else
//                    printers have. Below it PrinterDriverData
//   Monitors\NAME    "Driver", its library
//   Environments\Windows NT x86\Drivers\Version-3\NAME     "Driver", "Configuration File", "Dependent Files" ...
//   Environments\Windows NT x86\Print Processors\NAME      "Driver", its library in the drivers' folder
//
// Where these calls ask the spooler, they fail with 1722 when it does not run. They may be made from anywhere, also
// by a monitor inside a call of the spooler. Records that are read out have their texts behind them in the caller's
// buffer; a short buffer gets 122 and the size needed.

#include "winspool/documents.h"
#include "winspool/drivers.h"
#include "winspool/jobs.h"
#include "winspool/ports.h"
#include "winspool/printers.h"
