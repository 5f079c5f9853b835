/*
 * Copies children into another container, deeply, and with or without the private ones.
 */
#include "protocols/xml/NonterminalElem.h"

#include <typeinfo>

namespace kiv {

Element& NonterminalElem::copyInto(Element& target) const {
  Element::copyInto(target);
  if (typeid(target) != typeid(*this)) return target;
  for (auto i = iterator(); i->hasNext();) {
    std::string name = i->nextName();
    target.addChild(name, i->next().copy());
  }
  return target;
}

void NonterminalElem::cloneInto(Element& target) const {
  for (auto i = iterator(); i->hasNext();) {
    std::string name = i->nextName();
    const Element& child = i->next();
    // A list's names are numbers, so none is dropped there, but clone applies the rule again
    // further down.
    if (!name.starts_with('_')) target.addChild(name, child.clone());
  }
}

}  // namespace kiv
