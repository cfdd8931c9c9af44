/*
 * Checks what drawing features do by comparing two pictures of one small scene. For each case in
 * kCases the test builds a Yard, applies the case's first step, captures a picture, applies the
 * second step on top of it and captures another. Between then sorts the change of colour at a few
 * places, so a case can also say where nothing may change. Many settings live in shared objects
 * outside the yard, which is why its destructor puts them back before the next case.
 */
#include <gtest/gtest.h>

#include "host/draw/BatchGroup.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/light/Environment.h"
#include "host/draw/light/ReflectionProbe.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"

using namespace host;

namespace {

constexpr Color kRed{1, 0, 0, 1};
constexpr Color32 kRedBytes{255, 0, 0, 255};

// Places of the yard, as the camera sees them from above. The sun stands at 45 degrees in the west.
constexpr Vec2 kRoof{-4, 0}, kShadow{-1, 0}, kOpen{4, 0}, kSky{7.5f, 0};
// The picture has ten pixels to a unit and the roof ends at x = -3, pixel 50. The rim lies in
// pixel 48, the edge in pixel 50, just past the end, and the place beside the roof in pixel 52.
// The shadow ends at x = 0, so kShadowEdge is just outside it.
constexpr Vec2 kRoofRim{-3.15f, 0}, kRoofEdge{-2.95f, 0}, kBesideRoof{-2.75f, 0}, kShadowEdge{0.1f, 0};

// Runs whatever function a case gives it at the chosen event. Even an empty one counts: a case
// adds it after the post effects, so that these are no longer the last step.
class Step : public RenderPass {
 public:
  Step(PassEvent event, std::function<void(PassContext&)> run) : RenderPass("step", event), run_(std::move(run)) {}
  void Run(PassContext& context) override { run_(context); }

 private:
  std::function<void(PassContext&)> run_;
};

// Follows one bone.
class Puppet : public Renderer {
 public:
  // The same box whatever the bones do, so moving them doesn't change what Begin is asked.
  host::Bounds Bounds() const override { return {Vec3(0), Vec3(10)}; }
  void Collect(DrawList& list) override {
    if (!list.Begin(*this, Bounds())) return;
    list.Bones(bones);
    list.AddMesh(*mesh, 0, *SharedMaterial(), transform()->World());
  }
  Mesh* mesh = nullptr;
  std::vector<Mat4> bones;
};

// A grey ground, and three units above it a white roof, two units a side.
struct Yard {
  Yard() {
    camera = Add<Camera>({0, 10, 0});
    // Looks straight down, and being orthographic shows things at their own x whatever their
    // height. From y = 10 the ground is at depth 10 and the roof at depth 7, numbers that the fog,
    // the shadow distance and the depth formula build on.
    camera->transform()->EulerAngles({90, 0, 0});
    camera->Orthographic(true);
    camera->OrthographicSize(4);
    camera->BackgroundColor({0, 0, 0, 1});
    camera->RenderPostProcessing(true);
    sun = Add<Light>({});
    // The light moves one unit east for each unit down. From a height of 3 the roof, x from -5 to
    // -3, throws its shadow on x from -2 to 0, with kShadow in the middle.
    sun->transform()->Rotation(LookRotation({1, -1, 0}));
    sun->Intensity(0.8f);
    square = Make<Mesh>();
    square->Vertices(std::array{Vec3(-1, 0, -1), Vec3(-1, 0, 1), Vec3(1, 0, 1), Vec3(1, 0, -1)});
    square->Triangles(std::array{0, 1, 2, 0, 2, 3});
    square->RecalculateNormals();
    for (int set : {0, 1}) square->Uvs(std::array{Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}, set);
    ground = Show({0, 0, 0}, Make<Material>("Lit"));
    // Reaches 7 to the east and west while the view reaches 8, which leaves a strip of background
    // for kSky at 7.5.
    ground->transform()->LocalScale({7, 1, 7});
    ground->SharedMaterial()->SetColor("_BaseColor", {0.5f, 0.5f, 0.5f, 1});
    roof = Show({-4, 3, 0}, paint = Make<Material>("Lit"));
    // In a layer mask the roof is 1 << 2 = 4: a mask of 1 leaves it out, 7 takes it in and 4 means
    // it without the ground.
    roof->gameObject()->Layer(2);
    // Takes in the ground at depth 10. The case that shortens it to 9 puts the ground out of
    // reach.
    pipeline.shadowDistance = 20;
    pipeline.mainLightShadowmapResolution = 128;
  }
  // The scene goes first, since its components point to meshes and materials in things. The rest
  // undoes what cases change in shared state: the pipeline, environment, quality, shader globals
  // and keywords, and the culling. A setting of that kind that isn't reset here would leak into
  // the cases that follow.
  ~Yard() {
    Scene::UnloadAll();
    for (const auto& thing : things) DestroyNow(thing);
    PipelineAsset::Use(nullptr);
    environment = {};
    quality = {};
    Shader::Globals().Clear();
    Shader::GlobalKeywords() = {};
    Graphics::InvertCulling(false);
    RunDestroys();
  }

