#pragma once
// Modules, waits, threads, processes, files, time and the facts about this computer.
//
// Every call behaves as documented for its name; the comments here say only what callers of this layer rely
// on beyond that. A successful call leaves the last error alone unless its comment says otherwise.

#include "winerror.h"

// ---- last error -----------------------------------------------------------------------------------------

PLATFORM_API DWORD WINAPI GetLastError();
PLATFORM_API void WINAPI SetLastError(DWORD code);

// ---- modules --------------------------------------------------------------------------------------------
// Searched by plain name: already loaded, system directory, the program's directory. Never the current one.

constexpr DWORD DLL_PROCESS_DETACH = 0;
constexpr DWORD DLL_PROCESS_ATTACH = 1;

/// What every module defines. Called with no lock held, at a real load and unload only; FALSE refuses the
/// load.
extern "C" BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID reserved);

PLATFORM_API HMODULE WINAPI LoadLibraryA(LPCSTR name);
PLATFORM_API BOOL WINAPI FreeLibrary(HMODULE module);
/// Ends the calling thread and gives its reference on `module` back outside the module's code.
PLATFORM_API void WINAPI FreeLibraryAndExitThread(HMODULE module, DWORD exitCode);
/// Null before the load and after the last free; for other threads than the loading one, also while DllMain
/// runs.
PLATFORM_API HMODULE WINAPI GetModuleHandleA(LPCSTR name);
constexpr DWORD GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS = 4;
/// With that flag: the module that holds the address `name`. Takes a reference on it.
PLATFORM_API BOOL WINAPI GetModuleHandleExA(DWORD flags, LPCSTR name, HMODULE* module);
/// An export of the module itself, never one of the libraries beneath it. Some modules number them: then a number up to
/// 65535 does in place of the name.
PLATFORM_API FARPROC WINAPI GetProcAddress(HMODULE module, LPCSTR name);
PLATFORM_API DWORD WINAPI GetModuleFileNameA(HMODULE module, LPSTR buffer, DWORD size);
PLATFORM_API DWORD WINAPI GetModuleFileNameW(HMODULE module, LPWSTR buffer, DWORD size);
PLATFORM_API BOOL WINAPI DisableThreadLibraryCalls(HMODULE module);

// ---- resources ------------------------------------------------------------------------------------------
// What a module or program has in its file besides code; a resource script tells it (see house_module). A module may
// have no code at all. Null stands for the program.

struct HRSRC__;
using HRSRC = HRSRC__*;
using HGLOBAL = HANDLE;

#define IS_INTRESOURCE(name) (reinterpret_cast<ULONG_PTR>(name) <= 0xFFFF)
#define MAKEINTRESOURCEA(number) (reinterpret_cast<LPCSTR>(static_cast<ULONG_PTR>(static_cast<WORD>(number))))
#define RT_CURSOR MAKEINTRESOURCEA(1)
#define RT_BITMAP MAKEINTRESOURCEA(2)
#define RT_ICON MAKEINTRESOURCEA(3)
#define RT_DIALOG MAKEINTRESOURCEA(5)
#define RT_STRING MAKEINTRESOURCEA(6)
#define RT_RCDATA MAKEINTRESOURCEA(10)
#define RT_MANIFEST MAKEINTRESOURCEA(24)
#define RT_GROUP_CURSOR MAKEINTRESOURCEA(12)
#define RT_GROUP_ICON MAKEINTRESOURCEA(14)
#define RT_VERSION MAKEINTRESOURCEA(16)
#define RT_MANIFEST MAKEINTRESOURCEA(24)

/// Names and types are texts in any capitals, MAKEINTRESOURCEA(1234) or "#1234". Null when there is none.
PLATFORM_API HRSRC WINAPI FindResourceA(HMODULE module, LPCSTR name, LPCSTR type);
PLATFORM_API DWORD WINAPI SizeofResource(HMODULE module, HRSRC resource);
/// The bytes stay where they are, only to be read, until the module goes; there is nothing to give back.
PLATFORM_API HGLOBAL WINAPI LoadResource(HMODULE module, HRSRC resource);
PLATFORM_API LPVOID WINAPI LockResource(HGLOBAL resource);

/// Which versions of other modules a module wants. Here there is one of each, so contexts are kept and change nothing.
struct ACTCTXA {
  ULONG cbSize;
  DWORD dwFlags;
  LPCSTR lpSource;
  WORD wProcessorArchitecture;
  WORD wLangId;
  LPCSTR lpAssemblyDirectory;
  LPCSTR lpResourceName;
  LPCSTR lpApplicationName;
  HMODULE hModule;
};
constexpr DWORD ACTCTX_FLAG_RESOURCE_NAME_VALID = 0x8;
constexpr DWORD ACTCTX_FLAG_HMODULE_VALID = 0x80;

