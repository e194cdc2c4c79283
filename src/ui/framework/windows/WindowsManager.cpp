#include "ui/framework/windows/WindowsManager.h"

#include "foundation/Utils.h"

namespace GameUI {

REGISTER(WindowsManager)

namespace {
engine::Ref<WindowsManager> instance;
}

engine::Ref<WindowsManager> WindowsManager::Instance() {
  return instance;
}

void WindowsManager::OnCreated() {
  engine::Component::OnCreated();
  instance = this;
}

void WindowsManager::Block(bool block) {
  Vexil::Utils::ChangeGameObjectActiveState(_blockerObj, block);
}

}  // namespace GameUI
