#pragma once
// Four fields with dots between them. An address is a number with the first field highest.

#include "common.h"

#define WC_IPADDRESSA "SysIPAddress32"

constexpr UINT IPM_CLEARADDRESS = 0x464;
constexpr UINT IPM_SETADDRESS = 0x465;
/// Answers how many fields are filled.
constexpr UINT IPM_GETADDRESS = 0x466;
constexpr UINT IPM_SETRANGE = 0x467;
constexpr UINT IPM_SETFOCUS = 0x468;
constexpr UINT IPM_ISBLANK = 0x469;

constexpr UINT IPN_FIELDCHANGED = static_cast<UINT>(-860);
struct NMIPADDRESS {
  NMHDR hdr;
  int iField;
  int iValue;
};
using LPNMIPADDRESS = NMIPADDRESS*;

constexpr LPARAM MAKEIPRANGE(BYTE low, BYTE high) {
  return high << 8 | low;
}
constexpr LPARAM MAKEIPADDRESS(DWORD first, DWORD second, DWORD third, DWORD fourth) {
  return static_cast<LPARAM>(first << 24 | second << 16 | third << 8 | fourth);
}
constexpr BYTE FIRST_IPADDRESS(LPARAM address) {
  return static_cast<BYTE>(address >> 24);
}
constexpr BYTE SECOND_IPADDRESS(LPARAM address) {
  return static_cast<BYTE>(address >> 16);
}
constexpr BYTE THIRD_IPADDRESS(LPARAM address) {
  return static_cast<BYTE>(address >> 8);
}
constexpr BYTE FOURTH_IPADDRESS(LPARAM address) {
  return static_cast<BYTE>(address);
}