/// From a manifest in a module's resources. INVALID_HANDLE_VALUE when it has none.
PLATFORM_API HANDLE WINAPI CreateActCtxA(const ACTCTXA* context);
PLATFORM_API BOOL WINAPI ActivateActCtx(HANDLE context, ULONG_PTR* cookie);
PLATFORM_API BOOL WINAPI DeactivateActCtx(DWORD flags, ULONG_PTR cookie);
PLATFORM_API void WINAPI ReleaseActCtx(HANDLE context);

// ---- waits and locks ------------------------------------------------------------------------------------

constexpr DWORD WAIT_OBJECT_0 = 0;
constexpr DWORD WAIT_ABANDONED = 0x80;
constexpr DWORD WAIT_ABANDONED_0 = 0x80;
constexpr DWORD WAIT_TIMEOUT = 258;
constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;
constexpr DWORD MAXIMUM_WAIT_OBJECTS = 64;

struct SECURITY_ATTRIBUTES {
  DWORD nLength;
  LPVOID lpSecurityDescriptor;
  BOOL bInheritHandle;
};
using LPSECURITY_ATTRIBUTES = SECURITY_ATTRIBUTES*;

/// Re-entrant. All zero is a valid, free lock: it works before main and while modules load and leave.
struct CRITICAL_SECTION {
  uint32_t word;   // 0 free, 1 taken, 2 taken and waited for
  uint32_t owner;  // thread id
  uint32_t depth;
};
using LPCRITICAL_SECTION = CRITICAL_SECTION*;

PLATFORM_API void WINAPI InitializeCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void WINAPI DeleteCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void WINAPI EnterCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API BOOL WINAPI TryEnterCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void WINAPI LeaveCriticalSection(LPCRITICAL_SECTION section);

// Named objects belong to the computer. Creating one that exists opens it and sets the last error to 183;
// a new one sets it to 0. They can only be waited for alone: together with others the answer is 50.
PLATFORM_API HANDLE WINAPI CreateEventA(LPSECURITY_ATTRIBUTES security, BOOL manualReset, BOOL initialState,
                                        LPCSTR name);
constexpr DWORD EVENT_ALL_ACCESS = 0x1F0003;
/// 2 when nobody has one of that name open.
PLATFORM_API HANDLE WINAPI OpenEventA(DWORD access, BOOL inheritHandle, LPCSTR name);
PLATFORM_API BOOL WINAPI SetEvent(HANDLE event);
PLATFORM_API BOOL WINAPI ResetEvent(HANDLE event);
PLATFORM_API HANDLE WINAPI CreateMutexA(LPSECURITY_ATTRIBUTES security, BOOL initialOwner, LPCSTR name);
PLATFORM_API BOOL WINAPI ReleaseMutex(HANDLE mutex);
PLATFORM_API HANDLE WINAPI CreateSemaphoreA(LPSECURITY_ATTRIBUTES security, LONG initialCount,
                                            LONG maximumCount, LPCSTR name);
/// 298, and nothing happens, when the count would pass its maximum.
PLATFORM_API BOOL WINAPI ReleaseSemaphore(HANDLE semaphore, LONG count, PLONG previousCount);

PLATFORM_API DWORD WINAPI WaitForSingleObject(HANDLE handle, DWORD milliseconds);
PLATFORM_API DWORD WINAPI WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll,
                                                 DWORD milliseconds);

PLATFORM_API BOOL WINAPI CloseHandle(HANDLE handle);

// ---- threads and processes ------------------------------------------------------------------------------

constexpr DWORD STILL_ACTIVE = 259;
constexpr DWORD DETACHED_PROCESS = 8;
constexpr DWORD NORMAL_PRIORITY_CLASS = 0x20;
constexpr DWORD HIGH_PRIORITY_CLASS = 0x80;
constexpr int THREAD_PRIORITY_NORMAL = 0;

using LPTHREAD_START_ROUTINE = DWORD(WINAPI*)(LPVOID parameter);

