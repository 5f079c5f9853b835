/*
 * Declares the scan core that the DLL creates for its callers: scans of the glass, work on
 * finished pictures and lists of devices, all behind the ScanCore interface. Two things in the
 * object last from one call to the next: a preview under way, which owns its GlassScan and the row
 * it has got to, and the flag for cancelling.
 */
#pragma once
#include <memory>

#include "outside/scw/GlassScan.h"
#include "outside/scw/Pictures.h"
#include "outside/scw/Settings.h"

namespace kiv {

/// Each function notes its call, and answers what the diary says in its place.
class Core final : public ScanCore {
public:
  explicit Core(HMODULE module) : module_(module) {}

  int acquire(HGLOBAL* image, ScanInfo* scan, ImgInfo* processing, SCSendInfo* sending) override;
  int load(const char* path, HGLOBAL* image) override;
  int scan(HGLOBAL* image, ScanInfo* scan, int, int) override;
  int getPreviewBand(HGLOBAL* band, int32_t* more, int, ScanInfo* scan) override;
  ScannerStatus* getStatus(ScannerStatus* status, int) override;
  int process(HGLOBAL image, HGLOBAL* processed, ImgInfo* processing) override;
  int cancel() override;
  int findCrop(HGLOBAL image, int tolerance, RECT* crop) override;
  int sendPanelList(ScanInfo* scan, int codePage, const char* names) override;
  int getPanelCodeType(ScanInfo* scan) override;
  int preparePanelList(ScanInfo* scan, void* workArea) override;
  int findRegions(HGLOBAL image, int32_t* count, RECT* regions, int, int white) override;
  int scanRegions(ScanInfo* scan, int count, const ScanInfo::Area* regions, FileName* names,
                  ScanProgressFunction progress) override;
  int getMostRegions() override;
  int getDevices(ScanInfo* scan, ScanDeviceRecord* records, int32_t* count) override;

private:
  struct Preview {
    GlassScan scan;
    int nextRow = 0;
  };

  template <class Work>
  int answer(int place, Work work);
  Progress begin(ScanProgressFunction function);
  Image scanGlass(const Scanning& scan, Progress& progress);
  Image acquireNew(const Scanning& scan, const ImageProcessing& processing, const Sending& sending,
                   Progress& progress);
  static void deliver(HGLOBAL image, const Sending& sending);

  // The DLL's own handle, as DllMain received it; a GlassScan needs it for the client it speaks
  // through.
  const HMODULE module_;
  // Dropping it runs the destructor of GlassScan, which cancels a scan still running and waits up
  // to five seconds for its thread.
  std::unique_ptr<Preview> preview_;  // while there are bands to come
  bool isCancelled_ = false;
};

}  // namespace kiv
