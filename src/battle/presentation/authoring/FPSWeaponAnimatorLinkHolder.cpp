/*
 * Carries an animator graph from object to object while a model is put together: PeekLink sets it
 * on an animator and rebinds that, while MoveLinker reuses or adds a holder on the target and then
 * destroys this one.
 */
#include "battle/presentation/authoring/FPSWeaponAnimatorLinkHolder.h"

REGISTER(FPSWeaponAnimatorLinkHolder)

void FPSWeaponAnimatorLinkHolder::PeekLink(engine::Animator& animator) const {
  animator.SetGraph(_link);
  animator.Rebind();
}

void FPSWeaponAnimatorLinkHolder::MoveLinker(const engine::Ref<engine::Object>& target) {
  const engine::Ref<FPSWeaponAnimatorLinkHolder> known = target->Get<FPSWeaponAnimatorLinkHolder>();
  (known ? known : target->Add<FPSWeaponAnimatorLinkHolder>())->SetLink(_link);
  engine::DestroyNow(this);
}
