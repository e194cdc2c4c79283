/*
 * Solves a two-bone arm with the law of cosines: the upper arm is aimed at the target and swung
 * aside by the angle at the shoulder, then the forearm is aimed from where that leaves it. The
 * configuration copies the target, the elbow and the forearm offset out of one arm and can put
 * them back later.
 */
#include "battle/avatar/kinematics/InverseKinematics.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalars.h"

REGISTER(InverseKinematics)

using engine::Vec3;

void InverseKinematics::Recalculate() {
  if (!_upperArm || !_forearm || !_hand || !_elbow || !_target) {
    return;
  }
  const Vec3 shoulder = _upperArm->Position();
  const float upperLength = Distance(shoulder, _forearm->Position());
  const float lowerLength = Distance(_forearm->Position(), _hand->Position());
  // A straight arm would have no side to bend to.
  const float reach = (upperLength + lowerLength) * 0.999f;
  const float distance = std::min(Distance(shoulder, _target->Position()), reach);
  // Both values are divisors further down.
  if (distance == 0 || upperLength == 0) {
    return;
  }

  _upperArm->LookAt(_target, _elbow->Position() - shoulder);
  _upperArm->RotateLocal(_upperArmOffset);

  // Measured after the upper arm has been aimed, as that moved the forearm. The axis runs from the
  // elbow's side to the forearm's, so the negative angle below swings the arm towards the elbow.
  const Vec3 bendAxis = Cross(_elbow->Position() - shoulder, _forearm->Position() - shoulder);
  const float adjacent = (distance * distance + upperLength * upperLength - lowerLength * lowerLength) / (2 * distance);
  // With bones of 3 and 4 and a target at 5, adjacent is 1.8 and the angle acos(0.6), about 53
  // degrees. A target too near for the bones gives a ratio beyond 1, which the clamp brings back
  // into the range of acos.
  const float angle = std::acos(std::clamp(adjacent / upperLength, -1.0f, 1.0f)) * engine::DEGREES;
  _upperArm->RotateAbout(shoulder, bendAxis, -angle);

  _forearm->LookAt(_target, bendAxis);
  _forearm->RotateLocal(_forearmOffset);
  if (_handMatchesTargetRotation) {
    _hand->SetRotation(_target->Rotation());
    _hand->RotateLocal(_handOffset);
  }
}

// The target and the elbow must be set, here and in ApplyData; neither checks them.
InverseKinematicsConfiguration::InverseKinematicsConfiguration(const std::string& name,
                                                               const InverseKinematics& kinematics)
    : effectorData(name, kinematics.Target()->LocalPosition(), kinematics.Target()->LocalRotation()),
      elbowData(name, kinematics.Elbow()->LocalPosition()),
      forearmRotation(name, engine::Quat::FromAngles(kinematics.ForearmOffsetRotation())) {}

void InverseKinematicsConfiguration::ApplyData(InverseKinematics& kinematics) const {
  kinematics.Target()->SetLocalPosition(effectorData.CreatePosition());
  kinematics.Target()->SetLocalRotation(effectorData.CreateOrientation());
  kinematics.Elbow()->SetLocalPosition(elbowData.CreatePosition());
  kinematics.SetForearmOffsetRotation(forearmRotation.CreateOrientation().Angles());
}
