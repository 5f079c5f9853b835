#pragma once
#include "protocols/Element.h"

namespace kiv {

/// Owns its children and has no value.
class NonterminalElem : public Element {
public:
  std::string stringValue() const override { refuse("NonterminalElem::stringValue"); }
  int intValue() const override { refuse("NonterminalElem::intValue"); }
  bool booleanValue() const override { refuse("NonterminalElem::booleanValue"); }

  bool isA(std::string_view type) const override { return type == "NonterminalElem" || Element::isA(type); }
};

}  // namespace kiv
