// regedit /s /i FILE      takes a registration file into the registry: the whole of it or, when there is any
//                         mistake in it, nothing
// regedit /e FILE KEY     writes a key with all that is in it as such a file
//
// Files have Windows paths. The exit code is 0 only when everything has worked.

#include <cstdio>
#include <fstream>
#include <iterator>

#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/programs/regedit/RegistryText.h"

namespace {

// Turns the registry's error codes into exceptions, which main() reports with exit code 1.
void check(LONG code, const std::string& path) {
  if (code != ERROR_SUCCESS)
    throw std::runtime_error(path + ": the registry answers " + std::to_string(code));
}

// Holds an open key and closes it at the end of its scope. It cannot be copied, as two owners
// would close the same handle twice. With create, a key that exists already is opened and keeps
// its values.
class Key {
public:
  Key(const std::string& path, bool create) {
    auto [root, rest] = splitRoot(path);
    check(create ? RegCreateKeyA(root, rest.c_str(), &key_)
                 : RegOpenKeyExA(root, rest.c_str(), 0, KEY_READ, &key_),
          path);
  }
  ~Key() { RegCloseKey(key_); }
  Key(const Key&) = delete;
  operator HKEY() const { return key_; }

private:
  HKEY key_;
};

std::vector<std::string> keysIn(HKEY key) {
  std::vector<std::string> names;
  char name[256];
  // The number of names found so far is the index of the next one.
  while (RegEnumKeyA(key, static_cast<DWORD>(names.size()), name, sizeof name) == ERROR_SUCCESS)
    names.emplace_back(name);
  return names;
}

// Asks twice for each value: the enumeration gives name, type and size, and the query then fills a
// buffer of that size. The index is again the number found so far, so each round has to add
// exactly one value or throw.
std::vector<ValueText> valuesIn(HKEY key, const std::string& path) {
  std::vector<ValueText> values;
  for (;;) {
    char name[16384];
    DWORD nameSize = sizeof name, size = 0;
    ValueText value;
    LONG code = RegEnumValueA(key, static_cast<DWORD>(values.size()), name, &nameSize, nullptr, &value.type,
                              nullptr, &size);
    if (code == ERROR_NO_MORE_ITEMS) return values;
    check(code, path);
    value.name = name;
    value.data.resize(size);
    check(
        RegQueryValueExA(key, name, nullptr, &value.type, reinterpret_cast<BYTE*>(value.data.data()), &size),
        path);
    values.push_back(std::move(value));
  }
}

// Puts a key before those below it, so an import of the result creates them from the top down.
void collect(const std::string& path, std::vector<KeyText>& keys) {
  Key key(path, false);
  keys.push_back({path, false, valuesIn(key, path)});
  for (const std::string& name : keysIn(key)) collect(path + '\\' + name, keys);
}

// The keys below go first, since RegDeleteKey refuses a key that still has some. A key that is not
// there counts as deleted.
void deleteTree(const std::string& path) {
  auto [root, rest] = splitRoot(path);
  HKEY found;
  if (RegOpenKeyExA(root, rest.c_str(), 0, KEY_READ, &found) == ERROR_FILE_NOT_FOUND) return;
  RegCloseKey(found);
  // All names are gathered before the first one is deleted; deleting during the enumeration would
  // shift the indexes and skip keys.
  for (const std::string& name : keysIn(Key(path, false))) deleteTree(path + '\\' + name);
  check(RegDeleteKeyA(root, rest.c_str()), path);
}

void enter(const ValueText& value, HKEY key, const std::string& path) {
  if (value.isDeleted) {
    LONG code = RegDeleteValueA(key, value.name.c_str());
    // A value that is already missing is as good as deleted.
    if (code != ERROR_FILE_NOT_FOUND) check(code, path);
  } else {
    check(RegSetValueExA(key, value.name.c_str(), 0, value.type,
                         reinterpret_cast<const BYTE*>(value.data.data()),
                         static_cast<DWORD>(value.data.size())),
          path);
  }
}

void importFile(const std::string& file) {
  std::ifstream stream(platform::holdFile(platform::linuxPath(file)).path, std::ios::binary);
  if (!stream) throw std::runtime_error("it cannot be read");
  // The whole text is parsed before the first round of the loop, so a mistake in its last line
  // still leaves the registry as it was. Keys are then handled in the order of the file: one that
  // is deleted and named again further down ends up with the new values only.
  for (const KeyText& text : parseRegistryText(std::string(std::istreambuf_iterator<char>(stream), {}))) {
    if (text.isDeleted) {
      deleteTree(text.path);
    } else {
      Key key(text.path, true);
      for (const ValueText& value : text.values) enter(value, key, text.path);
    }
  }
}

void exportFile(const std::string& file, const std::string& path) {
  std::vector<KeyText> keys;
  // Comes before the file is written: when the key is missing, this throws and replaceFile() is
  // never called.
  collect(path, keys);
  constexpr mode_t kOthersRead = 0644;
  if (platform::replaceFile(platform::holdName(platform::linuxPath(file)).path, kOthersRead,
                            formatRegistryText(keys)))
    throw std::runtime_error("it cannot be written");
}

}  // namespace

int main(int, char** words) {
  std::vector<std::string> given;
  while (*++words)
    if (std::string(*words) != "/s") given.push_back(*words);
  // /s is dropped wherever it stands. The exact counts also make given[1] certain to exist in the
  // handler below, since only an import or an export can throw there.
  bool imports = given.size() == 2 && given[0] == "/i", exports = given.size() == 3 && given[0] == "/e";
  try {
    if (imports) importFile(given[1]);
    if (exports) exportFile(given[1], given[2]);
  } catch (const std::exception& error) {
    fprintf(stderr, "regedit: %s: %s\n", given[1].c_str(), error.what());
    return 1;
  }
  if (!imports && !exports) fputs("regedit /s /i FILE | regedit /e FILE KEY\n", stderr);
  return imports || exports ? 0 : 1;
}