  template <class T, class... Args>
  T* Make(Args... args) {
    // The reference in things keeps the object, and the plain pointer serves until the yard ends.
    // Arguments are taken by value, so a literal such as "Lit" arrives as a const char*.
    return static_cast<T*>(things.emplace_back(new T(args...)).get());
  }
  template <class T>
  T* Add(Vec3 at) {
    GameObject* object = GameObject::Create("thing");
    object->transform()->Position(at);
    return object->AddComponent<T>();
  }
  MeshRenderer* Show(Vec3 at, Material* material) {
    auto* renderer = Add<MeshFilter>(at)->gameObject()->AddComponent<MeshRenderer>();
    renderer->GetComponent<MeshFilter>()->SharedMesh(square);
    renderer->SharedMaterial(material);
    return renderer;
  }
  Texture* Plain(Color32 color) { return Make<Texture>(Picture(2, 2, color)); }
  Texture* Cube(Color32 color) {
    auto* cube = Make<Texture>(1, 1, TextureFormat::Rgba8, false, true);
    for (int face = 0; face < 6; ++face) cube->SetPixels(0, 0, 1, 1, std::array{color}, face);
    return cube;
  }
  Light* Lamp(Vec3 at) {
    Light* lamp = Add<Light>(at);
    lamp->Kind(LightType::Point);
    // With this range a lamp at {4, 1, 0} lights kOpen but reaches neither kShadow, about 5 away,
    // nor the ground's corners, nearly 8 away. So its light is lost on the ground when lamps are
    // worked out by the vertex.
    lamp->Range(3);
    lamp->Intensity(2);
    return lamp;
  }
  template <class T>
  T& Effect() {
    // One volume serves all effects and is made for the first of them. Cases call this again for
    // the same effect to set its next value, and count on the earlier values being kept.
    if (!volume) volume = Add<Volume>({});
    return volume->Profile().Add<T>(true);
  }
  // Fills the picture with a formula of uv.
  void ShowAtEnd(const std::string& declarations, const std::string& formula) {
    // Draws over the whole picture before the post effects. A comparison as formula turns into
    // white where it holds and black elsewhere: abs(EyeDepth(uv) - 7.0) < 0.01 is true on the roof
    // at depth 7 and false on the ground at depth 10.
    Shader* shader =
        Shader::Add("formula",
                    "_ZTest 0\n#vertex\nout vec2 uv;\nvoid main() { gl_Position = vec4(position, 1.0); uv = uv0.xy; }\n"
                    "#fragment\nin vec2 uv;\n" +
                        declarations + "\nvoid main() { pixel = vec4(" + formula + "); }\n");
    things.emplace_back(shader);
    Material* material = Make<Material>(shader);
    camera->AddPass(std::make_shared<Step>(PassEvent::BeforePost, [=](PassContext& c) { c.Blit(nullptr, nullptr, material); }));
  }

