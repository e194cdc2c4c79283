/*
 * Holds the animation graphs and models in the assets to what the game's code expects of them. A
 * table of contracts lists states, parameters and handlers by graph and layer, and one test looks
 * each of them up in the loaded graph. Another plays the shotgun's graph frame by frame and
 * compares the order of its states during a reload. The last loads the models from a fixed list of
 * folders, runs a copy of each for a frame and expects no missing mesh, bone or graph and no
 * logged error.
 */
#include <set>

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/render/SkinnedRenderer.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::IsEmpty;
using Kind = StateGraph::Parameter::Kind;

// What the game's code relies on in a graph, by name.
struct Contract {
  std::string Graph;
  // Applies to States and Handlers only. Parameters belong to the whole graph and are looked up by
  // name alone.
  int Layer;
  std::vector<std::string> States;
  std::vector<std::pair<std::string, Kind>> Parameters;
  std::vector<std::pair<std::string, std::string>> Handlers;  // state, and the name that it is heard by
};

// Shared by the contracts of several weapons, so a name added here must exist in the graph of each
// of them.
const std::vector<std::string> GUN_STATES{"Get",    "Away", "Idle",  "Inspect", "HipShot", "AimShot",
                                          "Reload", "Bolt", "AimUp", "AimDown", "Move"};
const std::vector<std::pair<std::string, Kind>> GUN_PARAMETERS{
    {"Shot", Kind::Trigger},         {"Bolt", Kind::Trigger},    {"Reload", Kind::Trigger},
    {"ChangeWeapon", Kind::Trigger}, {"Aiming", Kind::Bool},     {"Speed", Kind::Float},
    {"ReloadSpeed", Kind::Float},    {"ShotSpeed", Kind::Float}, {"BoltSpeed", Kind::Float},
    {"AimMultiplier", Kind::Float},  {"GetSpeed", Kind::Float},  {"AwaySpeed", Kind::Float}};
const std::vector<std::pair<std::string, std::string>> GUN_HANDLERS{
    {"Away", "Away"}, {"Reload", "Reload"}, {"Bolt", "Bolt"}, {"Get", "Get"}, {"HipShot", "HipShot"}, {"Idle", "Idle"}};

