/*
 * Strips the stream header from a scanner's data and turns data into strings.
 */
#include "protocols/objectstore/ObjectStoreData.h"

#include "protocols/bytes/ByteReader.h"

namespace kiv {

Data unwrapObjectStoreData(const Data& data) {
  constexpr size_t kHeaderSize = 8;
  constexpr std::string_view kTypes = "\xAA\xBB\xCC\xDD\xEE\xFF";
  ByteReader bytes(data);
  // AA 00 00 00 00 00 00 02 68 69 gives the two bytes 68 69.
  if (bytes.size() < kHeaderSize || kTypes.find(bytes.byte(0)) == kTypes.npos) return data;
  std::string_view content = bytes.part(kHeaderSize, bytes.big32(4));
  return Data(content.data(), content.size());
}

std::string dataToString(const Data& data) {
  return std::string(textOf(data));
}

}  // namespace kiv
