#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/reflect/Enum.h"
#include "engine/services/Service.h"

namespace engine {

NAMED_ENUM(AdvertState, Ready = 0, NotAvailable = 1, Disabled = 2, Waiting = 3, NoFill = 4)
enum class AdvertResult { Failed = 0, Skipped = 1, Finished = 2 };

// Plays adverts that reward who watches them, each at a named placement.
class Adverts : public Service<Adverts> {
 public:
  virtual ~Adverts() = default;
  virtual void Initialise(const std::string& gameId, bool testMode, bool loadEachPlacement) = 0;
  virtual bool IsInitialised() const = 0;
  virtual void Load(const std::string& placement) = 0;
  virtual AdvertState State(const std::string& placement) const = 0;
  bool IsReady(const std::string& placement) const { return State(placement) == AdvertState::Ready; }
  // Ends with OnFinished, also when it can't be played. OnError may speak of any advert.
  virtual void Show(const std::string& placement) = 0;

  Event<std::string> OnReady;
  Event<std::string> OnError;
  Event<std::string> OnStarted;
  Event<std::string, AdvertResult> OnFinished;

  static std::shared_ptr<Adverts> StandIn();
};

// Has no adverts to play: each is over as soon as it begins, with the result that is set here.
class DesktopAdverts : public Adverts {
 public:
  void Initialise(const std::string& gameId, bool testMode, bool loadEachPlacement) override;
  bool IsInitialised() const override { return _initialised; }
  void Load(const std::string& placement) override;
  AdvertState State(const std::string& placement) const override;
  void Show(const std::string& placement) override;

  AdvertState Now = AdvertState::Ready;
  AdvertResult Result = AdvertResult::Finished;
  // Why none can be played.
  std::string Failure;

 private:
  bool _initialised = false;
};

}  // namespace engine
