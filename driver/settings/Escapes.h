#pragma once

namespace kiv {

/// What the driver's windows, print processors and scanner programs ask the driver that draws, on a device context.
enum Escape : int {
  kIsSupported = 8,    // QUERYESCSUPPORT: whether it knows the code in the input
  kSetCopyCount = 17,  // SETCOPYCOUNT
  kPassThrough = 19,   // PASSTHROUGH: commands for the printer, behind their count

  // About settings, behind 4 bytes that mean nothing here.
  kMakeSeparator = 0x3FFA,  // those of the page between two documents
  kMergeSettings = 0x3FFD,  // of several documents on one sheet
  kAreCompatible = 0x3FFE,
  kGetPhysicalAttributes = 0x3FFF,  // without those 4

  // Copies of what a scanner has read.
  kSetScannerJob = 0x4000,
  kSetScannerPages = 0x4001,
  kSetScannerPoster = 0x4002,
  kCopyAtOnce = 0x4003,
  kSetMirror = 0x4004,
  kSetPageOrder = 0x4005,
  kSendCommands = 0x4006,
  kIsScannerJob = 0x7FFFFFEC,

  // What the printer's key holds. Older drivers that draw did not read it themselves.
  kSetTray = 0x7FFFFFED,
  kSetEdgeDetection = 0x7FFFFFEE,
  kSetMedia = 0x7FFFFFF0,
  kSetAlignment = 0x7FFFFFFC,

  kNotifyLifePage = 0x7FFFFFF5,
  kSendInstruction = 0x7FFFFFF7,  // a picture that tells how to turn the paper
  kWantsInstruction = 0x7FFFFFF8,
  kSendFontNames = 0x7FFFFFF9,  // 32 characters each: the fonts whose texts the journal may name
  kIsJournaling = 0x7FFFFFFA,
  kWriteRawJournal = 0x7FFFFFFB,
  kSetPortFlag = 0x7FFFFFFD,
  kCountPages = 0x7FFFFFFE,
  kIsFedByHand = 0x7FFFFFFF,
};

}  // namespace kiv
