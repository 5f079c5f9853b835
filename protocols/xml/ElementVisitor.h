/*
 * Lets code act on an element by its kind without a cast: accept in ElementOf calls the visit
 * overload for the element's own class.
 */
#pragma once

namespace kiv {

// Declared, not included: references need no more, and Element.h includes this header.
class Exception;
class MapElem;
class ListElem;
class IntegerElem;
class BooleanElem;
class DoubleElem;
class StringElem;
class BinaryElem;
class NullElem;

/// Each kind of element has an operation of its own.
class ElementVisitor {
public:
  virtual ~ElementVisitor() = default;
  virtual void visit(const MapElem& map) = 0;
  virtual void visit(const ListElem& list) = 0;
  virtual void visit(const IntegerElem& element) = 0;
  virtual void visit(const BooleanElem& element) = 0;
  virtual void visit(const DoubleElem& element) = 0;
  virtual void visit(const StringElem& element) = 0;
  virtual void visit(const BinaryElem& element) = 0;
  virtual void visit(const NullElem& element) = 0;
  virtual void visit(const Exception& failure) = 0;
};

}  // namespace kiv
