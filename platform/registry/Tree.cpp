/*
 * Keeps a copy of a file's keys and values in memory and brings it up to date by the change
 * numbers of the keys. A refresh collects the keys with newer numbers and loads each again;
 * children that are new join the same set, so that whole branches follow. Keys point to each
 * other, which works because the nodes of an unordered_map stay where they are until they are
 * erased.
 */
#include "platform/registry/Tree.h"

#include <algorithm>
#include <limits>

#include "platform/registry/StoredData.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

Value readValue(const Statement& entry) {
  const auto type = static_cast<DWORD>(entry.number(2));
  return {entry.number(0), fromUtf8(entry.bytes(1)), type, fromStored(type, entry, 3)};
}

}  // namespace

const Key* Key::findKey(std::string_view foldedName) const {
  // Needs the order by folded name that load makes, and a name that is folded already.
  auto at = std::ranges::lower_bound(keys, foldedName, {}, &Key::folded);
  return at != keys.end() && (*at)->folded == foldedName ? *at : nullptr;
}

const Value* Key::findValue(std::string_view wanted) const {
  auto same = [](char a, char b) { return a == b || foldCase(a) == foldCase(b); };
  auto at =
      std::ranges::find_if(values, [&](const Value& v) { return std::ranges::equal(v.name, wanted, same); });
  return at == values.end() ? nullptr : &*at;
}

Tree::Tree() {
  keys_[kRoot].id = kRoot;
}

const Key* Tree::find(int64_t id) const {
  auto found = keys_.find(id);
  return found == keys_.end() ? nullptr : &found->second;
}

void Tree::refresh(Database& file, std::optional<ValuePlace> changed) {
  try {
    loadChanges(file, changed);
  } catch (...) {
    *this = Tree();  // half loaded, it would not know what is missing
    throw;
  }
}

void Tree::loadChanges(Database& file, std::optional<ValuePlace> known) {
  int64_t changes = changes_;
  std::set<int64_t> stale;
  bool isThere = false;
  // The last number loaded is asked for again, as proof that the file still has it. With 7 loaded
  // and 7 and 8 found, 7 is skipped below and 8 is stale.
  auto& changed = file("SELECT id, changed FROM keys WHERE changed >= ? ORDER BY changed").with(changes_);
  while (changed.next()) {
    isThere = true;
    // Behind the greatest number no change could be told from the one before.
    if (!changed.isNumber(1) || changed.number(1) == std::numeric_limits<int64_t>::max())
      throw RegistryFailure{.isDamage = true};
    if (changed.number(1) == changes_) continue;
    stale.insert(changed.number(0));
    changes = changed.number(1);
  }
  if (!isThere && changes_ >= 0) {  // somebody has cut off what was committed
    *this = Tree();
    // The new tree starts at -1, so this cannot happen a second time.
    return loadChanges(file, {});
  }
  // The short way is right only when the caller's change is the sole one: from 7 to 8, and in his
  // key alone. Otherwise the keys are loaded whole.
  const bool isAll = known && changes == changes_ + 1 && stale == std::set{known->key};
  if (auto found = keys_.find(isAll ? known->key : 0); found != keys_.end()) {
    loadValue(found->second, known->row, file);
    stale.clear();
  }
  while (!stale.empty()) {
    auto found = keys_.find(stale.extract(stale.begin()).value());
    // A key that the tree does not have yet is passed over; loading its parent makes it stale
    // again.
    if (found != keys_.end()) load(found->second, file, stale);
  }
  changes_ = changes;
}

void Tree::loadValue(Key& key, int64_t row, Database& file) {
  // Erasing and inserting at the same place keeps the order by row. A row that has been deleted is
  // just not inserted again.
  auto at = std::ranges::lower_bound(key.values, row, {}, &Value::row);
  if (at != key.values.end() && at->row == row) at = key.values.erase(at);
  auto& value = file("SELECT id, name, type, data FROM entries WHERE id = ?").with(row);
  while (value.next()) at = key.values.insert(at, readValue(value));
}

// Keys that are new to the tree become stale themselves.
void Tree::load(Key& key, Database& file, std::set<int64_t>& stale) {
  key.values.clear();
  auto& value = file("SELECT id, name, type, data FROM entries WHERE key = ? ORDER BY id").with(key.id);
  while (value.next()) key.values.push_back(readValue(value));

  // Starts with all former children; those still in the file are taken out, and the rest are
  // dropped.
  std::set<int64_t> gone;
  for (const Key* child : key.keys) gone.insert(child->id);
  key.keys.clear();
  auto& child = file("SELECT id, name, opened FROM keys WHERE parent = ? ORDER BY id").with(key.id);
  while (child.next()) {
    int64_t id = child.number(0);
    auto [at, isNew] = keys_.try_emplace(id);
    Key& known = at->second;
    if (isNew) {
      known.id = id;
      known.parent = &key;
      stale.insert(id);
    }
    if (known.parent != &key) continue;  // keys never move; a file that says so may hold a ring of them
    known.name = fromUtf8(child.bytes(1));
    known.folded = foldCase(known.name);
    known.opened = child.number(2);
    key.keys.push_back(&known);
    gone.erase(id);
  }
  // Among equal folded names the lowest id stays first, and findKey answers that one.
  std::ranges::stable_sort(key.keys, {}, &Key::folded);
  for (int64_t id : gone) drop(id);
}

// The id must be in the tree. A list instead of recursion keeps deep branches off the stack.
void Tree::drop(int64_t id) {
  std::vector<int64_t> doomed{id};
  while (!doomed.empty()) {
    auto key = keys_.extract(doomed.back());
    doomed.pop_back();
    for (const Key* child : key.mapped().keys) doomed.push_back(child->id);
  }
}

}  // namespace platform
