#pragma once

#include <vector>

#include "battle/avatar/appearance/SkinType.h"
#include "engine/core/Object.h"

// A part of a character whose look follows his side.
class ICharacterSkinner {
 public:
  virtual ~ICharacterSkinner() = default;

  virtual void SetSkin(SkinType skinType) = 0;
};

// Where a character holds his weapons.
class ICharacterContainer {
 public:
  virtual ~ICharacterContainer() = default;

  virtual engine::Ref<engine::Object> leftHand() const = 0;
  virtual engine::Ref<engine::Object> rightHand() const = 0;
};

// Skins all active parts of a character at once. The game itself doesn't use it: PlayerAppearance does the job.
class CharacterSkinManager : public ICharacterSkinner {
 public:
  explicit CharacterSkinManager(const engine::Object& character)
      : _skinners(character.GetAllInDescendants<ICharacterSkinner>()) {}

  void SetSkin(SkinType skinType) override {
    for (const engine::Ref<ICharacterSkinner>& skinner : _skinners) {
      skinner->SetSkin(skinType);
    }
  }

 private:
  std::vector<engine::Ref<ICharacterSkinner>> _skinners;
};
