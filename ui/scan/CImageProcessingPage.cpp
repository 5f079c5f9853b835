/*
 * Builds a list of processing steps as text and later turns that text into settings for the scan
 * core. Choosing an operation shows its controls, and adding it checks their values and writes one
 * or more lines. When the picture is processed, the lines are gone through from top to bottom, the
 * words ahead of each colon are looked up in kTasks, and the values are read from the fields
 * again, not from the line. The settings, gathered in the shared application state, then go to the
 * scan core in a single call, after which the current image is shown.
 */
#include "ui/scan/CImageProcessingPage.h"

#include <algorithm>
#include <vector>

#include "ui/scan/ApplicationState.h"
#include "ui/scan/CProgressDlg.h"
#include "ui/scan/OpenDialog.h"
#include "ui/scan/RunScanCore.h"

namespace kiv {
namespace {

constexpr int kIcmMethod = 1074, kScannerProfile = 1075, kPrinterProfile = 1076, kScreenProfile = 1077;
constexpr int kFirstProfileButton = 1078, kLastProfileButton = 1080;  // in the order of the profiles
constexpr int kDescreenSource = 1084, kDescreenMethod = 1085, kDescreenSharpness = 1087,
              kDescreenProgress = 1088, kTextEdge = 1231;
constexpr int kResizeWidth = 1216, kResizeHeight = 1217;
constexpr int kGamma = 1060;

// expectNumber reads a field with this same limit, so the number it checks is the one that appears
// in the line.
constexpr int kListCharacters = 4;   // of a number, in the list
constexpr int kValueCharacters = 5;  // of a number, when it is used

}  // namespace

/// One of the box, in its order, with the controls that show while it is chosen.
struct CImageProcessingPage::Operation {
  // Decides how preset fills the controls and how OnAdd makes lines. OnAdd deals with kSwitch
  // itself, and describe takes whatever it has no case for as kDescreen, so a new kind needs a
  // case there.
  enum Kind { kChoice, kNumber, kSwitch, kResize, kProfiles, kDescreen };

  LPCSTR name;
  Kind kind;
  int field;
  // Processing looks for the words of kTasks ahead of the colon in this text, not in name: "Image
  // Invert" is found as "Invert Image". Changing one of them means changing the other.
  LPCSTR line;  // begins its line in the list
  std::initializer_list<int> controls;
  // Of numbers, with the words for those that are out of range.
  double least = 0, most = 0;
  LPCSTR value = nullptr;
};

// clang-format off
const CImageProcessingPage::Operation CImageProcessingPage::kOperations[] = {
    {"Image Color Mode", Operation::kChoice, IDC_COLOUR_MODE, "Image Color Mode:  ", {1188, IDC_COLOUR_MODE}},
    {"Dither Index", Operation::kChoice, IDC_DITHER, "Dither Index:  ", {1189, IDC_DITHER}},
    {"Threshold", Operation::kNumber, 1067, "Threshold:  ", {1190, 1067, 1195}, 0, 255, "Threshold"},
    {"Highlight", Operation::kNumber, 1058, "Highlight:  ", {1199, 1058, 1191}, 95, 100, "Highlight"},
    {"Shadow", Operation::kNumber, 1059, "Shadow:  ", {1200, 1059, 1192}, 0, 25, "Shadow"},
    {"Gamma", Operation::kNumber, kGamma, "Gamma:  ", {1201, kGamma, 1194}, 1, 4, "Gamma"},
    {"Brightness", Operation::kNumber, 1061, "Brightness:  ", {1202, 1061, 1193}, -100, 100, "Brightness"},
    {"Contrast", Operation::kNumber, 1062, "Contrast:  ", {1203, 1062, 1196}, -100, 100, "Contrast"},
    {"Image Invert", Operation::kSwitch, 1207, "Invert Image:  TRUE", {1204, 1207}},
    {"Rotate", Operation::kNumber, 1063, "Rotate:  ", {1205, 1063, 1197}, 0, 360, "Rotation"},
    {"Auto Crop Tolerance", Operation::kNumber, 1064, "Auto Crop Tolerance:  ", {1206, 1064, 1198}, 0, 255, "Auto Crop Tolerance"},
    {"Resize", Operation::kResize, kResizeWidth, "Resolution Resize:  ", {1208, kResizeWidth, 1218, kResizeHeight, 1219}},
    {"ICM Method", Operation::kProfiles, kIcmMethod, "ICM Method:  ",
     {1209, kIcmMethod, 1301, kScannerProfile, 1078, 1302, kPrinterProfile, 1079, 1303, kScreenProfile, 1080}},
    {"Hue Angle", Operation::kNumber, 1220, "Hue Angle:  ", {1210, 1220, 1221}, 0, 360, "Hue angle"},
    {"Image Saturation", Operation::kNumber, 1179, "Image Saturation:  ", {1211, 1179, 1223}, -1000, 1000, "Image saturation"},
    {"Descreen", Operation::kDescreen, kDescreenSource, "Descreen Source:  ",
     {1212, kDescreenSource, 1096, kDescreenMethod, 1230, kTextEdge, 1232, 1100, kDescreenSharpness, 1233, kDescreenProgress}},
    {"Quenlor Color Conversion", Operation::kSwitch, 1224, "Quenlor Color Conversion:  TRUE", {1213, 1224}},
    {"Sharpness", Operation::kNumber, 1184, "Sharpness:  ", {1098, 1184, 1226}, 0, 100, "Sharpness"},
    {"Quenlor White Point", Operation::kNumber, 1182, "Quenlor White Point:  ", {1214, 1182, 1229}, 0, 255, "White point"},
    {"Deskew", Operation::kSwitch, 1279, "Deskew Image:  TRUE", {1277, 1279}},
};
// clang-format on

/// What a line of the list sets when it begins with these words, in the order in which they are looked for.
struct CImageProcessingPage::Task {
  enum Source { kNothing, kChoice, kNumber, kFraction, kOn };

