/*
 * Reads an installation text into numbered lines of key and fields, and answers questions about
 * them by section and key. The constructor decodes the whole text, lets the Scanner take it apart,
 * and files each line's number under its section. Names between "%" stay as they are in the stored
 * lines; they are replaced whenever a text is asked for. Lookups go through foldCase on both
 * sides, so whatever is put into the maps must be folded too.
 */
#include "platform/inf/InfFile.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

#include "platform/files/Links.h"
#include "platform/files/Paths.h"
#include "platform/include/setupapi.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Without them a small file of tiny lines could ask for any amount of memory.
constexpr uintmax_t kLargestFile = 1 << 20;

// The length is given because the zero among them would otherwise end the text. "\n" is left out
// on purpose: it ends a line and must not be skipped as a blank.
constexpr std::string_view kBlanks(" \t\r\0\x1A", 5);

bool isBlank(char c) {
  return kBlanks.find(c) != kBlanks.npos;
}

// A text as it stands in a file behind a key.
std::string quoted(const std::string& text) {
  // Quotes are needed where takeLine would read something else: an empty last field would vanish,
  // blanks at the edges would be cut, and a "\" at the end would join the next line.
  bool isPlain = !text.empty() && !isBlank(text.front()) && !isBlank(text.back()) && text.back() != '\\' &&
                 text.find_first_of("\",;") == text.npos;
  if (isPlain) return text;
  std::string result = "\"";
  for (char c : text) result.append(c == '"' ? 2 : 1, c);
  return result + '"';
}

/// In the computer's code page.
std::string decode(std::string_view text) {
  // Low byte first. An odd byte at the end is dropped by the division below.
  constexpr std::string_view kUtf16 = "\xFF\xFE";
  if (!text.starts_with(kUtf16)) return std::string(text);
  text.remove_prefix(kUtf16.size());
  std::u16string wide(text.size() / sizeof(char16_t), u'\0');
  std::memcpy(wide.data(), text.data(), wide.size() * sizeof(char16_t));
  return fromUtf16(wide);
}

}  // namespace

InfError::InfError(DWORD code, UINT line)
    : std::runtime_error(line ? "line " + std::to_string(line) + " is wrong"
                              : "it cannot be read (" + std::to_string(code) + ")"),
      code(code),
      line(line) {}

/// Goes through the text line by line.
class InfFile::Scanner {
public:
  // Keeps a view only, so the text must outlive the scanner.
  explicit Scanner(std::string_view text) : rest_(text) {}

  UINT number() const { return number_; }

  /// Steps to the next line's first character; false at the end.
  bool begin() {
    ++number_;
    // Without anything but blanks the search gives npos, which the minimum turns into all that is
    // left.
    rest_.remove_prefix(std::min(rest_.find_first_not_of(kBlanks), rest_.size()));
    return !rest_.empty();
  }

  /// The name, when the line begins a section.
  std::optional<std::string> takeSection() {
    if (!rest_.starts_with('[')) return std::nullopt;
    // The search for "]" must stay within this line, or a later line could close the name.
    std::string_view line = rest_.substr(0, rest_.find('\n'));
    size_t end = line.find(']');
    if (end == line.npos) throw InfError(ERROR_BAD_SECTION_NAME_LINE, number_);
    skipLine();
    return std::string(line.substr(1, end - 1));
  }

  /// Without key and fields when it is empty.
  Line takeLine() {
    Line line;
    Text text;
    bool isQuoted = false, hasKey = false;
    // take() gives "\n" at the end of the text as well, so a last line without a line end stops
    // here too.
    for (char c; (c = take()) != '\n';) {
      if (c == '"' && isQuoted && rest_.starts_with('"')) {
        text.add(take());
      } else if (c == '"') {
        // Even an empty pair of quotes makes a field: key="" has one, key= has none.
        isQuoted = !isQuoted;
        text.isThere = true;
      } else if (isQuoted) {
        text.add(c);
      } else if (c == ';') {
        // This takes the line end along; without the break the next line would be read into this
        // one.
        skipLine();
        break;
      } else if (c == ',') {
        line.fields.push_back(text.take());
      } else if (c == '=' && !hasKey && line.fields.empty()) {
        line.key = text.take();
        // A "\" inside a path is followed by more text and falls through to the last branch. Here
        // begin() also counts the line, so that later errors name the right one: "C:\dir\" and
        // then "  more" give C:\dirmore.
        hasKey = true;
      } else if (c == '\\' && isLineOver()) {
        skipLine();
        begin();
      } else if (isBlank(c)) {
        text.addBlank(c);
      } else {
        text.add(c);
      }
    }
    // After a comma there is a last field even when nothing follows: key=1, has two, the second
    // empty.
    if (text.isThere || !line.fields.empty()) line.fields.push_back(text.take());
    return line;
  }

private:
  /// Blanks count only once something follows them.
  struct Text {
    std::string all;
    // The length up to the last character that counts; take() cuts what lies behind it.
    size_t solid = 0;
    bool isThere = false;

