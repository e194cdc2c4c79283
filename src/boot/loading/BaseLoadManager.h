#pragma once

#include <exception>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/reflect/Enum.h"

namespace Vexil::FirstLoading::LoadManager {

// Not in the order in which they run; the last two have no step.
NAMED_ENUM(LoadManagerType, None = 0, CheckInternet = 1, UserCheckRegion = 2, Auth = 3, BaseJson = 4, Assemblage = 5,
           LocalUser = 6, Shop = 7, BaseData = 8, Bank = 9, Inventory = 10, Achievement = 11, Ability = 12, Pool = 13,
           EndData = 14, NetworkTypeChecker = 15, Clan = 16, Firebase = 17, SubscriptionLoadManager = 18,
           IOSNativeLoadManager = 19)

// One step from the log-in to the menu. The queue holds it while it runs; whatever answers later than that finds it
// gone.
class BaseLoadManager : public engine::EventTarget, public std::enable_shared_from_this<BaseLoadManager> {
 public:
  static constexpr int MAX_ERRORS = 6;
  static constexpr float PAUSE_BETWEEN_LOADS = 2;  // seconds

  engine::Event<> OnComplete;
  // After too many errors.
  engine::Event<const std::string&, LoadManagerType> OnFail;

  explicit BaseLoadManager(LoadManagerType type) : _type(type) {}

  LoadManagerType Type() const { return _type; }
  // "ShopLoadManager"
  std::string ToText() const { return NameOf(_type) + "LoadManager"; }
  // How many errors it has had.
  int Attempt() const { return _attempt; }

  void Load();

 protected:
  // Begins the work. Ends in Complete, Finish or Error, at once or later.
  virtual void OnLoad() = 0;
  // The last thing that a step does.
  void Complete() { OnComplete(); }
  // Loads again, until there were too many errors.
  void Error(const std::string& what);
  // Loads again when the server couldn't be reached. That is no error: it lasts as long as it lasts.
  void AgainLoad() { Load(); }

  // What the work throws is an error of the step. Says whether all went well.
  template <class Work>
  bool Try(const Work& work) {
    try {
      work();
      return true;
    } catch (const std::exception& error) {
      CaughtError(error);
      return false;
    }
  }
  // The end of the work.
  template <class Work>
  bool Finish(const Work& work) {
    const bool isDone = Try(work);
    if (isDone) {
      Complete();
    }
    return isDone;
  }

 private:
  void CaughtError(const std::exception& error);
  void CountError();
  static engine::Routine LoadLater(std::weak_ptr<BaseLoadManager> step);

  const LoadManagerType _type;
  int _attempt = 0;
};

}  // namespace Vexil::FirstLoading::LoadManager
