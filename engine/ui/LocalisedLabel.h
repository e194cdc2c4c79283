#pragma once

#include "engine/ui/Label.h"

namespace engine {

// Shows the text of a term on the label of its object, and follows the language. A term that no table knows shows
// itself. Disabled or removed, it leaves the label's text as it is.
class LocalisedLabel : public Component {
 public:
  const std::string& Term() const { return _term; }
  void SetTerm(std::string term);
  // The path or the term of a font; "" = the label's own.
  const std::string& SecondaryTerm() const { return _secondaryTerm; }
  void SetSecondaryTerm(std::string term);
  void Refresh();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::string _term;
  std::string _secondaryTerm;

  COMPONENT(LocalisedLabel, Component)
  FIELDS(FIELD_AS(_term, "Term"), FIELD_AS(_secondaryTerm, "SecondaryTerm"))
};

// Fills the marks {[NAME]} of the localised label on its object. Marks without a value stay.
class LocalisedParams : public Component {
 public:
  // A value that is itself a term is translated when isLocalised is set.
  void Set(const std::string& name, std::string value, bool isLocalised = false);
  std::string Fill(std::string text) const;

 private:
  struct Param {
    std::string Value;
    bool IsLocalised = false;
  };
  OrderedMap<std::string, Param> _params;

  COMPONENT(LocalisedParams, Component)
  FIELDS()
};

}  // namespace engine
