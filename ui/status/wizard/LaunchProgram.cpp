/*
 * Starts a program from a command line, after finding out where the program's path ends and its
 * arguments begin. The line is cut at its spaces from the right until a beginning names a file,
 * and that file is put in quotation marks. Then the program is either started and left alone, or
 * waited for in a loop that serves this thread's messages while the wizard is disabled.
 */
#include "ui/status/wizard/LaunchProgram.h"

#include <cctype>
#include <string_view>

#include "ui/status/centre/RunProgram.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

bool isFile(const std::string& path) {
  const DWORD attributes = GetFileAttributesA(path.c_str());
  return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool hasDrive(std::string_view text) {
  return text.size() > 1 && std::isalpha(static_cast<unsigned char>(text[0])) && text[1] == ':';
}

/// Whether these words still belong to the path before them: "Files\Vorn\status.exe /T=1" does, "/T=1" does not.
bool goesOnWithPath(std::string_view words) {
  while (!words.empty()) {
    const std::string_view word = words.substr(0, words.find(' '));
    if (word.starts_with('"') || word.starts_with('/') || word.starts_with('-') || hasDrive(word))
      return false;
    if (word.find('\\') != word.npos) return true;
    // The last word has no space after it; the minimum keeps the view from being cut beyond its
    // end.
    words.remove_prefix(std::min(word.size() + 1, words.size()));
  }
  return false;
}

/// The program that these words name; empty when there is none.
std::string findProgram(const std::string& name, std::string_view rest) {
  const bool hasExtension = name.find('.', name.find_last_of('\\') + 1) != name.npos;
  if (hasExtension && isFile(name)) return name;
  // Has to come before ".exe" is tried: of "C:\Program Files\None\none.exe", the beginning
  // "C:\Program" would otherwise become C:\Program.exe.
  if (goesOnWithPath(rest)) return "";
  if (isFile(name + ".exe")) return name + ".exe";
  return "";
}

/// Takes no clicks as long as this lives.
class Disabled {
public:
  explicit Disabled(CWnd* window) : window_(window ? window->m_hWnd : nullptr) {
    // EnableWindow answers nonzero when the window was disabled before; then it is forgotten here,
    // and the destructor leaves it alone.
    if (window_ && EnableWindow(window_, FALSE)) window_ = nullptr;  // an outer wait enables it
  }
  ~Disabled() {
    if (window_ && IsWindow(window_)) EnableWindow(window_, TRUE);
  }
  Disabled(const Disabled&) = delete;

private:
  HWND window_;
};

void waitFor(HANDLE program) {
  std::optional<int> quit;
  while (MsgWaitForMultipleObjects(1, &program, FALSE, INFINITE, QS_ALLINPUT) != WAIT_OBJECT_0)
    if (const auto code = serveMessages()) quit = code;
  // Posted only after the loop, which would otherwise meet the same WM_QUIT again and again.
  if (quit) PostQuitMessage(*quit);
}

}  // namespace

CString QuoteProgram(const CString& commandLine) {
  const std::string line = commandLine.GetString();
  if (line.starts_with('"')) return commandLine;
  // "C:\Tools\clean -s C:\x.exe" is tried whole, then as "C:\Tools\clean -s", then as
  // "C:\Tools\clean", where adding ".exe" finds the file. The rest of the line is kept with its
  // space.
  for (size_t end = line.size(); end != line.npos && end > 0; end = line.rfind(' ', end - 1)) {
    const std::string_view rest = std::string_view(line).substr(std::min(end + 1, line.size()));
    if (const std::string program = findProgram(line.substr(0, end), rest); !program.empty())
      return ('"' + program + '"' + line.substr(end)).c_str();
  }
  // A bare name such as "notepad" stays as it is, for Windows to search; a path with a drive has
  // to lead to a file.
  return hasDrive(line) ? "" : commandLine;
}

int LaunchProgram(const CString& commandLine, bool waits, CWnd* wizard) {
  constexpr int kHasRun = 1, kNobodyWaits = -1;
  CSpy& spy = shared().spy;
  spy.OutputData("Launch Program()");
  spy.OutputData(commandLine);
  const std::string line = QuoteProgram(commandLine).GetString();
  int created = 0, result = kNobodyWaits;
  if (!waits) {
    created = !line.empty() && startProgram(line) == ERROR_SUCCESS;
  } else {
    const Disabled disabled(wizard);
    if (const Handle program = startProgramToWaitFor(line)) {
      waitFor(program.get());
      created = result = kHasRun;
    }
  }
  spy.OutputData("CreateProcess() Return Code");
  spy.OutputData(created);
  return result;
}

}  // namespace kiv
