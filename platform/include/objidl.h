#pragma once
// What carries calls between processes, as the libraries see it that make proxies and stubs (rpcproxy.h).
// Of the documented interfaces these have the methods that are used here.

#include "unknwn.h"

constexpr IID IID_IPSFactoryBuffer = {0xD5F569D0, 0x593B, 0x101A, {0xB5, 0x69, 8, 0, 0x2B, 0x2D, 0xBF, 0x7A}};
constexpr IID IID_IExternalConnection = {0x00000019, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

struct RPCOLEMESSAGE {
  void* reserved1;  // the channel's own
  void* Buffer;     // aligned for any type
  ULONG cbBuffer;
  ULONG iMethod;  // IUnknown has the first three
};

constexpr DWORD EXTCONN_STRONG = 1;

/// An object that has it hears how many of its references other processes hold, also while one of their calls runs.
struct IExternalConnection : IUnknown {
  virtual DWORD WINAPI AddConnection(DWORD kind, DWORD reserved) = 0;
  virtual DWORD WINAPI ReleaseConnection(DWORD kind, DWORD reserved, BOOL lastCloses) = 0;
};

/// A call is GetBuffer, SendReceive, FreeBuffer. A stub asks for the buffer of its answer, and no more.
struct IRpcChannelBuffer : IUnknown {
  /// Room for cbBuffer bytes. They are not cleared.
  virtual HRESULT GetBuffer(RPCOLEMESSAGE* message, REFIID iid) = 0;
  /// Gives the request away for the answer. When it fails there is none, and nothing to free.
  virtual HRESULT SendReceive(RPCOLEMESSAGE* message, ULONG* status) = 0;
  virtual HRESULT FreeBuffer(RPCOLEMESSAGE* message) = 0;
};

/// Lives in an object that answers for its IUnknown, like any aggregated part.
struct IRpcProxyBuffer : IUnknown {
  virtual HRESULT Connect(IRpcChannelBuffer* channel) = 0;
  virtual void Disconnect() = 0;
};

struct IRpcStubBuffer : IUnknown {
  virtual HRESULT Connect(IUnknown* server) = 0;
  /// Gives the server's object back. Not called while a call is inside.
  virtual void Disconnect() = 0;
  virtual HRESULT Invoke(RPCOLEMESSAGE* message, IRpcChannelBuffer* channel) = 0;
};

struct IPSFactoryBuffer : IUnknown {
  virtual HRESULT CreateProxy(IUnknown* outer, REFIID iid, IRpcProxyBuffer** proxy, void** object) = 0;
  virtual HRESULT CreateStub(REFIID iid, IUnknown* server, IRpcStubBuffer** stub) = 0;
};