  LPCSTR words;
  Source source = kNothing;
  int field = 0;
  // Null for the gamma, whose setter takes a float and is called directly, and for entries that
  // set nothing.
  int (ImgInfo::*set)(const int32_t*) = nullptr;
  bool saysHi = false;
};

// The words are sought anywhere ahead of the colon, so indentation doesn't matter, and a line that
// contains the words of several entries performs them all. A line that matches none changes
// nothing.
const CImageProcessingPage::Task CImageProcessingPage::kTasks[] = {
    {"Image Color Mode", Task::kChoice, IDC_COLOUR_MODE, &ImgInfo::setColourMode},
    {"Dither Index", Task::kChoice, IDC_DITHER, &ImgInfo::setDither},
    {"Threshold", Task::kNumber, 1067, &ImgInfo::setThreshold},
    {"Gamma", Task::kFraction, kGamma},
    {"Brightness", Task::kNumber, 1061, &ImgInfo::setBrightness},
    {"Contrast", Task::kNumber, 1062, &ImgInfo::setContrast},
    {"Invert Image", Task::kOn, 0, &ImgInfo::setInvert},
    {"Deskew Image", Task::kOn, 0, &ImgInfo::setDeskew},
    {"Rotate", Task::kNumber, 1063, &ImgInfo::setRotation},
    {"Auto Crop Tolerance", Task::kNumber, 1064, &ImgInfo::setCropTolerance},
    {"Resolution Resize", Task::kNothing, 0, nullptr, true},
    {"ICM Method", Task::kNothing, 0, nullptr, true},
    {"Hue Angle", Task::kNumber, 1220, &ImgInfo::setHueAngle, true},
    {"Image Saturation", Task::kNumber, 1179, &ImgInfo::setSaturation},
    {"Sharpness", Task::kNumber, 1184, &ImgInfo::setSharpness},
    {"Quenlor White Point", Task::kNumber, 1182, &ImgInfo::setWhitePoint},
};

BEGIN_MESSAGE_MAP(CImageProcessingPage, ScanPage)
  // Also when the same one is chosen again, whose fields have gone with the step that was added.
  ON_CBN_SELENDOK(IDC_OPERATION, &CImageProcessingPage::OnOperationChange)
  ON_BN_CLICKED(IDC_ADD, &CImageProcessingPage::OnAdd)
  ON_BN_CLICKED(IDC_UP, &CImageProcessingPage::OnMoveUp)
  ON_BN_CLICKED(IDC_DOWN, &CImageProcessingPage::OnMoveDown)
  ON_BN_CLICKED(IDC_PROCESS, &CImageProcessingPage::OnProcessImage)
  ON_BN_CLICKED(IDC_LOAD_IMAGE, &CImageProcessingPage::OnLoadImage)
  ON_BN_CLICKED(IDC_PROCESSING_CANCEL, &CImageProcessingPage::ExitNow)
  ON_CONTROL_RANGE(BN_CLICKED, kFirstProfileButton, kLastProfileButton,
                   &CImageProcessingPage::OnBrowseProfile)
END_MESSAGE_MAP()

void CImageProcessingPage::DoDataExchange(CDataExchange* exchange) {
  ScanPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_TASKS, list_);
}

