/*
 * Checks the exact text, the lengths and the ids of requests, and the parameter trees that scan
 * settings become. Since the first id depends on the clock, textOf puts a fixed one in its place
 * before texts or lengths are compared. IdsAreConsecutive uses the raw ids and needs that no other
 * thread takes one meanwhile.
 */
#include "protocols/objectstore/ObjectStoreRequests.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "protocols/esc/ScanParameters.h"
#include "protocols/xml/XMLVisitor.h"

namespace kiv {
namespace {

// The request as if its id were 37000.
std::string textOf(ObjectStoreRequest request) {
  // The quotes keep the search from hitting the same digits inside a longer number. First ids run
  // from 1000 to 499000, so without the replacement the lengths would vary.
  std::string id = "\"" + std::to_string(request.id) + "\"";
  size_t at = request.text.find(id);
  if (at == std::string::npos) return "the id is missing in " + request.text;
  return request.text.replace(at, id.size(), "\"37000\"");
}

TEST(ObjectStoreRequests, EnterHostModeIsExact) {
  std::string text = textOf(makeEnterHostModeMessage("<Scan.Param.Resolution>300</Scan.Param.Resolution>"));
  // Counted with the carriage returns, which the expected text below does not have.
  EXPECT_EQ(text.size(), 640u);
  // Erasing carriage returns leaves the count of line feeds alone, so it does not matter which
  // argument is evaluated first.
  EXPECT_EQ(std::erase(text, '\r'), std::count(text.begin(), text.end(), '\n'));
  EXPECT_EQ(text, R"(<?xml version="1.0"?>
<method name="callMethod" requestID="37000">
  <arg name="objName">system</arg>
  <arg name="method">enterHostUSBSendMode</arg>
  <arg name="params">
  <ListElem>
    <MapElem>
      <child name="scanParameters">
        <MapElem>
          <child name="orientation">
            <IntegerElem>0</IntegerElem>
          </child>
          <child name="resolution">
            <IntegerElem>300</IntegerElem>
          </child>
        </MapElem>
      </child>
      <child name="usbParameters">
        <MapElem>
        </MapElem>
      </child>
    </MapElem>
  </ListElem>
</arg>
</method>
)");
}

TEST(ObjectStoreRequests, HaveTheLengthsThatScannersGet) {
  const std::string settings = "<Scan.Param.Resolution>300</Scan.Param.Resolution>";
  EXPECT_EQ(makeObserverName(8593), "8593_Observer");
  EXPECT_EQ(textOf(makeAddObserverMessage("Observer_System", "system", "systemUpdate")).size(), 203u);
  EXPECT_EQ(textOf(makeHostSendJobMessage(settings)).size(), 672u);
  // This is 4 less than the 203 above, as the observer's name and the object's name are each 2
  // shorter.
  EXPECT_EQ(textOf(makeAddObserverMessage("8593_Observer", "job1", "stateChanged")).size(), 199u);
  EXPECT_EQ(textOf(makeExitHostModeMessage()).size(), 224u);
  EXPECT_EQ(textOf(makeRemoveObserverMessage("8593_Observer", "job1", "stateChanged")).size(), 202u);
}

TEST(ObjectStoreRequests, IdsAreConsecutive) {
  int first = nextRequestId();
  EXPECT_GT(first, 0);
  EXPECT_EQ(nextRequestId(), first + 1);
  // Building a request takes exactly one id.
  EXPECT_EQ(makeExitHostModeMessage().id, first + 2);
}

TEST(ScanParameters, HoldWhatTheSettingsName) {
  struct Case {
    const char* settings;
    const char* tree;
  };
  // Orientation is there with 0 even when not set, "12mm" becomes 12, a file format of x becomes
  // 0, the unknown setting is dropped, and the last one counts without its end tag.
  const Case kCases[] = {
      {"", "{scanParameters{orientation=0}usbParameters{}}"},
      {"<Scan.Param.Orientation>1</Scan.Param.Orientation><Scan.Doc.Window.TopLeft.X>12mm"
       "</Scan.Doc.Window.TopLeft.X>",
       "{scanParameters{orientation=1 scanWindow{topLeft{x=12}}}usbParameters{}}"},
      {"<Scan.Doc.FileFormat>x</Scan.Doc.FileFormat><Unknown>1</Unknown><Scan.Param.Source>2",
       "{documentParameters{fileFormat=0}scanParameters{orientation=0 source=2}usbParameters{}}"},
  };
  // A std::function, since the lambda calls itself through the captured name.
  std::function<std::string(const Element&)> show = [&](const Element& element) -> std::string {
    if (!element.isA("MapElem")) return "=" + element.stringValue();
    std::string text;
    for (auto i = element.iterator(); i->hasNext();) {
      // A closing brace already separates, so a space follows only a value.
      if (!text.empty() && text.back() != '}') text += " ";
      text += i->nextName();
      text += show(i->next());
    }
    return "{" + text + "}";
  };
  for (const Case& c : kCases) EXPECT_EQ(show(*makeScanParameters(c.settings)), c.tree) << c.settings;
}

}  // namespace
}  // namespace kiv
