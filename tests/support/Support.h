#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Time.h"

namespace test {

// The base of tests that step the engine: a clock that only the test moves, the log, and folders of their own.
class EngineTest : public testing::Test {
 protected:
  EngineTest();
  ~EngineTest() override;

  // Frames of 20 ms with one physics step each. A game that has quit has no more: asking for one fails the test.
  static void Run(int frames = 1);
  static void RunSeconds(float seconds) { Run(static_cast<int>(seconds / 0.02f + 0.5f)); }

  // What was logged since the last call, and only that of a level and above it.
  std::vector<std::string> TakeLog();
  std::vector<std::string> TakeErrors();
  // A folder that ends with the test.
  const std::string& Folder() const { return _folder; }
  // Writes a file below a content folder that the assets read before the game's own.
  void WriteAsset(const std::string& path, const std::string& text) {
    WriteFile("content/" + path, text);
    engine::Assets::SetRoots({_folder + "content", "content"});
  }
  // A file below the test's folder.
  void WriteFile(const std::string& path, const std::string& text);

 private:
  void KeepLine(const std::string& text, const std::string& stack, engine::LogType type);

  struct Line {
    std::string Text;
    engine::LogType Type;
  };
  class LogEar;
  std::unique_ptr<LogEar> _ear;
  std::mutex _linesMutex;  // other threads log too
  std::vector<Line> _lines;
  std::string _folder;
};

}  // namespace test
