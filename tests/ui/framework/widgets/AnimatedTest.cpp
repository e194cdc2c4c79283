/*
 * Checks two widgets that change with time: a spinner that turns in steps and a script that hands
 * the clock to a shader. Each test builds its widget from template JSON, lets simulated time pass
 * with Run or RunSeconds, and then reads the rotation or the material.
 */
#include "engine/core/Time.h"
#include "engine/ui/Pictures.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/CustomNoizeShaderScript.h"
#include "ui/framework/widgets/LoadingCircle.h"

namespace {

using engine::Ref;

class AnimatedTest : public test::WidgetTest {
 protected:
  // The given fields are pasted right behind the first one, so they must begin with a comma.
  Ref<GameUI::LoadingCircle> MakeCircle(const std::string& fields) {
    return Make<GameUI::LoadingCircle>(
        R"({"components": [{"type": "GameUI.LoadingCircle", "fields": {"_centerAnchorTr": {"ref": ""})" + fields +
        "}}]}");
  }
  // Rounding comes before the remainder, so 359.9999 counts as 0 and not as 359.
  static long Angle(const Ref<GameUI::LoadingCircle>& circle) {
    return std::lround(circle->Owner().LocalAngles().z) % 360;
  }
};

TEST_F(AnimatedTest, ASpinnerShowsItsAnglesAndGoesOnWhereItWas) {
  const Ref<GameUI::LoadingCircle> circle = MakeCircle(R"(, "_angels": [0, 90, 180, 270])");
  circle->Owner().SetLocalAngles({0, 180, 0});
  EXPECT_EQ(Angle(circle), 0);
  for (const long angle : {90, 180, 270, 0, 90, 180}) {
    // Long enough for one step and too short for two; the fourth step wraps from 270 to 0.
    RunSeconds(0.26f);
    EXPECT_EQ(Angle(circle), angle);
  }
  circle->Owner().SetActive(false);
  // A hidden spinner must not turn: after this second it still stands at 180, and the next step
  // leads to 270.
  RunSeconds(1);
  circle->Owner().SetActive(true);
  EXPECT_EQ(Angle(circle), 180);
  RunSeconds(0.26f);
  EXPECT_EQ(Angle(circle), 270);
  EXPECT_EQ(circle->Owner().LocalAngles().y, 180);
}

TEST_F(AnimatedTest, ASpinnerTurnsByEqualSteps) {
  const Ref<GameUI::LoadingCircle> circle =
      MakeCircle(R"(, "_transformBySteps": false, "_startAngle": 10, "_anglesStep": 30)");
  EXPECT_EQ(Angle(circle), 10);
  RunSeconds(0.26f);
  // The step is taken off, but 10 - 30 isn't carried over to 340: the turn stops at 0 first, and
  // the next step gives 360 - 30 = 330.
  EXPECT_EQ(Angle(circle), 0);  // full circle
  RunSeconds(0.26f);
  EXPECT_EQ(Angle(circle), 330);
}

TEST_F(AnimatedTest, TheNoiseShaderHearsTheTimeOnceItsWidgetIsDrawn) {
  const Ref<CustomNoizeShaderScript> noise = Make<CustomNoizeShaderScript>(
      R"({"components": [{"type": "TextureWidget"}, {"type": "CustomNoizeShaderScript", "fields": {"_tex": {"ref": ""}}}]})");
  const Ref<engine::TextureWidget> texture = noise->Get<engine::TextureWidget>();
  const Ref<engine::Texture> picture = engine::Texture::Create(2, 2);
  texture->SetTexture(picture);
  EXPECT_EQ(texture->DrawCall(), nullptr);
  Run(7);
  ASSERT_NE(texture->DrawCall(), nullptr);
  const Ref<engine::Material> material = texture->DrawCall()->OwnMaterial();
  // The script was enabled before there was a draw call, so its factors haven't reached the
  // material yet; only the time has.
  EXPECT_EQ(material->GetFloat("_Factor1"), 0);
  const float time = material->GetFloat("_TimeValue");
  EXPECT_GT(time, 0);
  Run(5);
  // Five frames of 0.02 seconds.
  EXPECT_NEAR(material->GetFloat("_TimeValue"), time + 0.1f, 0.001f);

  // Enabling it again, now with a draw call, brings the factors to the material.
  noise->SetEnabled(false);
  noise->SetEnabled(true);
  EXPECT_EQ(material->GetFloat("_Factor1"), 0.1618f);
  EXPECT_EQ(material->GetFloat("_Factor3"), 14140);
  EXPECT_EQ(material->GetFloat("_TimeValue"), engine::Time::Now());
}

}  // namespace
