#pragma once
// The firewall's lists of open ports and of authorised applications, as components of the own process:
//
//   CLSID_NetFwMgr --> local policy --> current profile --> globally open ports ------> port by port
//                                                       --> authorised applications --> application by application
//
// They are lists and no more: what reaches this machine is up to the machine. Everybody reads them, administrators
// change them (0x80070005). What they do not have answers 0x80070002.

#include "oleauto.h"
#include "unknwn.h"

enum NET_FW_IP_PROTOCOL { NET_FW_IP_PROTOCOL_TCP = 6, NET_FW_IP_PROTOCOL_UDP = 17 };

constexpr CLSID CLSID_NetFwMgr = {
    0x304CE942, 0x6E39, 0x40D8, {0x94, 0x3A, 0xB9, 0x13, 0xC4, 0x0C, 0x9C, 0xD4}};
constexpr CLSID CLSID_NetFwOpenPort = {
    0x0CA545C6, 0x37AD, 0x4A6C, {0xBF, 0x92, 0x9F, 0x76, 0x10, 0x06, 0x7E, 0xF5}};
constexpr CLSID CLSID_NetFwAuthorizedApplication = {
    0xEC9846B3, 0x2762, 0x4A6B, {0xA2, 0x14, 0x6A, 0xCB, 0x60, 0x34, 0x62, 0xD2}};
constexpr IID IID_INetFwMgr = {0xF7898AF5, 0xCAC4, 0x4632, {0xA2, 0xEC, 0xDA, 0x06, 0xE5, 0x11, 0x1A, 0xF2}};
constexpr IID IID_INetFwOpenPort = {
    0xE0483BA0, 0x47FF, 0x4D9C, {0xA6, 0xD6, 0x77, 0x41, 0xD0, 0xB1, 0x95, 0xF7}};

constexpr IID IID_INetFwAuthorizedApplication = {
    0xB5E64FFA, 0xC2C5, 0x444E, {0xA3, 0x01, 0xFB, 0x5E, 0x00, 0x01, 0x80, 0x50}};

struct INetFwOpenPort : IUnknown {
  virtual HRESULT get_Name(BSTR* name) = 0;
  virtual HRESULT put_Name(BSTR name) = 0;
  virtual HRESULT get_Protocol(NET_FW_IP_PROTOCOL* protocol) = 0;
  virtual HRESULT put_Protocol(NET_FW_IP_PROTOCOL protocol) = 0;
  virtual HRESULT get_Port(LONG* port) = 0;
  virtual HRESULT put_Port(LONG port) = 0;
  virtual HRESULT get_Enabled(VARIANT_BOOL* enabled) = 0;
  virtual HRESULT put_Enabled(VARIANT_BOOL enabled) = 0;
};

struct INetFwOpenPorts : IUnknown {
  /// In place of one with the same number and protocol.
  virtual HRESULT Add(INetFwOpenPort* port) = 0;
  virtual HRESULT Item(LONG port, NET_FW_IP_PROTOCOL protocol, INetFwOpenPort** found) = 0;
};

struct INetFwAuthorizedApplication : IUnknown {
  virtual HRESULT get_Name(BSTR* name) = 0;
  virtual HRESULT put_Name(BSTR name) = 0;
  virtual HRESULT get_ProcessImageFileName(BSTR* path) = 0;
  virtual HRESULT put_ProcessImageFileName(BSTR path) = 0;
  virtual HRESULT get_Enabled(VARIANT_BOOL* enabled) = 0;
  virtual HRESULT put_Enabled(VARIANT_BOOL enabled) = 0;
};

struct INetFwAuthorizedApplications : IUnknown {
  /// In place of one with the same path.
  virtual HRESULT Add(INetFwAuthorizedApplication* application) = 0;
  virtual HRESULT Item(BSTR path, INetFwAuthorizedApplication** found) = 0;
};

struct INetFwProfile : IUnknown {
  virtual HRESULT get_GloballyOpenPorts(INetFwOpenPorts** ports) = 0;
  virtual HRESULT get_AuthorizedApplications(INetFwAuthorizedApplications** applications) = 0;
};
struct INetFwPolicy : IUnknown {
  virtual HRESULT get_CurrentProfile(INetFwProfile** profile) = 0;
};
struct INetFwMgr : IUnknown {
  virtual HRESULT get_LocalPolicy(INetFwPolicy** policy) = 0;
};
