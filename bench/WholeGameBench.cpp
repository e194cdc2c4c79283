/*
 * Runs the game and its server in one process and times frames of a battle, the opening of the
 * weapons window and the drawing of a battle. All benchmarks share one Game, made at its first
 * use, so each must lead back to the lobby, where the next one begins. Waiting goes through
 * Player, which steps the clock and the server with it; Game::RunFrame runs a single frame and
 * measures the client's part alone.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "client/Setup.h"
#include "client/play/AutoPlayer.h"
#include "client/play/SteppedClock.h"
#include "data/catalogue/Map.h"
#include "engine/core/App.h"
#include "engine/core/LogOutput.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Screen.h"
#include "engine/scenes/Scenes.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/web/WebUrls.h"
#include "server/LocalServer.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/weapons/WeaponsWindow.h"

// What the game itself costs, played against the local server. These come last: the game stays for the rest of the run.
namespace {

using engine::Pipeline;
using engine::Screen;
using GameUI::WindowsManager;
using GameUI::WindowType;

class Game {
 public:
  // In the lobby.
  static Game& Get() {
    // Never deleted, so nothing of it is taken down at exit, when other statics that it uses may
    // be gone.
    static Game& game = *new Game();
    return game;
  }

  // With so many fighters, all but the player bots, who have found each other. He looks down the map.
  void EnterBattle(std::int16_t fighters) {
    RoomSettingsRequest room(
        RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, GameModeType::TEAM_DEATHMATCH));
    room.Map = MapList::GetMap("Port");
    room.AIMode = BattleAIMode::SinglePlayerAI;
    room.MaxPlayers = fighters;
    RoomConnectorsFactory::CreateRoom(room);
    Player.WaitFor("Fight", 60);
    Player.Tap("Fight");
    Player.Wait(20);
  }
  void LookDownTheMap() {
    // The bots may have killed him by now, so his next life is waited for before he is moved. He
    // gets the x and z of the camera in DrawMap.
    const auto me = BattleServerConnectionController::Instance()->Battle()->LocalPlayer();
    Player.WaitUntil([&me] { return !me->IsDead(); }, "he is alive", 30);
    me->SoldierController()->Spawn({4, 0.05f, -30}, {});
    Player.Wait(0.5f);
  }
  void LeaveBattle() {
    BattleServerConnectionController::Instance()->LeaveRoomByUser();
    Player.GoToLobby();
  }
  // The processor time that the client's thread needs for it, in seconds.
  double RunFrame() {
    // This clock counts only the calling thread while it computes, not its waiting nor other
    // threads. 2 s and 500,000,000 ns give 2.5.
    const auto now = [] {
      timespec time;
      clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
      return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    };
    const double before = now();
    engine::Time::Test::RunFrame();
    const double needed = now() - before;
    // After the second reading of the clock, so the server's work isn't counted, though it is done
    // in every frame.
    _server.ServeNow();
    return needed;
  }

  // Built before _clock, which is declared further down. It may keep this function, but must not
  // call it before the constructor's body runs.
  client::AutoPlayer Player{[this] { _clock.RunFrame(); }};

 private:
  Game() {
    // An array, since mkdtemp writes the real name over the six X. A new folder for each run keeps
    // the settings of earlier runs out.
    char folder[] = "/tmp/bench-XXXXXX";
    const std::string data = std::string(mkdtemp(folder)) + "/";
    engine::App::SetFolders(data, data);
    client::SetUp();
    engine::LogOutput::UseFile(data + "client.log", false);
    engine::App::SetScreen(1280, 720);
    // The address and the consents must be in place before the first scene loads, which would
    // otherwise start without them.
    WebUrls::UseServer(_server.Url());
    client::AgreeToTerms();
    engine::Scenes::Load(client::FIRST_SCENE);
    Player.GoToLobby();
  }

  server::LocalServer _server{{.Content = client::ContentFolder() + "/Server",
                               .Changes = {"modes/team/limit=30000"},
                               .Newcomer = {.Level = 20}}};
  client::SteppedClock _clock{&_server};
};

// Of the whole process, so with the server; megabytes.
double ResidentMemory() {
  // The first two numbers of statm are counted in pages: 51,200 resident pages of 4,096 bytes are
  // 200 MB. If it can't be read, the result is 0.
  double size = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> size >> resident;
  return resident * getpagesize() / (1 << 20);
}

// A minute of it, with the HUD and without drawing. Beside SixteenSoldiers, SixteenControllers, AFrameOf16Agents,
// ABatchOf512Rays and FollowingMovedColliders, which together are the engine's share.
void BattleFrame(benchmark::State& state) {
  Game& game = Game::Get();
  game.EnterBattle(static_cast<std::int16_t>(state.range(0)));
  std::vector<double> frames;
  for (auto _ : state) {
    // The library takes this time in place of its own, which would include the server.
    state.SetIterationTime(frames.emplace_back(game.RunFrame()));
  }
  std::ranges::sort(frames);
  // Of 3,000 sorted frames this is the one at index 2970, with 29 behind it.
  state.counters["slowest of 100, us"] = 1e6 * frames[frames.size() * 99 / 100];
  state.counters["resident MB"] = ResidentMemory();
  game.LeaveBattle();
  state.counters["heap after, MB"] = static_cast<double>(engine::App::HeapBytes()) / (1 << 20);
}
// With a fixed number of rounds the library needn't call the function repeatedly to find one, and
// each call would enter a new battle.
BENCHMARK(BattleFrame)->Arg(8)->Arg(16)->Iterations(3000)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Beside FillList.
void OpenWeapons(benchmark::State& state) {
  Game& game = Game::Get();
  for (auto _ : state) {
    WindowsManager::Instance()
        ->GetWindowBase(WindowType::Weapons)
        .Cast<GameUI::WeaponsWindow>()
        ->Init(WeaponSlot::SlotType::Main);
    WindowsManager::Instance()->ShowInstantly(WindowType::Weapons);
    // Counts as part of the opening, since some of the work may wait for the next frame.
    game.RunFrame();
    state.PauseTiming();
    WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
    game.Player.Wait(1);
    state.ResumeTiming();
  }
}
// Must be registered ahead of the other: benchmarks run in this order, and only the first opening
// pays for what is loaded once.
BENCHMARK(OpenWeapons)->Iterations(1)->Name("OpenWeapons/first")->Unit(benchmark::kMillisecond);
BENCHMARK(OpenWeapons)->Iterations(10)->Unit(benchmark::kMillisecond);

// Beside DrawMap, from the same place.
void DrawBattle(benchmark::State& state) {
  Game& game = Game::Get();
  game.EnterBattle(16);
  game.LookDownTheMap();
  engine::App::SetQualityLevel(static_cast<int>(state.range(0)));
  // Opened only now, so that the way into the battle isn't drawn.
  Screen::Open(Screen::Kind::Offscreen, 1280, 720, "");
  game.RunFrame();
  for (auto _ : state) {
    // No frame of the game runs in this loop, so all rounds draw the same moment.
    Pipeline::DrawFrame();
    Screen::Capture();  // waits until all is drawn
  }
  for (const auto& camera : engine::Object::FindAll<engine::Camera>()) {
    // A sum over the cameras that are switched on; the others add 0.
    state.counters["draw calls"] += camera->Enabled() ? static_cast<double>(Pipeline::Gather(*camera).Items.size()) : 0;
  }
  Screen::Close();
  game.LeaveBattle();
}
BENCHMARK(DrawBattle)->DenseRange(0, 2)->Iterations(10)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
