/*
 * Writes each setter's call to the diary and keeps the few values that count. A setter stores its
 * value first, if it keeps one, then passes it with its place to its class's note(), which adds
 * the object's name and calls noteSetting(). That returns 0, which becomes the setter's own
 * result, so no setting is refused here. Numbers given by pointer are read at once, so those
 * pointers must not be null, and text that is kept is copied.
 */
#pragma once
// The three objects with settings. Most of them are only noted in the log; those that count here are members.

#include <sstream>
#include <string>

#include "outside/scw/Diary.h"
#include "outside/scw/Glass.h"
#include "ui/scan/ScanCore.h"

namespace kiv {

// One line for each call, with blanks between the values: setArea(0, 0, 8.5, 11) gives "ScanInfo
// 12 0 0 8.5 11". The place is the one in the object's table of virtual functions, as
// ScanCore_test.cpp checks for some of them.
template <class... Values>
int noteSetting(const char* object, int place, Values... values) {
  std::ostringstream line;
  line << object << ' ' << place;
  ((line << ' ' << values), ...);
  diary().note(line.str());
  return 0;
}
// A stream would print a function pointer as a bool, so the log gets a word instead.
inline const char* nameOf(ScanProgressFunction function) {
  return function ? "function" : "null";
}

class Scanning final : public ScanInfo {
public:
  // Until a program sets something, 8.5 by 11 inches at 150 dpi in colour.
  Sampling sampling{{0, 0, 8.5, 11}, 150, 150, kColour};
  std::string scanner;
  ScanProgressFunction progress = nullptr;
  /// The scanner that was named last: whoever asks for a status does not say which one he means.
  static inline std::string lastScanner;

  int setScanType(const int32_t* type) override { return note(3, *type); }
  int setColourMode(const int32_t* mode) override {
    sampling.mode = static_cast<ColourMode>(*mode);
    return note(5, *mode);
  }
  int setResolution(const int32_t* x, const int32_t* y) override {
    sampling.xDpi = *x, sampling.yDpi = *y;
    return note(9, *x, *y);
  }
  int setArea(float left, float top, float width, float height) override {
    sampling.area = {left, top, width, height};
    return note(12, left, top, width, height);
  }
  // The comma notes the call and then hands out the member itself, so the pointer also shows what
  // a later setArea() stores, and is good as long as this object is.
  const Area* getArea() override { return note(14), &sampling.area; }
  // Assigned from right to left: scanner, then lastScanner, which all objects of this class share.
  int setDeviceName(const char* name) override { return note(15, lastScanner = scanner = name); }
  int setProgress(ScanProgressFunction function) override { return note(17, nameOf(progress = function)); }
  int setContent(const int32_t* content) override { return note(30, *content); }

private:
  template <class... Values>
  static int note(int place, Values... values) {
    return noteSetting("ScanInfo", place, values...);
  }
};

class ImageProcessing final : public ImgInfo {
public:
  int colourMode = kColour;
  bool isInverted = false;
  ScanProgressFunction progress = nullptr;

  int setColourMode(const int32_t* mode) override { return note(4, colourMode = *mode); }
  int setDither(const int32_t* kind) override { return note(6, *kind); }
  int setThreshold(const int32_t* value) override { return note(8, *value); }
  int setGamma(float value) override { return note(10, value); }
  int setBrightness(const int32_t* value) override { return note(12, *value); }
  int setContrast(const int32_t* value) override { return note(14, *value); }
  // Every number but 0 turns it on, and the log shows the bool: 5 is noted as 1.
  int setInvert(const int32_t* isOn) override { return note(16, isInverted = *isOn != 0); }
  int setDeskew(const int32_t* isOn) override { return note(18, *isOn); }
  int setRotation(const int32_t* degrees) override { return note(20, *degrees); }
  int setCropTolerance(const int32_t* value) override { return note(22, *value); }
  int setHueAngle(const int32_t* degrees) override { return note(24, *degrees); }
  int setSaturation(const int32_t* value) override { return note(26, *value); }
  int setSharpness(const int32_t* value) override { return note(28, *value); }
  int setWhitePoint(const int32_t* value) override { return note(30, *value); }
  int setProgress(ScanProgressFunction function) override { return note(34, nameOf(progress = function)); }

private:
  template <class Value>
  static int note(int place, Value value) {
    return noteSetting("ImgInfo", place, value);
  }
};

class Sending final : public SCSendInfo {
public:
  int destination = kPrinter;
  std::string sourceFile, fileName, applicationPath, jobName;

  int setDestination(int to) override { return note(1, destination = to); }
  int setSourceFile(const char* path) override { return note(7, sourceFile = path); }
  int setFileName(const char* path) override { return note(13, fileName = path); }
  int setOcr(int isOn) override { return note(15, isOn); }
  int setFastPath(int isOn) override { return note(17, isOn); }
  int setApplicationPath(const char* path) override { return note(19, applicationPath = path); }
  int setJobName(const char* name) override { return note(27, jobName = name); }
  int setApplicationKind(const int32_t* kind) override { return note(39, *kind); }

private:
  template <class Value>
  static int note(int place, Value value) {
    return noteSetting("SCSendInfo", place, value);
  }
};

}  // namespace kiv
