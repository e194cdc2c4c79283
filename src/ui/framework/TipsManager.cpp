/*
 * Draws a random tip by counting the terms of each category and then choosing a number within that
 * count. The counting is done once, at the first call, and kept.
 */
#include "ui/framework/TipsManager.h"

#include <vector>

#include "engine/core/Random.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"

namespace {

constexpr int CATEGORIES = static_cast<int>(TipsManager::Category::end);

// How many tips each category has.
const std::vector<int>& Counts() {
  static const std::vector<int> counts = [] {
    std::vector<int> result(CATEGORIES, 0);
    for (const std::string& term : engine::Localisation::Terms()) {
      // Starts at 1, so Any keeps a count of 0. Names are matched as parts of the term, so none
      // may contain another.
      for (int i = 1; i < CATEGORIES; ++i) {
        result[static_cast<std::size_t>(i)] +=
            engine::Contains(term, "Tips/") && engine::Contains(term, NameOf(static_cast<TipsManager::Category>(i)));
      }
    }
    return result;
  }();
  return counts;
}

}  // namespace

std::string TipsManager::GetTip(Category category) {
  if (category == Category::Any) {
    category = static_cast<Category>(engine::Random::Range(1, CATEGORIES));
  }
  const int count = Counts().at(static_cast<std::size_t>(category));
  // With 3 tips, Range gives 0 to 2 and the key ends in 1 to 3.
  return TipByKey(Format("{0}_{1}", NameOf(category), engine::Random::Range(0, count) + 1));
}
