#include "outside/scw/Core.h"

#include <shlobj.h>

#include <algorithm>
#include <cstring>

#include "framework/base/Exception.h"
#include "framework/threads/Application.h"
#include "outside/scw/printPicture.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

constexpr char kFolder[] = "C:\\scan";
constexpr int kMostRegions = 12;
constexpr int kBandRows = 100;
constexpr int kNoCrop = 1;

/// What a picture becomes at its destination, and the result when it does not get there.
struct Way {
  const char* file;  // in the folder for pictures, or null
  SendResult failure;
};
constexpr Way kWays[] = {
    {nullptr, SCANCORE_ERROR_SENDINGTOPRINTER},       {nullptr, SCANCORE_ERROR_SENDINGTOFILE},
    {"email", SCANCORE_ERROR_SENDINGTOEMAIL},         {"application", SCANCORE_ERROR_SENDINGTOAPPLICATION},
    {"clipboard", SCANCORE_ERROR_SENDINGTOCLIPBOARD}, {"fax", SCANCORE_ERROR_SENDINGTOFAX},
    {"wallpaper", SCANCORE_ERROR_SENDINGTOWALLPAPER},
};

std::string getProfile() {
  char desktop[MAX_PATH] = "";
  SHGetSpecialFolderPathA(nullptr, desktop, CSIDL_DESKTOPDIRECTORY, TRUE);
  const std::string path = desktop;
  return path.substr(0, path.rfind('\\'));
}

/// Answers the picture's path. Whoever comes first owns the folder: who may not write there has one in his profile.
std::string keepPicture(HGLOBAL image, const std::string& name) {
  const auto keepIn = [&](const std::string& folder) {
    const std::string path = folder + '\\' + name + ".bmp";
    CreateDirectoryA(folder.c_str(), nullptr);
    savePicture(image, path);
    return path;
  };
  try {
    return keepIn(kFolder);
  } catch (const Exception&) {
    return keepIn(getProfile() + "\\scan");
  }
}

const Scanning& own(ScanInfo* scan) {
  return *static_cast<Scanning*>(scan);
}

void expectSize(const Sampling& sampling) {
  if (!(sampling.area.width > 0 && sampling.area.height > 0) || sampling.xDpi <= 0 || sampling.yDpi <= 0 ||
      sampling.columns() == 0 || sampling.rows() == 0)
    throw Exception("There is nothing to scan", SCANCORE_INVALID_ARGUMENT_PASSED);
}

Image sample(const Glass& glass, const Sampling& sampling, int firstRow, int rows, Progress& progress) {
  Image image = sampling.makeImage(rows);
  const ImageView view(image);
  for (int row = 0; row < rows; ++row) {
    progress.report(99);
    glass.sample(sampling, firstRow + row, view.row(row));
  }
  return image;
}

}  // namespace

/// Takes the answer from the diary when it has one.
template <class Work>
int Core::answer(int place, Work work) {
  const std::string name = std::to_string(place);
  const auto told = diary().takeAnswer(name);
  const int result = told ? std::atoi(told->front().c_str()) : guard(work);
  diary().note("ScanCore " + name + " = " + std::to_string(result));
  return result;
}

Progress Core::begin(ScanProgressFunction function) {
  isCancelled_ = false;
  return Progress(function, isCancelled_);
}

Image Core::scanGlass(const Scanning& scan, Progress& progress) {
  expectSize(scan.sampling);
  preview_.reset();
  GlassScan glass(module_, scan.scanner);
  glass.finish(progress);
  return sample(glass.glass(), scan.sampling, 0, scan.sampling.rows(), progress);
}

int Core::scan(HGLOBAL* image, ScanInfo* scan, int, int) {
  return answer(3, [&] {
    Progress progress = begin(own(scan).progress);
    *image = scanGlass(own(scan), progress).release();
  });
}

