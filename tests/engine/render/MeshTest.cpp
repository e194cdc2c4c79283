/*
 * Checks the geometry of built-in meshes and the way renderers bind meshes, bones and materials.
 * Shapes are measured by the volume their triangles enclose, which depends on both their winding
 * and their completeness. The skin test loads a mesh from a written asset and follows a vertex
 * through its bone's matrix. The last tests clone renderers, because a copy must end up with bones
 * and materials that don't depend on the object it came from.
 */
#include "engine/render/Mesh.h"

#include "engine/assets/Assets.h"
#include "engine/math/Scalars.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

class MeshTest : public test::EngineTest {};

// Positive when every face looks outwards and no gap is left.
float Volume(const Mesh& mesh) {
  // Adds up the signed volumes of the tetrahedra between the origin and each triangle. A face with
  // reversed winding subtracts its part instead. An empty mesh gives 0, and the i + 2 in the
  // loop's condition keeps the unsigned size from running below zero.
  float volume = 0;
  const std::vector<std::uint32_t>& t = mesh.Triangles();
  for (std::size_t i = 0; i + 2 < t.size(); i += 3) {
    volume += Dot(mesh.Vertices()[t[i]], Cross(mesh.Vertices()[t[i + 1]], mesh.Vertices()[t[i + 2]])) / 6;
  }
  return volume;
}

TEST_F(MeshTest, BasicShapesAreSolidAndLookOutwards) {
  // The radius is 1 and the height 3. The capsule is a sphere of radius 1 plus a cylinder of the
  // remaining 3 - 2 = 1 m, and the sphere is stretched to half axes of 1, 1.5 and 1.
  const Vec3 size(2, 3, 2);
  const struct {
    Shape Kind;
    float Volume;
  } cases[] = {
      {Shape::Box, 12},
      {Shape::Wedge, 6},
      {Shape::Cylinder, PI * 3},
      {Shape::Cone, PI},
      {Shape::Sphere, PI * 4 / 3 * 1.5f},
      {Shape::Capsule, PI * 4 / 3 + PI},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(NameOf(c.Kind));
    const Ref<Mesh> mesh = Mesh::Of(c.Kind, size);
    // Round ones are polygons, so a little is missing.
    EXPECT_LE(Volume(*mesh), c.Volume * 1.001f);
    EXPECT_GT(Volume(*mesh), c.Volume * 0.93f);
    EXPECT_EQ(mesh->Bounds().Centre, Vec3());
    // An exact comparison, so round shapes too need vertices at the extremes of each axis.
    EXPECT_EQ(mesh->Bounds().Size(), size);
    const std::vector<std::uint32_t>& t = mesh->Triangles();
    for (std::size_t i = 0; i + 2 < t.size(); i += 3) {
      const Vec3 face = Cross(mesh->Vertices()[t[i + 1]] - mesh->Vertices()[t[i]],
                              mesh->Vertices()[t[i + 2]] - mesh->Vertices()[t[i]]);
      // The normal at the first corner must not point against the side given by the winding. The
      // small slack lets triangles with no area pass.
      EXPECT_GE(Dot(face, mesh->Normals()[t[i]]), -1e-5f) << "triangle " << i / 3;
    }
  }
  // The same mesh, not merely an equal one: asking again for a shape and size shares it, so
  // changing it would affect whoever else uses it.
  EXPECT_EQ(Mesh::Of(Shape::Box, size), Mesh::Of(Shape::Box, size));
}

// Without them a bead to aim with is black.
TEST_F(MeshTest, FacesOfAFewMillimetresHaveNormals) {
  // The cross product of two 3 mm edges is just 0.003 x 0.003 = 9e-6 long. A limit for zero length
  // chosen with metres in mind would turn it into a zero normal.
  for (const Vec3& normal : Mesh::Of(Shape::Box, Vec3(0.003f, 0.003f, 0.001f))->Normals()) {
    ASSERT_NEAR(normal.Length(), 1, 1e-4f);
  }
}

TEST_F(MeshTest, RefusesTrianglesWithoutVertices) {
  const Ref<Mesh> mesh = Mesh::Create();
  mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
  // Three vertices allow the indices 0 to 2. The next list fails for another reason: its length is
  // no multiple of three.
  EXPECT_THROW(mesh->SetTriangles({0, 1, 3}), OutOfRange);
  EXPECT_THROW(mesh->SetTriangles({0, 1}), OutOfRange);
  mesh->SetTriangles({0, 1, 2});
  mesh->RecalculateNormals();
  mesh->RecalculateBounds();
  // Cross((0, 1, 0), (1, 0, 0)) is (0, 0, -1), which fixes the winding: clockwise as seen from the
  // side the face looks to.
  EXPECT_EQ(mesh->Normals()[0], Vec3(0, 0, -1));
  EXPECT_EQ(mesh->Bounds().Size(), Vec3(1, 1, 0));
  mesh->SetVertices({{0, 0, 0}});
  // The old triangles would point at vertices 1 and 2, which are gone, so they are dropped.
  EXPECT_TRUE(mesh->Triangles().empty());
}

