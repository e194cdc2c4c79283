#pragma once

#include <string>

#include "profile/ChangeSender.h"

// Something that the player chose for the profile, by id. It shows at once, and changes back when the server doesn't
// take it.
class ProfileChoice : public engine::EventTarget {
 public:
  // The address, and the name of the id in it.
  ProfileChoice(std::string (*address)(), const char* key, ChangeSender::TellGM tellGM);

  int ID() const { return _id; }
  void Set(int id);
  // As the server knows it.
  void Load(int id) { _id = _confirmed = id; }

 private:
  void OnAnswer(bool isAgreed);

  int _id = 0;
  int _sent = 0;
  int _confirmed = 0;
  ChangeSender _sender;
};
