/*
 * Raises a leaf's refusal with its path, so that the message tells where in the tree it stands.
 */
#include "protocols/xml/TerminalElem.h"

#include "framework/base/Exception.h"

namespace kiv {

void TerminalElem::refuseChild(const std::string& operation, const std::string& name) const {
  throw Win32Exception("TerminalElem::" + operation + "(" + name + ") not supported on " + getPath(),
                       ERROR_INVALID_PARAMETER);
}

}  // namespace kiv
