#pragma once
// The graphics driver: it makes pages for the printer of what programs draw. It stands on the framework. The system
// loads it for each device context of such a printer, and the driver's half for programs, ui/driver, beside it.
//
//   settings/     how a document is printed (DriverDevMode), and what is known about the printer. All windows go by it
//   PageSetup     what follows from the settings for the pages of one device context
//   device/       what the system calls (EntryPoints), for a device context each (PDEV)
//   journal/      keeps what a program draws (JournalDocument)
//   render/       draws the pages, and has the print engine make the printer's commands of them (RenderedDocument)
//
// Most documents come here twice, first in the program that draws, and again when the printer is ready:
//
//   program ------> device/ --> journal/ --> spooler
//   outside/qemf -> device/ --> render/ ---> print engine --> port           it plays the journal
