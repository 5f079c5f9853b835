#pragma once
// Every command that has a class of its own: H... are sent by the host, P... by the device.

#include <string_view>

#include "protocols/esc/EscCommand.h"

namespace kiv {

// clang-format off
//
// letters   follow the 1B; the rest of the header is 0 in a new command
// known by  so many header bytes: 8 when the command has no values, else the sender's values are free
// length at the header byte where the parameters' length stands (low byte first); 0 without parameters
// gathers   whether addData takes the parameters
// reply     what follows the 1B in the frame that answers; the status frame "SS" answers most commands
//
//     class                              letters   known by  length at  gathers  reply
#define KIV_ESC_COMMANDS(ROW)                                                                   \
  ROW(HCopyPaperSizeSetEscCommand,        "CSS",    4,        0,         false,   "SS\0\0\0")   \
  ROW(HCopyParameterGetEscCommand,        "CPG",    8,        0,         false,   "cd")         \
  ROW(HDevCopyLockEscCommand,             "DCL",    8,        0,         false,   "SS")         \
  ROW(HDevCopyUnlockEscCommand,           "DCU",    8,        0,         false,   "SS")         \
  ROW(HDevNetworkScanRequestEscCommand,   "DHR",    4,        0,         false,   "Fhr")        \
  ROW(HDevParameterGetEscCommand,         "DPG",    4,        0,         false,   "dpg")        \
  ROW(HDevParameterSetEscCommand,         "DPS",    4,        6,         true,    "SS")         \
  ROW(HDevScanLockEscCommand,             "DSL",    8,        0,         false,   "SS")         \
  ROW(HDevScanUnlockEscCommand,           "DSU",    8,        0,         false,   "SS")         \
  ROW(HScanAbortEscCommand,               "SA",     8,        0,         false,   "")           \
  ROW(HScanAdfStatusEscCommand,           "SF",     8,        0,         false,   "SS")         \
  ROW(HScanClippingEscCommand,            "SM",     3,        0,         false,   "SS")         \
  ROW(HScanColorFormatEscCommand,         "SC",     3,        0,         false,   "SS")         \
  ROW(HScanDpiEscCommand,                 "SD",     3,        0,         false,   "SS")         \
  ROW(HScanGoEscCommand,                  "SG",     8,        0,         false,   "")           \
  ROW(HScanImageFilterEscCommand,         "SI",     3,        0,         false,   "SS")         \
  ROW(HScanImageProcessingEscCommand,     "SJ",     3,        0,         false,   "SS")         \
  ROW(HScanRawEscCommand,                 "SR",     3,        0,         false,   "SS")         \
  ROW(HScanExposureTimeEscCommand,        "SX",     3,        0,         false,   "SS")         \
  ROW(HScanOffsetEscCommand,              "SO",     3,        0,         false,   "SS")         \
  ROW(HScanSizeEscCommand,                "SZ",     3,        0,         false,   "SS")         \
  ROW(HScanVersionEscCommand,             "SV",     8,        0,         false,   "sv")         \
  ROW(PCopyDataEscCommand,                "cd",     3,        3,         true,    "")           \
  ROW(PDevParameterGetStatusEscCommand,   "dpg",    4,        6,         true,    "")           \
  ROW(PDevNetworkScanStatusEscCommand,    "Fhr",    4,        0,         false,   "")           \
  ROW(PScanDataEscCommand,                "sd",     3,        3,         true,    "")           \
  ROW(PScanVersionEscCommand,             "sv",     3,        3,         true,    "")           \
  ROW(PStatusEscCommand,                  "SS",     3,        0,         false,   "")           \
  ROW(HScanSmartEscCommand,               "ST",     8,        0,         false,   "SS")         \
  ROW(HFaxQueryBufferSpaceEscCommand,     "F\4",    4,        4,         false,   "F\4\0")      \
  ROW(HFaxAbortEscCommand,                "F\5",    4,        0,         false,   "F\5\0")      \
  ROW(HFaxModemDataGetEscCommand,         "F\2",    4,        4,         false,   "F\2\0")      \
  ROW(HFaxModemDataSendEscCommand,        "F\1",    4,        4,         false,   "F\1\0")      \
  ROW(HFaxModemStatusEscCommand,          "F\3",    4,        4,         false,   "F\3\0")      \
  ROW(HDevHostNameListSetEscCommand,      "DHL",    4,        0,         false,   "DHL")        \
  ROW(HScanStatusGetEscCommand,           "SK",     4,        0,         false,   "SK\0")
// clang-format on

/// A row of the table: all that distinguishes one class from the others.
struct EscFormat {
  const char* name;
  std::string_view header;
  size_t knownBy;
  size_t lengthAt;
  bool gathers;
  std::string_view reply;

  std::string_view prefix() const { return header.substr(0, knownBy); }
};

#define KIV_FORMAT(name, letters, knownBy, lengthAt, gathers, reply)                     \
  {#name,   {"\x1B" letters "\0\0\0\0\0\0", EscCommand::kHeaderSize}, knownBy, lengthAt, \
   gathers, {"\x1B" reply, sizeof reply > 1 ? sizeof reply : 0}},
inline constexpr EscFormat kEscFormats[] = {KIV_ESC_COMMANDS(KIV_FORMAT)};
#undef KIV_FORMAT

class FixedEscCommand : public EscCommand {
public:
  /// A command without values and parameters.
  explicit FixedEscCommand(const EscFormat& format);
  /// Takes all unread bytes. Throws Win32Exception (87) when they hold no frame of this class.
  FixedEscCommand(const EscFormat& format, const Data& data);

  bool isA(const Data& data) const override;
  std::string getName() const override { return format_.name; }
  bool isReply(const Data& received) const override;
  bool expectsReply() const override { return !format_.reply.empty(); }
  bool isReplyCommand(const EscCommand& other) const override;
  int parameterLength() const override;
  bool addData(Data& source) override { return format_.gathers && fillFrame(source); }

private:
  const EscFormat& format_;
};

#define KIV_ROW(name, ...) name##Row,
enum EscCommandRow { KIV_ESC_COMMANDS(KIV_ROW) };
#undef KIV_ROW

template <EscCommandRow row>
class EscCommandOf : public FixedEscCommand {
public:
  EscCommandOf() : FixedEscCommand(kEscFormats[row]) {}
  explicit EscCommandOf(const Data& data) : FixedEscCommand(kEscFormats[row], data) {}

  /// Makes it the status that the host itself reports when the connection is lost during a scan.
  void setConnectionLost() requires(row == PStatusEscCommandRow) { data()[3] = 0x0B; }
};

#define KIV_CLASS(name, ...) using name = EscCommandOf<name##Row>;
KIV_ESC_COMMANDS(KIV_CLASS)
#undef KIV_CLASS

}  // namespace kiv
