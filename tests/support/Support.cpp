/*
 * Gives a test its own clock, temporary folder and log. The constructor sets them up before the
 * test's body runs; the destructor closes the scenes, runs a last frame and deletes the folder.
 * Log messages go from the engine's event through LogEar to KeepLine, and wait under a mutex until
 * the test takes them.
 */
#include "tests/support/Support.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/core/Scene.h"

namespace test {

class EngineTest::LogEar : public engine::EventTarget {
 public:
  explicit LogEar(EngineTest& owner) : _owner(owner) { engine::Log::OnMessage().Add(this, &LogEar::Hear); }
  void Hear(const std::string& text, const std::string& stack, engine::LogType type) {
    _owner.KeepLine(text, stack, type);
  }

 private:
  EngineTest& _owner;
};

EngineTest::EngineTest() : _ear(std::make_unique<LogEar>(*this)) {
  engine::Time::Test::Use();
  // mkdtemp writes the real name over the six X, so it needs a string of its own that can be
  // changed.
  std::string folder = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
  if (mkdtemp(folder.data()) == nullptr) {
    throw std::runtime_error("No temporary folder");
  }
  _folder = folder + "/";
  engine::App::SetFolders(_folder, _folder);
}

EngineTest::~EngineTest() {
  // Most of a test's world ends with it, but not the singletons: some tests fail after another in the same process.
  for (engine::Scene* scene : engine::Scene::Loaded()) {
    engine::Scene::Close(*scene);
  }
  engine::Time::Test::RunFrame();
  // With an error code, a folder that cannot be deleted throws nothing out of the destructor.
  std::error_code failed;
  std::filesystem::remove_all(_folder, failed);
}

void EngineTest::Run(int frames) {
  for (int i = 0; i < frames; ++i) {
    // The assertion leaves only this method: the test is marked as failed, but its body goes on
    // after Run.
    ASSERT_FALSE(engine::App::HasQuit()) << "The game has quit";
    engine::Time::Test::RunFrame();
  }
}

void EngineTest::KeepLine(const std::string& text, const std::string&, engine::LogType type) {
  const std::scoped_lock lock(_linesMutex);
  _lines.push_back({text, type});
}

std::vector<std::string> EngineTest::TakeLog() {
  std::vector<std::string> lines;
  const std::scoped_lock lock(_linesMutex);
  for (Line& line : std::exchange(_lines, {})) {
    lines.push_back(std::move(line.Text));
  }
  return lines;
}

std::vector<std::string> EngineTest::TakeErrors() {
  std::vector<std::string> lines;
  const std::scoped_lock lock(_linesMutex);
  // The whole list is emptied here too, so lines of other levels are dropped and a later TakeLog
  // does not return them.
  for (Line& line : std::exchange(_lines, {})) {
    if (line.Type == engine::LogType::Error || line.Type == engine::LogType::Exception) {
      lines.push_back(std::move(line.Text));
    }
  }
  return lines;
}

void EngineTest::WriteFile(const std::string& path, const std::string& text) {
  const std::filesystem::path file = _folder + path;
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << text;
}

}  // namespace test
