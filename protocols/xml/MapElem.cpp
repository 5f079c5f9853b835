/*
 * Keeps children in a sorted map under their names, where a position is just a name of digits.
 * Changes go through attach first, so a refused child leaves the map as it was. setChild builds on
 * addChild and differs in that the name must exist and the replaced child is freed.
 */
#include "protocols/xml/MapElem.h"

#include "framework/base/Exception.h"
#include "protocols/bytes/StringToi.h"

namespace kiv {
namespace {

// The map type is private to MapElem, so iterator() hands its position type in as a parameter.
template <class Position>
class MapIterator : public ElementIterator {
public:
  MapIterator(Position begin, Position end) : position_(begin), end_(end) {}

  bool hasNext() const override { return position_ != end_; }
  Element& next() override {
    expectNext("next");
    return *(position_++)->second;
  }
  std::string nextName() const override {
    expectNext("nextName");
    return position_->first;
  }
  // Raises for a child whose name StringToi cannot read as a number.
  int nextIndex() const override { return StringToi(nextName()); }

private:
  void expectNext(const std::string& operation) const {
    if (!hasNext()) throw Win32Exception("MapElem::ElementIteratorImpl." + operation + ": end reached", 0);
  }

  Position position_;
  const Position end_;
};

}  // namespace

MapElem::Children::const_iterator MapElem::find(const char* operation, const ChildKey& key) const {
  auto found = children_.find(key.name);
  if (found != children_.end()) return found;
  throw Win32Exception("MapElem::" + std::string(operation) + ":" + key.name + "not found", 0);
}

Element& MapElem::getChildRaw(const ChildKey& key) const {
  // The position is const, but a const unique_ptr still gives a changeable element.
  return *find("getChildRaw", key)->second;
}

std::unique_ptr<ElementIterator> MapElem::iterator() const {
  return std::make_unique<MapIterator<Children::const_iterator>>(children_.begin(), children_.end());
}

std::unique_ptr<Element> MapElem::addChild(const ChildKey& key, std::unique_ptr<Element> child) {
  attach(*child, key.name, *this);
  // A new name first gets an empty pointer here, so the swap returns null for it, and otherwise
  // the replaced child.
  children_[key.name].swap(child);
  return child;
}

std::unique_ptr<Element> MapElem::setChild(const ChildKey& key, std::unique_ptr<Element> child) {
  // Called for its refusal: with the name present, addChild gives back an element and not null,
  // which detach needs.
  find("getChildRaw", key);
  child = addChild(key, std::move(child));
  detach(*child, *this);
  return child;
}

std::unique_ptr<Element> MapElem::removeChild(const ChildKey& key) {
  // Raises for an unknown name, for which extract would give an empty node without a mapped value.
  find("removeChild", key);
  std::unique_ptr<Element> child = std::move(children_.extract(key.name).mapped());
  detach(*child, *this);
  return child;
}

}  // namespace kiv
