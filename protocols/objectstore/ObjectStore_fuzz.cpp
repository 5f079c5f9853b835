// Reads a block in every way that a scanner's data is read. A bad number may raise its Win32Exception, no
// more.

#include "framework/base/Exception.h"
#include "protocols/esc/ScanParameters.h"
#include "protocols/objectstore/ObjectStoreCommand.h"
#include "protocols/objectstore/ObjectStoreReplies.h"
#include "protocols/xml/XMLVisitor.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  std::string block(reinterpret_cast<const char*>(bytes), size);
  parseScanEvent(block);
  XMLVisitor settings(XMLVisitor::kSetAttribute, 1);
  makeScanParameters(block)->accept(settings);
  settings.finish();
  try {
    ObjectStoreCommand(getMessageType(block).id).matches(block);
    parseEventMessage(block);
    parseResponse(block);
  } catch (const Win32Exception&) {
  }
  return 0;
}
