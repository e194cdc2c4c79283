/*
 * Checks that each weapon which can be carried is one connected shape and differs from the others
 * of its kind. The first two tests compare outlines and paint within a kind, which is the part of
 * the name before the underscore. The others turn a model into triangles in world space: one
 * splits them into closed solids and follows which touches which, the other looks along the sight
 * for what is in the way. A model is destroyed before the next one is made.
 */
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "engine/assets/Assets.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/ui/ModelPicture.h"
#include "tests/battle/presentation/StageTest.h"

namespace {

using namespace engine;
using engine::Ref;

// What is put together from pieces in Styles/Weapons.styles must look like one weapon, and like no other one.
class WeaponShapesTest : public test::StageTest {
 protected:
  using Triangle = std::array<Vec3, 3>;

  // Of the weapons that one can carry.
  static std::vector<std::string> Names() {
    std::vector<std::string> names;
    // The names come from the first-look prefabs, while the tests load the namesakes in
    // Weapons/Prefabs; both folders must have them.
    for (const Ref<Object>& model : Assets::LoadAll<Object>("Weapons/FirstLookPrefabs")) {
      if (model->Name() != "Bomb") {
        names.push_back(model->Name());
      }
    }
    // With an empty list the loops over the names would pass without checking anything.
    EXPECT_GT(names.size(), 40u);
    return names;
  }
  // A name without an underscore is a kind of its own, as find then gives npos and substr takes
  // all of it.
  static std::string KindOf(const std::string& name) { return name.substr(0, name.find('_')); }

