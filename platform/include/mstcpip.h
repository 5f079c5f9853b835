#pragma once
// What a TCP connection tells of itself.

#include <winsock2.h>

/// WSAIoctl: a DWORD 0 asks for this form. It can be asked until the socket is closed, also after the connection's end:
/// what is in flight then will never arrive.
constexpr DWORD SIO_TCP_INFO = 0xD8000027;

/// All but BytesInFlight is 0 here.
struct TCP_INFO_v0 {
  int State;
  ULONG Mss;
  ULONGLONG ConnectionTimeMs;
  BOOLEAN TimestampsEnabled;
  ULONG RttUs;
  ULONG MinRttUs;
  ULONG BytesInFlight;  // sent, and not acknowledged by the other side
  ULONG Cwnd;
  ULONG SndWnd;
  ULONG RcvWnd;
  ULONG RcvBuf;
  ULONGLONG BytesOut;
  ULONGLONG BytesIn;
  ULONG BytesReordered;
  ULONG BytesRetrans;
  ULONG FastRetrans;
  ULONG DupAcksIn;
  ULONG TimeoutEpisodes;
  UCHAR SynRetrans;
};
