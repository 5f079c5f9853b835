/*
 * Recognizes the 8-byte headers of a scanner's blocks and puts such a header before data that goes
 * to it. Parsing and naming share the table of marks; raw data is a type of its own beside it.
 */
#include "transports/common/protocols/StreamHeader.h"

#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

constexpr BYTE kRawData = 0xCC;

struct Mark {
  BYTE type;
  const char* name;
};
// CC is left out because raw data has no name; parse therefore accepts it separately.
constexpr Mark kMarks[] = {{0xAA, "<Job.Start>"},
                           {0xBB, "<Page.Start>"},
                           {0xDD, "<Scan.Data>"},
                           {0xEE, "<Page.End>"},
                           {0xFF, "<Job.End>"}};

}  // namespace

bool StreamHeader::parse(const Data& buffer, size_t available, DWORD& length) {
  ByteReader header(buffer);
  // Set before any check, so callers get it also when the answer is false.
  length = header.big32(4);
  const BYTE type = header.byte(0);
  // The length 00 01 7F FF, 98303, still passes and 00 01 80 00 does not. Byte 1 is not looked at.
  return available >= kSize && length <= kMaximumLength && header.big16(2) == 0 &&
         (type == kRawData || !typeName(type).empty());
}

Data StreamHeader::wrapScanData(const Data& data) {
  const size_t size = data.size();
  const unsigned char header[kSize] = {kRawData,
                                       0,
                                       0,
                                       0,
                                       static_cast<unsigned char>(size >> 24),
                                       static_cast<unsigned char>(size >> 16),
                                       static_cast<unsigned char>(size >> 8),
                                       static_cast<unsigned char>(size)};
  Data block(header, kSize);
  block.append(data);
  return block;
}

std::string StreamHeader::typeName(BYTE type) {
  for (const Mark& mark : kMarks)
    if (mark.type == type) return mark.name;
  return "";
}

}  // namespace kiv
