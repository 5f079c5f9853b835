#pragma once
// What is known of a printer and its ink, as libraries and programs of different makers hand it to each other. Their
// layout never changes.

#include <windows.h>

namespace kiv {

struct INKINFO {
  enum Style : DWORD { kTanks = 1, kTwoCartridges, kOneCartridge };

  DWORD InkStyle;
  // In per cent.
  LONG InkPercent1, InkPercent2, InkPercent3, InkPercent4, InkPercent5;
  LONG InkPercent6, InkPercent7, InkPercent8, InkPercent9, InkPercent10;
  DWORD iChangedCartCount1, iChangedCartCount2;
  DWORD iLogCartID1, iLogCartID2;
  DWORD iPhysCartID1, iPhysCartID2;
  DWORD iSavedCartID1, iSavedCartID2;
  DWORD iCart1AlignRequired, iCart2AlignRequired;
};
static_assert(sizeof(INKINFO) == 84);

struct ALIGNINFO {
  DWORD iAlignmentType;
  DWORD iAlign1, iAlign2, iAlign3, iAlign4, iAlign5, iAlign6, iAlign7, iAlign8, iAlign9;
  DWORD iAlign10, iAlign11, iAlign12, iAlign13, iAlign14, iAlign15, iAlign16, iAlign17;
};
static_assert(sizeof(ALIGNINFO) == 72);

/// As the printer reported them.
struct STATUSERROR {
  BYTE* lpAlertStatusBytes;
  int iAlertStatusCount;
};

struct STATUSINFO {
  enum Status {
    kSilent,
    kReady,
    kPrinting,
    kBusy,
    kNeedsHelp,
    kStillBusy,
    kCopying,
    kScanning,
    kFaxing,
    kStopped,  // and needs help
    kInUse,    // by somebody else
    kAsked,    // and has not answered yet
    kReplaced  // another printer has its address
  };

  int iStatus;
  STATUSERROR* lpStatusError;
  int iMedia;  // what lies in the trays
  int iMedia2;
  INKINFO* lpInk;
  ALIGNINFO* lpAlign;
};

struct PORTINFO {
  enum Type : DWORD {
    kParallel = 1,
    kOtherParallel,
    kUsb,
    kSerial,
    kNetwork,  // there are three kinds
    kLastNetwork = 7,
    kUnknown = 9,    // the status program has found no such printer
    kNeverSeen = 10  // it has not looked yet: then the driver says so
  };
  static constexpr bool isNetwork(DWORD type) { return type >= kNetwork && type <= kLastNetwork; }

  DWORD iPortType;
  DWORD iBidiLevel;  // how much the printer can say
  char SerialNumber[32];
  DWORD iRes;
};
static_assert(sizeof(PORTINFO) == 44);

struct UPDPROXYINFO {
  char* lpProxy;
  int iPort;
};

struct SUBNETINFO {
  char Subnet[16];  // 10.0.0.255
};
static_assert(sizeof(SUBNETINFO) == 16);

struct PRINTERPORTINFO {
  char PortName[32];
  char IPAddress[16];
  char Model[32];
  char MACAddress[32];
  char reserved[4];
  int Printer_installed;
  int Printer_configured;
};
static_assert(sizeof(PRINTERPORTINFO) == 124);

}  // namespace kiv
