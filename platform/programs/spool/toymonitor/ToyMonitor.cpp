// A print monitor for tests. Each of its ports TOY1 to TOY4 has a file, C:\TOY1.out, that tells the whole story:
//
//   [7 letter.prn|the bytes that were written]        job, document; "]" is EndDocPort
//
// HKLM\SOFTWARE\Toy makes trouble, per port:
//   "Start TOY1"    StartDocPort answers this code
//   "Write TOY1"    WritePort takes half and answers this code
//   "Pace TOY1"     WritePort lasts so many milliseconds
//   "Marks TOY1"    0: the document gets no marks; above 1: this command instead of them
//
// As a language monitor it hands everything on to the port behind it, opened for each document. And in each of its
// functions it asks the spooler something, as real ones do.

#include <windows.h>
#include <winsplp.h>

#include <cstring>
#include <memory>
#include <string>
#include <vector>

namespace {

struct Port {
  std::string name;
  std::string printer = "";
  DWORD job = 0;
  // Of the monitor behind, when there is one.
  MONITOR2* table = nullptr;
  HANDLE monitor = nullptr;
  HANDLE wrapped = nullptr;
};

std::string narrow(const WCHAR* text) {
  return text ? std::string(text, text + std::char_traits<WCHAR>::length(text)) : std::string();
}

DWORD setting(const std::string& name, DWORD otherwise) {
  DWORD value = otherwise, size = sizeof value;
  HKEY key;
  if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, "SOFTWARE\\Toy", 0, KEY_READ, &key) != ERROR_SUCCESS)
    return otherwise;
  RegQueryValueExA(key, name.c_str(), nullptr, nullptr, reinterpret_cast<LPBYTE>(&value), &size);
  RegCloseKey(key);
  return value;
}

void tell(const Port& port, const std::string& text) {
  HANDLE file =
      CreateFileA(("C:\\" + port.name + ".out").c_str(), GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS, 0, nullptr);
  SetFilePointer(file, 0, nullptr, FILE_END);
  DWORD done;
  WriteFile(file, text.data(), static_cast<DWORD>(text.size()), &done, nullptr);
  CloseHandle(file);
}

/// The ports of all monitors, this one's too; and, with a job, what the spooler knows of it.
std::string ask(const Port& port) {
  DWORD needed, count;
  std::vector<BYTE> buffer(4096);
  EnumPortsA(nullptr, 1, buffer.data(), static_cast<DWORD>(buffer.size()), &needed, &count);
  HANDLE printer;
  std::string name = port.printer;
  if (name.empty() || !OpenPrinterA(name.data(), &printer, nullptr)) return "";
  bool isKnown = GetJobA(printer, port.job, 2, buffer.data(), static_cast<DWORD>(buffer.size()), &needed);
  ClosePrinter(printer);
  return isKnown ? reinterpret_cast<JOB_INFO_2A*>(buffer.data())->pDocument : "unknown";
}

BOOL enumPorts(DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD returned) {
  static const WCHAR* const kNames[] = {u"TOY1", u"TOY2", u"TOY3", u"TOY4"};
  *returned = 0;
  *needed = std::size(kNames) * sizeof(PORT_INFO_2W);
  if (level != 2 || size < *needed) return SetLastError(ERROR_INSUFFICIENT_BUFFER), FALSE;
  for (auto* name : kNames)
    reinterpret_cast<PORT_INFO_2W*>(buffer)[(*returned)++] = {const_cast<LPWSTR>(name), nullptr, nullptr,
                                                              PORT_TYPE_WRITE, 0};
  return TRUE;
}

BOOL openPort(LPWSTR name, LPHANDLE handle) {
  *handle = new Port{narrow(name)};
  return TRUE;
}

BOOL WINAPI startDocPort(HANDLE handle, LPWSTR printer, DWORD job, DWORD level, LPBYTE document) {
  auto& port = *static_cast<Port*>(handle);
  port.printer = narrow(printer);
  port.job = job;
  std::string name = ask(port);
  if (DWORD code = setting("Start " + port.name, 0)) return SetLastError(code), FALSE;
  if (port.table) {
    std::u16string wide(port.name.begin(), port.name.end());
    return port.table->pfnOpenPort(port.monitor, wide.data(), &port.wrapped) &&
           port.table->pfnStartDocPort(port.wrapped, printer, job, level, document);
  }
  tell(port, "[" + std::to_string(job) + " " + name + "|");
  return TRUE;
}

BOOL WINAPI writePort(HANDLE handle, LPBYTE buffer, DWORD size, LPDWORD done) {
  auto& port = *static_cast<Port*>(handle);
  ask(port);
  if (port.table) return port.table->pfnWritePort(port.wrapped, buffer, size, done);
  Sleep(setting("Pace " + port.name, 0));
  DWORD trouble = setting("Write " + port.name, 0);
  *done = trouble ? size / 2 : size;
  tell(port, std::string(buffer, buffer + *done));
  if (trouble) SetLastError(trouble);
  return trouble == 0;
}