  // From the side, each at the same size and held at the same place: the two specks mark the corners of the picture.
  static std::vector<bool> Outline(const std::string& name) {
    const ObjectRef model = Make(R"({"children": [{"template": "Weapons/Prefabs/)" + name + R"("},
      {"position": [0, -0.35, -0.45], "MeshRenderer.Size": 0.001}, {"position": [0, 0.35, 1.15], "MeshRenderer.Size": 0.001}]})");
    // The specks are 1.6 apart in length and 0.7 in height, the same ratio as 320 to 140, so a
    // pixel is about 0.005 wide and high.
    const Image image = ModelPicture{.Angles = {0, 90, 0}}.Draw(*model, 320, 140);
    std::vector<bool> covered;
    // Each pixel has four bytes, the last of them alpha. Pixels of 200 or less, such as soft
    // edges, count as empty.
    for (std::size_t alpha = 3; alpha < image.Pixels.size(); alpha += 4) {
      covered.push_back(image.Pixels[alpha] > 200);
    }
    DestroyNow(model);
    return covered;
  }

  static std::vector<Triangle> TrianglesOf(const Object& model) {
    std::vector<Triangle> triangles;
    // The matrix is asked for per vertex, so that rigid and skinned meshes can share this code.
    const auto add = [&triangles](const Mesh& mesh, const std::function<Matrix(std::uint32_t)>& placeOf) {
      const std::vector<std::uint32_t>& corners = mesh.Triangles();
      for (std::size_t i = 0; i < corners.size(); i += 3) {
        Triangle& triangle = triangles.emplace_back();
        for (std::size_t corner = 0; corner < 3; ++corner) {
          triangle[corner] = placeOf(corners[i + corner]).Point(mesh.Vertices()[corners[i + corner]]);
        }
      }
    };
    for (const Ref<MeshRenderer>& renderer : model.GetAllInDescendants<MeshRenderer>(true)) {
      if (renderer->SharedMesh()) {
        add(*renderer->SharedMesh(), [&](std::uint32_t) { return renderer->Owner().LocalToWorld(); });
      }
    }
    for (const Ref<SkinnedRenderer>& renderer : model.GetAllInDescendants<SkinnedRenderer>(true)) {
      const std::vector<Matrix> pose = renderer->Pose();
      const std::vector<BoneWeight>& weights = renderer->SharedMesh()->BoneWeights();
      // Each vertex follows its first bone alone, whatever its weights. This matches the drawn
      // place where a vertex hangs on one bone.
      add(*renderer->SharedMesh(),
          [&](std::uint32_t vertex) { return pose[static_cast<std::size_t>(weights[vertex].Bones[0])]; });
    }
    return triangles;
  }

  // The parts that meshes are built from: each ends where all sides of its triangles have met their neighbours.
  using Solid = std::vector<Triangle>;
  static std::vector<Solid> SolidsOf(const std::vector<Triangle>& triangles) {
    const auto isSame = [](const Vec3& a, const Vec3& b) { return Distance(a, b) < 1e-5f; };
    std::vector<Solid> solids(1);
    // The sides that still wait for a neighbour. Triangles of the same winding run along a shared
    // side in opposite directions, so a side from A to B is closed by one from B to A. The four
    // triangles of a tetrahedron have 12 sides, which cancel out in 6 pairs. The triangles of a
    // part must follow one another, or two parts would merge into one solid.
    std::vector<std::pair<Vec3, Vec3>> open;
    for (const Triangle& triangle : triangles) {
      solids.back().push_back(triangle);
      for (std::size_t i = 0; i < 3; ++i) {
        const Vec3& from = triangle[i];
        const Vec3& to = triangle[(i + 1) % 3];
        const auto neighbour = std::ranges::find_if(
            open, [&](const auto& side) { return isSame(side.first, to) && isSame(side.second, from); });
        if (neighbour != open.end()) {
          // A side without length, as at the tip of a cone, can't find a neighbour and would keep
          // the part open for ever.
          open.erase(neighbour);
        } else if (!isSame(from, to)) {
          open.emplace_back(from, to);
        }
      }
      if (open.empty()) {
        solids.emplace_back();
      }
    }
    // The last solid is the empty one begun after the final part. If it does hold triangles, they
    // are dropped after this failure. No triangles at all give an empty result.
    EXPECT_TRUE(solids.back().empty()) << "a part isn't closed";
    solids.pop_back();
    return solids;
  }

  // The mean of all corners, in which a corner shared by many triangles weighs more. That is
  // enough to tell where a piece is. The solid mustn't be empty because of the division.
  static Vec3 MiddleOf(const Solid& solid) {
    Vec3 sum;
    for (const auto& [a, b, c] : solid) {
      sum = sum + a + b + c;
    }
    return sum / (3 * static_cast<float>(solid.size()));
  }

  // Whether a side of one runs through the other, which is convex, or along it.
  static bool Reaches(const Solid& one, const Solid& other) {
    // Faces are moved outwards by this much, so that solids which merely touch count as reaching
    // each other.
    constexpr float SLACK = 0.0001f;
    struct Face {
      Vec3 Normal;
      float Height;
    };
    std::vector<Face> faces;
    for (const auto& [a, b, c] : other) {
      // A triangle without area has no normal and bounds nothing, so it is left out.
      if (const Vec3 normal = Cross((b - a).Normalised(), (c - a).Normalised()).Normalised(); normal != Vec3()) {
        faces.push_back({normal, Dot(normal, a) + SLACK});
      }
    }
    return std::ranges::any_of(one, [&faces](const Triangle& triangle) {
      for (std::size_t i = 0; i < 3; ++i) {
        const Vec3 way = triangle[(i + 1) % 3] - triangle[i];
        // The stretch of the side that is within all faces so far, as shares of its length. For a
        // side from x -1 to 3 and a box from 0 to 1, the face at 1 lowers `to` to 2 / 4 = 0.5 and
        // the face at 0 raises `from` to -1 / -4 = 0.25. Something is left, so the side runs
        // through the box.
        float from = 0;
        float to = 1;
        for (const Face& face : faces) {
          const float rise = Dot(face.Normal, way);
          const float room = face.Height - Dot(face.Normal, triangle[i]);
          // A side parallel to a face can't cross it. If it lies outside, `to` becomes negative
          // and stays so, while `from` is at least 0, so the side is out.
          if (std::abs(rise) < 1e-7f) {
            to = room < 0 ? -1 : to;
          } else {
            (rise > 0 ? to : from) = rise > 0 ? std::min(to, room / rise) : std::max(from, room / rise);
          }
        }
        if (from <= to) {
          return true;
        }
      }
      return false;
    });
  }

  // Whether a look from there, straight ahead, ends at the weapon.
  static bool IsCovered(const std::vector<Triangle>& triangles, const Vec3& eye) {
    return std::ranges::any_of(triangles, [&eye](const Triangle& triangle) {
      // Seen along z, each number tells on which side of an edge the eye is. All of one sign means
      // inside, whichever way the triangle is wound. An eye exactly on an edge gives 0 and counts
      // as outside.
      std::array<float, 3> sides;
      for (std::size_t i = 0; i < 3; ++i) {
        const Vec3 side = triangle[(i + 1) % 3] - triangle[i];
        sides[i] = side.x * (eye.y - triangle[i].y) - side.y * (eye.x - triangle[i].x);
      }
      const bool isInside =
          (sides[0] > 0 && sides[1] > 0 && sides[2] > 0) || (sides[0] < 0 && sides[1] < 0 && sides[2] < 0);
      // The whole triangle must be ahead of the eye; one that reaches back past it doesn't count.
      return isInside && std::min({triangle[0].z, triangle[1].z, triangle[2].z}) > eye.z;
    });
  }
};

