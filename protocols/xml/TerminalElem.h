/*
 * Answers the child operations of Element for leaves by raising through refuseChild, so that a
 * leaf class has to supply just its value and its copies.
 */
#pragma once
#include "protocols/xml/Element.h"

namespace kiv {

/// A leaf refuses everything that concerns children.
class TerminalElem : public Element {
public:
  using Element::Element;

  Element& getChildRaw(const ChildKey& key) const override { refuseChild("getChildRaw", key.name); }
  std::unique_ptr<ElementIterator> iterator() const override { refuseChild("iterator"); }
  std::unique_ptr<Element> addChild(const ChildKey& key, std::unique_ptr<Element> child) override {
    // A position says little about the child, so its own name is reported instead; the child must
    // not be null then.
    refuseChild("addChild", key.isPosition ? child->getName() : key.name);
  }
  std::unique_ptr<Element> setChild(const ChildKey& key, std::unique_ptr<Element> child) override {
    // Refused there, so the message speaks of addChild.
    return addChild(key, std::move(child));
  }
  std::unique_ptr<Element> removeChild(const ChildKey& key) override { refuseChild("removeChild", key.name); }
  void removeChildren() override { refuseChild("removeChildren"); }
  int getNumChildren() const override { refuseChild("getNumChildren"); }

  bool isA(std::string_view type) const override { return type == "TerminalElem" || Element::isA(type); }

private:
  // Being noreturn, it lets the overrides above end without returning a value.
  [[noreturn]] void refuseChild(const std::string& operation, const std::string& name = "") const;
};

}  // namespace kiv
