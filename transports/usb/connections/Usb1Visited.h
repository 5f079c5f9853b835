#pragma once
#include <algorithm>

#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

template <size_t size>
struct TraceText {
  constexpr TraceText(const char (&literal)[size]) { std::copy_n(literal, size, text); }
  char text[size];
};

/// A component that has an operation of its own in the visitors of this transport.
template <class Component, Usb1Visitor::AtComponent at, TraceText trace>
class Usb1Visited : public Component {
public:
  using Component::Component;
  using Component::doAccept;
  void doAccept(Visitor& visitor) override {
    TraceScope scope(category::kUsb1Transport, trace.text);
    Usb1Visitor::visit(at, *this, visitor);
  }
};

}  // namespace kiv
