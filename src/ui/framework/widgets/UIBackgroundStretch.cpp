/*
 * Hands its background texture to the shared stretching helper whenever it is enabled.
 */
#include "ui/framework/widgets/UIBackgroundStretch.h"

#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"

REGISTER(UIBackgroundStretch)

void UIBackgroundStretch::OnEnabled() {
  Vexil::Utils::StretchMainBackgroundTex(_mainBackgroundTex);
}