TEST_F(MeshTest, SkinFollowsBonesByName) {
  WriteAsset("Meshes/Robot.mesh", R"({"Parts": [
      {"Shape": "Box", "Size": [1, 2, 1], "Colour": "FF0000", "Bone": "Body"},
      {"Shape": "Box", "Position": [0, 0.5, 0], "Bone": "Head"}]})");
  Assets::SetRoots({Folder() + "content"});
  const Ref<Object> root = Object::Create("Robot");
  const Ref<Object> body = Object::CreateChild(root, "Body");
  const Ref<Object> head = Object::CreateChild(body, "Head");
  head->SetLocalPosition({0, 3, 0});
  const Ref<SkinnedRenderer> skin = Object::CreateChild(root, "Skin")->Add<SkinnedRenderer>();
  skin->SetSharedMesh(Assets::Load<Mesh>("Meshes/Robot"));
  ASSERT_TRUE(skin->SharedMesh());
  ASSERT_EQ(skin->Bones().size(), 2u);
  // Bones come in the order in which the parts name them, and are found below the root although
  // the skin is a sibling of Body.
  EXPECT_EQ(skin->Bones()[1], head);
  EXPECT_EQ(skin->SharedMesh()->Data()->Colours[0], 0xFF0000FFu);

  const auto place = [&](std::size_t vertex) {
    const Mesh& mesh = *skin->SharedMesh();
    // Uses the first bone of the vertex alone, which is enough as each part hangs on one bone.
    return skin->Pose()[static_cast<std::size_t>(mesh.BoneWeights()[vertex].Bones[0])].Point(mesh.Vertices()[vertex]);
  };
  // The last vertex belongs to the last part, the one on Head.
  const std::size_t ofHead = skin->SharedMesh()->Vertices().size() - 1;
  // The margins leave room for the corner's own distance from the bone.
  EXPECT_NEAR(place(ofHead).y, 3, 1.01f);
  body->SetLocalPosition({10, 0, 0});
  // Head is a child of Body, so moving Body must carry it along. The bounds have to follow the
  // bones too, as the skin's own object stays at the origin.
  EXPECT_NEAR(place(ofHead).x, 10, 0.51f);
  EXPECT_TRUE(skin->WorldBounds().Contains({10, 4, 0}));

  // A copy that puts on another mesh looks for the bones of that one.
  const Ref<Object> copy = Clone(root);
  const Ref<SkinnedRenderer> other = copy->GetInDescendants<SkinnedRenderer>();
  MeshPart cap;
  cap.Bone = "Head";
  other->SetSharedMesh(Mesh::FromParts({cap}));
  ASSERT_EQ(other->Bones().size(), 1u);
  // The bone must be the copy's own Head. One from the original would move the cap with the wrong
  // robot.
  EXPECT_EQ(other->Bones()[0], copy->Child("Body/Head"));
}

TEST_F(MeshTest, OwnMaterialIsMadeOnceAndKept) {
  const Ref<Material> shared = Material::Create("Lit/Rim");
  shared->SetFloat("_RimPower", 0.8f);
  const Ref<MeshRenderer> first = Object::Create("First")->Add<MeshRenderer>();
  const Ref<MeshRenderer> second = Object::Create("Second")->Add<MeshRenderer>();
  first->SetSharedMaterial(shared);
  second->SetSharedMaterial(shared);

  const Ref<Material> own = first->Material();
  EXPECT_FALSE(own == shared);
  EXPECT_EQ(own->Shader(), "Lit/Rim");
  // A second call returns the material made by the first one instead of copying again, so changes
  // to it add up.
  EXPECT_EQ(first->Material()->InstanceId(), own->InstanceId());
  own->SetFloat("_RimPower", 2);
  EXPECT_FLOAT_EQ(second->SharedMaterial()->GetFloat("_RimPower"), 0.8f);
  // The renderer has one material, so index 1 is out of range.
  EXPECT_THROW(first->Material(1), OutOfRange);

  // A copy of the object must not lose its look when the first one ends.
  const Ref<MeshRenderer> copy = Clone(first);
  Destroy(first->Owner());
  Run();
  // The own material ends with its renderer. The copy therefore needs another one that took over
  // the changed value of 2.
  EXPECT_FALSE(own);
  ASSERT_TRUE(copy->SharedMaterial());
  EXPECT_FLOAT_EQ(copy->SharedMaterial()->GetFloat("_RimPower"), 2);
}

}  // namespace
