// The two buttons for which all others are there.
//
//   Scan      the chosen area in the chosen resolution, in one go, with a progress window
//   Preview   the whole page in 75 dpi, band by band; then either several photos are found on it, and each is scanned
//             into a file of its own, or a rectangle is put around what there is, for people to drag
//
// The picture that is there, and the rectangle on it, stay until there is a new picture.

#include "framework/base/Exception.h"
#include "ui/scan/ApplicationState.h"
#include "ui/scan/CProgressDlg.h"
#include "ui/scan/CScanSettingsPage.h"
#include "ui/scan/CScanTestDlg.h"
#include "ui/scan/PreviewBands.h"
#include "ui/scan/RunScanCore.h"

namespace kiv {
namespace {

bool run(const std::function<int()>& work) {
  return runScanCore(ResultsOf::kScanning, work);
}

/// The bands of the page put together, each on the canvas as soon as it has come.
int collectBands(Image& all) {
  constexpr int kConstant = 19;
  ApplicationState& state = application();
  BandPainter painter;
  for (;;) {
    Image band;
    int32_t isMore = 0;
    const int result = state.scanCore->getPreviewBand(band.address(), &isMore, kConstant, state.scanSettings);
    // A failure without more to come is how some devices say that this was all.
    if (result && (isMore || !all)) return result;
    if (!band || (!isMore && all)) return ERROR_SUCCESS;
    painter.paint(band);
    const int code = guard([&] { all = AppendBand(std::move(band), all); });
    if (code == ERROR_SUCCESS) continue;
    state.scanCore->cancel();
    return code;
  }
}

}  // namespace

bool CScanSettingsPage::hasSource() {
  if (!getText(IDC_SOURCE_NAME).IsEmpty()) return true;
  AfxMessageBox("Please select a scan source.");
  return false;
}

void CScanSettingsPage::takeResolution() {
  constexpr int kMost = 19200, kOtherwise = 150;
  int32_t x = getResolutionX(), y = getResolutionY();
  const bool isPossible = x >= 1 && x <= kMost && y >= 1 && y <= kMost;
  if (!isPossible) x = y = kOtherwise;
  application().scanSettings->setResolution(&x, &y);
  if (!isPossible)
    AfxMessageBox("The resolution values input are out of range.\n Defaulting to 150x150 for scan.");
}

void CScanSettingsPage::takeArea() const {
  auto inches = [this](int field) {
    constexpr int kMostCharacters = 5;
    return static_cast<float>(atof(getText(field, kMostCharacters)));
  };
  application().scanSettings->setArea(inches(IDC_LEFT), inches(IDC_TOP), inches(IDC_WIDTH),
                                      inches(IDC_HEIGHT));
}

bool CScanSettingsPage::findCrop(RECT& crop) {
  ApplicationState& state = application();
  return state.scanCore->findCrop(state.currentImage.get(), getTolerance(), &crop) == 0;
}

// ---- scan -----------------------------------------------------------------------------------------------

void CScanSettingsPage::OnScan() {
  const BusyButton busy(GetDlgItem(IDC_SCAN));
  takeResolution();
  takeArea();
  if (hasSource() && CheckScannerStatus()) scan();
}

void CScanSettingsPage::scan() {
  ApplicationState& state = application();
  Image scanned;
  const bool isScanned = run([&] {
    CProgressDlg::ScanProgress(0, 0);
    state.scanSettings->setProgress(&CProgressDlg::ScanProgress);
    return state.scanCore->scan(scanned.address(), state.scanSettings, 0, 1);
  });
  if (!isScanned || !scanned) return;
  main_.canvas.hideRect();
  main_.canvas.activate(false);
  state.currentImage = std::move(scanned);
  state.showCurrentImage(&drawn_);
  RECT crop{};
  if (isChecked(IDC_AUTO_CROP)) findCrop(crop);  // nobody sees it: the next preview finds its own
  CheckScannerStatus();
}

// ---- preview --------------------------------------------------------------------------------------------

void CScanSettingsPage::OnPreview() {
  const BusyButton busy(GetDlgItem(IDC_PREVIEW));
  constexpr int32_t kDpi = 75;
  application().scanSettings->setResolution(&kDpi, &kDpi);
  application().scanSettings->setArea(kPage.x, kPage.y, kPage.width, kPage.height);
  const bool hasOne = hasSource();
  if (hasOne && !CheckScannerStatus()) return;
  if (hasOne) preview();
  CheckScannerStatus();
}

void CScanSettingsPage::preview() {
  ApplicationState& state = application();
  state.canvas.ClearCanvas();
  state.scanSettings->setProgress(nullptr);
  Image all;
  const bool isScanned = run([&] {
    const int result = collectBands(all);
    // The picture of before takes the place of the bands, also behind the message.
    if (result || !all) state.showCurrentImage();
    return result;
  });
  if (!isScanned || !all) return;

  main_.canvas.hideRect();
  state.currentImage = std::move(all);
  const HGLOBAL collected = state.currentImage.get();
  run([&] { return state.scanCore->process(collected, state.currentImage.address(), state.imageSettings); });
  state.showCurrentImage(&drawn_);
  main_.canvas.activate(true);
  if (isChecked(IDC_MAGIC_CHOP))
    findRegions();
  else if (isChecked(IDC_AUTO_CROP))
    cropAutomatically();
  CheckScannerStatus();
}

void CScanSettingsPage::findRegions() {
  constexpr int kConstant = 13, kWhite = 245;
  ApplicationState& state = application();
  const int32_t most = std::max(state.scanCore->getMostRegions(), 0);
  std::vector<RECT> regions(static_cast<size_t>(most));
  int32_t count = 0;
  const bool isSearched = run([&] {
    return state.scanCore->findRegions(state.currentImage.get(), &count, regions.data(), kConstant, kWhite);
  });
  if (!isSearched) return;
  regions.resize(static_cast<size_t>(std::clamp(count, 0, most)));

  const int height = ImageView(state.currentImage).height();
  const ScanInfo::Area page = *state.scanSettings->getArea();
  std::vector<ScanInfo::Area> areas;
  for (RECT& region : regions) {
    region.top = height - region.top;
    region.bottom = height - region.bottom;
    areas.push_back(RegionInInches(region));
    state.canvas.drawOutline(state.canvas.scaled(MapRegionToCanvas(region, page, canvasSize_)));
  }
  takeResolution();
  if (areas.empty()) return;
  const auto names = std::make_unique<ScanCore::FileName[]>(areas.size());
  run([&] {
    return state.scanCore->scanRegions(state.scanSettings, static_cast<int>(areas.size()), areas.data(),
                                       names.get(), &CProgressDlg::ScanProgress);
  });
}

void CScanSettingsPage::cropAutomatically() {
  ApplicationState& state = application();
  const ImageView image(state.currentImage);
  RECT crop{};
  const bool isFound = findCrop(crop);
  if (!isFound) crop = {0, 0, image.width(), image.height()};
  const ScanInfo::Area page = *state.scanSettings->getArea();
  main_.canvas.showRect(state.canvas.scaled(MapCropToCanvas(crop, drawn_, page, canvasSize_)));
  showArea(isFound ? main_.canvas.GetInches() : kPage);
}

}  // namespace kiv
