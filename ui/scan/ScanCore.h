#pragma once
// The scan core: the library that drives the scanner and brings what it scans to a printer, a file or a program. It
// lies beside the program that uses it, in a file whose name ends in "scw.dll", and exports eight functions: four make
// an object each (CreateScanCoreInstance ...), four take them back.
//
// The objects are made by another compiler: what counts is the place of a function in its object's table, from 0. So no
// destructor is virtual, and places without a use answer -7. Functions answer 0 when all went well; what else they
// answer stands in ScanResults.h. Texts and numbers behind an address are copied during the call.
//
// Pictures are blocks of global memory (Image.h). All functions are called on one thread, and return when they are
// done.

#include <heapapi.h>

#include "api/ForEach.h"

namespace kiv {

/// Called on the caller's thread while a function works. Whatever is kCancelScan cancels it.
using ScanProgressFunction = int(CALLBACK*)(int percent, int reserved);
constexpr int kCancelScan = -25;

constexpr int kNoSuchFunction = -7;
#define SCAN_CORE_UNUSED(...) KIV_RESCAN(SCAN_CORE_PLACE(__VA_ARGS__))
#define SCAN_CORE_PLACE(place, ...) \
  virtual int unused##place() {     \
    return kNoSuchFunction;         \
  }                                 \
  __VA_OPT__(SCAN_CORE_AGAIN KIV_PARENTHESES(__VA_ARGS__))
#define SCAN_CORE_AGAIN() SCAN_CORE_PLACE

/// How to scan. New ones have the whole glass at 150 x 150 in colour, and all else 0 or empty.
struct ScanInfo {
  enum ColourMode : int32_t { kBlackAndWhite, kGrey, kColour };
  /// In inches.
  struct Area {
    float x, y, width, height;
  };
  SCAN_CORE_UNUSED(0, 1, 2)
  virtual int setScanType(const int32_t* type) = 0;
  SCAN_CORE_UNUSED(4)
  virtual int setColourMode(const int32_t* mode) = 0;
  SCAN_CORE_UNUSED(6, 7, 8)
  virtual int setResolution(const int32_t* x, const int32_t* y) = 0;
  SCAN_CORE_UNUSED(10, 11)
  virtual int setArea(float left, float top, float width, float height) = 0;
  SCAN_CORE_UNUSED(13)
  virtual const Area* getArea() = 0;
  /// Empty: the first one.
  virtual int setDeviceName(const char* name) = 0;
  SCAN_CORE_UNUSED(16)
  virtual int setProgress(ScanProgressFunction function) = 0;
  SCAN_CORE_UNUSED(18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29)
  virtual int setContent(const int32_t* content) = 0;
};

