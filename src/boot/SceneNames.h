#pragma once

// The scenes around the battles. All others are battle maps.
struct SceneNames {
  static constexpr const char* FirstLoadingPerfomance = "FirstLoadingPerfomance";
  static constexpr const char* FirstLoadingAuth = "FirstLoadingAuth";
  static constexpr const char* FirstLoadingMain = "FirstLoadingMain";
  static constexpr const char* Menu = "Menu";
  static constexpr const char* LoadingBattle = "LoadingBattle";
  static constexpr const char* Training = "Training_camp";
  static constexpr const char* UnloadBattle = "UnloadBattleScene";
};
