/*
 * Stores players' reports as files instead of sending them. A screenshot is taken through a camera
 * set from outside and kept until a report is created with it; sending then writes the text, the
 * picture and the attachments into one folder. Files are written during the call itself, and only
 * the answers are posted to the main thread.
 */
#include "engine/services/UserReports.h"

#include <filesystem>

#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/settings/SafeFile.h"

namespace engine {
namespace {

UserReports::Camera& TheCamera() {
  // Made at first use, so a camera can be set even while other static objects are still being
  // built. It is empty until then.
  static UserReports::Camera camera;
  return camera;
}

// Attachments are named by the game, but a name must never lead out of the folder.
std::string FileNameOf(const std::string& name) {
  // Only the last part of a path stays: "../../a.txt" becomes "a.txt", while "logs/" has an empty
  // last part and becomes "attachment".
  const std::string last = std::filesystem::path(name).filename();
  return last.empty() || last == "." || last == ".." ? "attachment" : last;
}

// For its owner only: it tells who the player is, and what he has written.
bool Write(const std::filesystem::path& file, const std::string& bytes) {
  // ReplaceFile also creates the missing folders. Its failure becomes a result here, so that the
  // report's other files still get their turn.
  try {
    ReplaceFile(file, bytes);
    return true;
  } catch (const InvalidOperation& error) {
    Log::Warning("[Reports] " + error.Message());
    return false;
  }
}

std::string Describe(const UserReport& report) {
  std::string text = "Summary: " + report.Summary + "\n";
  for (const UserReport::Pairs* pairs : {&report.Fields, &report.Dimensions, &report.Metadata}) {
    for (const auto& [name, value] : *pairs) {
      text += name + ": " + value + "\n";
    }
  }
  return text;
}

}  // namespace

void UserReports::SetCamera(Camera camera) {
  TheCamera() = std::move(camera);
}

std::string UserReports::Capture(int maxWidth, int maxHeight) {
  // Without a camera the picture is empty, and Send then leaves out screen.png.
  return TheCamera() != nullptr ? TheCamera()(maxWidth, maxHeight) : std::string();
}

std::shared_ptr<UserReports> UserReports::StandIn() {
  return std::make_shared<ReportFiles>();
}

void ReportFiles::Configure(std::function<void(bool)> done) {
  PostToMainThread([done = std::move(done), reachable = Reachable] { done(reachable); });
}

void ReportFiles::TakeScreenshot(int maxWidth, int maxHeight) {
  _screenshot = Capture(maxWidth, maxHeight);
}

void ReportFiles::Create(std::function<void(std::shared_ptr<UserReport>)> done) {
  auto report = std::make_shared<UserReport>();
  report->ProjectId = "desktop";
  // Copied, not moved: further reports carry the same picture until the next TakeScreenshot.
  report->Thumbnail = _screenshot;
  report->Metadata = {{"Platform", NameOf(App::Platform())}, {"Version", App::Version()}};
  PostToMainThread([done = std::move(done), report = std::move(report)] { done(report); });
}

void ReportFiles::Send(std::shared_ptr<UserReport> report, std::function<void(float, float)> progress,
                       std::function<void(bool)> done) {
  bool written = Reachable;
  if (written) {
    const std::filesystem::path folder =
        std::filesystem::path(App::DataFolder()) / "Reports" / std::to_string(Time::UtcNow());
    written = Write(folder / "report.txt", Describe(*report));
    if (!report->Thumbnail.empty()) {
      // Write stands before "&& written" so that it runs even after an earlier failure; the other
      // way round, one failed file would skip all later ones.
      written = Write(folder / "screen.png", report->Thumbnail) && written;
    }
    for (const UserReport::Attachment& attachment : report->Attachments) {
      written = Write(folder / FileNameOf(attachment.FileName), attachment.Bytes) && written;
    }
    LastFolder = folder;
    Log::Info((written ? "[Reports] Written to " : "[Reports] Could not write to ") + LastFolder);
  }
  PostToMainThread([progress = std::move(progress), done = std::move(done), written] {
    // Progress jumps straight to its end, even when nothing was written; only done tells of
    // success.
    if (progress != nullptr) {
      progress(1, 1);
    }
    done(written);
  });
}

}  // namespace engine
