#pragma once

#include "engine/core/Component.h"

// The very first scene: asks for the player's consents, once, and chooses the quality that the device can bear.
class FirstLoadingPerfomanceManager : public engine::Component {
 public:
  void OnClickAgree();
  void OnClickGDPR_Yes();
  void OnClickGDPR_No();

 protected:
  void OnEnabled() override;
  void OnCreated() override;
  void OnStarted() override;

 private:
  void CheckGDPR();
  void OnConsentsKnown(bool areAdsPersonal);
  static void ChooseQuality();
  engine::Routine LoadNextScene();

  engine::Ref<engine::Object> TermsPopup;
  engine::Ref<engine::Object> AdsGDPRPopup;

  COMPONENT(FirstLoadingPerfomanceManager, engine::Component)
  FIELDS(TermsPopup, AdsGDPRPopup)
  METHODS(OnClickAgree, OnClickGDPR_Yes, OnClickGDPR_No)
};
