/*
 * Turns the text of a registration file into a list of keys with their values, and such a list
 * back into text; the registry itself stays untouched here. A parser goes through the text once,
 * and the first mistake ends it with an exception, so a caller gets the whole list or nothing. A
 * value belongs to the key read last before it. The writing half picks for a value a form that the
 * reading half turns back into the same type and bytes.
 */
#include "platform/programs/regedit/RegistryText.h"

#include <algorithm>
#include <charconv>
#include <cstring>

namespace {

constexpr std::string_view kHeader = "REGEDIT4";

const struct {
  std::string_view name;
  HKEY key;
} kRoots[] = {{"HKEY_LOCAL_MACHINE", HKEY_LOCAL_MACHINE},
              {"HKEY_CLASSES_ROOT", HKEY_CLASSES_ROOT},
              {"HKEY_CURRENT_USER", HKEY_CURRENT_USER}};

// rest_ is the part of text_ not yet read, and reading cuts off its front. Both have to end at the
// same character, because fail() finds the line from the difference.
class Parser {
public:
  explicit Parser(std::string_view text) : text_(text), rest_(text) {}

  std::vector<KeyText> parse() {
    std::vector<KeyText> keys;
    if (!take(kHeader)) fail("a registration file begins with REGEDIT4");
    // Whatever begins neither a key nor a value is left standing for endLine(), which refuses it.
    for (endLine(); !rest_.empty(); endLine()) {
      if (take("[")) {
        keys.push_back(key());
      } else if (isNext("\"@")) {
        if (keys.empty() || keys.back().isDeleted) fail("a value without a key");
        keys.back().values.push_back(value());
      }
    }
    return keys;
  }

private:
  [[noreturn]] void fail(const std::string& what) const {
    auto line = 1 + std::count(text_.begin(), text_.end() - static_cast<ptrdiff_t>(rest_.size()), '\n');
    throw std::runtime_error("line " + std::to_string(line) + ": " + what);
  }

  bool isNext(std::string_view characters) const {
    return !rest_.empty() && characters.find(rest_[0]) != characters.npos;
  }
  bool take(std::string_view expected) {
    bool found = rest_.starts_with(expected);
    if (found) rest_.remove_prefix(expected.size());
    return found;
  }
  // \r is a blank, so lines may end with \n or \r\n. When only blanks are left, find gives npos,
  // and min makes that the whole rest.
  void skipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r"), rest_.size())); }

  // The end of the text counts as a line end. Leftovers are refused here, such as the 9 in
  // dword:123456789 after eight digits are taken.
  void endLine() {
    skipBlanks();
    if (isNext(";")) rest_.remove_prefix(std::min(rest_.find('\n'), rest_.size()));
    if (!rest_.empty() && !take("\n")) fail("this is neither a key nor a value");
    skipBlanks();
  }

  KeyText key() {
    bool isDeleted = take("-");
    auto line = rest_.substr(0, rest_.find('\n'));
    // The last ] on the line counts, so a name may contain one.
    size_t end = line.rfind(']');
    if (end == line.npos) fail("a key ends with ]");
    KeyText key{std::string(line.substr(0, end)), isDeleted, {}};
    try {
      // Looking at the root while parsing stops an import before it changes anything. The
      // runtime_error from fail() passes the handler below, which takes only invalid_argument.
      if (splitRoot(key.path).second.empty() && isDeleted) fail("a root cannot be deleted");
    } catch (const std::invalid_argument& error) {
      fail(error.what());
    }
    rest_.remove_prefix(end + 1);
    return key;
  }

  ValueText value() {
    ValueText value;
    if (!take("@")) value.name = string();
    skipBlanks();
    if (!take("=")) fail("a value's name is followed by =");
    skipBlanks();
    if (take("-")) {
      value.isDeleted = true;
    } else if (isNext("\"")) {
      // The data of a text includes its closing zero: "" becomes one byte.
      value.data = string() + '\0';
    } else if (take("dword:")) {
      DWORD number = hexadecimal(8);
      value.type = REG_DWORD;
      value.data.assign(reinterpret_cast<const char*>(&number), sizeof number);
    } else if (take("hex")) {
      value.type = REG_BINARY;
      if (take("(")) {
        value.type = hexadecimal(8);
        if (!take(")")) fail("a type ends with )");
      }
      if (!take(":")) fail("hex is followed by :");
      value.data = bytes();
    } else {
      fail("a value is \"text\", dword:, hex: or -");
    }
    return value;
  }