BOOL CImageProcessingPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  offer(IDC_OPERATION, {}, -1);
  // OnOperationChange and OnAdd use the chosen index directly in kOperations, so the box must keep
  // the order of the table and must not sort.
  for (const Operation& operation : kOperations)
    SendDlgItemMessage(IDC_OPERATION, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(operation.name));
  // perform hands the chosen index to the setter as it is, so the order of these texts fixes the
  // values: "Gray (8 bits)" sends 1. The same holds for the dithers below.
  offer(IDC_COLOUR_MODE, {"Color (24 bits)", "Gray (8 bits)", "Black/White (1 bit)"});
  offer(IDC_DITHER,
        {"NODITHERING", "FLOYDSTEINDITHERING", "STUCKIDITHERING", "BURKESDITHERING", "SIERRADITHERING",
         "STEVENSONARCEDITHERING", "JARVISDITHERING", "ORDEREDDITHERING", "CLUSTERDDITHERING"});
  offer(kIcmMethod, {"ICM_SCANNERSCREEN", "ICM_SCANNERPRINTER"});
  offer(kDescreenSource, {"Lithograph (3x3)", "Magazine 151-175 lpi (5x5)", "Magazine 133-175 lpi (7x7)",
                          "News Print 65-110 lpi (9x9)"});
  offer(kDescreenMethod, {"Quality", "Speed"});
  return TRUE;
}

// ---- putting the steps together -------------------------------------------------------------------------

void CImageProcessingPage::show(const Operation& operation, bool isShown) {
  for (int control : operation.controls) GetDlgItem(control)->ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
}

// The operation chosen before isn't remembered, so all are hidden first; otherwise the controls of
// two could stand on the page together.
void CImageProcessingPage::OnOperationChange() {
  for (const Operation& operation : kOperations) show(operation, false);
  const int chosen = getChoice(IDC_OPERATION);
  if (chosen < 0) return;
  show(kOperations[chosen], true);
  preset(kOperations[chosen]);
}

// Only boxes, the screen profile and the two descreen numbers get starting values; a number typed
// for the other kinds stays. Since lines take their values from the fields, choosing Dither Index
// again also puts the value of an earlier Dither Index line back to the first entry.
void CImageProcessingPage::preset(const Operation& operation) {
  auto chooseFirst = [this](int box) { SendDlgItemMessage(box, CB_SETCURSEL, 0); };
  if (operation.kind == Operation::kChoice || operation.kind == Operation::kProfiles ||
      operation.kind == Operation::kDescreen)
    chooseFirst(operation.field);
  if (operation.kind == Operation::kProfiles) replaceText(kScreenProfile, "sRGB Color Space Profile.icm");
  if (operation.kind == Operation::kDescreen) {
    chooseFirst(kDescreenMethod);
    replaceText(kTextEdge, "92");
    replaceText(kDescreenSharpness, "70");
  }
}

void CImageProcessingPage::OnAdd() {
  const int chosen = getChoice(IDC_OPERATION);
  if (chosen < 0) return;
  const Operation& operation = kOperations[chosen];
  // A switch has no value to check. Its controls go either way, but a line is added only when it
  // is ticked, as kOn sets 1 and a line for "off" would switch it on.
  if (operation.kind == Operation::kSwitch) {
    show(operation, false);
    if (isChecked(operation.field)) list_.AddString(operation.line);
    return;
  }
  const std::vector<CString> lines = describe(operation);
  // The person has been told of the bad value; the controls stay visible so that it can be
  // corrected and added again.
  if (lines.empty()) return;
  for (const CString& line : lines) list_.AddString(line);
  show(operation, false);
}

std::vector<CString> CImageProcessingPage::describe(const Operation& operation) {
  auto number = [this](int field) { return getText(field, kListCharacters); };
  switch (operation.kind) {
    case Operation::kChoice:
      return {operation.line + getText(operation.field)};
    case Operation::kNumber:
      if (!expectNumber(operation.field, operation.least, operation.most, operation.value)) return {};
      return {operation.line + number(operation.field)};
    case Operation::kResize:
      return {operation.line + number(kResizeWidth) + " X " + number(kResizeHeight) + " res "};
    case Operation::kProfiles:
      return {operation.line + getText(kIcmMethod), "    Printer Profile:  " + getText(kPrinterProfile),
              "    Scanner Profile:  " + getText(kScannerProfile),
              "    Screen Profile:  " + getText(kScreenProfile)};
    default:
      return describeDescreen();
  }
}

std::vector<CString> CImageProcessingPage::describeDescreen() {
  // Both checks come before the first line, so a bad number never leaves half a descreen in the
  // list. When the text edge fails, the sharpness isn't looked at, and only one message appears.
  if (!expectNumber(kTextEdge, 0, 100, "Text Edge") || !expectNumber(kDescreenSharpness, 0, 100, "Sharpness"))
    return {};
  std::vector<CString> lines{"Descreen Source:  " + getText(kDescreenSource),
                             "    Descreen Method:  " + getText(kDescreenMethod)};
  if (isChecked(kDescreenProgress)) lines.emplace_back("    Show Descreen Progress:  YES");
  lines.push_back("    Descreen Text Edge:  " + getText(kTextEdge, kListCharacters));
  lines.push_back("    Descreen Sharpness:  " + getText(kDescreenSharpness, kListCharacters));
  return lines;
}