BOOL WINAPI endDocPort(HANDLE handle) {
  auto& port = *static_cast<Port*>(handle);
  ask(port);
  if (port.table) return port.table->pfnEndDocPort(port.wrapped) && port.table->pfnClosePort(port.wrapped);
  tell(port, "]");
  HANDLE printer;
  DWORD marks = setting("Marks " + port.name, 1);
  if (marks && OpenPrinterA(port.printer.data(), &printer, nullptr)) {
    SetJobA(printer, port.job, 0, nullptr, marks == 1 ? JOB_CONTROL_SENT_TO_PRINTER : marks);
    if (marks == 1) SetJobA(printer, port.job, 0, nullptr, JOB_CONTROL_LAST_PAGE_EJECTED);
    ClosePrinter(printer);
  }
  SetLastError(ERROR_SUCCESS);
  return TRUE;
}

BOOL WINAPI closePort(HANDLE handle) {
  delete static_cast<Port*>(handle);
  return TRUE;
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  return DisableThreadLibraryCalls(module);
}

#ifdef OLD_TABLE

extern "C" __declspec(dllexport) MONITOREX* WINAPI InitializePrintMonitor(LPWSTR) {
  static MONITOREX table{sizeof(MONITOR), {}};
  table.Monitor.pfnEnumPorts = [](LPWSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed,
                                  LPDWORD returned) {
    return enumPorts(level, buffer, size, needed, returned);
  };
  table.Monitor.pfnOpenPort = openPort;
  table.Monitor.pfnStartDocPort = startDocPort;
  table.Monitor.pfnWritePort = writePort;
  table.Monitor.pfnEndDocPort = endDocPort;
  table.Monitor.pfnClosePort = closePort;
  table.Monitor.pfnAddPort = [](LPWSTR, HWND, LPWSTR monitor) -> BOOL {
    return tell({"added"}, narrow(monitor)), TRUE;
  };
  return &table;
}

#else

extern "C" __declspec(dllexport) MONITOR2* WINAPI InitializePrintMonitor2(MONITORINIT*, LPHANDLE) {
  static MONITOR2 table{};
  // As on Windows 2000: without the last member.
  table.cbSize = offsetof(MONITOR2, pfnSendRecvBidiDataFromPort);
  table.pfnEnumPorts = [](HANDLE, LPWSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed,
                          LPDWORD returned) { return enumPorts(level, buffer, size, needed, returned); };
  table.pfnOpenPort = [](HANDLE, LPWSTR name, LPHANDLE handle) { return openPort(name, handle); };
  table.pfnOpenPortEx = [](HANDLE, HANDLE monitor, LPWSTR name, LPWSTR, LPHANDLE handle,
                           MONITOR2* behind) -> BOOL {
    *handle = new Port{.name = narrow(name), .table = behind, .monitor = monitor};
    return TRUE;
  };
  table.pfnStartDocPort = startDocPort;
  table.pfnWritePort = writePort;
  table.pfnEndDocPort = endDocPort;
  table.pfnClosePort = closePort;
  table.pfnXcvOpenPort = [](HANDLE, LPCWSTR, DWORD access, LPHANDLE handle) -> BOOL {
    *handle = new DWORD(access);
    return TRUE;
  };
  // "Echo" answers the access and the input, "MonitorUI" this library; others are unknown.
  table.pfnXcvDataPort = [](HANDLE handle, LPCWSTR command, LPBYTE input, DWORD size, LPBYTE output,
                            DWORD room, LPDWORD needed) -> DWORD {
    if (narrow(command) == "MonitorUI") {
      constexpr WCHAR kName[] = u"toymon.dll";
      *needed = sizeof kName;
      if (room < sizeof kName) return ERROR_INSUFFICIENT_BUFFER;
      return std::memcpy(output, kName, sizeof kName), ERROR_SUCCESS;
    }
    if (narrow(command) != "Echo") return ERROR_INVALID_PARAMETER;
    *needed = size + 1;
    if (room < *needed) return ERROR_INSUFFICIENT_BUFFER;
    *output = static_cast<BYTE>('0' + *static_cast<DWORD*>(handle));
    std::copy(input, input + size, output + 1);
    return ERROR_SUCCESS;
  };
  table.pfnXcvClosePort = [](HANDLE handle) -> BOOL {
    delete static_cast<DWORD*>(handle);
    return tell({"closed"}, "x"), TRUE;
  };
  table.pfnShutdown = [](HANDLE) { tell({"shutdown"}, "x"); };
  return &table;
}

/// Its dialogs tell who was asked in C:\dialogs.out. TOY4 cannot be deleted.
extern "C" __declspec(dllexport) MONITORUI* WINAPI InitializePrintMonitorUI() {
  static MONITORUI table{sizeof table,
                         [](LPCWSTR, HWND, LPCWSTR monitor, LPWSTR*) -> BOOL {
                           return tell({"dialogs"}, "new " + narrow(monitor) + "\n"), TRUE;
                         },
                         [](LPCWSTR, HWND, LPCWSTR port) -> BOOL {
                           return tell({"dialogs"}, "configure " + narrow(port) + "\n"), TRUE;
                         },
                         [](LPCWSTR, HWND, LPCWSTR port) -> BOOL {
                           tell({"dialogs"}, "delete " + narrow(port) + "\n");
                           if (narrow(port) != "TOY4") return TRUE;
                           return SetLastError(ERROR_BUSY), FALSE;
                         }};
  return &table;
}

#endif