template <class Character>
struct StartupInfo {
  DWORD cb;
  Character* lpReserved;
  Character* lpDesktop;
  Character* lpTitle;
  DWORD dwX;
  DWORD dwY;
  DWORD dwXSize;
  DWORD dwYSize;
  DWORD dwXCountChars;
  DWORD dwYCountChars;
  DWORD dwFillAttribute;
  DWORD dwFlags;
  WORD wShowWindow;
  WORD cbReserved2;
  LPBYTE lpReserved2;
  HANDLE hStdInput;
  HANDLE hStdOutput;
  HANDLE hStdError;
};
using STARTUPINFOA = StartupInfo<CHAR>;
using LPSTARTUPINFOA = STARTUPINFOA*;

struct PROCESS_INFORMATION {
  HANDLE hProcess;
  HANDLE hThread;
  DWORD dwProcessId;
  DWORD dwThreadId;
};
using LPPROCESS_INFORMATION = PROCESS_INFORMATION*;

PLATFORM_API HANDLE WINAPI CreateThread(LPSECURITY_ATTRIBUTES security, SIZE_T stackSize,
                                        LPTHREAD_START_ROUTINE start, LPVOID parameter, DWORD flags,
                                        LPDWORD threadId);
PLATFORM_API BOOL WINAPI GetExitCodeThread(HANDLE thread, LPDWORD exitCode);
PLATFORM_API BOOL WINAPI SetThreadPriority(HANDLE thread, int priority);
PLATFORM_API DWORD WINAPI GetCurrentThreadId();
PLATFORM_API void WINAPI Sleep(DWORD milliseconds);

/// The program is the first word of `commandLine`, quoted or not: a Windows path or a plain name, in any
/// case, with or without ".exe". It inherits no handles, but environment and directory; asked for otherwise,
/// or with an `application`, the call fails with 50.
PLATFORM_API BOOL WINAPI CreateProcessA(LPCSTR application, LPSTR commandLine,
                                        LPSECURITY_ATTRIBUTES processSecurity,
                                        LPSECURITY_ATTRIBUTES threadSecurity, BOOL inheritHandles,
                                        DWORD creationFlags, LPVOID environment, LPCSTR directory,
                                        LPSTARTUPINFOA startup, LPPROCESS_INFORMATION information);
/// What a program may define instead of main; the exit code is its result.
extern "C" int WINAPI WinMain(HINSTANCE program, HINSTANCE previous, LPSTR arguments, int show);
/// The program's full Windows path, then its arguments. A path or an argument with a blank stands in quotes.
PLATFORM_API LPSTR WINAPI GetCommandLineA();
/// Starts a program as CreateProcessA does. Above 31 when it has started, else the code.
PLATFORM_API UINT WINAPI WinExec(LPCSTR commandLine, UINT show);
PLATFORM_API BOOL WINAPI GetExitCodeProcess(HANDLE process, LPDWORD exitCode);
PLATFORM_API BOOL WINAPI SetPriorityClass(HANDLE process, DWORD priorityClass);
PLATFORM_API HANDLE WINAPI GetCurrentProcess();
PLATFORM_API DWORD WINAPI GetCurrentProcessId();
/// Ends the process at once: no static destructor and no DllMain runs, for other threads still live.
PLATFORM_API void WINAPI ExitProcess(UINT exitCode) __attribute__((noreturn));

struct MEMORYSTATUS {
  DWORD dwLength;
  DWORD dwMemoryLoad;  // in per cent
  SIZE_T dwTotalPhys;
  SIZE_T dwAvailPhys;
  SIZE_T dwTotalPageFile;
  SIZE_T dwAvailPageFile;
  SIZE_T dwTotalVirtual;
  SIZE_T dwAvailVirtual;
};
using LPMEMORYSTATUS = MEMORYSTATUS*;
/// At most 16 MB are free, for programs take all they can get; memory= in computer.conf says otherwise.
PLATFORM_API void WINAPI GlobalMemoryStatus(LPMEMORYSTATUS status);

/// Shown by the debugger that the process runs in; without one, nowhere.
PLATFORM_API void WINAPI OutputDebugStringA(LPCSTR text);

constexpr UINT SEM_FAILCRITICALERRORS = 1;
/// Answers the mode before. In none of them does the system itself open a box here, as for a drive without a disc.
PLATFORM_API UINT WINAPI SetErrorMode(UINT mode);

// ---- files ----------------------------------------------------------------------------------------------