// The bounds belong to the range. atoi stops at a decimal point, so "2.5" counts as 2, except for
// the gamma, which keeps the fraction. Text without a number, or none at all, counts as 0 and
// passes only where the range includes 0, as for Threshold but not for Highlight.
bool CImageProcessingPage::expectNumber(int field, double least, double most, LPCSTR name) {
  const CString text = getText(field, kListCharacters);
  const double value = field == kGamma ? atof(text) : atoi(text);
  if (value >= least && value <= most) return true;
  AfxMessageBox(CString(name) + " value out of range!\n Please try again.");
  // An edit control can undo its own undo, so the buffer is emptied afterwards; otherwise a second
  // refusal could bring the bad text back.
  SendDlgItemMessage(field, EM_UNDO);
  SendDlgItemMessage(field, EM_EMPTYUNDOBUFFER);
  GetDlgItem(field)->SetFocus();
  return false;
}

void CImageProcessingPage::move(int by) {
  // LB_ERR, which is -1, when nothing is selected. That has to be caught before the sums below: -1
  // + 1 is 0 and would pass as a place in the list.
  const int chosen = list_.GetCurSel();
  if (by > 0 && list_.GetCount() == 0) {
    AfxMessageBox(
        "You must add something to be moved before you can move it.\nPlease add a processing task and try "
        "again.");
  } else if (chosen < 0) {
    AfxMessageBox("You must select a process to move first.\nPlease try again.");
  } else if (chosen + by < 0) {
    AfxMessageBox("This item is the top of the list.\nPlease select another item to move up.");
  } else if (chosen + by >= list_.GetCount()) {
    AfxMessageBox("This item is the bottom of the list.\nPlease select another item to move down.");
  } else {
    // The line is copied before it goes, and the new index counts in the list without it: with A,
    // B, C and A moving down, B, C remain and A goes in at 1, giving B, A, C. Deleting also drops
    // the selection, which is set again so that the same line can be moved on.
    CString line;
    list_.GetText(chosen, line);
    list_.DeleteString(static_cast<UINT>(chosen));
    list_.InsertString(chosen + by, line);
    list_.SetCurSel(chosen + by);
  }
}

// The button's place in the id range is the index: 1079 less 1078 is 1, the printer profile. The
// array must therefore keep the order of the ids, and the ids must follow one another.
void CImageProcessingPage::OnBrowseProfile(UINT button) {
  constexpr int kProfiles[] = {kScannerProfile, kPrinterProfile, kScreenProfile};
  OpenDialog dialog(this);
  if (dialog.DoModal() == IDOK) replaceText(kProfiles[button - kFirstProfileButton], dialog.GetPathName());
}

// ---- processing -----------------------------------------------------------------------------------------

void CImageProcessingPage::perform(const Task& task) {
  ImgInfo& settings = *application().imageSettings;
  if (task.saysHi) AfxMessageBox("hi");
  if (task.source == Task::kFraction)
    settings.setGamma(static_cast<float>(atof(getText(task.field, kValueCharacters))));
  if (!task.set) return;
  // The field is read now, not the text of the line: add a Threshold of 100, type 200 without
  // adding it, and 200 is set. Two Threshold lines set the same value twice.
  const int32_t value = task.source == Task::kChoice   ? getChoice(task.field)
                        : task.source == Task::kNumber ? atoi(getText(task.field, kValueCharacters))
                                                       : 1;
  (settings.*task.set)(&value);
}

void CImageProcessingPage::OnProcessImage() {
  ApplicationState& state = application();
  // Without an image the list is still turned into settings; the method ends only after that,
  // before the scan core is called.
  if (!state.currentImage)
    AfxMessageBox("There is no image to process.  Please perform a scan or load an image.");
  state.imageSettings->setProgress(&CProgressDlg::ImageProgress);
  for (int i = 0; i < list_.GetCount(); ++i) {
    CString line;
    list_.GetText(i, line);
    // What stands behind the colon came from people: it may say anything.
    const CString words = line.Left(line.Find(':'));
    for (const Task& task : kTasks)
      if (words.Find(task.words) >= 0) perform(task);
  }
  if (!state.currentImage || list_.GetCount() == 0) return;

  // The result isn't used here: what is shown afterwards is whatever image the state then holds.
  runScanCore(ResultsOf::kScanning, [&] {
    return state.scanCore->process(state.currentImage.get(), state.currentImage.address(),
                                   state.imageSettings);
  });
  state.showCurrentImage();
}

void CImageProcessingPage::OnLoadImage() {
  loadImage(this);
}

}  // namespace kiv
