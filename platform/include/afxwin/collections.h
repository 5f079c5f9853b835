/*
 * Offers index-based string arrays and linked lists with lasting positions on top of std::vector
 * and std::list. The list hands out the address of its node's content as a POSITION, and each node
 * remembers its own iterator, so a position leads straight back to the place for inserting,
 * stepping or removing. Indexes and positions are mostly used unchecked, so callers must pass
 * valid ones.
 */
#pragma once
// Lists and arrays.

#include <list>
#include <vector>

#include "text.h"

class CStringArray : public CObject {
public:
  int GetSize() const { return static_cast<int>(texts_.size()); }
  int GetCount() const { return GetSize(); }
  int GetUpperBound() const { return GetSize() - 1; }
  BOOL IsEmpty() const { return texts_.empty(); }
  // Shrinking drops the texts at the end, growing adds empty ones. The growth step is ignored, as
  // the vector chooses its own.
  void SetSize(int size, int /*growBy*/ = -1) { texts_.resize(static_cast<size_t>(size)); }
  void RemoveAll() { texts_.clear(); }

  const CString& GetAt(int index) const { return texts_[static_cast<size_t>(index)]; }
  CString& ElementAt(int index) { return texts_[static_cast<size_t>(index)]; }
  const CString& operator[](int index) const { return GetAt(index); }
  CString& operator[](int index) { return ElementAt(index); }
  void SetAt(int index, LPCSTR text) { ElementAt(index) = text; }
  /// Grows when the index lies behind the end.
  void SetAtGrow(int index, LPCSTR text) {
    if (index >= GetSize()) SetSize(index + 1);
    SetAt(index, text);
  }

  /// Answers the new text's index.
  int Add(LPCSTR text) { return texts_.emplace_back(text), GetUpperBound(); }
  void InsertAt(int index, LPCSTR text) { texts_.insert(texts_.begin() + index, text); }
  // The whole range must lie inside the array: index plus count may be at most the size.
  void RemoveAt(int index, int count = 1) {
    texts_.erase(texts_.begin() + index, texts_.begin() + index + count);
  }
  void Copy(const CStringArray& other) { texts_ = other.texts_; }

private:
  std::vector<CString> texts_;
};

/// A place in a list; null is none.
using POSITION = void*;

template <class Type, class Argument = const Type&>
class CList : public CObject {
public:
  explicit CList(int /*blockSize*/ = 10) {}

  int GetCount() const { return static_cast<int>(items_.size()); }
  int GetSize() const { return GetCount(); }
  BOOL IsEmpty() const { return items_.empty(); }
  void RemoveAll() { items_.clear(); }

  Type& GetHead() { return items_.front().value; }
  const Type& GetHead() const { return items_.front().value; }
  Type& GetTail() { return items_.back().value; }
  const Type& GetTail() const { return items_.back().value; }
  POSITION AddHead(Argument value) { return add(items_.begin(), value); }
  POSITION AddTail(Argument value) { return add(items_.end(), value); }
  // Needs a list that is not empty, like RemoveTail(), GetHead() and GetTail(); test IsEmpty()
  // first.
  Type RemoveHead() { return take(items_.begin()); }
  Type RemoveTail() { return take(std::prev(items_.end())); }

  POSITION GetHeadPosition() const { return position(items_.begin()); }
  // The test comes first because an empty list has nothing before its end. GetHeadPosition() needs
  // none: there the beginning equals the end, which position() turns into null.
  POSITION GetTailPosition() const { return items_.empty() ? nullptr : position(std::prev(items_.end())); }
  /// What is at the place, which then becomes the next one.
  Type& GetNext(POSITION& place) {
    return step(place, [](auto self) { return std::next(self); });
  }
  const Type& GetNext(POSITION& place) const { return const_cast<CList*>(this)->GetNext(place); }
  Type& GetPrev(POSITION& place) {
    // Stepping back from the first item gives the end, and so null, because going before the
    // beginning is not allowed for a list iterator.
    return step(place, [this](auto self) { return self == items_.begin() ? items_.end() : std::prev(self); });
  }
  const Type& GetPrev(POSITION& place) const { return const_cast<CList*>(this)->GetPrev(place); }

  Type& GetAt(POSITION place) { return at(place).value; }
  const Type& GetAt(POSITION place) const { return at(place).value; }
  void SetAt(POSITION place, Argument value) { at(place).value = value; }
  POSITION InsertBefore(POSITION place, Argument value) { return add(at(place).self, value); }
  POSITION InsertAfter(POSITION place, Argument value) { return add(std::next(at(place).self), value); }
  void RemoveAt(POSITION place) { items_.erase(at(place).self); }
  POSITION FindIndex(int index) const {
    return index >= 0 && index < GetCount() ? position(std::next(items_.begin(), index)) : nullptr;
  }
  /// The first one behind `after`.
  POSITION Find(Argument value, POSITION after = nullptr) const {
    auto found = after ? std::next(Iterator(at(after).self)) : items_.begin();
    while (found != items_.end() && !(found->value == value)) ++found;
    return position(found);
  }

private:
  struct Item {
    Type value;
    // Lets a bare address be turned back into an iterator without walking the list.
    typename std::list<Item>::iterator self{};
  };
  using Iterator = typename std::list<Item>::const_iterator;

  static Item& at(POSITION place) { return *static_cast<Item*>(place); }
  POSITION position(Iterator item) const {
    return item == items_.end() ? nullptr : const_cast<Item*>(&*item);
  }
  // The iterator exists only once the node does, so it is stored after the insertion. List nodes
  // do not move, so the returned address stays valid until this item is removed.
  POSITION add(Iterator before, Argument value) {
    auto item = items_.insert(before, Item{value});
    return item->self = item, &*item;
  }
  // The value is moved out before the node is erased, as it would be gone afterwards.
  Type take(Iterator item) {
    Type value = std::move(at(position(item)).value);
    return items_.erase(item), value;
  }
  // The place is moved on before the item is returned. A caller that kept the old position may
  // therefore remove that item and continue with the new one.
  Type& step(POSITION& place, auto next) {
    auto& item = at(place);
    place = position(next(item.self));
    return item.value;
  }

  std::list<Item> items_;
};
