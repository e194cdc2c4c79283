#pragma once

#include <map>
#include <memory>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"
#include "foundation/Singleton.h"

class Weapon;
namespace engine {
class JsonNode;
}

// An item that is recommended this week.
class WeekItem {
 public:
  explicit WeekItem(const engine::JsonNode& json);

  int ID() const { return _id; }
  JexItemType Type() const { return _type; }
  int ItemID() const { return _itemID; }
  const std::string& Description() const { return _description; }
  std::string ToText() const;

 private:
  int _id;
  JexItemType _type;
  int _itemID;
  std::string _description;
};

// One for each type of items; a newer one replaces the older.
class WeekItemsManager : public Singleton<WeekItemsManager> {
 public:
  inline static engine::Event<WeekItemsManager&> OnLoad;

  using Singleton::Init;
  void Init(const engine::JsonNode& json);
  // None when it isn't the weapon of the week.
  std::shared_ptr<WeekItem> GetWeekItem(const Weapon& weapon) const;

 private:
  std::map<JexItemType, std::shared_ptr<WeekItem>> _weekItems;
};
