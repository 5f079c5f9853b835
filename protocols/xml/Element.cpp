/*
 * Sets and clears an element's name and parent together, and follows the parents up to spell its
 * path.
 */
#include "protocols/xml/Element.h"

#include "framework/base/Exception.h"

namespace kiv {

std::string Element::getPath() const {
  // A root without a name gives an empty string, hence the leading dot in ".topLeft.x".
  return parent_ ? parent_->getPath() + "." + name_ : name_;
}

Element& Element::copyInto(Element& target) const {
  target.name_.clear();
  target.parent_ = nullptr;
  return target;
}

void Element::refuse(const std::string& operation) {
  throw Win32Exception(operation + ": not supported", 0);
}

void Element::attach(Element& child, const std::string& name, const Element& parent) {
  if (child.parent_) throw Win32Exception("Element::added: Element already added: " + name, 0);
  child.name_ = name;
  child.parent_ = &parent;
}

void Element::detach(Element& child, const Element& parent) {
  // A child that a list took by appendChild has no parent and so keeps its name.
  if (child.parent_ != &parent) return;
  child.name_.clear();
  child.parent_ = nullptr;
}

}  // namespace kiv