constexpr DWORD GENERIC_READ = 0x80000000;
constexpr DWORD GENERIC_WRITE = 0x40000000;
constexpr DWORD GENERIC_EXECUTE = 0x20000000;
constexpr DWORD GENERIC_ALL = 0x10000000;
constexpr DWORD FILE_SHARE_READ = 1;
constexpr DWORD FILE_SHARE_WRITE = 2;
constexpr DWORD CREATE_NEW = 1;
constexpr DWORD CREATE_ALWAYS = 2;
constexpr DWORD OPEN_EXISTING = 3;
constexpr DWORD OPEN_ALWAYS = 4;
constexpr DWORD TRUNCATE_EXISTING = 5;
constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
constexpr DWORD FILE_FLAG_OVERLAPPED = 0x40000000;
constexpr DWORD FILE_BEGIN = 0;
constexpr DWORD FILE_CURRENT = 1;
constexpr DWORD FILE_END = 2;
constexpr DWORD INVALID_SET_FILE_POINTER = 0xFFFFFFFF;

struct OVERLAPPED {
  ULONG_PTR Internal;
  ULONG_PTR InternalHigh;
  DWORD Offset;
  DWORD OffsetHigh;
  HANDLE hEvent;
};
using LPOVERLAPPED = OVERLAPPED*;

PLATFORM_API HANDLE WINAPI CreateFileA(LPCSTR path, DWORD access, DWORD sharing,
                                       LPSECURITY_ATTRIBUTES security, DWORD disposition, DWORD flags,
                                       HANDLE templateFile);
PLATFORM_API BOOL WINAPI ReadFile(HANDLE file, LPVOID buffer, DWORD size, LPDWORD done,
                                  LPOVERLAPPED overlapped);
PLATFORM_API BOOL WINAPI WriteFile(HANDLE file, LPCVOID data, DWORD size, LPDWORD done,
                                   LPOVERLAPPED overlapped);
// Devices have paths that begin with "\\?\" or "\\.\". A call with an OVERLAPPED record on a device opened
// for that always answers FALSE with 997 and completes through the record's event.
PLATFORM_API BOOL WINAPI DeviceIoControl(HANDLE file, DWORD code, LPVOID input, DWORD inputSize,
                                         LPVOID output, DWORD outputSize, LPDWORD done,
                                         LPOVERLAPPED overlapped);
/// Works on when the handle is closed, whose waiting calls end with 995. After a cancel: the bytes that were
/// transferred until then.
PLATFORM_API BOOL WINAPI GetOverlappedResult(HANDLE file, LPOVERLAPPED overlapped, LPDWORD done, BOOL wait);
// The cancelled calls have ended when these return, and do not touch record or buffer any more. One that was
// faster than the cancel has its ordinary result.
/// What the calling thread has started.
PLATFORM_API BOOL WINAPI CancelIo(HANDLE file);
/// What any thread has started, with that record or, for null, all; also calls without a record.
PLATFORM_API BOOL WINAPI CancelIoEx(HANDLE file, LPOVERLAPPED overlapped);
PLATFORM_API DWORD WINAPI SetFilePointer(HANDLE file, LONG distance, PLONG distanceHigh, DWORD origin);
PLATFORM_API BOOL WINAPI DeleteFileA(LPCSTR path);
/// Files and folders, on one drive. Never over another one: 183.
PLATFORM_API BOOL WINAPI MoveFileA(LPCSTR from, LPCSTR to);
/// Of a folder FILE_ATTRIBUTE_DIRECTORY, of a file FILE_ATTRIBUTE_NORMAL.
PLATFORM_API DWORD WINAPI GetFileAttributesA(LPCSTR path);

struct WIN32_FIND_DATAA {
  DWORD dwFileAttributes;
  FILETIME ftCreationTime;
  FILETIME ftLastAccessTime;
  FILETIME ftLastWriteTime;
  DWORD nFileSizeHigh;
  DWORD nFileSizeLow;
  DWORD dwReserved0;
  DWORD dwReserved1;
  CHAR cFileName[MAX_PATH];
  CHAR cAlternateFileName[14];  // empty: there are no short names here
};
using LPWIN32_FIND_DATAA = WIN32_FIND_DATAA*;
/// "*" and "?" in the name stand for any part and any character; "*.*" for all names. By name, as the folder was at the
/// first call; every folder but a drive's root has "." and "..". INVALID_HANDLE_VALUE and 2 when there is none.
PLATFORM_API HANDLE WINAPI FindFirstFileA(LPCSTR path, LPWIN32_FIND_DATAA found);
/// 18 after the last one.
PLATFORM_API BOOL WINAPI FindNextFileA(HANDLE search, LPWIN32_FIND_DATAA found);
PLATFORM_API BOOL WINAPI FindClose(HANDLE search);

