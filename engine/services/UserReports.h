#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/services/Service.h"

namespace engine {

struct UserReport {
  struct Attachment {
    std::string Name;
    std::string FileName;
    std::string Type;
    std::string Bytes;
  };
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  std::string ProjectId;
  std::string Summary;
  std::string Thumbnail;  // the bytes of a PNG; empty without a screen
  Pairs Metadata;         // what the service knows of the device: "Platform", "Version" and the like
  Pairs Dimensions;
  Pairs Fields;
  std::vector<Attachment> Attachments;
};

// Carries a player's own reports to the makers.
class UserReports : public Service<UserReports> {
 public:
  // Gives the PNG of what the screen shows, at most so wide and so high.
  using Camera = std::function<std::string(int maxWidth, int maxHeight)>;

  virtual ~UserReports() = default;
  // Answers whether the service can be reached.
  virtual void Configure(std::function<void(bool)> done) = 0;
  virtual void TakeScreenshot(int maxWidth, int maxHeight) = 0;
  // With the last screenshot.
  virtual void Create(std::function<void(std::shared_ptr<UserReport>)> done) = 0;
  // Progress: sent and received, 0 to 1.
  virtual void Send(std::shared_ptr<UserReport> report, std::function<void(float, float)> progress,
                    std::function<void(bool)> done) = 0;
  // Each frame while a report is being made, and at the frame's end.
  virtual void Update() {}
  virtual void UpdateAtFrameEnd() {}

  static void SetCamera(Camera camera);
  static std::shared_ptr<UserReports> StandIn();

 protected:
  static std::string Capture(int maxWidth, int maxHeight);
};

// Writes each report into a folder of its own below "Reports" in the program's data.
class ReportFiles : public UserReports {
 public:
  void Configure(std::function<void(bool)> done) override;
  void TakeScreenshot(int maxWidth, int maxHeight) override;
  void Create(std::function<void(std::shared_ptr<UserReport>)> done) override;
  void Send(std::shared_ptr<UserReport> report, std::function<void(float, float)> progress,
            std::function<void(bool)> done) override;

  // Off: the service can't be reached, and nothing is written.
  bool Reachable = true;
  // Where the last report went.
  std::string LastFolder;

 private:
  std::string _screenshot;
};

}  // namespace engine
