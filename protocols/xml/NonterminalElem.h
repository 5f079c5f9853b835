#pragma once
#include "protocols/xml/Element.h"

namespace kiv {

/// Owns its children and has no value.
class NonterminalElem : public Element {
public:
  std::string stringValue() const override { refuse("NonterminalElem::stringValue"); }
  int intValue() const override { refuse("NonterminalElem::intValue"); }
  bool booleanValue() const override { refuse("NonterminalElem::booleanValue"); }

  Element& copyInto(Element& target) const override;

  bool isA(std::string_view type) const override { return type == "NonterminalElem" || Element::isA(type); }

protected:
  /// Adds clones of the children to an empty container of the same kind.
  void cloneInto(Element& target) const;
};

template <class Derived>
class ContainerElem : public ElementOf<Derived, NonterminalElem> {
public:
  std::unique_ptr<Element> copy() const override {
    auto target = std::make_unique<Derived>();
    this->copyInto(*target);
    return target;
  }
  std::unique_ptr<Element> clone() const override {
    auto target = std::make_unique<Derived>();
    this->cloneInto(*target);
    return target;
  }
};

}  // namespace kiv
