/*
 * Checks that XML is read into a tree of elements in the order of the text, and that bad or too
 * deep texts throw ParseError.
 */
#include "engine/json/Xml.h"

#include <gtest/gtest.h>

#include "engine/core/Error.h"

namespace engine {
namespace {

TEST(Xml, KeepsElementsAndAttributesInOrder) {
  const XmlElement map = XmlElement::Parse(
      "<?xml version=\"1.0\"?><map z=\"1\" a=\"&lt;2\"><!-- walls --><wall id=\"1\">stone</wall><floor/><wall "
      "id=\"2\"/></map>");
  EXPECT_EQ(map.Name, "map");
  EXPECT_EQ(map.Attributes[0].first, "z");
  EXPECT_EQ(map.Attribute("a"), "<2");
  // A missing attribute reads as an empty text, a missing child as a null pointer.
  EXPECT_EQ(map.Attribute("b"), "");
  ASSERT_EQ(map.Children.size(), 3u);
  EXPECT_EQ(map.Child("wall")->Text, "stone");
  EXPECT_EQ(map.Children[2].Attribute("id"), "2");
  EXPECT_EQ(map.Child("door"), nullptr);
}

TEST(Xml, BadTextsThrow) {
  std::string deep;
  for (int i = 0; i < 100'000; ++i) {
    deep += "<a>";
  }
  // With its end tags this text is well formed, so only its depth can be refused.
  std::string closed = deep;
  for (int i = 0; i < 100'000; ++i) {
    closed += "</a>";
  }
  for (const std::string& text : {std::string(), std::string("<a>\n<b></a>"), deep, closed}) {
    EXPECT_THROW(XmlElement::Parse(text), ParseError);
  }
  try {
    XmlElement::Parse("<a>\n<b></a>");
  } catch (const ParseError& error) {
    EXPECT_NE(error.Message().find("line 2"), std::string::npos) << error.Message();
  }
}

}  // namespace
}  // namespace engine