  void Shadows() { sun->Shadows(LightShadows::Hard); }
  void Fog() {
    environment.fog = true;
    environment.fogColor = kRed;
    // By depth the fog begins behind the roof, which is at 7, and has gone half its way at the
    // ground: (10 - 8) / (12 - 8) = 0.5.
    environment.fogStartDistance = 8;
    environment.fogEndDistance = 12;
  }
  // Low on the ground, in the east.
  void Mist() {
    auto* mask = Make<Texture>(Picture(2, 1, Color32{0, 0, 0, 255}));
    mask->SetPixels(1, 0, 1, 1, std::array{kRedBytes});
    mask->FilterMode(Filter::Point);
    mask->WrapMode(Wrap::Clamp);
    PropertyBlock& globals = Shader::Globals();
    globals.SetTexture("_ExponentialFogMask1", mask);
    globals.SetColor("_MistColor", kRed);
    // Lays the mask over x from -8 to 8: kShadow falls at (-1 + 8) / 16 = 0.44, in the black half,
    // and kOpen at 0.75, in the red one. When the mist is worked out by the vertex, the ground's
    // corners are blended instead, which brings red to kShadow.
    globals.SetVector("_MistPlace", {-8, -8, 16, 16});
    globals.SetVectorArray("_MistLayers", std::array{Vec4(0), Vec4(1, 0, 0.1f, 100)});
  }
  void Veil(const char* keyword) {
    // paint changes along with the roof's material, so that later steps of the case reach the new
    // one.
    roof->SharedMaterial(paint = Make<Material>("effect"));
    paint->EnableKeyword(keyword);
  }
  void Sky() {
    environment.skybox = Make<Material>("skybox");
    // The camera looks down, so the lower half of the sky is what shows beside the ground.
    environment.skybox->SetColor("_GroundColor", kRed);
  }
  void Lightmap() {
    environment.lightmaps = {{Plain({150, 150, 150, 255})}};
    ground->LightmapIndex(0);
  }
  void Bake(LightmapBakeType type, MixedLightingMode mode) { sun->BakingOutput({0, 0, type, mode, true}); }
  void Probes() {
    environment.lightProbes = Make<LightProbes>();
    // One probe for the whole scene, with a little red and no direction. Its occlusion of 0 says
    // that the baked sun doesn't reach it, which matters once Bake has marked the sun.
    environment.lightProbes->probes.emplace_back().light(0, 0) = 0.2f;
    environment.lightProbes->probes[0].occlusion = Vec4(0);
    // Leaves the probe to the roof, so kOpen must stay as it was.
    ground->UseLightProbes(false);
  }
  // Almost along the sun's rays, from far above to far below the ground: its shadow falls on the open place.
  void Plank() {
    // A ray of the sun through {x, y} meets the ground at x + y. The middle gives -96 + 100 = 4,
    // kOpen, and the slight turn away from 45 degrees lets the sum run from 2 at the upper end to
    // 6 at the lower one, so the plank has some width to cast.
    MeshRenderer* plank = Show({-96, 100, 0}, paint);
    plank->transform()->EulerAngles({0, 0, -44.715f});
    plank->transform()->LocalScale({284, 1, 1});
    // At x = 4 the plank hangs about 1 above the ground and would hide the open place if it were
    // drawn itself.
    plank->CastShadows(ShadowCastingMode::ShadowsOnly);
  }
  // In the roof's place by both its bones; by the heavier alone it lies further west.
  void Skinned() {
    // The lighter weight stands first: 0.25 * 2 + 0.75 * -6 = -4, the roof's x. With one weight
    // the case expects the square at -6, so it must be the heavier that stays and not the first.
    square->BoneWeights(std::vector(4, Vec4(0, 1, 0, 0)), std::vector(4, Vec4(0.25f, 0.75f, 0, 0)));
    auto* puppet = Add<Puppet>({0, 3, 0});
    puppet->mesh = square;
    puppet->SharedMaterial(paint);
    puppet->bones.assign(2, Mat4(1));
    puppet->bones[0][3].x = 2;
    puppet->bones[1][3].x = -6;
  }
  // Its own shader draws nothing, so what is seen is the fallback.
  void FineGround() {
    things.emplace_back(Shader::Add("fine",
                                    "lod 300\nfallback Lit\n_BaseColor 0.5 0.5 0.5 1\n#vertex\n"
                                    "void main() { gl_Position = vec4(0.0); }\n#fragment\nvoid main() {}\n"));
    // No colour is set here, so the grey comes from the default in "fine" and has to survive the
    // step to the fallback. The cases force that step by allowing levels up to 200, below the
    // shader's 300.
    ground->SharedMaterial(Make<Material>("fine"));
  }
  void Mirror() { paint->EnableKeyword("_REFLECTION"); }
  void Levels() {
    auto* group = roof->gameObject()->AddComponent<LodGroup>();
    group->Size(2);  // a quarter of the picture's height
    // 0.25 is below the level's 0.3, so nothing is shown. A bias of 1.5 lifts it to 0.375 and the
    // roof comes back.
    group->Levels({{0.3f, {roof}}});
  }
  void Batch(Shading shading) {
    roof->Enabled(false);
    // Of the two instances only number 1 is chosen, the one at x = -4 in the place of the disabled
    // roof. Number 0 at x = 4 would cover kOpen if the choice were ignored.
    batches.emplace([](BatchGroup::Culling& culling) {
      culling.visibleIndices[0] = 1;
      culling.batches[0].visibleCount = 1;
    });
    batches->AddBatch({square, 0, paint, 0, shading.castShadows, shading.receiveShadows, {Vec3(0), Vec3(8)}, 2});
    batches->Matrices(0)[0][3] = {4, 3, 0, 1};
    batches->Matrices(0)[1][3] = {-4, 3, 0, 1};
  }

