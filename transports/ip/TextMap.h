#pragma once
#include <windows.h>

#include <map>
#include <string>
#include <vector>

namespace kiv {

/// Texts by a key, in the order of the keys. Its users guard it.
template <class Key>
class TextMap {
public:
  /// Adds or replaces.
  void set(const Key& key, const std::string& text) { texts_[key] = text; }
  /// False, and `text` as it was, when there is no such key.
  bool get(const Key& key, std::string& text) const {
    auto found = texts_.find(key);
    if (found == texts_.end()) return false;
    text = found->second;
    return true;
  }
  bool contains(const Key& key) const { return texts_.contains(key); }
  void erase(const Key& key) { texts_.erase(key); }
  /// Erases the texts for which the condition holds.
  template <class Condition>
  void eraseIf(Condition condition) {
    std::erase_if(texts_, [&](const auto& entry) { return condition(entry.second); });
  }
  /// Changes each text.
  template <class Change>
  void change(Change change) {
    for (auto& [key, text] : texts_) change(text);
  }
  void clear() { texts_.clear(); }
  /// Appends them.
  void getKeys(std::vector<Key>& keys) const {
    for (const auto& [key, text] : texts_) keys.push_back(key);
  }

  auto begin() const { return texts_.begin(); }
  auto end() const { return texts_.end(); }

private:
  std::map<Key, std::string> texts_;
};

/// The property texts of devices, by what tells them apart.
using DeviceMap = TextMap<std::string>;
/// By a number: an address, a handle, or the id of a model.
using IdNameMap = TextMap<DWORD>;

}  // namespace kiv
