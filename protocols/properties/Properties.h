#pragma once
// A device's properties travel and are stored as one tag text, the property text:
//
//   <Device>CpdPrinter</Device><Handle>8193</Handle><Portname>USB001</Portname>
//
// Clients and components name a property by its descriptor (PropertyDescriptors.h). Values are written as
//
//   Long        unsigned decimal
//   String      the characters themselves
//   ByteArray   two upper-case hexadecimal digits a byte
//
// All functions answer Win32 codes: 0, 1629 when the descriptor is of another type (nothing changes then),
// 1168 when the text has no such property. They share nothing; the caller guards a text used by many threads.

#include <windows.h>

#include <string>
#include <string_view>

namespace kiv {

bool isLongProperty(std::string_view descriptor);
bool isStringProperty(std::string_view descriptor);
bool isByteArrayProperty(std::string_view descriptor);
/// Clients bring their own descriptors: one whose name would spoil the text is not writeable.
bool isWriteableProperty(std::string_view descriptor);

int getLongProperty(std::string_view properties, std::string_view descriptor, DWORD& value);
int getStringProperty(std::string_view properties, std::string_view descriptor, std::string& value);
/// 122 when the buffer is too small: nothing is copied, and `length` is the size it needs.
int getByteArrayProperty(std::string_view properties, std::string_view descriptor, BYTE* buffer, DWORD size,
                         DWORD& length);

/// The setters leave the text sorted by tag.
int setLongProperty(std::string& properties, std::string_view descriptor, DWORD value);
/// Each "<" is stored as "_", since it would be read back as markup and could plant other properties.
int setStringProperty(std::string& properties, std::string_view descriptor, std::string value);
int setByteArrayProperty(std::string& properties, std::string_view descriptor, const BYTE* bytes,
                         DWORD length);

/// The same for a property that clients may write; 1629 for others.
int setWriteableLongProperty(std::string& properties, std::string_view descriptor, DWORD value);
int setWriteableStringProperty(std::string& properties, std::string_view descriptor,
                               const std::string& value);
int setWriteableByteArrayProperty(std::string& properties, std::string_view descriptor, const BYTE* bytes,
                                  DWORD length);

}  // namespace kiv
