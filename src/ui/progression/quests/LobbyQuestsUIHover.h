#pragma once

#include "economy/ChestInfoParser.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/windows/UIHover.h"

namespace GameUI::QuestsUI {

// Something that the quest's chest may hold.
class LobbyQuestsUIHoverItem : public engine::Component {
 public:
  // How many is told only of a quest that is open.
  void Fill(const ChestInfoParser::ParsedItem& item, bool isActive);

 private:
  engine::Ref<engine::Object> _blueprintBg;
  engine::Ref<engine::TextureWidget> _itemTex;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<engine::Object> _background;

  COMPONENT(LobbyQuestsUIHoverItem, engine::Component)
  FIELDS(_blueprintBg, _itemTex, _nameLocLabel, _nameLabel, _countLabel, _background)
};

// Describes the current quest above the lobby's strip.
class LobbyQuestsUIHover : public UIHover {
 public:
  struct Reward {
    float PointerX;  // in the world
    std::string Name;
    engine::Colour Colour;
    std::vector<ChestInfoParser::ParsedItem> PossibleDropItems;
  };

  // A quest in progress, one that isn't open yet, and none at all.
  void Fill(const Reward& reward, const std::string& textDescription, bool haveAds);
  void Fill(const Reward& reward) { Show(&reward, false); }
  void Fill() { Show(nullptr, false); }
  void FillHoverTimer(const std::string& textTimer) { _textLabelTimeLeft->SetText(textTimer); }

 private:
  void Show(const Reward* reward, bool isActive);

  engine::Ref<engine::Object> _pointerTr;
  engine::Ref<engine::Label> _textLabelName;
  engine::Ref<engine::Label> _textLabelDescription;
  engine::Ref<engine::Label> _textLabelTimeLeft;
  engine::Ref<engine::Object> _grid;
  engine::Ref<engine::Object> _activeBg;
  engine::Ref<engine::Object> _inactiveBg;
  engine::Ref<engine::Object> _doneBg;
  engine::Ref<engine::Object> _changeQuestBtn;

  COMPONENT(LobbyQuestsUIHover, UIHover)
  FIELDS(_pointerTr, _textLabelName, _textLabelDescription, _textLabelTimeLeft, _grid, _activeBg, _inactiveBg, _doneBg,
         _changeQuestBtn)
};

}  // namespace GameUI::QuestsUI