  std::vector<Ref<Object>> things;
  // References to the settings in force when the yard is made, so a change through them acts on
  // the drawing and outlives the yard unless the destructor undoes it.
  PipelineAsset& pipeline = PipelineAsset::Current();
  Environment& environment = Environment::Current();
  RenderQuality& quality = RenderQuality::Current();
  Camera* camera;
  Light* sun;
  Mesh* square;
  Material* paint;
  MeshRenderer *ground, *roof;
  Volume* volume = nullptr;
  std::optional<BatchGroup> batches;
};

enum Change { kSame, kDarker, kBrighter, kRedder };

// Redness is asked first and wins over brightness: from {128, 128, 128} to {130, 90, 90}, red -
// green is 2 + 38 = 40, so that is redder although green fell. Otherwise green alone decides, and
// a change of up to 6 either way is the same.
Change Between(Color32 a, Color32 b) {
  int red = b.r - a.r, green = b.g - a.g;
  if (red - green > 20) return kRedder;
  return green < -6 ? kDarker : green > 6 ? kBrighter : kSame;
}

// given and then are plain function pointers, so the steps can't capture and take what they change
// from the yard or from shared state. then acts on what given has left.
struct Case {
  const char* name;
  void (*given)(Yard&);
  void (*then)(Yard&);
  std::vector<std::pair<Vec2, Change>> expected;
};

// An empty DO() still makes a valid step that does nothing. Taking any number of arguments lets
// commas stand in a step.
#define DO(...) [](Yard& y) { __VA_ARGS__; }

// clang-format off
const Case kCases[] = {
    {"shadows", DO(), DO(y.Shadows()), {{kShadow, kDarker}, {kOpen, kSame}, {kRoof, kSame}}},
    {"shadows without biases", DO(y.pipeline.shadowDepthBias = y.pipeline.shadowNormalBias = 0), DO(y.sun->Shadows(LightShadows::Soft)), {{kShadow, kDarker}, {kOpen, kSame}}},
    {"soft shadows", DO(y.Shadows(), y.pipeline.mainLightShadowmapResolution = 64, y.pipeline.shadowNormalBias = 0), DO(y.sun->Shadows(LightShadows::Soft)), {{kShadowEdge, kDarker}, {kShadow, kSame}}},
    {"pipeline without shadows", DO(y.Shadows()), DO(y.pipeline.supportsMainLightShadows = false), {{kShadow, kBrighter}}},
    {"shadow strength", DO(y.Shadows()), DO(y.sun->ShadowStrength(0.5f)), {{kShadow, kBrighter}, {kOpen, kSame}}},
    {"shadow distance", DO(y.Shadows()), DO(y.pipeline.shadowDistance = 9), {{kShadow, kBrighter}}},
    {"depth bias", DO(y.Shadows()), DO(y.pipeline.shadowDepthBias = 40), {{kShadow, kBrighter}}},
    {"normal bias", DO(y.Shadows()), DO(y.pipeline.shadowNormalBias = 40), {{kShadow, kBrighter}}},
    {"casts none", DO(y.Shadows()), DO(y.roof->CastShadows(ShadowCastingMode::Off)), {{kShadow, kBrighter}, {kRoof, kSame}}},
    {"only casts", DO(y.Shadows()), DO(y.roof->CastShadows(ShadowCastingMode::ShadowsOnly)), {{kShadow, kSame}, {kRoof, kDarker}}},
    {"casts with its back", DO(y.Shadows(), y.roof->transform()->EulerAngles({180, 0, 0})), DO(y.roof->CastShadows(ShadowCastingMode::TwoSided)), {{kShadow, kDarker}}},
    {"receives none", DO(y.Shadows()), DO(y.ground->ReceiveShadows(false)), {{kShadow, kBrighter}}},
    {"transparents receive none", DO(y.Shadows(), y.ground->SharedMaterial()->RenderQueue(3000)), DO(y.pipeline.RendererAt().shadowTransparentReceive = false), {{kShadow, kBrighter}}},
    {"caster far out of sight", DO(y.Shadows()), DO(y.Show({-296, 300, 0}, y.paint)), {{kOpen, kDarker}}},
    {"shadow near plane", DO(y.Shadows(), y.Plank()), DO(y.sun->ShadowNearPlane(1000)), {{kOpen, kDarker}, {kShadow, kSame}}},
    {"cut-out caster", DO(y.Shadows(), y.paint->SetColor("_BaseColor", {1, 1, 1, 0})), DO(y.paint->EnableKeyword("_ALPHATEST_ON")), {{kShadow, kBrighter}}},
    {"instances cast", DO(y.Shadows()), DO(Graphics::DrawMesh(y.square, 0, y.paint, Compose({1, 3, 0}, {1, 0, 0, 0}, Vec3(1)))), {{kOpen, kDarker}}},
    {"instances cast none", DO(y.Shadows()), DO(Graphics::DrawMesh(y.square, 0, y.paint, Compose({1, 3, 0}, {1, 0, 0, 0}, Vec3(1)), nullptr, 0, nullptr, {ShadowCastingMode::Off})), {{kOpen, kSame}, {{1, 0}, kBrighter}}},
    {"batches show what is chosen", DO(y.Shadows()), DO(y.Batch({})), {{kRoof, kSame}, {kShadow, kSame}, {kOpen, kSame}}},
    {"batches cast none", DO(y.Shadows()), DO(y.Batch({ShadowCastingMode::Off})), {{kRoof, kSame}, {kShadow, kBrighter}}},

    {"sun's layers", DO(y.Shadows()), DO(y.sun->CullingMask(1)), {{kRoof, kDarker}, {kOpen, kSame}, {kShadow, kBrighter}}},
    {"a brighter sun for layers out of sight", DO(y.camera->CullingMask(7)), DO(y.Add<Light>({})->CullingMask(8)), {{kOpen, kSame}, {kRoof, kSame}}},
    {"a lamp, brighter than the sun", DO(), DO(y.Lamp({4, 1, 0})), {{kOpen, kBrighter}, {kShadow, kSame}, {kRoof, kSame}}},
    {"lamp's layers", DO(), DO(y.Lamp({4, 1, 0})->CullingMask(4)), {{kOpen, kSame}}},
    {"lamps on instances", DO(y.Batch({}), y.sun->Intensity(0)), DO(y.Lamp({-4, 4, 0})), {{kRoof, kBrighter}}},
    {"most lamps", DO(y.Lamp({4, 1, 0}), y.Lamp({-1, 1, 0})->Intensity(1)), DO(y.pipeline.maxAdditionalLightsCount = 1), {{kShadow, kDarker}, {kOpen, kSame}}},
    {"lamps by the vertex", DO(y.Lamp({4, 1, 0}), y.Lamp({-4, 4, 0}), y.sun->Intensity(0)), DO(y.pipeline.additionalLightsRenderingMode = AdditionalLightsMode::PerVertex), {{kOpen, kDarker}}},
    {"three-colour ambient", DO(y.environment.ambientSkyColor = kRed), DO(y.environment.ambientMode = AmbientMode::Trilight), {{kOpen, kRedder}}},
    {"ambient of the sky", DO(y.Sky()), DO(y.environment.ambientMode = AmbientMode::Skybox), {{kOpen, kBrighter}, {kSky, kSame}}},
    {"figures' ambient", DO(y.paint->EnableKeyword("_ROLE")), DO(Shader::Globals().SetColor("_RoleAmbientColor", kRed)), {{kRoof, kRedder}, {kOpen, kSame}}},
    {"figures' harmonics", DO(y.paint->EnableKeyword("_ROLE"), Shader::Globals().SetVector("_RoleAmbientSHAr", {0, 1, 0, 0})), DO(Shader::GlobalKeywords().EnableKeyword("_ROLE_GI_TRILIGHT")), {{kRoof, kRedder}, {kOpen, kSame}}},
    {"linear fog", DO(), DO(y.Fog()), {{kOpen, kRedder}, {kRoof, kSame}}},
    {"exponential fog", DO(y.Fog(), y.environment.fogDensity = 0.05f), DO(y.environment.fogMode = FogMode::Exponential), {{kRoof, kRedder}}},
    {"squared fog", DO(y.Fog(), y.environment.fogDensity = 0.05f, y.environment.fogMode = FogMode::Exponential), DO(y.environment.fogMode = FogMode::ExponentialSquared), {{kRoof, kBrighter}}},
    {"fog lies low", DO(y.Fog(), y.environment.fogStartDistance = 0), DO(Shader::Globals().SetVector("_heightFog", {1, 1, 1, 0})), {{kRoof, kBrighter}, {kOpen, kSame}}},
    {"mist lies where its mask says", DO(), DO(y.Mist()), {{kOpen, kRedder}, {kShadow, kSame}}},
    {"mist lies low", DO(y.roof->transform()->Position({4, 3, 0})), DO(y.Mist()), {{kOpen, kSame}}},
    {"mist by the vertex", DO(y.Mist()), DO(Shader::GlobalKeywords().EnableKeyword("_EXP_HEIGHT_FOG_VERTEX_LOW")), {{kShadow, kRedder}}},
    {"skybox", DO(y.Sky()), DO(y.camera->Clear(ClearFlags::Skybox)), {{kSky, kRedder}, {kOpen, kSame}}},
    {"reflection cube", DO(y.Mirror(), y.environment.customReflection = y.Cube(kRedBytes)), DO(y.environment.defaultReflectionMode = ReflectionMode::Custom), {{kRoof, kRedder}}},
    {"reflection's colour fades to nothing", DO(y.Mirror(), y.environment.customReflection = y.Cube({255, 255, 255, 255}), y.environment.defaultReflectionMode = ReflectionMode::Custom), DO(Shader::Globals().SetVector("_EnvironmentReflectionColor", Vec4(0))), {{kRoof, kDarker}}},
    {"probe anchor", DO(y.Mirror()), DO(auto* probe = y.Add<ReflectionProbe>({0, -50, 0}); probe->CustomTexture(y.Cube(kRedBytes)), y.roof->ProbeAnchor(probe->transform())), {{kRoof, kRedder}}},
    {"light probes", DO(), DO(y.Probes()), {{kRoof, kRedder}, {kOpen, kSame}}},
    {"probes hide a baked sun", DO(y.Probes()), DO(y.Bake(LightmapBakeType::Mixed, MixedLightingMode::Shadowmask)), {{kRoof, kDarker}, {kOpen, kSame}}},
    {"lightmap", DO(), DO(y.Lightmap()), {{kOpen, kBrighter}, {kRoof, kSame}}},
    {"lightmap's place", DO(y.Lightmap(), y.environment.lightmaps[0].lightmapColor->SetPixels(0, 0, 1, 1, std::array{kRedBytes})), DO(y.ground->LightmapScaleOffset({0, 0, 0.25f, 0.25f})), {{kOpen, kRedder}}},
    {"lightmap's direction", DO(y.Lightmap()), DO(y.environment.lightmaps[0].lightmapDir = y.Plain({255, 128, 128, 255})), {{kOpen, kDarker}}},
    {"light from where a surface faces", DO(y.Lightmap()), DO(y.environment.lightmaps[0].lightmapDir = y.Plain({128, 255, 128, 255})), {{kOpen, kSame}}},
    {"bounce intensity", DO(y.Lightmap(), y.Bake(LightmapBakeType::Mixed, MixedLightingMode::IndirectOnly)), DO(y.sun->BounceIntensity(0.5f)), {{kOpen, kDarker}, {kRoof, kSame}}},
    {"lightmap holds the sun", DO(y.Lightmap(), y.Shadows()), DO(y.Bake(LightmapBakeType::Mixed, MixedLightingMode::Subtractive)), {{kOpen, kDarker}, {kShadow, kDarker}, {kRoof, kSame}}},
    {"shadow mask", DO(y.Lightmap(), y.environment.lightmaps[0].shadowMask = y.Plain({0, 255, 255, 255})), DO(y.Bake(LightmapBakeType::Mixed, MixedLightingMode::Shadowmask)), {{kOpen, kDarker}}},

    {"_BaseMap", DO(), DO(y.paint->SetTexture("_BaseMap", y.Plain(kRedBytes))), {{kRoof, kRedder}}},
    {"_MainTex", DO(), DO(y.paint->SetTexture("_MainTex", y.Plain(kRedBytes))), {{kRoof, kRedder}}},
    {"_CHANGECOLOR", DO(y.paint->SetColor("_ChangeColor", kRed)), DO(y.paint->EnableKeyword("_CHANGECOLOR")), {{kRoof, kRedder}}},
    {"_Diffuse_Color", DO(), DO(y.paint->SetColor("_Diffuse_Color", kRed)), {{kRoof, kRedder}}},
    {"_Diffuse_Color of an effect", DO(y.roof->SharedMaterial(y.paint = y.Make<Material>("effect"))), DO(y.paint->SetColor("_Diffuse_Color", kRed)), {{kRoof, kRedder}}},
    {"_PosAndSize", DO(Texture* map = y.Plain({255, 255, 255, 255}); map->SetPixels(0, 0, 1, 1, std::array{kRedBytes}), y.paint->SetTexture("_BaseMap", map), y.paint->EnableKeyword("_BLEND_TERRAIN"), y.paint->SetVector("_PosAndSize", {-34, -30, 40, 40})), DO(y.paint->SetVector("_PosAndSize", {-14, -10, 40, 40})), {{kRoof, kRedder}}},
    {"_FadeFactor", DO(y.Veil("_FADE_WITH_HEIGHT")), DO(Shader::Globals().SetFloat("_FadeFactor", 1)), {{kRoof, kBrighter}}},
    {"_ClickStep", DO(y.Veil("_CLEAR_IN_STEPS")), DO(y.paint->SetFloat("_ClickStep", 1)), {{kRoof, kDarker}}},
    {"_HidePercent", DO(y.Shadows()), DO(y.paint->SetFloat("_HidePercent", 1)), {{kRoof, kDarker}, {kShadow, kBrighter}}},
    {"too small for its levels", DO(), DO(y.Levels()), {{kRoof, kDarker}}},
    {"level bias", DO(y.Levels()), DO(y.quality.lodBias = 1.5f), {{kRoof, kBrighter}}},
    {"bones move a mesh and its shadow", DO(y.Shadows(), y.roof->Enabled(false)), DO(y.Skinned()), {{kRoof, kBrighter}, {kShadow, kDarker}, {kOpen, kSame}}},
    {"one bone a vertex", DO(y.roof->Enabled(false), y.Skinned()), DO(y.quality.skinWeights = 1), {{kRoof, kDarker}, {{-6, 0}, kBrighter}}},
    {"a fallback brings its own values", DO(y.quality.maximumShaderLod = 200), DO(y.FineGround()), {{kOpen, kSame}}},
    {"a fallback is lit as what it is", DO(y.quality.maximumShaderLod = 200, y.FineGround()), DO(y.Shadows(), y.Lamp({4, 1, 0})), {{kShadow, kDarker}, {kOpen, kBrighter}}},

    {"render scale", DO(), DO(y.pipeline.renderScale = 0.25f), {{kRoofRim, kDarker}, {kRoof, kSame}, {kOpen, kSame}}},
    {"render scale ignored", DO(y.camera->IgnoreRenderScale(true)), DO(y.pipeline.renderScale = 0.25f), {{kRoofRim, kSame}}},
    {"render scale over another's picture", DO(y.camera->Clear(ClearFlags::Depth), y.Add<Camera>({0, 99, 0})->Depth(-1)), DO(y.pipeline.renderScale = 0.5f), {{kSky, kSame}, {kRoof, kSame}}},
    {"several samples", DO(y.roof->transform()->Position({-3.96f, 3, 0})), DO(y.pipeline.msaaSampleCount = 4), {{kRoofEdge, kBrighter}, {kRoof, kSame}}},
    {"smoothed edges", DO(y.roof->transform()->EulerAngles({0, 45, 0})), DO(y.camera->Antialiasing(AntialiasingMode::Fast)), {{{-3.25f, 0.75f}, kBrighter}, {kRoof, kSame}, {kOpen, kSame}}},
    {"depth texture", DO(y.pipeline.msaaSampleCount = 4, y.ShowAtEnd("#include \"depth\"", "abs(EyeDepth(uv) - 7.0) < 0.01")), DO(y.pipeline.supportsCameraDepthTexture = true), {{kRoof, kBrighter}, {kOpen, kSame}}},
    {"opaque texture", DO(y.paint->RenderQueue(3000), y.ShowAtEnd("uniform sampler2D _CameraOpaqueTexture;", "texture(_CameraOpaqueTexture, uv).g < 0.6")), DO(y.camera->RequiresColorTexture(true)), {{kRoof, kBrighter}}},
    {"mirrored view", DO(), DO(y.camera->View(y.camera->View() * Compose({}, {1, 0, 0, 0}, {-1, 1, 1})), Graphics::InvertCulling(true)), {{kOpen, kBrighter}, {kRoof, kDarker}, {kShadow, kSame}}},
    {"oblique near plane", DO(), DO(y.camera->Projection(y.camera->ObliqueProjection({0.1f, 0, 1, -8}))), {{kRoof, kDarker}, {kOpen, kSame}}},
    {"second cull", DO(y.camera->CullingMask(1)), DO(y.camera->AddPass(std::make_shared<Step>(PassEvent::AfterOpaques, [](PassContext& c) { c.CullAndDrawRenderers(4, {}); }))), {{kRoof, kBrighter}}},

    {"grading", DO(), DO(y.Effect<ColorGrading>().filter.Value(kRed)), {{kOpen, kRedder}}},
    {"camera without post", DO(y.camera->RenderPostProcessing(false)), DO(y.Effect<ColorGrading>().filter.Value(kRed)), {{kOpen, kSame}}},
    {"post before another pass", DO(y.Effect<ColorGrading>().exposure.Value(-1)), DO(y.camera->AddPass(std::make_shared<Step>(PassEvent::AfterPost, [](PassContext&) {}))), {{kOpen, kSame}, {kRoof, kSame}}},
    {"tone mapping", DO(y.sun->Intensity(1)), DO(y.Effect<ToneMapping>().mode.Value(ToneMapping::kNeutral)), {{kRoof, kDarker}, {kOpen, kSame}}},
    {"filmic tone mapping", DO(y.sun->Intensity(1)), DO(y.Effect<ToneMapping>().mode.Value(ToneMapping::kFilmic)), {{kRoof, kDarker}, {kOpen, kSame}, {kSky, kSame}}},
    {"filmic tone mapping deepens the shade", DO(y.sun->Intensity(0)), DO(y.Effect<ToneMapping>().mode.Value(ToneMapping::kFilmic)), {{kOpen, kDarker}}},
    {"grading before tone mapping", DO(y.sun->Intensity(1), y.Effect<ToneMapping>().mode.Value(ToneMapping::kNeutral), y.Effect<ColorGrading>().filter.Value({0.5f, 0.5f, 0.5f, 1})), DO(y.pipeline.colorGradingMode = ColorGradingMode::HighDynamicRange), {{kRoof, kBrighter}}},
    {"light above white", DO(y.sun->Intensity(2), y.Effect<ColorGrading>().exposure.Value(-3)), DO(y.pipeline.supportsHDR = true), {{kRoof, kBrighter}, {kOpen, kSame}}},
    {"bloom", DO(y.Effect<Bloom>().threshold.Value(0.6f)), DO(y.Effect<Bloom>().intensity.Value(1)), {{kBesideRoof, kBrighter}, {kOpen, kSame}}},
    {"depth of field", DO(y.Effect<DepthOfField>().start.Value(8), y.Effect<DepthOfField>().end.Value(9)), DO(y.Effect<DepthOfField>().radius.Value(2)), {{kBesideRoof, kBrighter}, {kRoofRim, kSame}}},
};
// clang-format on

}  // namespace

