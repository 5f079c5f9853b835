#pragma once
// What all windows of the product are made of, compiled into each library that shows some. It builds on the framework
// and on the driver's settings, and keeps nothing that two libraries would share. Its classes are made and used by
// value.
//
//   registry/   the registry keys of printers and models, the log of the windows, the records that tell of a printer
//   options/    what this product can do and what it is called, by named options; the table of all of them
//   services/   libraries of others that may be missing, files of settings, help, message boxes, other programs
//   links/      links into the web, languages and countries, drawing without flicker
//   controls/   pictures, buttons, labels, ink levels, tips
//   offered/    more controls, which no window needs by now
//   dialogs/    the dialogs that several windows open, wizards, balloons, windows that paint their controls
//   shell/      shortcuts, names of files, the shell's folders, a tree of them, and a dialog that asks for one
//   vrkautil/   the few functions that other programs find by number
//
// Each builds on those above it; registry/ and options/ also need each other, as links/ and controls/ do.
