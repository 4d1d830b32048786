/*
 * Checks how materials, renderers and meshes are read from content and what they hold afterwards.
 * Materials and templates are written as YAML and loaded through the asset cache, while meshes
 * also come from OBJ text or from parts of solids. The renderer tests follow who shares a material
 * and when a renderer gets one of its own.
 */
#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshFile.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Solids.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

TEST(Material, IsReadFromContent) {
    TestClient client;
    TestContent content;
    content.Write("pictures/Rune.png", Picture(8, 8).EncodePng());
    content.Write("materials/Glow.yaml", R"(
shader: FX/FX_Master_Additive_01
order: 3100
keywords: [TEX2_ON]
floats: {_alpha: 0.5}
colours: {_TintColor: "#FF8000"}
textures: {_Tex1: {picture: Rune, scale: [2, 1]}, _Tex2: {picture: Missing}}
)");
    auto glow = AssetCache::Load<Material>("Glow");
    ASSERT_TRUE(glow);
    EXPECT_EQ(glow->ShaderName(), "FX/FX_Master_Additive_01");
    EXPECT_EQ(glow->Order(), 3100);
    EXPECT_TRUE(glow->IsKeywordOn("TEX2_ON"));
    EXPECT_FALSE(glow->IsKeywordOn("TEX3_ON"));
    EXPECT_EQ(glow->Float("_alpha"), 0.5f);
    EXPECT_EQ(glow->Float("_Tex2_Brightness"), 1) << "the shader's own value";
    EXPECT_EQ(glow->Texture("_Tex1"), AssetCache::Load<Texture>("Rune"));
    EXPECT_EQ(glow->TextureScale("_Tex1"), (Vector2{2, 1}));
    EXPECT_EQ(glow->Texture("_Tex2"), Texture::StandIn());
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST(Material, IgnoresWhatItsShaderDoesNotKnow) {
    TestClient client;
    auto glow = Make<Material>("FX/FX_Master_Additive_01");
    glow->SetFloat("_Unknown", 1);
    glow->SetKeyword("UNKNOWN_ON", true);
    EXPECT_FALSE(glow->HasProperty("_Unknown"));
    EXPECT_EQ(glow->Float("_Unknown"), 0);
    EXPECT_FALSE(glow->IsKeywordOn("UNKNOWN_ON"));
}

TEST(Renderer, ChangesOfItsOwnMaterialReachNobodyElse) {
    TestClient client;
    auto shared = Make<Material>("Card/Front");
    auto card = client.Add<MeshRenderer>(), other = client.Add<MeshRenderer>();
    // Without a shared material there is nothing to make an own one from.
    EXPECT_FALSE(card->OwnMaterial());
    card->SetSharedMaterial(shared);
    other->SetSharedMaterial(shared);

    // The first call makes a copy of the shared material and later calls return that same copy.
    // The changes below therefore leave the shared one, and the other renderer, as they were.
    auto own = card->OwnMaterial();
    EXPECT_EQ(card->OwnMaterial(), own);
    own->SetFloat("_Brightness", 0);
    own->SetKeyword("INNER_BORDER_ON", true);
    EXPECT_EQ(shared->Float("_Brightness"), 1);
    EXPECT_FALSE(shared->IsKeywordOn("INNER_BORDER_ON"));
    EXPECT_EQ(other->SharedMaterial(), shared);

    // The copied object takes the values of this moment. Brightness was 0 then, so the 0.5 set on
    // the original afterwards does not reach it.
    auto copy = SceneObject::Copy(card->Object())->GetComponent<MeshRenderer>();
    own->SetFloat("_Brightness", 0.5f);
    EXPECT_EQ(copy->OwnMaterial()->Float("_Brightness"), 0);

    auto premium = Make<Material>("Card/Front");
    // A material given from outside is copied before it is changed, so premium keeps its 1. One
    // that came from OwnMaterial is taken back as it is, as the last lines show.
    card->SetOwnMaterial(premium);
    card->OwnMaterial()->SetFloat("_Brightness", 0);
    EXPECT_EQ(premium->Float("_Brightness"), 1);
    card->SetOwnMaterial(own);
    EXPECT_EQ(card->OwnMaterial(), own);
}

TEST(Renderer, IsAuthoredInTemplates) {
    TestClient client;
    TestContent content;
    content.Write("meshes/Plate.yaml", "{shape: RoundedRectangle, size: [2, 3], radius: 0.2}");
    content.Write("materials/Front.yaml", "shader: Card/Front");
    content.Write("templates/Stage.yaml", R"(
Stage:
  components: {MeshRenderer: {mesh: Plate, materials: [Front], castsShadows: true, colour: "#FF0000"}}
  children:
    Eye:
      components: {Camera: {layers: [UI, 3DUI], clear: DepthOnly, orthographic: true}}
)");
    auto stage = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Stage"));
    auto plate = stage->GetComponent<MeshRenderer>();
    // Extents are half the size: 2 by 3 gives 1 by 1.5, and a flat shape has no depth.
    EXPECT_EQ(plate->WorldBounds().Extents, Vector3(1, 1.5f, 0));
    EXPECT_EQ(plate->SharedMaterial()->ShaderName(), "Card/Front");
    EXPECT_TRUE(plate->CastsShadows());
    EXPECT_EQ(plate->Colour(), (Colour{1, 0, 0}));
    auto camera = stage->GetComponentInChildren<Camera>();
    EXPECT_EQ(camera->LayerMask(), Layers::MaskOf({Layers::UI, Layers::UI3D}));
    EXPECT_EQ(camera->Clear(), CameraClear::DepthOnly);
}

TEST(Mesh, IsReadFromObj) {
    // The face with four corners becomes two triangles and the last face is one, which makes 9
    // indices. Its negative numbers count back from the latest vertex, so -4 is the first of four.
    // It has no texture points and shares no vertices with the other face: 4 + 3 = 7. The sign of
    // z is turned, so -2 becomes 2.
    Ptr<Mesh> mesh = ReadObj("v 0 0 0\nv 1 0 0\nv 1 1 -2\nv 0 1 0\nvt 0 0\nvt 1 1\nf 1/1 2/2 3/2 4/1\nf -4 -3 -2\n");
    EXPECT_EQ(mesh->Triangles().size(), 9u);
    EXPECT_EQ(mesh->Vertices().size(), 7u);
    EXPECT_EQ(mesh->Vertices()[2].Position, Vector3(1, 1, 2));
    EXPECT_EQ(mesh->Vertices()[2].TexturePoint, (Vector2{1, 1}));
    // In turn: nothing at all, no face, no vertices, a number beyond the end, a 0 where counting
    // starts at 1, and a texture point that does not exist.
    for (const char* broken : {"", "v 0 0 0", "f 1 2 3", "v 0 0 0\nf 1 2 9", "v 0 0 0\nf 0 0 0", "v 0 0 0\nf 1/5 1 1"})
        EXPECT_THROW(ReadObj(broken), std::runtime_error) << broken;
}

TEST(Mesh, SolidsHaveTheirSizeAndFaceOutwards) {
    // All four come out equally large. The turned one reaches this by its profile, whose radius of
    // 1 is stretched by 2 along x and by 1 along z.
    const SolidPart parts[] = {
        {.size = {4, 1, 2}},
        {.size = {4, 1, 2}, .radius = 0.3f, .bevel = 0.2f},
        {.shape = SolidShape::Pillow, .size = {4, 1, 2}},
        {.shape = SolidShape::Turned, .size = {2, 1, 1}, .profile = {{0, -0.5f}, {1, -0.5f}, {1, 0.5f}, {0, 0.5f}}},
    };
    for (const SolidPart& part : parts) {
        Ptr<Mesh> mesh = MakeSolid({&part, 1});
        EXPECT_LT(Distance(mesh->LocalBounds().Extents, {2, 0.5f, 1}), 0.001f);
        // The solids lie around the origin, so a normal that faces outwards points the same way as
        // its vertex. An inward one would give a negative product.
        for (const MeshVertex& vertex : mesh->Vertices())
            EXPECT_GT(Dot(vertex.Normal, vertex.Position), 0);
    }
    const SolidPart withoutProfile{.shape = SolidShape::Turned};
    EXPECT_THROW(MakeSolid({&withoutProfile, 1}), std::runtime_error);
}

TEST(Renderer, BoundsFollowTheObject) {
    TestClient client;
    auto square = client.Add<MeshRenderer>();
    square->SetMesh(Mesh::Quad());
    square->Transform().SetPosition({1, 2, 3});
    square->Transform().SetLocalScale({4, 2, 1});
    square->Transform().SetEulerAngles({0, 0, 90});
    Bounds bounds = square->WorldBounds();
    EXPECT_EQ(bounds.Centre, Vector3(1, 2, 3));
    // The scaled square measures 4 by 2, with extents 2 and 1. A quarter turn about z swaps them,
    // and the tolerance takes up the rounding of the rotation.
    EXPECT_LT(Distance(bounds.Extents, {1, 2, 0}), 1e-5f);
}

}  // namespace