TEST(Features, ChangeThePictureWhereTheyShould) {
  // One window serves all cases. Its size belongs with the camera's and with the numbers in the
  // loop below: an orthographic size of 4 is half the view's height, so 80 pixels for 8 units make
  // ten pixels a unit.
  Window::Open({.width = 160, .height = 80, .offScreen = true});
  for (const Case& c : kCases) {
    SCOPED_TRACE(c.name);
    Yard yard;
    auto draw = [] {
      Graphics::DrawCameras();
      return Graphics::Capture();
    };
    // The first picture already has the given step in it, so only what then changes is compared.
    c.given(yard);
    Picture off = draw();
    c.then(yard);
    Picture on = draw();
    for (auto [place, change] : c.expected) {
      // The middle of the view is pixel (80, 40). kRoof at -4 gives 80 - 40 = 40 and kSky at 7.5
      // gives 155.
      int x = int(80 + place.x * 10), y = int(40 + place.y * 10);
      EXPECT_EQ(Between(off.At(x, y), on.At(x, y)), change)
          << "at " << place.x << ": " << int(off.At(x, y).g) << " to " << int(on.At(x, y).g);
    }
    // Without this, meshes queued by DrawMesh would still be there in the next case.
    Window::Frame();  // ends this frame's instances
  }
  Window::Close();
}
