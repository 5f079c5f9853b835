#pragma once

namespace kiv {

/// What the driver's windows, print processors and scanner programs ask the driver that draws, on a device context.
/// Besides, it answers the system's own QUERYESCSUPPORT, SETCOPYCOUNT and PASSTHROUGH.
enum Escape : int {
  // About settings, behind 4 bytes that mean nothing here.
  EDF_SEPARATOR_DEVMODE = 0x3FFA,   // for the page between two documents
  EDF_DEVMODES_MERGE = 0x3FFD,      // of several documents on one sheet
  EDF_DEVMODE_COMPATIBLE = 0x3FFE,  // whether two documents fit on one
  EDF_GET_PHYS_ATTRIB = 0x3FFF,     // without those 4

  // Copies of what a scanner has read.
  SCANNER_JOB = 0x4000,
  SCANNER_NUP = 0x4001,  // several pages on a sheet
  SCANNER_POSTER = 0x4002,
  SCANNER_FAST_PATH_COPY = 0x4003,
  SCANNER_MIRROR = 0x4004,
  kSetPageOrder = 0x4005,
  kSendCommands = 0x4006,
  IS_SCANNER_JOB = 0x7FFFFFEC,

  // What the printer's key holds. Older drivers that draw did not read it themselves.
  kSetTray = 0x7FFFFFED,
  kSetEdgeDetection = 0x7FFFFFEE,
  kSetMedia = 0x7FFFFFF0,
  kSetAlignment = 0x7FFFFFFC,

  kNotifyLifePage = 0x7FFFFFF5,
  SENDBITMAPESC = 0x7FFFFFF7,    // a picture that tells how to turn the paper
  WANTBITMAPESC = 0x7FFFFFF8,    // whether it wants that picture, and for which edge
  SENDFONTNAMEESC = 0x7FFFFFF9,  // 32 characters each: the fonts whose texts the journal may name
  ISQEMFESC = 0x7FFFFFFA,        // whether it writes a journal
  WRITEQEMFTOFILE = 0x7FFFFFFB,  // the journal is handed on as it is
  kSetPortFlag = 0x7FFFFFFD,
  kCountPages = 0x7FFFFFFE,
  kIsFedByHand = 0x7FFFFFFF,
};

}  // namespace kiv
