#pragma once
// The messages of a scanner's object store as trees of values:
//
//   Element
//     TerminalElem      has a value
//       DataElem        IntegerElem, DoubleElem, StringElem, BooleanElem, BinaryElem, NullElem
//     NonterminalElem   has children
//       ListElem        by position
//       MapElem         by name, in byte order
//
// What an element cannot do raises a Win32Exception: code 87 for the children of a leaf, else without a code.
// A tree belongs to one thread.

#include <windows.h>

#include <memory>
#include <string>
#include <string_view>

#include "protocols/xml/ElementVisitor.h"

namespace kiv {

class ElementIterator;

/// A child's name or its position. A list reads a name as a number, a map takes a position for a name.
struct ChildKey {
  ChildKey(int position) : name(std::to_string(position)), isPosition(true) {}
  ChildKey(std::string name) : name(std::move(name)) {}
  ChildKey(const char* name) : name(name) {}

  std::string name;
  bool isPosition = false;
};

class Element {
public:
  Element() = default;
  virtual ~Element() = default;
  Element& operator=(const Element&) = delete;

  virtual Element& getChildRaw(const ChildKey& key) const = 0;
  virtual std::unique_ptr<ElementIterator> iterator() const = 0;
  /// Inserts into a list; a map gives back the child that had the name. Refuses an element with a parent.
  virtual std::unique_ptr<Element> addChild(const ChildKey& key, std::unique_ptr<Element> child) = 0;
  /// Puts the child in the place of an existing one, which it gives back.
  virtual std::unique_ptr<Element> setChild(const ChildKey& key, std::unique_ptr<Element> child) = 0;
  virtual std::unique_ptr<Element> removeChild(const ChildKey& key) = 0;
  virtual void removeChildren() = 0;
  virtual int getNumChildren() const = 0;

  virtual std::string stringValue() const = 0;
  virtual int intValue() const = 0;
  virtual bool booleanValue() const = 0;
  /// The bytes stay the element's.
  virtual const BYTE* binaryValue() const { refuse("Element::binaryValue"); }
  virtual size_t binaryLength() const { refuse("Element::binaryLength"); }
  /// For people.
  virtual std::string toString() const { return ""; }

  const std::string& getName() const { return name_; }
  const Element* getParent() const { return parent_; }
  /// The names from the root on, each behind a dot.
  std::string getPath() const;

  /// Makes the target an element without name and parent; a container then adds copies of its children to one
  /// of its kind.
  virtual Element& copyInto(Element& target) const;
  virtual std::unique_ptr<Element> copy() const = 0;
  /// A copy without the children that are kept private by a name beginning with "_".
  virtual std::unique_ptr<Element> clone() const = 0;
  virtual void accept(ElementVisitor& visitor) const = 0;
  /// Whether it is of that class, or of one derived from it.
  virtual bool isA(std::string_view type) const { return type == "Element"; }

protected:
  /// A copy stands alone.
  Element(const Element&) {}

  [[noreturn]] static void refuse(const std::string& operation);

  // For the containers, which alone give names and parents.
  static void attach(Element& child, const std::string& name, const Element& parent);
  static void detach(Element& child, const Element& parent);
  static void rename(Element& child, const std::string& name) { child.name_ = name; }

private:
  std::string name_;
  const Element* parent_ = nullptr;
};

/// Passes over the children of a container, which must not change meanwhile. Every operation but hasNext
/// raises at the end.
class ElementIterator {
public:
  virtual ~ElementIterator() = default;
  virtual bool hasNext() const = 0;
  /// Moves on.
  virtual Element& next() = 0;
  virtual std::string nextName() const = 0;
  virtual int nextIndex() const = 0;
};

/// Gives a class its name and its operation of the visitor.
template <class Derived, class Base>
class ElementOf : public Base {
public:
  void accept(ElementVisitor& visitor) const override { visitor.visit(static_cast<const Derived&>(*this)); }
  bool isA(std::string_view type) const override { return type == Derived::kName || Base::isA(type); }
};

}  // namespace kiv
