/*
 * Keeps the current web region for as long as the program runs, and accepts only names from the
 * list that belongs to the build type.
 */
#include "boot/WebUrls.h"

#include <algorithm>

#include "data/config/Configuration.h"

const std::vector<std::string>& WebUrls::Regions() {
  static const std::vector<std::string> regions =
      Configuration::GetBuildType() == Configuration::BuildType::Dev
          ? std::vector<std::string>{"DEV"}
          : std::vector<std::string>{"EU", "AF", "AS", "NA", "OC", "AN", "SA", "DEV"};
  return regions;
}

namespace {
// Filled at the first call from the front of Regions(), so the order of that list decides the
// default.
std::string& Current() {
  static std::string region = WebUrls::Regions().front();
  return region;
}
}  // namespace

const std::string& WebUrls::CurrentRegion() {
  return Current();
}
void WebUrls::ChangeRegion(std::string_view region) {
  if (std::ranges::find(Regions(), region) != Regions().end()) {
    Current() = region;
  }
}
