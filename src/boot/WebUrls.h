#pragma once

#include <string>
#include <string_view>
#include <vector>

// Where the web server is: one for each region of the world.
class WebUrls {
 public:
  // "EU" at first; builds for developers know only "DEV".
  static const std::string& CurrentRegion();
  // An unknown region changes nothing.
  static void ChangeRegion(std::string_view region);
  static const std::vector<std::string>& Regions();
};
