#pragma once
#include <map>

#include "protocols/xml/NonterminalElem.h"

namespace kiv {

/// Its children are sorted by name, in byte order.
class MapElem : public ContainerElem<MapElem> {
public:
  static constexpr char kName[] = "MapElem";

  Element& getChildRaw(const ChildKey& key) const override;
  bool hasChild(const std::string& name) const { return children_.count(name) > 0; }
  std::unique_ptr<ElementIterator> iterator() const override;
  /// The replaced child that comes back still names this map as its parent: it can only be looked at.
  std::unique_ptr<Element> addChild(const ChildKey& key, std::unique_ptr<Element> child) override;
  std::unique_ptr<Element> setChild(const ChildKey& key, std::unique_ptr<Element> child) override;
  std::unique_ptr<Element> removeChild(const ChildKey& key) override;
  void removeChildren() override { children_.clear(); }
  int getNumChildren() const override { return static_cast<int>(children_.size()); }

private:
  using Children = std::map<std::string, std::unique_ptr<Element>>;

  Children::const_iterator find(const char* operation, const ChildKey& key) const;

  Children children_;
};

}  // namespace kiv