  std::string string() {
    std::string result;
    // The closing quote is looked for before a backslash is taken. So the character after a
    // backslash is added as it is, and \" does not end the text.
    for (take("\""); !take("\""); rest_.remove_prefix(1)) {
      if (take("\\") && !isNext("\\\"")) fail("in a text, \\ stands as \\\\");
      if (rest_.empty() || isNext("\r\n")) fail("a text ends with \" on its line");
      result += rest_[0];
    }
    return result;
  }

  // Stops at the first character that is no digit and leaves it to the caller. Eight digits just
  // fill a DWORD, so no more may be asked for.
  DWORD hexadecimal(size_t mostDigits) {
    DWORD number = 0;
    auto digits = rest_.substr(0, mostDigits);
    auto end = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16).ptr;
    if (end == digits.data()) fail("hexadecimal digits are missing");
    rest_.remove_prefix(static_cast<size_t>(end - digits.data()));
    return number;
  }

  std::string bytes() {
    std::string result;
    skipToByte();
    // hex: alone is a value without bytes, but after a comma a byte must follow: hex:1,2, fails.
    if (rest_.empty() || isNext("\n;")) return result;
    do {
      skipToByte();
      result += static_cast<char>(hexadecimal(2));
      skipToByte();
    } while (take(","));
    return result;
  }
  void skipToByte() {
    skipBlanks();
    while (take("\\")) {
      skipBlanks();
      if (!take("\n")) fail("\\ stands at the end of a line");
      skipBlanks();
    }
  }

  std::string_view text_;
  std::string_view rest_;
};

std::string quoted(std::string_view text) {
  std::string result = "\"";
  for (char c : text) {
    if (c == '\\' || c == '"') result += '\\';
    result += c;
  }
  return result + '"';
}

// The longest results, dword: with eight digits and hex(): with eight, have 14 characters and a
// closing zero, which fits. A longer format needs a larger buffer.
std::string formatted(const char* format, DWORD number) {
  char text[16];
  snprintf(text, sizeof text, format, number);
  return text;
}

std::string formatBytes(const std::string& data) {
  constexpr size_t kInALine = 25;
  std::string result;
  for (size_t i = 0; i < data.size(); ++i) {
    if (i > 0) result += i % kInALine ? "," : ",\\\r\n  ";
    result += formatted("%02x", static_cast<BYTE>(data[i]));
  }
  return result;
}

std::string formatData(const ValueText& value) {
  if (value.isDeleted) return "-";
  // The last byte may be the closing zero and is not looked at. Without the cast, letters from
  // 0x80 up could count as negative and so as control characters. A text with a line end or a zero
  // inside goes out as hex(1): instead.
  bool isLine = std::none_of(value.data.begin(), value.data.end() - !value.data.empty(),
                             [](char c) { return static_cast<BYTE>(c) < ' '; });
  if (value.type == REG_SZ && value.data.ends_with('\0') && isLine)
    return quoted(std::string_view(value.data).substr(0, value.data.size() - 1));
  if (value.type == REG_DWORD && value.data.size() == sizeof(DWORD)) {
    DWORD number;
    std::memcpy(&number, value.data.data(), sizeof number);
    return formatted("dword:%08x", number);
  }
  return (value.type == REG_BINARY ? "hex:" : formatted("hex(%x):", value.type)) + formatBytes(value.data);
}

}  // namespace

// HKEY_LOCAL_MACHINE\Software\Vorn gives that root's key and Software\Vorn. Backslashes after the
// root are skipped however many there are, so a root with nothing else behind it gives an empty
// path. Root names must match exactly, capitals included.
std::pair<HKEY, std::string> splitRoot(const std::string& path) {
  std::string name = path.substr(0, path.find('\\'));
  for (const auto& root : kRoots)
    if (root.name == name)
      return {root.key, path.substr(std::min(path.find_first_not_of('\\', name.size()), path.size()))};
  throw std::invalid_argument("there is no root " + name);
}

std::vector<KeyText> parseRegistryText(std::string_view text) {
  return Parser(text).parse();
}

std::string formatRegistryText(const std::vector<KeyText>& keys) {
  std::string text(kHeader);
  for (const KeyText& key : keys) {
    text += "\r\n\r\n[" + std::string(key.isDeleted ? "-" : "") + key.path + "]";
    for (const ValueText& value : key.values)
      text += "\r\n" + (value.name.empty() ? "@" : quoted(value.name)) + "=" + formatData(value);
  }
  return text + "\r\n";
}
