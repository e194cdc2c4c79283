#pragma once

#include <memory>

#include "network/realtime/battle/BattleTeam.h"
#include "network/realtime/battle/StateRecords.h"

class RoomSettingsResponse;

namespace Tutorial {

// What a battle server would say about the training battle, and the measures of its steps.
struct TutorialConfiguration {
  // The daily quest whose reward marks the tutorial as done.
  static constexpr int TUTOR_QUEST_ID = 250;
  static constexpr int MAX_ITEMS_COUNT_TO_SHOW_IN_CHEST_OPENING_WINDOW = 3;

  static constexpr float OVERLOOK_STEP_MIN_ANGLE = 20;  // degrees
  static constexpr float PLAYER_MOVE_STEP_MIN_SQR_DISTANCE_TO_TARGET = 1;
  // Seconds.
  static constexpr float TUTORIAL_STEP_DONE_MESSAGE_DURATION = 2;
  static constexpr float TUTORIAL_END_MESSAGE_DURATION = 2;

  static constexpr int LOCAL_PLAYER_TUTOR_ACTOR_ID = 1;
  static constexpr int LOCAL_PLAYER_TUTOR_USER_ID = 1;
  static constexpr BattleTeam LOCAL_PLAYER_TUTOR_TEAM = BattleTeam::Terror;
  static constexpr float LOCAL_PLAYER_WALK_SPEED = 4.1f;
  static constexpr float LOCAL_PLAYER_CROUCH_SPEED = 3;
  static constexpr float LOCAL_PLAYER_RUN_SPEED = 5.2f;
  static constexpr engine::Vec3 LOCAL_PLAYER_SPAWN_POS{0, 0.2275f, 0};
  static constexpr engine::Vec3 LOCAL_PLAYER_SPAWN_ROT{0, 0, 0};

  static constexpr int FIRST_TUTOR_ENEMY_ACTOR_ID = 2;
  static constexpr int FIRST_TUTOR_ENEMY_USER_ID = 2;
  static constexpr int FIRST_TUTOR_ENEMY_HEALTH = 100;
  static constexpr int FIRST_TUTOR_ENEMY_ARMOR = 100;
  static constexpr engine::Vec3 FIRST_ENEMY_SPAWN_POS{-2.077942f, -0.007270813f, 20.54426f};
  static constexpr engine::Vec3 FIRST_ENEMY_SPAWN_ROT{270, 0, 0};

  static constexpr int SECOND_TUTOR_ENEMY_ACTOR_ID = 3;
  static constexpr int SECOND_TUTOR_ENEMY_USER_ID = 3;
  static constexpr int SECOND_TUTOR_ENEMY_HEALTH = 100;
  static constexpr int SECOND_TUTOR_ENEMY_ARMOR = 100;
  static constexpr engine::Vec3 SECOND_ENEMY_SPAWN_POS{0.3040009f, -0.01087856f, 30.525f};
  static constexpr engine::Vec3 SECOND_ENEMY_SPAWN_ROT{270, 0, 0};

  // The child of an enemy that the pointers aim at.
  static constexpr const char* ENEMY_WORLD_TARGET_CENTER_CHILD_NAME = "Center";
  static constexpr int TARGET_LIFES = 5;

  static constexpr int FIRST_WEAPON_HEALTH_DAMAGE = 10;
  static constexpr int FIRST_WEAPON_ARMOR_DAMAGE = 10;
  static constexpr int SECOND_WEAPON_HEALTH_DAMAGE = 10;
  static constexpr int SECOND_WEAPON_ARMOR_DAMAGE = 10;
  static constexpr int EXPLOSIVE_GRENADE_HEALTH_DAMAGE = 300;
  static constexpr int EXPLOSIVE_GRENADE_ARMOR_DAMAGE = 300;

  static Vexil::Network::Nexar::Battle::DataContract::Config::ShotAssistConfigDataContract ShotAssistData();
  static Vexil::Network::Nexar::Battle::DataContract::Config::MotorSettingDataContract MotorSettings();
  // Each call also applies the room's rules of movement, which hold until another room brings its own.
  static std::shared_ptr<RoomSettingsResponse> TutorialRoomSettings();
};

}  // namespace Tutorial
