#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "data/catalogue/Assemblage.h"
#include "engine/core/Event.h"
#include "foundation/Singleton.h"

// The sets on offer. They find their items whenever the shop has loaded.
class AssemblageManager : public Singleton<AssemblageManager>, public engine::EventTarget {
 public:
  AssemblageManager();

  using Singleton::Init;
  // With the items of the week. Throws InvalidOperation when the server refused it.
  void Init(std::string_view jsonData);
  const std::vector<std::shared_ptr<Assemblage>>& Assemblages() const { return _assemblages; }
  // The first that contains it, or none.
  std::shared_ptr<Assemblage> GetAssemblage(const std::shared_ptr<Wear>& wear) const;
  std::shared_ptr<Assemblage> GetAssemblage(const std::shared_ptr<Weapon>& weapon) const;

 private:
  void ShopManager_OnLoad();

  std::vector<std::shared_ptr<Assemblage>> _assemblages;
};