/// The folder above must be there.
PLATFORM_API BOOL WINAPI CreateDirectoryA(LPCSTR path, LPSECURITY_ATTRIBUTES security);
/// The path itself: there are no short names here. 0 when there is no such file.
PLATFORM_API DWORD WINAPI GetShortPathNameA(LPCSTR path, LPSTR buffer, DWORD size);
PLATFORM_API UINT WINAPI GetWindowsDirectoryA(LPSTR buffer, UINT size);
PLATFORM_API UINT WINAPI GetSystemDirectoryA(LPSTR buffer, UINT size);

using HFILE = INT;
constexpr HFILE HFILE_ERROR = -1;
constexpr UINT OF_READ = 0;

struct OFSTRUCT {
  BYTE cBytes;
  BYTE fFixedDisk;
  WORD nErrCode;
  WORD Reserved1;
  WORD Reserved2;
  CHAR szPathName[128];
};
/// Only to read: whether a file is there. CloseHandle closes it.
PLATFORM_API HFILE WINAPI OpenFile(LPCSTR path, OFSTRUCT* file, UINT how);

/// An entry of win.ini, whole as far as the buffer goes; answers its length. `otherwise` when there is none.
PLATFORM_API DWORD WINAPI GetProfileStringA(LPCSTR section, LPCSTR key, LPCSTR otherwise, LPSTR buffer,
                                            DWORD size);
/// The same of any such file; a bare name lies in the Windows directory.
PLATFORM_API DWORD WINAPI GetPrivateProfileStringA(LPCSTR section, LPCSTR key, LPCSTR otherwise, LPSTR buffer,
                                                   DWORD size, LPCSTR file);
/// A null value deletes the entry. Administrators only.
PLATFORM_API BOOL WINAPI WriteProfileStringA(LPCSTR section, LPCSTR key, LPCSTR value);
/// The same in any such file, which is made when missing. 3 when its folder is missing.
PLATFORM_API BOOL WINAPI WritePrivateProfileStringA(LPCSTR section, LPCSTR key, LPCSTR value, LPCSTR file);

// ---- time and the computer ------------------------------------------------------------------------------

struct SYSTEMTIME {
  WORD wYear;
  WORD wMonth;
  WORD wDayOfWeek;
  WORD wDay;
  WORD wHour;
  WORD wMinute;
  WORD wSecond;
  WORD wMilliseconds;
};
using LPSYSTEMTIME = SYSTEMTIME*;
static_assert(sizeof(SYSTEMTIME) == 16);

constexpr DWORD VER_PLATFORM_WIN32_WINDOWS = 1;
constexpr DWORD VER_PLATFORM_WIN32_NT = 2;

struct OSVERSIONINFOA {
  DWORD dwOSVersionInfoSize;
  DWORD dwMajorVersion;
  DWORD dwMinorVersion;
  DWORD dwBuildNumber;
  DWORD dwPlatformId;
  CHAR szCSDVersion[128];
};
using LPOSVERSIONINFOA = OSVERSIONINFOA*;
static_assert(sizeof(OSVERSIONINFOA) == 148);

struct OSVERSIONINFOEXA : OSVERSIONINFOA {
  WORD wServicePackMajor;
  WORD wServicePackMinor;
  WORD wSuiteMask;
  BYTE wProductType;
  BYTE wReserved;
};
static_assert(sizeof(OSVERSIONINFOEXA) == 156);

constexpr DWORD MAX_COMPUTERNAME_LENGTH = 15;

/// Counted from the computer's start, the same in all its processes; wraps after 49.7 days.
PLATFORM_API DWORD WINAPI GetTickCount();
PLATFORM_API void WINAPI GetLocalTime(LPSYSTEMTIME time);
PLATFORM_API BOOL WINAPI GetVersionExA(LPOSVERSIONINFOA version);
PLATFORM_API BOOL WINAPI GetComputerNameA(LPSTR buffer, LPDWORD size);

// ---- texts ----------------------------------------------------------------------------------------------

constexpr DWORD FORMAT_MESSAGE_IGNORE_INSERTS = 0x200;
constexpr DWORD FORMAT_MESSAGE_FROM_SYSTEM = 0x1000;

/// The system's sentence for a code, ended by CR LF; English only. Without one: 0, last error 317.
PLATFORM_API DWORD WINAPI FormatMessageA(DWORD flags, LPCVOID source, DWORD code, DWORD language,
                                         LPSTR buffer, DWORD size, void* arguments);
