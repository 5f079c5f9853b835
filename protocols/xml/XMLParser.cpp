/*
 * Runs expat over a text and passes its C callbacks on to the virtual methods of the derived
 * class. `parse` creates an expat parser for each call and hands itself over as user data, through
 * which the callbacks find the object again. Whatever a handler throws is kept in `failure_`,
 * stops expat and is thrown again by `parse` once expat has returned.
 */
#include "protocols/xml/XMLParser.h"

#include <expat.h>

#include <climits>
#include <memory>

namespace kiv {

struct XMLParser::Callbacks {
  static void onStart(void* user, const char* tag, const char** attributes) {
    run(user, [&](XMLParser& parser) {
      Attributes map;
      // Expat passes names and values in turn, with a null behind the last pair.
      for (; attributes[0]; attributes += 2) map[attributes[0]] = attributes[1];
      parser.onStartElement(tag, map);
    });
  }
  static void onEnd(void* user, const char*) {
    run(user, [](XMLParser& parser) { parser.onEndElement(); });
  }
  static void onText(void* user, const char* text, int length) {
    run(user, [&](XMLParser& parser) { parser.onCharacterData({text, static_cast<size_t>(length)}); });
  }

  // Expat may deliver another event after it was stopped.
  template <class Work>
  static void run(void* user, Work work) {
    auto& parser = *static_cast<XMLParser*>(user);
    if (parser.isStopped_) return;
    try {
      work(parser);
    } catch (...) {
      parser.failure_ = std::current_exception();
      parser.stop();
    }
  }
};

void XMLParser::stop() {
  isStopped_ = true;
  // XML_FALSE makes the stop final: XML_Parse then reports an error, and `parse` returns false.
  XML_StopParser(expat_, XML_FALSE);
}

bool XMLParser::parse(std::string_view text) {
  std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> expat(XML_ParserCreate(nullptr),
                                                                     XML_ParserFree);
  // XML_Parse takes the length as an int, so a longer text is refused rather than cut.
  if (!expat || text.size() > INT_MAX) return false;
  expat_ = expat.get();
  isStopped_ = false;
  failure_ = nullptr;
  XML_SetUserData(expat_, this);
  XML_SetElementHandler(expat_, Callbacks::onStart, Callbacks::onEnd);
  XML_SetCharacterDataHandler(expat_, Callbacks::onText);
  // XML_FALSE tells expat that more text could follow, so one that breaks off after `<response>`
  // is no error.
  bool isGood = XML_Parse(expat_, text.data(), static_cast<int>(text.size()), XML_FALSE) != XML_STATUS_ERROR;
  // From here on `expat_` points to nothing valid; `stop` may only be called from within the
  // handlers.
  expat.reset();
  if (failure_) std::rethrow_exception(failure_);
  return isGood;
}

}  // namespace kiv
