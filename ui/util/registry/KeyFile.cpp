/*
 * Copies a registry key with its subkeys into memory, turns the copy into bytes and back, and
 * writes it into a key again. read() gathers the keys through the recursive add(), bytes() and
 * parse() follow the same order of fields, and restore() empties the target before it fills it.
 * read() puts a parent into keys_ before its children, with the empty path of the starting key at
 * the front.
 */
#include "ui/util/registry/KeyFile.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"

namespace kiv {
namespace {

void check(LONG result, const char* failure) {
  if (result != ERROR_SUCCESS) throw Win32Exception(failure, result, SourcePlace::here());
}

std::string readData(HKEY key, const std::string& name, DWORD& type) {
  DWORD size = 0;
  // Without a buffer this call tells only the size. A value that grows before the second call no
  // longer fits and raises; one that shrinks is cut to its new size below.
  check(RegQueryValueExA(key, name.c_str(), nullptr, &type, nullptr, &size), "KeyFile::read()");
  std::string data(size, '\0');
  check(RegQueryValueExA(key, name.c_str(), nullptr, &type, reinterpret_cast<BYTE*>(data.data()), &size),
        "KeyFile::read()");
  data.resize(size);
  return data;
}

/// One field behind the other, until one does not fit any more.
class Fields {
public:
  explicit Fields(const Data& bytes) : reader_(bytes) {}

  bool atEnd() const { return at_ == reader_.size(); }
  // A size of 10 with only 4 bytes left moves at_ 6 past the end, and that is how parse() learns
  // of a cut file.
  bool isSpoilt() const { return at_ > reader_.size(); }
  DWORD number() {
    DWORD value = reader_.big32(at_);
    at_ += sizeof value;
    return value;
  }
  std::string text() {
    const size_t size = number();
    std::string text(reader_.part(at_, size));
    at_ += size;
    return text;
  }

private:
  ByteReader reader_;
  size_t at_ = 0;
};

// "GUI" becomes 00 00 00 03 and the three letters, which Fields::text() reads back.
void put(ByteWriter& file, const std::string& text) {
  file.big32(static_cast<DWORD>(text.size())).text(text);
}

}  // namespace

KeyFile KeyFile::read(HKEY key) {
  KeyFile file;
  file.add(key, "");
  return file;
}

void KeyFile::add(HKEY root, const std::string& path) {
  RegistryKey key(path, false, root);
  std::vector<std::string> names, children;
  key.getValueNames(names);
  key.getChildrenNames(children, children.max_size());
  // This reference holds only until keys_ grows, so the values must be in place before the
  // recursion below adds more keys.
  Key& stored = keys_.emplace_back(path);
  for (auto& name : names) {
    DWORD type = 0;
    std::string data = readData(key.getHandle(), name, type);
    stored.values.push_back({name, type, std::move(data)});
  }
  for (auto& child : children) add(root, path.empty() ? child : path + '\\' + child);
}

std::optional<KeyFile> KeyFile::parse(const Data& bytes) {
  KeyFile file;
  Fields fields(bytes);
  while (!fields.atEnd() && !fields.isSpoilt()) {
    Key& key = file.keys_.emplace_back(fields.text());
    // A count larger than the bytes can hold ends at the first field that runs past them.
    for (DWORD left = fields.number(); left > 0 && !fields.isSpoilt(); --left) {
      std::string name = fields.text();
      const DWORD type = fields.number();
      key.values.push_back({std::move(name), type, fields.text()});
    }
  }
  // Empty input gives no keys and so no file; the test for that must come before keys_[0] is
  // looked at.
  const bool isWhole = fields.atEnd() && !file.keys_.empty() && file.keys_[0].path.empty();
  return isWhole ? std::optional(std::move(file)) : std::nullopt;
}

Data KeyFile::bytes() const {
  ByteWriter file;
  for (const Key& key : keys_) {
    put(file, key.path);
    file.big32(static_cast<DWORD>(key.values.size()));
    for (const Value& value : key.values) {
      put(file, value.name);
      file.big32(value.type);
      put(file, value.data);
    }
  }
  return file.data();
}

void KeyFile::restore(HKEY root) const {
  {
    RegistryKey key("", false, root);
    // The names are collected before the first deletion, because deleting while enumerating shifts
    // the indices.
    std::vector<std::string> names, children;
    key.getValueNames(names);
    key.getChildrenNames(children, children.max_size());
    for (auto& name : names) key.deleteValue(name);
    for (auto& child : children) RegistryKey::recurseDeleteKey(child, root);
  }
  for (const Key& stored : keys_) {
    RegistryKey key(stored.path, !stored.path.empty(), root);
    for (const Value& value : stored.values)
      check(RegSetValueExA(key.getHandle(), value.name.c_str(), 0, value.type,
                           reinterpret_cast<const BYTE*>(value.data.data()),
                           static_cast<DWORD>(value.data.size())),
            "KeyFile::restore()");
  }
}

}  // namespace kiv
