/*
 * Implements the text class on top of a std::string. Searches turn "not found" into -1, and
 * several methods pull positions that are out of range back to the nearest valid one. Methods that
 * change the text work in place and return the object, a count or the new length. Loading from
 * resources goes through SearchChain, so it depends on the current module state.
 */
#include "platform/include/afxwin/text.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>

#include "platform/gui/classes/ModuleState.h"
#include "platform/include/winuser/resources.h"

namespace {

constexpr const char* kBlanks = " \t\n\v\f\r";

// Changes ASCII letters only, whatever the locale, and leaves all other bytes alone.
char upper(char c) {
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}
char lower(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

int position(size_t found) {
  return found == std::string::npos ? -1 : static_cast<int>(found);
}

// Prints twice: first without a buffer to learn the length, then into a string of that size. For
// "%d" with 125 the length is 3, and the second call may write 4 bytes with the closing zero. A
// format that fails gives an empty text.
std::string print(LPCSTR format, va_list arguments) {
  va_list again;
  // The first call uses up its list, so it gets a copy.
  va_copy(again, arguments);
  std::string text(static_cast<size_t>(std::max(0, std::vsnprintf(nullptr, 0, format, again))), '\0');
  va_end(again);
  std::vsnprintf(text.data(), text.size() + 1, format, arguments);
  return text;
}

}  // namespace

int CString::CompareNoCase(LPCSTR other) const {
  return CString(*this).MakeLower().Compare(CString(other).MakeLower());
}

CString CString::Mid(int first, int count) const {
  // Out of range values are cut to fit: Mid(4, 10) of "window" starts at 4 and takes the 2
  // characters left, "ow".
  first = std::clamp(first, 0, GetLength());
  count = std::clamp(count, 0, GetLength() - first);
  return CString(text_.data() + first, count);
}

// A negative start means the beginning, and one behind the end finds nothing.
int CString::Find(char character, int start) const {
  return position(text_.find(character, static_cast<size_t>(std::max(start, 0))));
}
int CString::Find(LPCSTR part, int start) const {
  return position(text_.find(part, static_cast<size_t>(std::max(start, 0))));
}
int CString::FindOneOf(LPCSTR characters) const {
  return position(text_.find_first_of(characters));
}
int CString::ReverseFind(char character) const {
  return position(text_.rfind(character));
}

CString& CString::MakeUpper() {
  std::ranges::transform(text_, text_.begin(), upper);
  return *this;
}
CString& CString::MakeLower() {
  std::ranges::transform(text_, text_.begin(), lower);
  return *this;
}

CString& CString::TrimLeft() {
  // If there are only blanks, nothing else is found, and npos as the count erases the whole text.
  text_.erase(0, text_.find_first_not_of(kBlanks));
  return *this;
}
CString& CString::TrimLeft(char character) {
  text_.erase(0, text_.find_first_not_of(character));
  return *this;
}
CString& CString::TrimRight() {
  // For a text of blanks only, npos + 1 wraps round to 0, so everything is erased.
  text_.erase(text_.find_last_not_of(kBlanks) + 1);
  return *this;
}
CString& CString::TrimRight(char character) {
  text_.erase(text_.find_last_not_of(character) + 1);
  return *this;
}

int CString::Replace(char from, char to) {
  auto count = std::ranges::count(text_, from);
  std::ranges::replace(text_, from, to);
  return static_cast<int>(count);
}
int CString::Replace(LPCSTR from, LPCSTR to) {
  // Copies, because either argument may point into the text that changes below. A null replacement
  // removes what is found.
  const std::string what = from, with = to ? to : "";
  // An empty part would be found at every position, without end.
  if (what.empty()) return 0;
  int count = 0;
  // The search goes on behind the replacement, so replacing "a" by "aa" ends: "aba" becomes
  // "aabaa", with a count of 2.
  for (size_t at = 0; (at = text_.find(what, at)) != text_.npos; at += with.size(), ++count)
    text_.replace(at, what.size(), with);
  return count;
}
int CString::Remove(char character) {
  return static_cast<int>(std::erase(text_, character));
}
int CString::Insert(int index, LPCSTR part) {
  text_.insert(static_cast<size_t>(std::clamp(index, 0, GetLength())), std::string(part));
  return GetLength();
}
int CString::Delete(int index, int count) {
  // An index outside the text changes nothing, and a count that is too large deletes up to the
  // end.
  if (index >= 0 && index < GetLength() && count > 0)
    text_.erase(static_cast<size_t>(index), static_cast<size_t>(count));
  return GetLength();
}

void CString::Format(LPCSTR format, ...) {
  va_list arguments;
  va_start(arguments, format);
  // The new text is complete before the old one goes, so an argument may point into this object's
  // own text.
  text_ = print(format, arguments);
  va_end(arguments);
}
void CString::AppendFormat(LPCSTR format, ...) {
  va_list arguments;
  va_start(arguments, format);
  text_ += print(format, arguments);
  va_end(arguments);
}

BOOL CString::LoadString(UINT id) {
  // Longer texts are cut to 4095 characters, since the closing zero needs room too.
  char text[4096];
  Empty();
  // The test itself loads the text, so the search ends at the first module with a text for this id
  // that is not empty.
  return SearchChain::find([&](HINSTANCE module) {
           int length = LoadStringA(module, id, text, sizeof text);
           if (length > 0) *this = CString(text, length);
           return length > 0;
         }) != nullptr;
}

// Makes room but never shortens the text. New space is filled with zero bytes and counts towards
// the length until ReleaseBuffer() sets the real one.
LPSTR CString::GetBuffer(int length) {
  if (length > GetLength()) text_.resize(static_cast<size_t>(length));
  return text_.data();
}
void CString::ReleaseBuffer(int length) {
  // A negative length means up to the first zero byte.
  text_.resize(length < 0 ? std::strlen(text_.c_str()) : static_cast<size_t>(length));
}
