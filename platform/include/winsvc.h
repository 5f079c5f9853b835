#pragma once
// Services: programs that run for the whole computer, whoever asks for them. The program `services`, run by an
// administrator, starts them; without it whoever needs one starts it as a program of his own.
//
// The database is HKLM\SYSTEM\CurrentControlSet\Services. Changing it or a service takes an administrator: 5.

#include "winbase.h"

struct SC_HANDLE__;
using SC_HANDLE = SC_HANDLE__*;
struct SERVICE_STATUS_HANDLE__;
using SERVICE_STATUS_HANDLE = SERVICE_STATUS_HANDLE__*;

constexpr DWORD SC_MANAGER_CONNECT = 0x1;
constexpr DWORD SC_MANAGER_ALL_ACCESS = 0xF003F;
constexpr DWORD SERVICE_QUERY_STATUS = 0x4;
constexpr DWORD SERVICE_ALL_ACCESS = 0xF01FF;

constexpr DWORD SERVICE_WIN32_OWN_PROCESS = 0x10;
constexpr DWORD SERVICE_INTERACTIVE_PROCESS = 0x100;
constexpr DWORD SERVICE_DEMAND_START = 3;
constexpr DWORD SERVICE_ERROR_NORMAL = 1;

constexpr DWORD SERVICE_CONTROL_STOP = 1;
constexpr DWORD SERVICE_CONTROL_INTERROGATE = 4;
/// The service is to end as soon as it has finished what it does. An ordinary user's own gets it when there is one for
/// everybody; if it does not accept that, it is stopped.
constexpr DWORD SERVICE_CONTROL_SHUTDOWN = 5;

constexpr DWORD SERVICE_STOPPED = 1;
constexpr DWORD SERVICE_START_PENDING = 2;
constexpr DWORD SERVICE_STOP_PENDING = 3;
constexpr DWORD SERVICE_RUNNING = 4;
constexpr DWORD SERVICE_ACCEPT_STOP = 1;
constexpr DWORD SERVICE_ACCEPT_SHUTDOWN = 4;

struct SERVICE_STATUS {
  DWORD dwServiceType;
  DWORD dwCurrentState;
  DWORD dwControlsAccepted;
  DWORD dwWin32ExitCode;
  DWORD dwServiceSpecificExitCode;
  DWORD dwCheckPoint;
  DWORD dwWaitHint;
};
using LPSERVICE_STATUS = SERVICE_STATUS*;
static_assert(sizeof(SERVICE_STATUS) == 28);

using LPSERVICE_MAIN_FUNCTIONA = void(WINAPI*)(DWORD count, LPSTR* words);
using LPHANDLER_FUNCTION = void(WINAPI*)(DWORD control);

struct SERVICE_TABLE_ENTRYA {
  LPSTR lpServiceName;
  LPSERVICE_MAIN_FUNCTIONA lpServiceProc;
};

PLATFORM_API SC_HANDLE WINAPI OpenSCManagerA(LPCSTR machine, LPCSTR database, DWORD access);
/// 1073 for one that is there, 1072 for one that goes as soon as it has stopped. A load group, dependencies, an
/// account or a password get 50.
PLATFORM_API SC_HANDLE WINAPI CreateServiceA(SC_HANDLE manager, LPCSTR name, LPCSTR displayName, DWORD access,
                                             DWORD type, DWORD start, DWORD errorControl, LPCSTR commandLine,
                                             LPCSTR loadGroup, LPDWORD tag, LPCSTR dependencies,
                                             LPCSTR account, LPCSTR password);
PLATFORM_API SC_HANDLE WINAPI OpenServiceA(SC_HANDLE manager, LPCSTR name, DWORD access);
/// Returns when the service's handler has; after 30 s with 1053. 1062 for a service that does not run.
PLATFORM_API BOOL WINAPI ControlService(SC_HANDLE service, DWORD control, LPSERVICE_STATUS status);
/// A service whose process has ended is stopped, however that happened.
PLATFORM_API BOOL WINAPI QueryServiceStatus(SC_HANDLE service, LPSERVICE_STATUS status);
/// At once, or as soon as the service has stopped.
PLATFORM_API BOOL WINAPI DeleteService(SC_HANDLE service);
PLATFORM_API BOOL WINAPI CloseServiceHandle(SC_HANDLE handle);

/// Runs the service's main function on a thread of its own and its handler on the calling one, until the service
/// has stopped. 1063 when the process was not started as a service.
PLATFORM_API BOOL WINAPI StartServiceCtrlDispatcherA(const SERVICE_TABLE_ENTRYA* table);
PLATFORM_API SERVICE_STATUS_HANDLE WINAPI RegisterServiceCtrlHandlerA(LPCSTR name,
                                                                      LPHANDLER_FUNCTION handler);
PLATFORM_API BOOL WINAPI SetServiceStatus(SERVICE_STATUS_HANDLE service, LPSERVICE_STATUS status);