int Core::getPreviewBand(HGLOBAL* band, int32_t* more, int, ScanInfo* scan) {
  *more = 1;
  const int result = answer(4, [&] {
    const Sampling& sampling = own(scan).sampling;
    expectSize(sampling);
    // Whatever goes wrong, the next preview begins anew.
    auto preview = std::move(preview_);
    if (!preview) preview.reset(new Preview{GlassScan(module_, own(scan).scanner)});
    Progress progress = begin(own(scan).progress);
    const int rows = std::min(kBandRows, sampling.rows() - preview->nextRow);
    if (rows <= 0) {
      preview->scan.finish(progress);
      *more = 0;
      return;
    }
    const int first = std::exchange(preview->nextRow, preview->nextRow + rows);
    preview->scan.waitFor(sampling.area.y + 1.0 * preview->nextRow / sampling.yDpi, progress);
    *band = sample(preview->scan.glass(), sampling, first, rows, progress).release();
    preview_ = std::move(preview);
  });
  if (result) preview_.reset();
  return result;
}

int Core::cancel() {
  return answer(7, [&] {
    isCancelled_ = true;
    preview_.reset();
  });
}

Image Core::acquireNew(const Scanning& scan, const ImageProcessing& processing, const Sending& sending,
                       Progress& progress) {
  try {
    const Image image =
        sending.sourceFile.empty() ? scanGlass(scan, progress) : loadPicture(sending.sourceFile);
    return kiv::process(image.get(), {processing.colourMode, processing.isInverted}, progress);
  } catch (const Exception& failure) {
    const int result = failure.getCode() == SCANCORE_SCAN_STOPPED ? SCANCORE_SCAN_CANCEL
                       : failure.getCode() == SCANCORE_DIB_ERROR  ? SCANCORE_ERROR_INDIB
                                                                  : ERROR_CAN_NOT_SCAN;
    throw Exception(failure.getMessage(), result);
  }
}

/// On paper, or as a BMP file, whatever its name says.
void Core::deliver(HGLOBAL image, const Sending& sending) {
  if (sending.destination < 0 || sending.destination >= std::ssize(kWays))
    throw Exception("There is no such destination", ERROR_CAN_NOT_SCAN);
  const Way& way = kWays[sending.destination];
  const int code = guard([&] {
    if (sending.destination == SCSendInfo::kPrinter) return printPicture(image, sending.jobName);
    if (!way.file) return savePicture(image, sending.fileName);
    const std::string path = keepPicture(image, way.file);
    if (sending.destination != SCSendInfo::kApplication) return;
    // A quotation mark would let the path bring arguments along.
    if (sending.applicationPath.find('"') != std::string::npos)
      throw Exception("This is no path", way.failure);
    Application('"' + sending.applicationPath + "\" \"" + path + '"').launch();
  });
  if (code != ERROR_SUCCESS) throw Exception("The picture could not be delivered", way.failure);
}

int Core::acquire(HGLOBAL* image, ScanInfo* scan, ImgInfo* processing, SCSendInfo* sending) {
  return answer(1, [&] {
    const auto& way = *static_cast<Sending*>(sending);
    Progress progress = begin(own(scan).progress);
    if (*image) {
      deliver(*image, way);
    } else {
      Image acquired = acquireNew(own(scan), *static_cast<ImageProcessing*>(processing), way, progress);
      deliver(acquired.get(), way);
      *image = acquired.release();
    }
    progress.complete();
  });
}

int Core::load(const char* path, HGLOBAL* image) {
  return answer(2, [&] {
    if (!*path) throw Exception("There is no name", SCANCORE_NOFILENAME);
    *image = loadPicture(path).release();
  });
}

int Core::process(HGLOBAL image, HGLOBAL* processed, ImgInfo* processing) {
  return answer(6, [&] {
    const auto& how = *static_cast<ImageProcessing*>(processing);
    Progress progress = begin(how.progress);
    *processed = kiv::process(image, {how.colourMode, how.isInverted}, progress).release();
    GlobalFree(image);
    progress.complete();
  });
}