// A graph may stand here more than once, for another layer or for names that it has beyond the
// shared lists; each entry is checked by itself. A state's name and the name it is heard by may
// differ: the knife's QuickHit1 and QuickHit2 are both heard as QuickHit.
const std::vector<Contract> CONTRACTS{
    {"FirstLookWeapon", 0, GUN_STATES, GUN_PARAMETERS, GUN_HANDLERS},
    // With an AnimatorEventBehavior its view would hear of no reload, and never end one by itself.
    {"FirstLookShotGun", 0, GUN_STATES, GUN_PARAMETERS, GUN_HANDLERS},
    {"FirstLookShotGun",
     0,
     {"ReloadStart", "ReloadEnd"},
     {{"ReloadIteration", Kind::Trigger}, {"ReloadIdle", Kind::Bool}},
     {}},
    {"FirstLookSniperRifle", 0, GUN_STATES, GUN_PARAMETERS, GUN_HANDLERS},
    {"FirstLookSniperRifle", 0, {}, {{"EmptyReiciver", Kind::Bool}}, {{"AimShot", "AimShot"}}},
    {"FirstLookKnife",
     0,
     {"Get", "Away", "Idle", "Hit1", "Hit2", "QuickHit1", "QuickHit2"},
     GUN_PARAMETERS,
     {{"QuickHit1", "QuickHit"}, {"QuickHit2", "QuickHit"}, {"Away", "Away"}, {"Get", "Get"}}},
    {"FirstLookGrenade",
     0,
     {"Get", "Throw", "Away"},
     {{"ChangeWeapon", Kind::Trigger}, {"ThrowSpeed", Kind::Float}},
     {{"Get", "Get"}, {"Throw", "Throw"}, {"Away", "Away"}}},
    {"FirstLookTablet", 0, {}, {{"TabletSpeed", Kind::Float}}, {{"Tablet", "TabletEnd"}}},
    {"FirstLookBooster", 0, {}, {{"HealSpeed", Kind::Float}}, {{"Heal", "Heal"}}},
    {"FirstLookBomb",
     0,
     {"Get", "Plant", "Away"},
     {{"Abort", Kind::Trigger}, {"Plant", Kind::Bool}, {"Speed", Kind::Float}},
     {{"Get", "Get"}, {"Plant", "Plant"}, {"Away", "Away"}}},
    {"Soldier",
     0,
     {},
     {{"Speed", Kind::Float},
      {"WalkRun", Kind::Float},
      {"DeltaX", Kind::Float},
      {"DeltaZ", Kind::Float},
      {"UpDownRotationDif", Kind::Float},
      {"normalizedTimeController", Kind::Float},
      {"Crouch", Kind::Bool},
      {"IsGrounded", Kind::Bool},
      {"Jump", Kind::Trigger}},
     {}},
    {"Soldier",
     1,
     {"Idle", "Shot", "MG_Any.Get", "MG_Any.Idle", "MG_Any.Away", "MG_Any.Shot", "KN_Any.Hit1", "KN_Any.Hit2",
      "KN_Any.QuickHit1", "KN_Any.QuickHit2", "Medkit.Heal", "Grenade.Throw", "Tablet.Start", "Bomb.Get", "Bomb.Away",
      "New State"},
     {{"Shot", Kind::Trigger},
      {"Reload", Kind::Trigger},
      {"Aiming", Kind::Bool},
      {"ShotTimeout", Kind::Bool},
      {"GetSpeed", Kind::Float},
      {"AwaySpeed", Kind::Float}},
     {{"FL_Any.Shot", "FlameShot"}}},
    {"Soldier", 3, {"MG_Any.Bend"}, {}, {}},
    {"Soldier",
     4,
     {"EmptyState", "MENU_CHARACTER_IDLE", "IDLE_0", "IDLE_1", "IDLE_2", "death_back", "death_front", "death_left",
      "death_right", "death_hard_back", "death_hard_front", "death_hard_left", "death_hard_right"},
     {},
     {}},
};

class ContentTest : public test::EngineTest {};

TEST_F(ContentTest, GraphsHaveTheNamesThatTheGameAsksFor) {
  // An ASSERT that fails leaves the whole test, so the contracts after a broken one are not
  // checked until it is mended. The trace names the graph and layer in each message.
  for (const Contract& contract : CONTRACTS) {
    SCOPED_TRACE(contract.Graph + " " + std::to_string(contract.Layer));
    const Ref<AnimatorGraph> asset = Assets::Load<AnimatorGraph>("Animations/" + contract.Graph);
    ASSERT_TRUE(asset);
    const StateGraph& graph = *asset->Content();
    // Outside layers 3 and 4, a state must either loop or have a transition that is taken at its
    // end without conditions. One with conditions doesn't count, since the state could then stay
    // at its end for as long as they are unmet.
    for (const std::string& name : contract.States) {
      const StateGraph::State* state = graph.Find(contract.Layer, name);
      ASSERT_NE(state, nullptr) << name;
      EXPECT_EQ(state->Clips.size(), state->Rule->Clips.size()) << name;
      // The code waits for the end of each one-shot state.
      EXPECT_TRUE(state->Loops || contract.Layer == 4 || contract.Layer == 3 ||
                  std::any_of(state->Transitions.begin(), state->Transitions.end(),
                              [](const StateGraph::Transition& way) { return way.AtEnd && way.When.empty(); }))
          << name;
    }
    for (const auto& [name, kind] : contract.Parameters) {
      // A negative number means that the graph has no such parameter, so it must be ruled out
      // before it is used as an index.
      const int number = graph.FindParameter(name);
      ASSERT_GE(number, 0) << name;
      EXPECT_EQ(graph.Parameters()[static_cast<std::size_t>(number)].What, kind) << name;
    }
    for (const auto& [name, heardBy] : contract.Handlers) {
      const StateGraph::State* state = graph.Find(contract.Layer, name);
      ASSERT_NE(state, nullptr) << name;
      // Exactly one, because only the front one is read below, and front() needs a list that isn't
      // empty.
      ASSERT_EQ(state->Rule->Behaviours.size(), 1u) << name;
      const StateGraph::Behaviour& handler =
          graph.Behaviours()[static_cast<std::size_t>(state->Rule->Behaviours.front())];
      EXPECT_EQ(handler.Class, "BaseStateHandler");
      EXPECT_EQ(handler.Fields["StateName"].ToText(), heardBy);
    }
  }
}