/// What to do with a picture after the scan.
struct ImgInfo {
  /// Counted the other way round than those of a scan.
  enum ColourMode : int32_t { kColour, kGrey, kBlackAndWhite };
  SCAN_CORE_UNUSED(0, 1, 2, 3)
  virtual int setColourMode(const int32_t* mode) = 0;
  SCAN_CORE_UNUSED(5)
  virtual int setDither(const int32_t* kind) = 0;
  SCAN_CORE_UNUSED(7)
  virtual int setThreshold(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(9)
  virtual int setGamma(float value) = 0;
  SCAN_CORE_UNUSED(11)
  virtual int setBrightness(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(13)
  virtual int setContrast(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(15)
  virtual int setInvert(const int32_t* isOn) = 0;
  SCAN_CORE_UNUSED(17)
  virtual int setDeskew(const int32_t* isOn) = 0;
  SCAN_CORE_UNUSED(19)
  virtual int setRotation(const int32_t* degrees) = 0;
  SCAN_CORE_UNUSED(21)
  virtual int setCropTolerance(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(23)
  virtual int setHueAngle(const int32_t* degrees) = 0;
  SCAN_CORE_UNUSED(25)
  virtual int setSaturation(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(27)
  virtual int setSharpness(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(29)
  virtual int setWhitePoint(const int32_t* value) = 0;
  SCAN_CORE_UNUSED(31, 32, 33)
  virtual int setProgress(ScanProgressFunction function) = 0;
};

/// Where to send a picture.
struct SCSendInfo {
  enum Destination : int { kPrinter, kFile, kEmail, kApplication, kClipboard, kFax, kWallpaper };
  SCAN_CORE_UNUSED(0)
  virtual int setDestination(int destination) = 0;
  SCAN_CORE_UNUSED(2, 3, 4, 5, 6)
  /// To be sent in place of a scan.
  virtual int setSourceFile(const char* path) = 0;
  SCAN_CORE_UNUSED(8, 9, 10, 11, 12)
  virtual int setFileName(const char* path) = 0;
  SCAN_CORE_UNUSED(14)
  virtual int setOcr(int isOn) = 0;
  SCAN_CORE_UNUSED(16)
  virtual int setFastPath(int isOn) = 0;
  SCAN_CORE_UNUSED(18)
  virtual int setApplicationPath(const char* path) = 0;
  SCAN_CORE_UNUSED(20, 21, 22, 23, 24, 25, 26)
  virtual int setJobName(const char* name) = 0;
  SCAN_CORE_UNUSED(28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38)
  virtual int setApplicationKind(const int32_t* kind) = 0;
};

struct ScannerStatus {
  enum Flags : uint32_t {
    kReady = 0x1,
    kBusy = 0x2,
    kError = 0x4,
    kWarming = 0x8,
    kOffline = 0x10,
    kPowerSave = 0x20,
    kFeederEmpty = 0x40,
    kFeederLoaded = 0x80,
    kPaperJam = 0x100,
  };
  uint32_t flags;
  uint32_t warmUpSeconds;
};

/// A scanner that the system knows.
struct ScanDeviceRecord {
  char unused0[788];
  char name[260];
  char unused1048[524];
};
static_assert(sizeof(ScanDeviceRecord) == 1572);

struct ScanCore {
  using FileName = char[260];
  SCAN_CORE_UNUSED(0)
  /// Sends a picture. With an empty handle it is a new one, which comes back there: a scan, or the source file.
  virtual int acquire(HGLOBAL* image, ScanInfo* scan, ImgInfo* processing, SCSendInfo* sending) = 0;
  virtual int load(const char* path, HGLOBAL* image) = 0;
  /// The last two are 0 and 1.
  virtual int scan(HGLOBAL* image, ScanInfo* scan, int, int) = 0;
  /// From the top of the page, one after the other. `more` is not 0 as long as there is another one to ask for; the
  /// call behind the last one brings none. The number is 19.
  virtual int getPreviewBand(HGLOBAL* band, int32_t* more, int, ScanInfo* scan) = 0;
  /// Answers the record.
  virtual ScannerStatus* getStatus(ScannerStatus* status, int) = 0;
  /// Frees the image and puts a new one into the handle.
  virtual int process(HGLOBAL image, HGLOBAL* processed, ImgInfo* processing) = 0;
  /// What runs, and a preview that is not at its end. May be called by progress functions.
  virtual int cancel() = 0;
  SCAN_CORE_UNUSED(8, 9)
  /// The part of the image, in pixels from its upper left corner, that is not white: 0 when there is one.
  virtual int findCrop(HGLOBAL image, int tolerance, RECT* crop) = 0;
  /// The names end in a zero each, and the last one in two.
  virtual int sendPanelList(ScanInfo* scan, int codePage, const char* names) = 0;
  virtual int getPanelCodeType(ScanInfo* scan) = 0;
  SCAN_CORE_UNUSED(13, 14)
  /// With 320 bytes to work in.
  virtual int preparePanelList(ScanInfo* scan, void* workArea) = 0;
  SCAN_CORE_UNUSED(16)
  /// The pictures that lie on one image, in pixels from its lower left corner, at most getMostRegions. The numbers are
  /// 13 and 245.
  virtual int findRegions(HGLOBAL image, int32_t* count, RECT* regions, int, int) = 0;
  /// Each into a file of its own, whose name comes back.
  virtual int scanRegions(ScanInfo* scan, int count, const ScanInfo::Area* regions, FileName* names,
                          ScanProgressFunction progress) = 0;
  virtual int getMostRegions() = 0;
  SCAN_CORE_UNUSED(20)
  /// Fills in as many records as the count says, and counts all scanners. Without records it only counts.
  virtual int getDevices(ScanInfo* scan, ScanDeviceRecord* records, int32_t* count) = 0;
};

#undef SCAN_CORE_UNUSED
#undef SCAN_CORE_PLACE
#undef SCAN_CORE_AGAIN

}  // namespace kiv