ScannerStatus* Core::getStatus(ScannerStatus* status, int) {
  const auto told = diary().takeAnswer("status");
  if (told) {
    status->flags = std::strtoul(told->front().c_str(), nullptr, 16);
    status->warmUpSeconds = told->size() > 1 ? std::strtoul(told->at(1).c_str(), nullptr, 10) : 0;
  } else {
    Scanners scanners(module_);
    const DWORD scanner = scanners.find(Scanning::lastScanner);
    const bool isThere = scanner && scanners.client().openScanner(scanner) == ERROR_SUCCESS;
    if (isThere) scanners.client().closeScanner(scanner);
    *status = {isThere ? ScannerStatus::kReady | ScannerStatus::kFeederEmpty : ScannerStatus::kOffline, 0};
  }
  std::ostringstream line;
  line << "ScanCore 5 = " << std::hex << status->flags << std::dec << ' ' << status->warmUpSeconds;
  diary().note(line.str());
  return status;
}

int Core::findCrop(HGLOBAL image, int tolerance, RECT* crop) {
  return answer(10, [&]() -> int {
    const RECT found = kiv::findCrop(image, tolerance);
    if (found.right == 0) return kNoCrop;
    *crop = found;
    return ERROR_SUCCESS;
  });
}

int Core::sendPanelList(ScanInfo*, int codePage, const char* names) {
  std::ostringstream line;
  line << "names " << codePage;
  for (; *names; names += std::strlen(names) + 1) line << '|' << names;
  diary().note(line.str());
  return answer(11, [] {});
}

int Core::getPanelCodeType(ScanInfo*) {
  const auto told = diary().takeAnswer("codetype");
  return answer(12, [&] { return told ? std::atoi(told->front().c_str()) : 0; });
}

int Core::preparePanelList(ScanInfo*, void* workArea) {
  constexpr size_t kWorkArea = 320;
  std::memset(workArea, 0, kWorkArea);
  return answer(15, [] {});
}

int Core::findRegions(HGLOBAL image, int32_t* count, RECT* regions, int, int white) {
  return answer(17, [&] {
    const std::vector<RECT> parts = findParts(image, white);
    const int height = ImageView(image).height();
    *count = static_cast<int32_t>(std::min<size_t>(parts.size(), kMostRegions));
    for (int i = 0; i < *count; ++i)
      regions[i] = {parts[i].left, height - parts[i].top, parts[i].right, height - parts[i].bottom};
  });
}

int Core::scanRegions(ScanInfo* scan, int count, const ScanInfo::Area* regions, FileName* names,
                      ScanProgressFunction function) {
  return answer(18, [&] {
    Progress progress = begin(function);
    preview_.reset();
    GlassScan glass(module_, own(scan).scanner);
    glass.finish(progress);
    for (int i = 0; i < count; ++i) {
      Sampling region = own(scan).sampling;
      region.area = regions[i];
      expectSize(region);
      const Image part = sample(glass.glass(), region, 0, region.rows(), progress);
      const std::string path = keepPicture(part.get(), "region" + std::to_string(i + 1));
      std::strncpy(names[i], path.c_str(), sizeof names[i]);
    }
    progress.complete();
  });
}

int Core::getMostRegions() {
  return answer(19, [] { return kMostRegions; });
}

int Core::getDevices(ScanInfo*, ScanDeviceRecord* records, int32_t* count) {
  const auto told = diary().takeAnswer("devices");
  return answer(21, [&]() -> int {
    if (told) return *count = std::atoi(told->front().c_str());
    const auto scanners = Scanners(module_).list();
    const int32_t room = records ? *count : 0;
    for (int32_t i = 0; i < std::min<int32_t>(room, std::ssize(scanners)); ++i) {
      records[i] = {};
      std::strncpy(records[i].name, scanners[i].name.c_str(), sizeof records[i].name - 1);
    }
    return *count = static_cast<int32_t>(scanners.size());
  });
}

}  // namespace kiv
