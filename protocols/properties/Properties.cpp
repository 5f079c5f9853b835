/*
 * Converts typed values to and from the tags of a property text. Every getter and setter goes
 * through get or set, which compare the descriptor's type with the function's own before they look
 * at the text. A setter parses the whole text into a TagMap, changes one value and writes
 * everything out again. The writeable variants put a check of the descriptor's access in front and
 * then use the plain setters.
 */
#include "protocols/properties/Properties.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

#include "protocols/properties/TagMap.h"

namespace kiv {
namespace {

// Empty when the tag is missing, so a descriptor without a Type matches no type and is refused.
std::string valueOf(std::string_view descriptor, std::string_view tag) {
  std::string value;
  getTagValue(descriptor, tag, value);
  return value;
}

/// Whether a text that has the name as a tag can be read to its end.
bool isTagName(std::string_view name) {
  // The reader ends a name at the first space and a tag at ">", and takes a final "/" for an empty
  // element. A name "A B" would be read as "A", whose closing tag is not found, and all behind it
  // would be lost.
  return !name.empty() && name.find_first_of(" >/") == name.npos;
}

int get(std::string_view properties, std::string_view descriptor, std::string_view type, std::string& value) {
  if (valueOf(descriptor, "Type") != type) return ERROR_DATATYPE_MISMATCH;
  return getTagValue(properties, valueOf(descriptor, "Name"), value) ? ERROR_SUCCESS : ERROR_NOT_FOUND;
}

int set(std::string& properties, std::string_view descriptor, std::string_view type, std::string_view value) {
  if (valueOf(descriptor, "Type") != type) return ERROR_DATATYPE_MISMATCH;
  // Parsing begins only after the type check, so a refused call leaves the text as it was, byte
  // for byte. An accepted one also drops repeated tags and stray characters between elements.
  TagMap map(properties);
  map.replaceValue(valueOf(descriptor, "Name"), value);
  properties = map.toString();
  return ERROR_SUCCESS;
}

/// Two characters that are no hexadecimal number give 0.
BYTE byteFromHex(const char* digits) {
  BYTE byte = 0;
  auto [end, error] = std::from_chars(digits, digits + 2, byte, 16);
  // The end is compared because from_chars stops at the first bad character and keeps what it has:
  // "1z" would otherwise give 1.
  return end == digits + 2 ? byte : 0;
}

}  // namespace

bool isLongProperty(std::string_view descriptor) {
  return valueOf(descriptor, "Type") == "Long";
}
bool isStringProperty(std::string_view descriptor) {
  return valueOf(descriptor, "Type") == "String";
}
bool isByteArrayProperty(std::string_view descriptor) {
  return valueOf(descriptor, "Type") == "ByteArray";
}
bool isWriteableProperty(std::string_view descriptor) {
  return valueOf(descriptor, "Access") == "Writeable" && isTagName(valueOf(descriptor, "Name"));
}

int getLongProperty(std::string_view properties, std::string_view descriptor, DWORD& value) {
  std::string text;
  int result = get(properties, descriptor, "Long", text);
  // Parsed in 64 bits, since long has 32 on Windows and strtol would stop 4294967295 at
  // 2147483647. A text that is no number gives 0.
  if (result == ERROR_SUCCESS) value = static_cast<DWORD>(std::strtoll(text.c_str(), nullptr, 10));
  return result;
}

int getStringProperty(std::string_view properties, std::string_view descriptor, std::string& value) {
  return get(properties, descriptor, "String", value);
}

int getByteArrayProperty(std::string_view properties, std::string_view descriptor, BYTE* buffer, DWORD size,
                         DWORD& length) {
  std::string text;
  int result = get(properties, descriptor, "ByteArray", text);
  if (result == ERROR_DATATYPE_MISMATCH) length = 0;
  if (result != ERROR_SUCCESS) return result;
  // An odd last digit is dropped: "abc" counts as one byte, 0xAB. The length is set before the
  // size is compared, so that a caller with too small a buffer learns what it needs.
  length = static_cast<DWORD>(text.size() / 2);
  if (size < length) return ERROR_INSUFFICIENT_BUFFER;
  for (DWORD i = 0; i < length; ++i) buffer[i] = byteFromHex(&text[2 * i]);
  return ERROR_SUCCESS;
}

int setLongProperty(std::string& properties, std::string_view descriptor, DWORD value) {
  return set(properties, descriptor, "Long", std::to_string(value));
}

int setStringProperty(std::string& properties, std::string_view descriptor, std::string value) {
  // A ">" may stay, because the reader finds the end of a value by its whole closing tag.
  std::replace(value.begin(), value.end(), '<', '_');
  return set(properties, descriptor, "String", value);
}

int setByteArrayProperty(std::string& properties, std::string_view descriptor, const BYTE* bytes,
                         DWORD length) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text;
  // The high half comes first: 0x0A becomes "0A". With length 0 the pointer is not touched and may
  // be null.
  for (DWORD i = 0; i < length; ++i) text += {kDigits[bytes[i] >> 4], kDigits[bytes[i] & 15]};
  return set(properties, descriptor, "ByteArray", text);
}

int setWriteableLongProperty(std::string& properties, std::string_view descriptor, DWORD value) {
  return isWriteableProperty(descriptor) ? setLongProperty(properties, descriptor, value)
                                         : ERROR_DATATYPE_MISMATCH;
}

int setWriteableStringProperty(std::string& properties, std::string_view descriptor,
                               const std::string& value) {
  return isWriteableProperty(descriptor) ? setStringProperty(properties, descriptor, value)
                                         : ERROR_DATATYPE_MISMATCH;
}

int setWriteableByteArrayProperty(std::string& properties, std::string_view descriptor, const BYTE* bytes,
                                  DWORD length) {
  return isWriteableProperty(descriptor) ? setByteArrayProperty(properties, descriptor, bytes, length)
                                         : ERROR_DATATYPE_MISMATCH;
}

}  // namespace kiv
