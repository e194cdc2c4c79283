/*
 * Puts translated text, and on request a translated font, into the Label on the same object.
 * Changes of a term, a parameter or the language all end in LocalisedLabel::Refresh, which looks
 * the terms up anew; if the object also carries LocalisedParams, the translation passes through
 * Fill before the label gets it.
 */
#include "engine/ui/LocalisedLabel.h"

#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"

namespace engine {

REGISTER(LocalisedLabel)
REGISTER(LocalisedParams)

void LocalisedLabel::SetTerm(std::string term) {
  _term = std::move(term);
  Refresh();
}

void LocalisedLabel::SetSecondaryTerm(std::string term) {
  _secondaryTerm = std::move(term);
  Refresh();
}

void LocalisedLabel::Refresh() {
  const Ref<Label> label = Enabled() && HasOwner() ? Get<Label>() : nullptr;
  if (!label) {
    return;
  }
  if (!_secondaryTerm.empty()) {
    if (const Ref<Font> font = Assets::Load<Font>(Localisation::Translate(_secondaryTerm))) {
      label->SetFont(font);
    }
  }
  if (!_term.empty()) {
    const std::string text = Localisation::Translate(_term, true);
    const Ref<LocalisedParams> params = Get<LocalisedParams>();
    label->SetText(params ? params->Fill(text) : text);
  }
}

void LocalisedLabel::OnEnabled() {
  Component::OnEnabled();
  // Removed first, so that enabling twice without a disabling between does not subscribe twice.
  Localisation::OnLanguageChanged().Remove(this, &LocalisedLabel::Refresh);
  Localisation::OnLanguageChanged().Add(this, &LocalisedLabel::Refresh);
  Refresh();
}

void LocalisedLabel::OnDisabled() {
  Localisation::OnLanguageChanged().Remove(this, &LocalisedLabel::Refresh);
  Component::OnDisabled();
}

void LocalisedParams::Set(const std::string& name, std::string value, bool isLocalised) {
  _params[name] = {std::move(value), isLocalised};
  if (const Ref<LocalisedLabel> label = HasOwner() ? Get<LocalisedLabel>() : nullptr) {
    label->Refresh();
  }
}

std::string LocalisedParams::Fill(std::string text) const {
  for (const auto& [name, param] : _params) {
    // Each round scans the result of the rounds before, so a value that contains the mark of a
    // later parameter gets that mark filled too.
    text = ReplaceAll(text, "{[" + name + "]}",
                      param.IsLocalised ? Localisation::Translate(param.Value, true) : param.Value);
  }
  return text;
}

}  // namespace engine
