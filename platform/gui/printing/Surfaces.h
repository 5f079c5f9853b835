#pragma once
// What drivers draw on, and the devices that it belongs to.

#include <memory>

#include "platform/base/Object.h"
#include "platform/gui/gdi/PictureSurface.h"
#include "platform/include/winddi.h"

namespace platform::printing {

/// A driver's device as the system knows it. Drivers get its handle, and name it when they make a surface.
class PLATFORM_INNER Device {
public:
  explicit Device(HANDLE printer);
  ~Device();
  Device(const Device&) = delete;

  HDEV handle() const { return handle_; }
  /// What DrvEnablePDEV has answered.
  void enabled(DHPDEV device, const DEVINFO& info);

private:
  const HDEV handle_;
};

struct DeviceObject : Object {
  explicit DeviceObject(HANDLE printer) : printer(printer) {}

  const HANDLE printer;
  DHPDEV device = nullptr;
  HPALETTE palette = nullptr;
};

/// What EngCreateBitmap and EngCreateDeviceSurface make.
class SurfaceObject : public Object {
public:
  /// With bits. They are black, and cost nothing until they are drawn on.
  SurfaceObject(const SURFOBJ& record, std::shared_ptr<const void> bits)
      : record(record), bits_(std::move(bits)) {}
  explicit SurfaceObject(const SURFOBJ& record) : record(record) {}

  /// The handle has been closed by EngDeleteSurface alone.
  bool hasOwnEnd() const override { return true; }
  void belongTo(const DeviceObject& device, HDEV handle);
  /// Null for a surface without bits.
  gdi::PictureSurface* picture();

  SURFOBJ record;
  FLONG hooks = 0;
  bool isBanding = false;

private:
  const std::shared_ptr<const void> bits_;
  std::vector<raster::Colour> colours_{0, 0xFFFFFF};
  bool isRedFirst_ = false;
  std::unique_ptr<gdi::PictureSurface> picture_;
};

/// Null, with the last error 6, when it is none.
std::shared_ptr<SurfaceObject> surfaceOf(HSURF surface);

}  // namespace platform::printing