    void add(char c) {
      all += c;
      solid = all.size();
      isThere = true;
    }
    void addBlank(char c) {
      if (isThere) all += c;
    }
    std::string take() {
      all.resize(solid);
      return std::exchange(*this, {}).all;
    }
  };

  char take() {
    if (rest_.empty()) return '\n';
    char c = rest_[0];
    rest_.remove_prefix(1);
    return c;
  }
  void skipLine() {
    size_t end = rest_.find('\n');
    rest_.remove_prefix(end == rest_.npos ? rest_.size() : end + 1);
  }
  bool isLineOver() const {
    // A comment may follow the "\" that continues a line.
    size_t next = rest_.find_first_not_of(kBlanks);
    return next == rest_.npos || rest_[next] == '\n' || rest_[next] == ';';
  }

  std::string_view rest_;
  UINT number_ = 0;
};

InfFile::InfFile(std::string_view text) {
  // Stays valid while sections_ grows, since an unordered_map does not move its elements.
  std::vector<UINT>* section = nullptr;
  const std::string decoded = decode(text);
  for (Scanner scanner(decoded); scanner.begin();) {
    if (auto name = scanner.takeSection()) {
      // A section that comes again finds its old list, and its lines are added to it.
      section = &sections_[foldCase(*name)];
      continue;
    }
    UINT number = scanner.number();
    Line line = scanner.takeLine();
    if (line.key.empty() && line.fields.empty()) continue;
    if (!section) throw InfError(ERROR_EXPECTED_SECTION_NAME, number);
    section->push_back(static_cast<UINT>(lines_.size()));
    lines_.push_back(std::move(line));
  }
  // Only now, as [Strings] may stand behind the lines that use it. Of two equal names the first
  // one stays.
  for (UINT line : linesOf("Strings"))
    if (!lines_[line].fields.empty()) strings_.emplace(foldCase(lines_[line].key), lines_[line].fields[0]);
}

InfFile InfFile::open(const std::string& path) {
  // Lives until the function returns, and so does the path that `place` refers to.
  const HeldPlace held = holdFile(linuxPath(path));
  const std::string& place = held.path;
  std::error_code missing;
  uintmax_t size = std::filesystem::file_size(place, missing);
  if (missing) throw InfError(ERROR_FILE_NOT_FOUND, 0);
  if (size > kLargestFile) throw InfError(ERROR_FILE_TOO_LARGE, 0);
  std::ifstream file(place, std::ios::binary);
  if (!file) throw InfError(ERROR_ACCESS_DENIED, 0);
  std::string text(size, '\0');
  file.read(text.data(), static_cast<std::streamsize>(size));
  // The file may have become shorter since its size was asked for, so only what was read counts.
  return InfFile(std::string_view(text).substr(0, static_cast<size_t>(file.gcount())));
}

const std::vector<UINT>& InfFile::linesOf(std::string_view section) const {
  // Something lasting to refer to when there is no such section.
  static const std::vector<UINT> none;
  auto found = sections_.find(foldCase(section));
  return found == sections_.end() ? none : found->second;
}

// Keys are compared after their names are replaced: with name = "Vorn 580" the key %name% is found
// as "Vorn 580".
std::optional<UINT> InfFile::find(std::string_view section, const char* key) const {
  for (UINT line : linesOf(section))
    if (!key || foldCase(text(line, 0)) == foldCase(key)) return line;
  return std::nullopt;
}

std::vector<std::string> InfFile::fieldsOf(std::string_view section, const char* key) const {
  std::vector<std::string> fields;
  if (auto line = find(section, key))
    for (UINT i = 1; i <= fieldCount(*line); ++i) fields.push_back(text(*line, i));
  return fields;
}

// The number is not checked here; callers ask hasLine first or take it from linesOf or find.
std::string InfFile::text(UINT number, size_t field) const {
  const Line& line = lines_[number];
  return field == 0                   ? withStrings(line.key)
         : field > line.fields.size() ? ""
                                      : withStrings(line.fields[field - 1]);
}

std::string InfFile::wholeText(UINT line) const {
  std::string whole;
  for (UINT i = 1; i <= fieldCount(line); ++i) whole += (i > 1 ? "," : "") + quoted(text(line, i));
  return whole;
}

std::string InfFile::withStrings(const std::string& text) const {
  std::string result;
  for (size_t i = 0; i < text.size() && result.size() < kLongestText; ++i) {
    // A "%" without a second one is kept as it is, as in 100%.
    size_t end = text[i] == '%' ? text.find('%', i + 1) : text.npos;
    auto found = end == text.npos ? strings_.end() : strings_.find(foldCase(text.substr(i + 1, end - i - 1)));
    if (end == i + 1 || found != strings_.end()) {
      result += end == i + 1 ? "%" : found->second;
      i = end;
    } else {
      // Of an unknown name only the first "%" is copied, so its second one may begin another:
      // "%none%name%" becomes "%noneVorn 580".
      result += text[i];
    }
  }
  // The last value may have gone past the limit, since the loop looks at the length only between
  // steps.
  result.resize(std::min(result.size(), kLongestText));
  return result;
}

}  // namespace platform
