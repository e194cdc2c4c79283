/*
 * Reads and writes an emulated device in the settings under the caller's prefix, so that several
 * can be kept side by side.
 */
#include "boot/EmulatedDevice.h"

#include "engine/settings/Settings.h"

using engine::Settings;

namespace {

EmulatedDevice::Texts AllTexts(EmulatedDevice& device, const EmulatedDevice::Texts& others) {
  // Read and Save share this list, so their keys can't drift apart: prefix "aei_" and "did" give
  // "aei_did".
  EmulatedDevice::Texts all = {{"did", &device.EMULATE_DID}, {"dui", &device.EMULATE_DUI}};
  all.insert(all.end(), others.begin(), others.end());
  return all;
}

}  // namespace

void EmulatedDevice::Read(const std::string& prefix, const Texts& others) {
  // Only the exact text "True" turns it on.
  ENABLE_EMULATE = Settings::GetText(prefix + "ena") == "True";
  for (const auto& [key, text] : AllTexts(*this, others)) {
    *text = Settings::GetText(prefix + key);
  }
}

void EmulatedDevice::Save(const std::string& prefix, const Texts& others) {
  Settings::SetText(prefix + "ena", ENABLE_EMULATE ? "True" : "False");
  for (const auto& [key, text] : AllTexts(*this, others)) {
    Settings::SetText(prefix + key, *text);
  }
  Settings::Save();
}
