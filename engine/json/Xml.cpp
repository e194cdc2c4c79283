/*
 * Turns XML text into a tree of XmlElement values that own their strings, so nothing points into
 * the pugixml document once Parse returns. Parse checks the size, lets pugixml read the text, and
 * Convert then copies the nodes recursively. The lookups search that copy from front to back.
 */
#include "engine/json/Xml.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/core/Error.h"

namespace engine {

namespace {

constexpr std::size_t MAX_BYTES = 32 << 20;
constexpr int MAX_DEPTH = 100;

XmlElement Convert(const pugi::xml_node& node, int depth) {
  // The root has depth 1, so 100 levels pass and the 101st throws; this bounds the recursion.
  if (depth > MAX_DEPTH) {
    throw ParseError("Bad XML: nested too deeply");
  }
  XmlElement element;
  element.Name = node.name();
  for (const pugi::xml_attribute& attribute : node.attributes()) {
    element.Attributes.emplace_back(attribute.name(), attribute.value());
  }
  for (const pugi::xml_node& child : node.children()) {
    if (child.type() == pugi::node_element) {
      element.Children.push_back(Convert(child, depth + 1));
    } else {
      // Text around child elements is joined: a<b/>c gives "ac".
      element.Text += child.value();
    }
  }
  return element;
}

}  // namespace

XmlElement XmlElement::Parse(std::string_view text) {
  if (text.size() > MAX_BYTES) {
    throw ParseError("Bad XML: the text is too long");
  }
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
  if (!result) {
    const std::string_view before = text.substr(0, static_cast<std::size_t>(result.offset));
    throw ParseError("Bad XML at line " + std::to_string(std::count(before.begin(), before.end(), '\n') + 1) + ": " +
                     result.description());
  }
  return Convert(document.document_element(), 1);
}

std::string XmlElement::Attribute(std::string_view name) const {
  const auto found = std::find_if(Attributes.begin(), Attributes.end(), [&](const auto& a) { return a.first == name; });
  return found == Attributes.end() ? std::string() : found->second;
}

const XmlElement* XmlElement::Child(std::string_view name) const {
  const auto found = std::find_if(Children.begin(), Children.end(), [&](const auto& c) { return c.Name == name; });
  // Points into Children, so it holds only until that vector changes.
  return found == Children.end() ? nullptr : &*found;
}

}  // namespace engine
