#include "platform/devices/functions/CpdScanner.h"

#include "platform/computer/Bytes.h"

namespace platform {
namespace {

constexpr size_t kFrame = 8;
constexpr char kDone[] = "1B 'SS' 00*5";
constexpr char kRefused[] = "1B 'SS' 01 00*4";

std::string littleEndian(size_t number) {
  std::string bytes = bigEndian(number, 2);
  return {bytes[1], bytes[0]};
}

size_t fromLittleEndian(const std::string& bytes) {
  return fromBigEndian(std::string{bytes[1], bytes[0]});
}

}  // namespace

struct CpdScanner::Exchange {
  const char* request;
  const char* name;
  const char* answer;
  size_t lengthAt = 0;  // 0: it has none
  void (CpdScanner::*run)() = nullptr;
};

const CpdScanner::Exchange CpdScanner::kExchanges[] = {
    {"1B 'SG' 00*5", "scan", "", 0, &CpdScanner::startScan},
    {"1B 'SA' 00*5", "cancel", kDone, 0, &CpdScanner::cancelScan},
    {"1B 'SC' ..*5", "colours", kDone},
    {"1B 'SD' ..*5", "resolution", kDone},
    {"1B 'SF' 00*5", "paper in the feeder?", kDone},
    {"1B 'SI' ..*5", "filter", kDone},
    {"1B 'SJ' ..*5", "processing", kDone},
    {"1B 'SM' ..*5", "clipping", kDone},
    {"1B 'SO' ..*5", "offset", kDone},
    {"1B 'SR' ..*5", "raw data", kDone},
    {"1B 'ST' 00*5", "smart scan", kDone},
    {"1B 'SX' ..*5", "exposure", kDone},
    {"1B 'SZ' ..*5", "size", kDone},
    {"1B 'SV' 00*5", "version?", "1B 'sv' 04 00*4 '1.00'"},
    {"1B 'SK' ..*5", "scan status?", "1B 'SK' 00*5"},
    {"1B 'DSL' 00*4", "lock scanning", kDone},
    {"1B 'DSU' 00*4", "unlock scanning", kDone},
    {"1B 'DCL' 00*4", "lock copying", kDone},
    {"1B 'DCU' 00*4", "unlock copying", kDone},
    {"1B 'DHL' ..*4", "names of hosts", "1B 'DHL' 00*4"},
    {"1B 'DHR' ..*4", "scan to a host?", "1B 'Fhr' 00*4"},
    {"1B 'DPG' ..*4", "parameters?", "1B 'dpg' 00*2 02 00 00*2"},
    {"1B 'DPS' ..*4", "parameters", kDone, 6},
    {"1B 'CPG' 00*4", "copy settings?", "1B 'cd' 02 00*4 00*2"},
    {"1B 'CSS' ..*4", "paper size of copies", kDone},
    {"1B 'F' 01 ..*5", "fax data", "1B 'F' 01 00*5", 4},
    {"1B 'F' 02 ..*5", "fax data?", "1B 'F' 02 00*5", 4},
    {"1B 'F' 03 ..*5", "fax status?", "1B 'F' 03 00*5", 4},
    {"1B 'F' 04 ..*5", "space for a fax?", "1B 'F' 04 00*5", 4},
    {"1B 'F' 05 ..*5", "cancel a fax", "1B 'F' 05 00*5"},
};

void CpdScanner::took(const std::string& bytes) {
  for (size_t begin = 0; begin < bytes.size();) {
    size_t size = exchange(bytes.substr(begin));
    if (!size) return diary_.fail("scanner: there is no such command: " + hex(bytes.substr(begin, 32)));
    begin += size;
    if (begin > bytes.size())
      diary_.fail("scanner: a command is shorter than it says: " + hex(bytes.substr(0, 32)));
  }
}

size_t CpdScanner::exchange(const std::string& frames) {
  for (const Exchange& known : kExchanges) {
    if (!fits(known.request, frames.substr(0, kFrame))) continue;
    if (wire_.refuses()) {
      diary_.tell("scanner: " + std::string(known.name) + ", refused");
      wire_.answer(imagePipe(), bytesOf(kRefused));
    } else {
      if (known.run)
        (this->*known.run)();
      else
        diary_.tell("scanner: " + std::string(known.name));
      if (*known.answer) wire_.answer(imagePipe(), bytesOf(known.answer));
    }
    return kFrame + (known.lengthAt ? fromLittleEndian(frames.substr(known.lengthAt, 2)) : 0);
  }
  return 0;
}

void CpdScanner::sendPiece(const std::string& bytes) {
  wire_.answer(imagePipe(), bytesOf("1B 'sd'") + littleEndian(bytes.size()) + std::string(3, '\0') + bytes);
}

void CpdScanner::sendEnd() {
  wire_.answer(imagePipe(), bytesOf(kDone));
}

}  // namespace platform
