#pragma once
// Texts in code page 1252.

#include <compare>
#include <concepts>
#include <string>

#include "object.h"

class AFX_CLASS CString {
public:
  CString() = default;
  /// A null text is empty.
  CString(LPCSTR text) : text_(text ? text : "") {}
  CString(LPCSTR text, int length) : text_(text, static_cast<size_t>(length)) {}
  explicit CString(char character, int count = 1) : text_(static_cast<size_t>(count), character) {}

  operator LPCSTR() const { return text_.c_str(); }
  LPCSTR GetString() const { return text_.c_str(); }
  int GetLength() const { return static_cast<int>(text_.size()); }
  BOOL IsEmpty() const { return text_.empty(); }
  void Empty() { text_.clear(); }

  char GetAt(int index) const { return text_[static_cast<size_t>(index)]; }
  void SetAt(int index, char character) { text_[static_cast<size_t>(index)] = character; }
  char operator[](std::integral auto index) const { return text_[static_cast<size_t>(index)]; }

  CString& operator+=(const CString& more) { return text_ += more.text_, *this; }
  CString& operator+=(LPCSTR more) { return text_ += more ? more : "", *this; }
  CString& operator+=(char more) { return text_ += more, *this; }
  friend CString operator+(CString left, const CString& right) { return left += right; }
  friend CString operator+(CString left, LPCSTR right) { return left += right; }
  friend CString operator+(CString left, char right) { return left += right; }
  friend CString operator+(LPCSTR left, const CString& right) { return CString(left) += right; }
  friend CString operator+(char left, const CString& right) { return CString(left) += right; }

  friend bool operator==(const CString& left, const CString& right) { return left.text_ == right.text_; }
  friend bool operator==(const CString& left, LPCSTR right) { return left.text_ == (right ? right : ""); }
  friend auto operator<=>(const CString& left, const CString& right) { return left.text_ <=> right.text_; }
  friend auto operator<=>(const CString& left, LPCSTR right) { return left.text_ <=> (right ? right : ""); }
  int Compare(LPCSTR other) const { return text_.compare(other); }
  int CompareNoCase(LPCSTR other) const;

  // Positions and counts outside the text are taken to its nearest end.

  CString Mid(int first) const { return Mid(first, GetLength()); }
  CString Mid(int first, int count) const;
  CString Left(int count) const { return Mid(0, count); }
  CString Right(int count) const { return Mid(count < GetLength() ? GetLength() - count : 0); }

  // Where it is, from `start` on; -1 when it is not there.

  int Find(char character, int start = 0) const;
  int Find(LPCSTR part, int start = 0) const;
  int FindOneOf(LPCSTR characters) const;
  int ReverseFind(char character) const;

  // These change the text itself; counts are those of what was changed, or the new length.

  CString& MakeUpper();
  CString& MakeLower();
  CString& Trim() { return TrimLeft().TrimRight(); }
  CString& Trim(char character) { return TrimLeft(character).TrimRight(character); }
  CString& TrimLeft();
  CString& TrimLeft(char character);
  CString& TrimRight();
  CString& TrimRight(char character);
  int Replace(char from, char to);
  int Replace(LPCSTR from, LPCSTR to);
  int Remove(char character);
  int Insert(int index, char character) { return Insert(index, CString(character)); }
  int Insert(int index, LPCSTR part);
  int Delete(int index, int count = 1);

  /// May use its own text as an argument.
  void Format(LPCSTR format, ...) __attribute__((format(printf, 2, 3)));
  void AppendFormat(LPCSTR format, ...) __attribute__((format(printf, 2, 3)));
  /// Out of the search chain of the current module state. FALSE, and an empty text, when no module has it.
  BOOL LoadString(UINT id);

  /// At least so many characters and the terminator, to be written until ReleaseBuffer.
  LPSTR GetBuffer(int length = 0);
  /// -1: up to the terminator.
  void ReleaseBuffer(int length = -1);

private:
  std::string text_;
};