TEST_F(WeaponShapesTest, NoTwoOfAKindHaveTheSameOutline) {
  std::map<std::string, std::map<std::string, std::vector<bool>>> kinds;
  for (const std::string& name : Names()) {
    const std::vector<bool> outline = Outline(name);
    for (const auto& [other, known] : kinds[KindOf(name)]) {
      int both = 0;
      int either = 0;
      for (std::size_t i = 0; i < outline.size(); ++i) {
        both += outline[i] && known[i] ? 1 : 0;
        either += outline[i] || known[i] ? 1 : 0;
      }
      // Two outlines of 1000 pixels that share 900 cover 1100 together, and 900 < 990 passes. If
      // they share 950 they cover 1050, and 950 is over 945.
      EXPECT_LT(both, 0.9 * either) << name << " and " << other;
    }
    // Entered after the comparison, so a weapon never meets itself and each pair is compared once.
    kinds[KindOf(name)][name] = outline;
  }
}

TEST_F(WeaponShapesTest, NoTwoOfAKindHaveTheSamePaint) {
  std::map<std::string, std::map<std::string, Vec3>> kinds;
  for (const std::string& name : Names()) {
    const ObjectRef model = Make(R"({"template": "Weapons/Prefabs/)" + name + R"("})");
    const Colour paint = model->Child("Model/paintpart")->Get<MeshRenderer>()->SharedMaterial()->MainColour();
    const Vec3 own(paint.r, paint.g, paint.b);
    for (const auto& [other, known] : kinds[KindOf(name)]) {
      // Two greys of 0.5 and 0.6 are about 0.17 apart over the three channels, which is just
      // enough.
      EXPECT_GT(Distance(own, known), 0.15f) << name << " and " << other;
    }
    kinds[KindOf(name)][name] = own;
    DestroyNow(model);
  }
}

TEST_F(WeaponShapesTest, NoPieceFloatsBesideTheWeapon) {
  for (const std::string& name : Names()) {
    const ObjectRef model = Make(R"({"template": "Weapons/Prefabs/)" + name + R"("})");
    std::vector<Solid> loose = SolidsOf(TrianglesOf(*model));
    ASSERT_FALSE(loose.empty()) << name;
    // Grows from the first solid: each one held pulls in the loose ones that it touches. The list
    // gets longer while the loop walks it, so chains are followed to their end, and what stays
    // loose has no link to the first.
    std::vector<Solid> held{loose.front()};
    loose.erase(loose.begin());
    for (std::size_t i = 0; i < held.size(); ++i) {
      // A copy, since adding to `held` below can move its elements in memory.
      const Solid holder = held[i];
      // The untouched ones go to the front, and `rest` is the range of those that touch. Both
      // directions are asked because Reaches follows only the sides of its first solid: a thin rod
      // can pierce a plate whose own sides stay clear of it.
      const auto rest = std::ranges::partition(
          loose, [&holder](const Solid& solid) { return !Reaches(solid, holder) && !Reaches(holder, solid); });
      std::ranges::move(rest, std::back_inserter(held));
      loose.erase(rest.begin(), rest.end());
    }
    for (const Solid& solid : loose) {
      const Vec3 middle = MiddleOf(solid);
      ADD_FAILURE() << name << " has a piece in the air: " << middle.y << " m high, " << middle.z << " m ahead";
    }
    DestroyNow(model);
  }
}

TEST_F(WeaponShapesTest, FlashesComeFromTheEndOfTheBarrelAndTheEyeSeesTheTargetOverTheSight) {
  for (const std::string& name : Names()) {
    if (KindOf(name) == "KN" || KindOf(name) == "TH") {
      continue;
    }
    SCOPED_TRACE(name);
    const ObjectRef model = Make(R"({"template": "Weapons/Prefabs/)" + name + R"("})");
    const auto view = model->Get<BaseWeaponViewController>();
    const std::vector<Triangle> triangles = TrianglesOf(*model);
    // The foremost corner of the whole model is taken for the end of the barrel.
    float end = 0;
    for (const Triangle& triangle : triangles) {
      end = std::max({end, triangle[0].z, triangle[1].z, triangle[2].z});
    }
    EXPECT_NEAR(view->ShotTarget()->Position().z, end, 0.02f);

    // Others have a scope, a frame or no sight at all.
    const std::set<std::string> withBead{"HG", "HGWS", "MG", "SMG", "SG", "GG"};
    if (withBead.contains(KindOf(name))) {
      const Vec3 eye = view->AimTarget()->Position();
      // Three looks straight ahead: 0.001 below the aim point there must be the bead, 0.003 above
      // it nothing, and nothing 0.004 to the side either, so the bead has to be narrow. The 0.0002
      // keeps the first two off edges in the middle plane, where IsCovered would say no.
      EXPECT_TRUE(IsCovered(triangles, eye + Vec3(0.0002f, -0.001f, 0))) << "no bead to aim with";
      EXPECT_FALSE(IsCovered(triangles, eye + Vec3(0.0002f, 0.003f, 0))) << "something hides the target";
      EXPECT_FALSE(IsCovered(triangles, eye + Vec3(0.004f, -0.003f, 0))) << "the bead doesn't stand free";
    }
    DestroyNow(model);
  }
}

}  // namespace
