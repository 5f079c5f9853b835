#pragma once
#include <vector>

#include "protocols/xml/NonterminalElem.h"

namespace kiv {

/// Its children are named by their positions, from 0 on.
class ListElem : public ContainerElem<ListElem> {
public:
  static constexpr char kName[] = "ListElem";

  Element& getChildRaw(const ChildKey& key) const override;
  std::unique_ptr<ElementIterator> iterator() const override;
  /// Moves the children from there on one place up; the position behind the last child appends.
  std::unique_ptr<Element> addChild(const ChildKey& key, std::unique_ptr<Element> child) override;
  std::unique_ptr<Element> setChild(const ChildKey& key, std::unique_ptr<Element> child) override;
  std::unique_ptr<Element> removeChild(const ChildKey& key) override;
  void removeChildren() override { children_.clear(); }
  int getNumChildren() const override { return static_cast<int>(children_.size()); }

  /// For messages: the child keeps its own name, usually none, and gets no parent.
  void appendChild(std::unique_ptr<Element> child) { children_.push_back(std::move(child)); }
  void appendString(const std::string& text);

private:
  /// The key's position; raises when there is no child.
  int find(const char* operation, const ChildKey& key) const;
  void renameFrom(int position);

  std::vector<std::unique_ptr<Element>> children_;
};

}  // namespace kiv
