#include "outside/script/TextFile.h"

#include "framework/base/FileOwner.h"
#include "framework/base/Handle.h"
#include "framework/base/SharedAccess.h"

namespace kiv {
namespace {

void writeAtEnd(const std::string& path, DWORD disposition, const std::string& text) {
  SharedAccess everyone("TextFile", SourcePlace::here());
  Handle file(CreateFileA(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, everyone.get(),
                          disposition, FILE_ATTRIBUTE_NORMAL, nullptr));
  DWORD done;
  if (file && SetFilePointer(file.get(), 0, nullptr, FILE_END) != INVALID_SET_FILE_POINTER)
    WriteFile(file.get(), text.data(), static_cast<DWORD>(text.size()), &done, nullptr);
}

std::vector<std::string> split(const std::string& text, const char* separators) {
  std::vector<std::string> parts;
  for (size_t end = 0, begin; (begin = text.find_first_not_of(separators, end)) != text.npos;) {
    end = text.find_first_of(separators, begin);
    parts.push_back(text.substr(begin, end - begin));
  }
  return parts;
}

}  // namespace

std::optional<std::string> TextFile::read(bool isTrustedOnly) const {
  Handle file(CreateFileA(path_.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                          OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
  if (!file || (isTrustedOnly && !isOfTrustedOwner(file.get()))) return std::nullopt;
  std::string text;
  char block[4096];
  for (DWORD size; ReadFile(file.get(), block, sizeof block, &size, nullptr) && size > 0;)
    text.append(block, size);
  return text;
}

void TextFile::write(const std::string& text) const {
  writeAtEnd(path_, CREATE_ALWAYS, text);
}

void TextFile::append(const std::string& line) const {
  writeAtEnd(path_, OPEN_ALWAYS, line + "\r\n");
}

std::vector<std::string> splitLines(const std::string& text) {
  return split(text, "\r\n");
}

std::vector<std::string> splitWords(const std::string& text) {
  return split(text, " \t\r\n");
}

std::string showBytes(const void* bytes, size_t count) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text;
  for (BYTE byte : std::string_view(static_cast<const char*>(bytes), count)) {
    if (!text.empty()) text += ' ';
    text += {kDigits[byte >> 4], kDigits[byte & 15]};
  }
  return text;
}

}  // namespace kiv
