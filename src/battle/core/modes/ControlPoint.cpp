/*
 * Takes zone markers from the pool and gives them their place, size, letter and team colour. Place
 * sets all of this before it activates the object; later calls recolour or resize the same trail.
 * The stored team is the owner, while the colour also depends on the local player's team.
 */
#include "battle/core/modes/ControlPoint.h"

#include "engine/core/Log.h"
#include "engine/render/Lines.h"
#include "foundation/PoolWrapper.h"

REGISTER(ControlPointPill)
REGISTER(ControlPoint)

std::string ControlPointPill::GetLetter(int index) {
  // For 2, 'A' + 2 - 1 gives "B".
  return index >= 1 && index <= 3 ? std::string(1, static_cast<char>('A' + index - 1)) : "UNKNOWN";
}

void ControlPointPill::SetLetter(int index) {
  _letter = GetLetter(index);
  // A number outside 1 to 3 yields no material, and the badge then keeps the one it has.
  const engine::Ref<engine::Material> material = index == 1   ? Aletter
                                                 : index == 2 ? Bletter
                                                 : index == 3 ? Cletter
                                                              : nullptr;
  if (const engine::Ref<engine::Renderer> renderer = Get<engine::Renderer>(); renderer && material) {
    renderer->SetSharedMaterial(material);
  }
}

engine::Ref<ControlPoint> ControlPoint::Place(const engine::Ref<engine::Object>& parent, const engine::Vec3& position,
                                              float radius, int number) {
  const engine::Ref<engine::Object> object =
      PoolWrapper::Instance().GetObjectInstance(GroupKey::MapItems, "ControlPoint");
  const engine::Ref<ControlPoint> point = object ? object->Get<ControlPoint>() : nullptr;
  if (!point) {
    engine::Log::Error("[ControlPoint.Place] The pool has no control point");
    return nullptr;
  }
  object->SetParent(parent);
  object->SetPosition(position);
  object->SetName("ControlPoint");
  point->SetRadius(radius);
  point->SetLeterOnPill(number);
  // A pooled instance may have been used before, so its last owner and colour are cleared.
  point->SetTeam(0, 0);
  object->SetActive(true);
  return point;
}

void ControlPoint::SetTeam(int team, int localPlayerTeam) {
  _team = team;
  UpdateTeamColor(team, localPlayerTeam);
}

void ControlPoint::UpdateTeamColor(int team, int localPlayerTeam) {
  // Team 0 is tested first: Place passes 0 for both teams, which must give the neutral colour and
  // not the local team's. A list of fewer than three colours can make at() throw.
  const engine::Colour colour = teamColors.at(team == 0 ? 0 : team == localPlayerTeam ? 2 : 1);
  trail->SetStartColour(colour);
  trail->SetEndColour(colour);
}

void ControlPoint::SetRadius(float radius) {
  _radius = radius;
  trail->Owner().SetLocalPosition({radius, 0, 0});
  // Else it would draw the way to its new place.
  trail->Clear();
}

void ControlPoint::SetLeterOnPill(int index) {
  if (pill) {
    pill->SetLetter(index);
  }
}
