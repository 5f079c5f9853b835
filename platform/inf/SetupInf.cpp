/*
 * Offers InfFile to programs as the Setup functions, with handles, contexts and last errors.
 * Opening reads the whole file at once and publishes it as an object behind a handle; later calls
 * no longer touch the disk. A context holds just the handle and a line number, so each call that
 * gets one looks both up again through lineOf. Texts all leave through deliver, which keeps the
 * rules for buffers in one place.
 */
#include <algorithm>
#include <iterator>

#include "platform/base/Object.h"
#include "platform/include/setupapi.h"
#include "platform/inf/InfFile.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

// Constant after opening, so calls can read it without changing it for others; whoever has found
// it shares in owning it.
struct OpenInf : Object {
  const InfFile file;

  explicit OpenInf(InfFile&& file) : file(std::move(file)) {}
};

bool hasStyle(const InfFile& file) {
  // Written as foldCase gives them, so "$CHICAGO$" fits the first.
  constexpr std::string_view kSignatures[] = {"$chicago$", "$windows nt$", "$windows 95$"};
  auto signature = file.fieldsOf("Version", "Signature");
  return !signature.empty() && std::ranges::count(kSignatures, foldCase(signature[0]));
}

// "one" needs 4 bytes with its zero. The size is told even when the buffer is too small, and a
// null buffer only asks for it.
BOOL deliver(const std::string& text, LPSTR buffer, DWORD size, LPDWORD needed) {
  auto length = static_cast<DWORD>(text.size() + 1);
  if (needed) *needed = length;
  if (!buffer) return TRUE;
  if (size < length) return fail(ERROR_INSUFFICIENT_BUFFER);
  std::copy_n(text.c_str(), length, buffer);
  return TRUE;
}

/// The file that a context means; null with the last error set when it means no line of it.
std::shared_ptr<OpenInf> lineOf(const INFCONTEXT* context) {
  if (!context) return fail<std::shared_ptr<OpenInf>>(ERROR_INVALID_PARAMETER);
  auto inf = find<OpenInf>(context->Inf);
  // A null `inf` goes back as it is. The line must be checked here, since InfFile takes numbers
  // unchecked.
  if (!inf || inf->file.hasLine(context->Line)) return inf;
  return fail<std::shared_ptr<OpenInf>>(ERROR_INVALID_PARAMETER);
}

}  // namespace

// A file's class says nothing that its callers do not know already.
HINF WINAPI SetupOpenInfFileA(LPCSTR path, LPCSTR, DWORD style, UINT* errorLine) {
  // Errors that belong to no line leave this 0.
  if (errorLine) *errorLine = 0;
  if (!path || style != INF_STYLE_WIN4) return fail(ERROR_INVALID_PARAMETER, INVALID_HANDLE_VALUE);
  try {
    InfFile file = InfFile::open(path);
    // Only after the whole text has been read, so a badly written line is reported before a wrong
    // signature.
    if (!hasStyle(file)) return fail(ERROR_WRONG_INF_STYLE, INVALID_HANDLE_VALUE);
    HANDLE inf = publish(std::make_shared<OpenInf>(std::move(file)));
    // Callers of this function test for INVALID_HANDLE_VALUE, not for null.
    return inf ? inf : INVALID_HANDLE_VALUE;
  } catch (const InfError& error) {
    if (errorLine) *errorLine = error.line;
    return fail(error.code, INVALID_HANDLE_VALUE);
  }
}

void WINAPI SetupCloseInfFile(HINF inf) {
  // A handle of another kind is left open.
  if (find<OpenInf>(inf)) CloseHandle(inf);
}

BOOL WINAPI SetupFindFirstLineA(HINF handle, LPCSTR section, LPCSTR key, PINFCONTEXT context) {
  if (!section || !context) return fail(ERROR_INVALID_PARAMETER);
  auto inf = find<OpenInf>(handle);
  if (!inf) return FALSE;
  auto line = inf->file.find(section, key);
  if (!line) return fail(ERROR_LINE_NOT_FOUND);
  *context = {handle, handle, 0, *line};
  return TRUE;
}

BOOL WINAPI SetupGetLineTextA(PINFCONTEXT context, HINF handle, LPCSTR section, LPCSTR key, LPSTR buffer,
                              DWORD size, LPDWORD needed) {
  INFCONTEXT found;
  // A context goes first; the other three arguments count only without one.
  if (!context && !SetupFindFirstLineA(handle, section, key, &found)) return FALSE;
  if (!context) context = &found;
  auto inf = lineOf(context);
  return inf ? deliver(inf->file.wholeText(context->Line), buffer, size, needed) : FALSE;
}

BOOL WINAPI SetupGetStringFieldA(PINFCONTEXT context, DWORD index, LPSTR buffer, DWORD size, LPDWORD needed) {
  auto inf = lineOf(context);
  if (!inf) return FALSE;
  // Field 0 is the key, so a line with two fields takes 0, 1 and 2.
  if (index > inf->file.fieldCount(context->Line)) return fail(ERROR_INVALID_PARAMETER);
  return deliver(inf->file.text(context->Line, index), buffer, size, needed);
}

DWORD WINAPI SetupGetFieldCount(PINFCONTEXT context) {
  auto inf = lineOf(context);
  // A line without fields gives 0 too; on failure the last error is set.
  return inf ? inf->file.fieldCount(context->Line) : 0;
}
