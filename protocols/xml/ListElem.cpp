/*
 * Keeps children in a vector and makes their names follow their positions. Insertion and removal
 * shift the later children, so both end by renaming from the place of the change. Keys arrive as
 * text and are read back as numbers, by find for existing children and by addChild itself, which
 * also allows the place behind the last. The iterator holds just a position and asks the list for
 * the rest.
 */
#include "protocols/xml/ListElem.h"

#include <cstdlib>

#include "framework/base/Exception.h"
#include "protocols/xml/DataElem.h"

namespace kiv {
namespace {

class ListIterator : public ElementIterator {
public:
  explicit ListIterator(const ListElem& list) : list_(list) {}

  bool hasNext() const override { return position_ < list_.getNumChildren(); }
  Element& next() override {
    // nextIndex raises at the end, before the position moves.
    Element& child = list_.getChildRaw(nextIndex());
    ++position_;
    return child;
  }
  std::string nextName() const override { return std::to_string(position_); }
  int nextIndex() const override {
    if (!hasNext()) throw Win32Exception("ListElem::nextIndex: end reached", 0);
    return position_;
  }

private:
  const ListElem& list_;
  int position_ = 0;
};

}  // namespace

int ListElem::find(const char* operation, const ChildKey& key) const {
  // atoi gives 0 where there is no number, so "abc" finds the first child, and in an empty list
  // raises.
  int position = std::atoi(key.name.c_str());
  if (position >= 0 && position < getNumChildren()) return position;
  throw Win32Exception("ListElem::" + std::string(operation) + ":" + std::to_string(position) + "not found",
                       0);
}

void ListElem::renameFrom(int position) {
  for (; position < getNumChildren(); ++position) rename(*children_[position], std::to_string(position));
}

Element& ListElem::getChildRaw(const ChildKey& key) const {
  return *children_[find("getChildRaw", key)];
}

std::unique_ptr<ElementIterator> ListElem::iterator() const {
  return std::make_unique<ListIterator>(*this);
}

std::unique_ptr<Element> ListElem::addChild(const ChildKey& key, std::unique_ptr<Element> child) {
  int position = std::atoi(key.name.c_str());
  if (position < 0 || position > getNumChildren()) {
    throw Win32Exception("ListElem::addChild: Index " + std::to_string(position) + " out of bound", 0);
  }
  // Raises for a child that has a parent, so it must come before the list changes.
  attach(*child, std::to_string(position), *this);
  children_.insert(children_.begin() + position, std::move(child));
  // The new child has its name from attach; those behind it moved up by one.
  renameFrom(position + 1);
  return nullptr;
}

std::unique_ptr<Element> ListElem::setChild(const ChildKey& key, std::unique_ptr<Element> child) {
  int position = find("getChildRaw", key);
  attach(*child, std::to_string(position), *this);
  // From here on child is the former element, which detach frees to be added elsewhere.
  children_[position].swap(child);
  detach(*child, *this);
  return child;
}

std::unique_ptr<Element> ListElem::removeChild(const ChildKey& key) {
  int position = find("removeChild", key);
  // Taken out first, since erase would destroy it.
  std::unique_ptr<Element> child = std::move(children_[position]);
  children_.erase(children_.begin() + position);
  detach(*child, *this);
  // After erase the next child already stands at this position.
  renameFrom(position);
  return child;
}

void ListElem::appendString(const std::string& text) {
  appendChild(std::make_unique<StringElem>(text));
}

}  // namespace kiv