TEST_F(ContentTest, AShotGunLoadsRoundByRoundUntilItIsTold) {
  const Ref<Object> object = Object::Create();
  const Ref<Animator> animator = object->Add<Animator>();
  animator->SetGraph(Assets::Load<AnimatorGraph>("Animations/FirstLookShotGun"));
  std::vector<std::string> states;
  // Runs seconds / 0.02 frames, so run(1) is 50 of them, and notes the state of layer 0 after each
  // frame when it differs from the last one noted. A state that comes and goes within one frame is
  // not seen.
  const auto run = [&](float seconds) {
    for (int i = 0; i < static_cast<int>(seconds / 0.02f); ++i) {
      Run();
      const std::string name = NameOfHash(animator->Current(0).NameHash);
      if (states.empty() || states.back() != name) {
        states.push_back(name);
      }
    }
  };
  run(1);
  animator->SetTrigger("Reload");
  // While this is true the graph rests in ReloadWait, and each ReloadIteration trigger takes it
  // through Reload once and back. Two triggers therefore give two pairs of Reload and ReloadWait;
  // setting it to false lets ReloadEnd and Idle follow.
  animator->SetBool("ReloadIdle", true);
  run(1);
  for (int i = 0; i < 2; ++i) {
    animator->SetTrigger("ReloadIteration");
    run(1);
  }
  animator->SetBool("ReloadIdle", false);
  run(1);
  EXPECT_THAT(states, testing::ElementsAre("Get", "Idle", "ReloadStart", "ReloadWait", "Reload", "ReloadWait", "Reload",
                                           "ReloadWait", "ReloadEnd", "Idle"));
}

TEST_F(ContentTest, EveryModelLoadsWholeAndFindsItsBones) {
  // Comes before the first load: a template that names an unknown layer is read with an error, and
  // the test ends by expecting none.
  GameLayers::SetUp();
  int models = 0;
  for (const char* folder :
       {"Characters", "Weapons/Models", "Weapons/FirstLook", "Grenades/Models", "Grenades/FirstLookPrefabs",
        "Killstreaks/Models", "Killstreaks/FirstLookPrefabs", "Boosters/Models", "Boosters/FirstLookPrefabs"}) {
    for (const Ref<Object>& model : Assets::LoadAll<Object>(folder)) {
      SCOPED_TRACE(std::string(folder) + "/" + model->Name());
      ++models;
      // The frame is run on a copy, which is destroyed before the next model is taken, so the
      // loaded asset itself is neither run nor destroyed.
      const Ref<Object> copy = Clone(model);
      Run();
      for (const Ref<SkinnedRenderer>& renderer : copy->GetAllInDescendants<SkinnedRenderer>(true)) {
        EXPECT_TRUE(renderer->SharedMesh());
        for (const Ref<Object>& bone : renderer->Bones()) {
          EXPECT_TRUE(bone) << renderer->Name();
        }
      }
      for (const Ref<Animator>& animator : copy->GetAllInDescendants<Animator>(true)) {
        EXPECT_TRUE(animator->Graph());
      }
      DestroyNow(copy);
    }
  }
  // A folder without assets gives an empty list, so without this count the test would pass even if
  // no model were found.
  EXPECT_GT(models, 60);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
