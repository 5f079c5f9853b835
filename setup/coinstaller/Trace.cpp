#include "setup/coinstaller/Trace.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>

#include "framework/base/Handle.h"
#include "framework/base/Lowercase.h"
#include "setup/coinstaller/Paths.h"
#include "setup/coinstaller/Text.h"

namespace kiv {
namespace {

constexpr int kOff = -1;
constexpr size_t kLineSize = 1024;

class Trace {
public:
  Trace() : threshold_(readThreshold()) {
    if (threshold_ >= 0) file_ = makeFile();
  }

  bool takes(int level) const { return level <= threshold_ && file_; }

  void write(const TracePoint& point, const char* message, DWORD error) const {
    bool isFailure = point.level <= kCallFailure;
    std::string line;
    formatText(line, kLineSize, "%09u,%#010x,%s(%u),\"%s\",\"%#010x:%s\"\r\n", GetTickCount() - start_,
               GetCurrentThreadId(), fileNameOf(point.place.file_name(), '/'),
               static_cast<unsigned>(point.place.line()), message, isFailure ? error : 0,
               isFailure ? sentenceFor(error).c_str() : "");
    DWORD written;
    WriteFile(file_.get(), line.data(), static_cast<DWORD>(line.size()), &written, nullptr);
    OutputDebugStringA(line.c_str());
  }

private:
  static int readThreshold() {
    std::string commandLine = GetCommandLineA();
    if (commandLine.size() >= kPathSize) return kOff;
    constexpr std::string_view kSwitch = "-log=";
    size_t found = toLower(commandLine).find(kSwitch);
    if (found != commandLine.npos) {
      const char* begin = commandLine.c_str() + found + kSwitch.size();
      char* end;
      long level = strtol(begin, &end, 10);
      if (end != begin) return static_cast<int>(level);
    }
    return readRegistry();
  }

  static int readRegistry() {
    HKEY key;
    if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software\\{9F5FBC24-EFE2-4f90-B498-EC0FB7D47D15}", 0,
                      KEY_QUERY_VALUE, &key) != ERROR_SUCCESS)
      return kOff;
    DWORD level = 0, type = 0, size = sizeof level;
    LONG code = RegQueryValueExA(key, "Log", nullptr, &type, reinterpret_cast<BYTE*>(&level), &size);
    RegCloseKey(key);
    return code == ERROR_SUCCESS && type == REG_DWORD ? static_cast<int>(level) : kOff;
  }

  static Handle makeFile() {
    char program[kPathSize] = "", root[kPathSize] = "";
    GetModuleFileNameA(nullptr, program, sizeof program);
    GetWindowsDirectoryA(root, sizeof root);
    std::string name = fileNameOf(program, '\\'), folder = rootOf(root);
    name = name.substr(0, name.rfind('.'));
    std::string path, older;
    formatText(path, kPathSize, "%s\\%s.%s", folder.c_str(), name.c_str(), "csv");
    int number = 0;
    do {
      formatText(older, kPathSize, "%s\\%s.%03i", folder.c_str(), name.c_str(), number++);
    } while (!MoveFileA(path.c_str(), older.c_str()) && GetLastError() == ERROR_ALREADY_EXISTS);
    // Everybody may put files there: what has come under that name meanwhile, or would not move, is not written over.
    return Handle(CreateFileA(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                              CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr));
  }

  static std::string sentenceFor(DWORD error) {
    constexpr DWORD kEnglish = 0x409;
    char text[256];
    DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, error,
                                  kEnglish, text, sizeof text, nullptr);
    if (length == 0) return "<<ERROR>> Unable to format GetLastError()";
    std::string sentence(text, length);
    return sentence.substr(0, sentence.find_last_not_of("\r\n") + 1);
  }

  static const char* fileNameOf(const char* path, char separator) {
    const char* last = strrchr(path, separator);
    return last ? last + 1 : path;
  }

  const DWORD start_ = GetTickCount();
  const int threshold_;
  Handle file_;
};

std::unique_ptr<const Trace> current;

}  // namespace

void openTrace() {
  current = std::make_unique<const Trace>();
}
void closeTrace() {
  current.reset();
}

void trace(TracePoint point, const char* format, ...) {
  if (!current || !current->takes(point.level)) return;
  DWORD error = GetLastError();
  char message[kLineSize];
  va_list arguments;
  va_start(arguments, format);
  int length = vsnprintf(message, sizeof message, format, arguments);
  va_end(arguments);
  bool isWhole = length >= 0 && static_cast<size_t>(length) < sizeof message;
  current->write(point, isWhole ? message : "<<ERROR>> An incorrectly formatted message has been reported.",
                 error);
  SetLastError(error);
}

}  // namespace kiv
