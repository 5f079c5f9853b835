#pragma once
#include <string>

#include "protocols/xml/Element.h"

namespace kiv {

struct MessageForm;

/// Writes one object-store message, exactly as scanners expect it, blanks and CR LF line ends included:
///
///   <?xml version="1.0"?>
///   <method name="callMethod" requestID="37000">
///     <arg name="objName">system</arg>
///     <arg name="method">exitHostUSBSendMode</arg>
///     <arg name="params">
///     <ListElem>
///     </ListElem>
///   </arg>
///   </method>
///
/// The constructor writes the head, with its texts as the first arguments. Where an argument stays open, the
/// element that belongs there then accepts the visitor. Nothing is escaped.
class XMLVisitor : public ElementVisitor {
public:
  enum Kind {
    kResponse = 1,
    kException,
    kGetAttribute,
    kSetAttribute,
    kCallMethod,
    kCallRule,
    kAddObserver,
    kRemoveObserver,
    kInstantiate,
    kEvent,
    kCallVoidMethod,
  };

  XMLVisitor(Kind kind, int requestId, const std::string& first = "", const std::string& second = "",
             const std::string& third = "");

  /// Closes the message and hands it over; the visitor has done its work.
  std::string finish();

  void visit(const MapElem& map) override;
  void visit(const ListElem& list) override;
  void visit(const IntegerElem& element) override;
  void visit(const BooleanElem& element) override;
  void visit(const DoubleElem& element) override;
  void visit(const StringElem& element) override;
  void visit(const BinaryElem& element) override;
  void visit(const NullElem& element) override;
  void visit(const Exception& failure) override;

private:
  void writeLine(const std::string& text);
  void writeValue(const std::string& tag, const std::string& value, const std::string& attributes = "");

  const MessageForm& form_;
  std::string text_;
  int depth_ = 0;
};

}  // namespace kiv
