#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/winnls.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

// What both directions share: checks, the question for the size, the copy. `convert` makes the whole text.
template <class From, class To, class Convert>
int convertText(UINT codePage, DWORD flags, const From* text, int length, To* buffer, int size,
                Convert convert) {
  if (codePage != CP_ACP && codePage != kCodePage && codePage != CP_UTF8)
    return fail(ERROR_INVALID_PARAMETER);
  if (flags != 0) return fail(ERROR_INVALID_FLAGS);
  if (!text || length == 0 || length < -1 || size < 0 || (size > 0 && !buffer))
    return fail(ERROR_INVALID_PARAMETER);
  std::basic_string_view<From> whole(text, length < 0 ? std::char_traits<From>::length(text) + 1 : length);
  auto converted = convert(whole);
  if (size == 0) return static_cast<int>(converted.size());
  if (converted.size() > static_cast<size_t>(size)) return fail(ERROR_INSUFFICIENT_BUFFER);
  converted.copy(buffer, converted.size());
  return static_cast<int>(converted.size());
}

std::string withDefault(std::u16string_view text, char unknown, BOOL& used) {
  std::string bytes = fromUtf16(text);
  for (size_t i = 0; i < text.size(); ++i)
    if (bytes[i] == '?' && text[i] != u'?') {
      bytes[i] = unknown;
      used = TRUE;
    }
  return bytes;
}

}  // namespace

UINT WINAPI GetACP() {
  return kCodePage;
}

int WINAPI MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int length, LPWSTR buffer, int size) {
  return convertText(codePage, flags, text, length, buffer, size,
                     [&](auto whole) { return codePage == CP_UTF8 ? utf8ToUtf16(whole) : toUtf16(whole); });
}

int WINAPI WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length, LPSTR buffer, int size,
                               LPCSTR defaultChar, LPBOOL usedDefaultChar) {
  if (codePage == CP_UTF8 && (defaultChar || usedDefaultChar)) return fail(ERROR_INVALID_PARAMETER);
  BOOL used = FALSE;
  int result = convertText(codePage, flags, text, length, buffer, size, [&](auto whole) {
    return codePage == CP_UTF8 ? utf16ToUtf8(whole)
                               : withDefault(whole, defaultChar ? *defaultChar : '?', used);
  });
  if (usedDefaultChar) *usedDefaultChar = used;
  return result;
}
