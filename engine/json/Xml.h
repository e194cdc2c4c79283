#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One element of an XML file, with its attributes and children in their order.
struct XmlElement {
  std::string Name;
  std::string Text;  // the element's own text, without that of its children
  std::vector<std::pair<std::string, std::string>> Attributes;
  std::vector<XmlElement> Children;

  // The root element. Throws ParseError with the place. Nesting and size are limited.
  static XmlElement Parse(std::string_view text);

  // "" when absent.
  std::string Attribute(std::string_view name) const;
  // The first child of that name; none when absent.
  const XmlElement* Child(std::string_view name) const;
};

}  // namespace engine
