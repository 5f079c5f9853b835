/*
 * Pins down how trees of elements behave: the names, parents and order that lists and maps give
 * their children, the conversions of the leaves, and the numbers that StringToi reads. The
 * container tests change one container step by step, so a line depends on those before it. Two
 * helpers turn results into text: childrenOf spells out a container through its iterator, and
 * failureOf catches a refusal. The expected messages are compared letter by letter, so a change of
 * wording in the element classes shows here.
 */
#include "protocols/xml/Element.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "framework/base/Exception.h"
#include "protocols/bytes/StringToi.h"
#include "protocols/xml/DataElem.h"
#include "protocols/xml/ListElem.h"
#include "protocols/xml/MapElem.h"

namespace kiv {
namespace {

std::unique_ptr<Element> number(int value) {
  return std::make_unique<IntegerElem>(value);
}

// The message, and the code in front of it when there is one.
std::string failureOf(const std::function<void()>& work) {
  // Another type of exception passes through and fails the test. An empty result means that
  // nothing was raised.
  try {
    work();
  } catch (const Win32Exception& failure) {
    return (failure.getCode() ? std::to_string(failure.getCode()) + " " : "") + failure.getMessage();
  }
  return "";
}

// "name=value" of every child, in order.
std::string childrenOf(const Element& container) {
  std::string text;
  for (auto i = container.iterator(); i->hasNext();) {
    // Read before next(), which moves on; within one expression the order of the two calls would
    // be open. A list gives the position here, not the child's own name.
    std::string name = i->nextName();
    text += name + "=" + i->next().stringValue() + " ";
  }
  return text;
}

TEST(ListElem, KeepsPositionsAndNamesInStep) {
  ListElem list;
  for (int i = 0; i < 3; ++i) list.addChild(i, number(i));
  // Inserting at 0 pushes the values 0, 1, 2 to the positions 1, 2, 3, and their names follow.
  list.addChild(0, number(9));
  EXPECT_EQ(childrenOf(list), "0=9 1=0 2=1 3=2 ");
  EXPECT_EQ(list.getChildRaw(3).getName(), "3");

  // Takes out the value 0 and leaves 9, 1, 2, so the value 1 moves down to the name "1".
  auto removed = list.removeChild(1);
  EXPECT_EQ(removed->getName(), "");
  EXPECT_EQ(removed->getParent(), nullptr);
  EXPECT_EQ(list.getChildRaw(1).getName(), "1");
  // Without a parent the removed element can go in again. It takes the place of the value 2, which
  // comes back.
  EXPECT_EQ(list.setChild("2", std::move(removed))->intValue(), 2);
  EXPECT_EQ(childrenOf(list), "0=9 1=1 2=0 ");
  EXPECT_EQ(list.getChildRaw("abc").intValue(), 9) << "no number is position 0";

  // With three children, position 3 would still append; 4 is the first one refused.
  EXPECT_EQ(failureOf([&] { list.addChild(4, number(1)); }), "ListElem::addChild: Index 4 out of bound");
  EXPECT_EQ(failureOf([&] { list.addChild(-1, number(1)); }), "ListElem::addChild: Index -1 out of bound");
  EXPECT_EQ(failureOf([&] { list.getChildRaw(5); }), "ListElem::getChildRaw:5not found");
  // setChild looks up its place under the name getChildRaw, which the message shows.
  EXPECT_EQ(failureOf([&] { list.setChild(3, number(1)); }), "ListElem::getChildRaw:3not found");
  EXPECT_EQ(failureOf([&] { list.removeChild(-1); }), "ListElem::removeChild:-1not found");
  EXPECT_EQ(childrenOf(list), "0=9 1=1 2=0 ");
  // The new child stands at position 3 but is given no name.
  list.appendString("end");
  EXPECT_EQ(list.getChildRaw(3).getName(), "");
}

TEST(MapElem, SortsItsChildrenAndGivesBackTheReplaced) {
  MapElem map;
  for (const char* name : {"b", "a", "_x"}) map.addChild(name, number(1));
  // In byte order "_" comes before the small letters.
  EXPECT_EQ(childrenOf(map), "_x=1 a=1 b=1 ");
  EXPECT_EQ(childrenOf(*map.copy()), "_x=1 a=1 b=1 ");
  EXPECT_EQ(childrenOf(*map.clone()), "a=1 b=1 ");

  // addChild leaves the parent set in the element it replaced, so attach refuses that element for
  // "c" before the map gains an entry.
  auto replaced = map.addChild("a", number(2));
  EXPECT_EQ(replaced->getParent(), &map);
  EXPECT_EQ(failureOf([&] { map.addChild("c", std::move(replaced)); }),
            "Element::added: Element already added: c");
  // setChild detaches what it replaces, unlike addChild.
  EXPECT_EQ(map.setChild("a", number(3))->getParent(), nullptr);
  EXPECT_EQ(map.removeChild("b")->getName(), "");
  EXPECT_EQ(childrenOf(map), "_x=1 a=3 ");
  EXPECT_FALSE(map.hasChild("b"));

  EXPECT_EQ(failureOf([&] { map.getChildRaw("zz"); }), "MapElem::getChildRaw:zznot found");
  EXPECT_EQ(failureOf([&] { map.setChild("zz", number(1)); }), "MapElem::getChildRaw:zznot found");
  // The position 7 is looked up as the name "7".
  EXPECT_EQ(failureOf([&] { map.removeChild(7); }), "MapElem::removeChild:7not found");
  auto end = MapElem().iterator();
  EXPECT_EQ(failureOf([&] { end->next(); }), "MapElem::ElementIteratorImpl.next: end reached");
  map.removeChildren();
  EXPECT_EQ(map.getNumChildren(), 0);
}

TEST(TerminalElem, NamesThePathOfALeafThatIsAskedForChildren) {
  MapElem root;
  root.addChild("topLeft", std::make_unique<MapElem>());
  root.getChildRaw("topLeft").addChild("x", number(1));
  Element& leaf = root.getChildRaw("topLeft").getChildRaw("x");
  EXPECT_EQ(failureOf([&] { leaf.iterator(); }), "87 TerminalElem::iterator() not supported on .topLeft.x");
  // A leaf passes setChild on to addChild, which the message names with the key.
  EXPECT_EQ(failureOf([&] { leaf.setChild("y", number(1)); }),
            "87 TerminalElem::addChild(y) not supported on .topLeft.x");
  // For a position the message takes the child's own name, which is empty here.
  EXPECT_EQ(failureOf([&] { leaf.addChild(3, number(1)); }),
            "87 TerminalElem::addChild() not supported on .topLeft.x");
  // No number stands in front, because refuse raises with code 0.
  EXPECT_EQ(failureOf([&] { root.stringValue(); }), "NonterminalElem::stringValue: not supported");
  EXPECT_TRUE(leaf.isA("IntegerElem") && leaf.isA("DataElem") && leaf.isA("TerminalElem") &&
              leaf.isA("Element"));
  EXPECT_FALSE(leaf.isA("MapElem"));
}

TEST(DataElem, ConvertsItsValue) {
  const std::string refused = "refused";
  const BYTE bytes[] = {1, 2};
  struct Case {
    std::unique_ptr<Element> element;
    std::string asString, asInt, asBoolean, forPeople;
  };
  // The cases hold copies, so this also checks that copy() keeps the value and the class.
  auto make = []<class Elem>(Elem element) { return element.copy(); };
  constexpr double kInfinite = std::numeric_limits<double>::infinity();
  // A double other than 0 is true, so 0.1 gives the int 0 and yet true, and NaN is true as well.
  // The text "12" is the int 12 but not true, since a text is true by its word alone.
  const Case kCases[] = {
      {make(IntegerElem(-5)), "-5", "-5", "1", ": -5"},
      {make(DoubleElem(2.5)), "2.500000", "2", "1", ": 2.500000"},
      {make(DoubleElem(-2.5)), "-2.500000", "-2", "1", ": -2.500000"},
      {make(DoubleElem(0.1)), "0.100000", "0", "1", ": 0.100000"},
      {make(DoubleElem(-kInfinite)), "-inf", "-2147483648", "1", ": -inf"},
      {make(DoubleElem(std::numeric_limits<double>::quiet_NaN())), "nan", "0", "1", ": nan"},
      {make(StringElem("12")), "12", "12", "0", ": 12"},
      {make(StringElem("Yes")), "Yes", "1", "1", ": Yes"},
      {make(StringElem("No")), "No", "0", "0", ": No"},
      {make(StringElem("abc")), "abc", refused, "0", ": abc"},
      {make(BooleanElem(true)), "true", "1", "1", ": true"},
      {make(BooleanElem(std::string("nope"))), "false", "0", "0", ": false"},
      {make(BinaryElem(bytes, 2)), refused, refused, refused, "BinaryElem"},
      {make(NullElem()), "", refused, "0", ":NULL"},
  };
  for (const Case& c : kCases) {
    SCOPED_TRACE(c.forPeople);
    // The conversions passed in return strings, so that one comparison serves for values and
    // refusals alike.
    auto ask = [&](auto conversion) {
      try {
        return conversion();
      } catch (const Win32Exception&) {
        return refused;
      }
    };
    EXPECT_EQ(ask([&] { return c.element->stringValue(); }), c.asString);
    EXPECT_EQ(ask([&] { return std::to_string(c.element->intValue()); }), c.asInt);
    EXPECT_EQ(ask([&] { return std::to_string(c.element->booleanValue()); }), c.asBoolean);
    // Outside of ask, since even a BinaryElem, which refuses the three conversions, answers
    // toString.
    EXPECT_EQ(c.element->toString(), c.forPeople);
  }
  EXPECT_EQ(failureOf([] { StringElem("abc").intValue(); }), "StringElem::intValue: convert to integerabc");
}

TEST(StringToi, ReadsTheNumbersOfTheObjectStore) {
  struct Case {
    const char* text;
    int value;
  };
  // Behind "#" the digits are hexadecimal, so 1F is 31. One leading zero leaves a number decimal,
  // two make it octal: 0012 is 10. What overflows stops at the limits of an int; the lowest is
  // written as a difference because 2147483648 does not fit an int.
  for (const Case& c : std::initializer_list<Case>{{"#1F", 31},
                                                   {"0", 0},
                                                   {"", 0},
                                                   {"012", 12},
                                                   {"0012", 10},
                                                   {" -7", -7},
                                                   {"99999999999", 2147483647},
                                                   {"-99999999999999999999", -2147483647 - 1}}) {
    EXPECT_EQ(StringToi(c.text), c.value) << c.text;
  }
  // A space may stand in front, as in " -7" above, but not behind.
  for (std::string text : {"0x10", "12 ", "abc", "1.5"}) {
    EXPECT_EQ(failureOf([&] { StringToi(text); }), "StringToi: illegal format: " + text);
  }
}

}  // namespace
}  // namespace kiv
