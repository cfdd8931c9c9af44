/*
 * Draws whole frames into a recording gpu and compares the calls it noted with what the scene
 * should give. The fixture sets up a screen, a camera and a triangle; Show puts that triangle at a
 * place whose x serves as its name, and Frame runs the loop and turns the recorded draws into a
 * text of those x values. Things in one draw stand side by side and a bar starts the next, so one
 * string checks order, batching and culling together. Scene, pipeline asset and quality are
 * reached through static calls, so the fixture puts them back after each test.
 */
#include <gtest/gtest.h>

#include "host/device/Screen.h"
#include "host/draw/BatchGroup.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/RecordingGpu.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/shaders/ShaderVariantCollection.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using namespace host;

namespace {

const PropertyId kColor = "_Color";

class Draw : public testing::Test {
 protected:
  // The screen is twice as wide as high; the edge cases of the conversion test count on that
  // shape.
  Draw() {
    Screen::Resize(200, 100);
    camera = GameObject::Create("camera")->AddComponent<Camera>();
    camera->gameObject()->Tag("MainCamera");
    mesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)});
    mesh->Triangles(std::array{0, 1, 2});
  }
  // Scene objects go first, then the materials, textures and shaders they were using, then the
  // mesh. The pipeline and the quality would otherwise carry over into the next test.
  ~Draw() override {
    Scene::UnloadAll();
    for (const auto& thing : things) DestroyNow(thing);
    DestroyNow(mesh);
    PipelineAsset::Use(nullptr);
    RenderQuality::Current() = {};
    RunDestroys();
  }

  // Whatever is made here or in Make and Write is listed in things, which the destructor destroys.
  Material* Paint(const char* shader, int queue = -1) {
    auto* material = new Material(shader);
    material->RenderQueue(queue);
    things.emplace_back(material);
    return material;
  }
  template <class T, class... Args>
  T* Make(Args... args) {
    return static_cast<T*>(things.emplace_back(new T(args...)).get());
  }
  // Puts the given text into the sections a shader must have, with an empty fragment part, then
  // makes a material that finds the new shader by its name.
  Material* Write(const char* name, const std::string& head, const std::string& vertex = "") {
    things.emplace_back(Shader::Add(name, head + "\n#vertex\n" + vertex + "\n#fragment\n"));
    return Paint(name);
  }
  MeshRenderer* Show(Material* material, Vec3 at = {0, 0, 10}) {
    GameObject* object = GameObject::Create("thing");
    object->transform()->Position(at);
    object->AddComponent<MeshFilter>()->SharedMesh(mesh);
    auto* renderer = object->AddComponent<MeshRenderer>();
    renderer->SharedMaterial(material);
    return renderer;
  }
  // Each draw as the x of the places it draws at: "1 2 | 3".
  std::string Frame() {
    // Draws pile up in the recorder, so older ones are dropped before the loop runs.
    gpu.draws.clear();
    Loop::Run(1);
    std::string text;
    for (const auto& draw : gpu.draws) {
      if (!text.empty()) text += " | ";
      // Column 3 of a world matrix is its position. The cast cuts off fractions, so the tests
      // place things at whole x values.
      for (size_t i = 0; i < draw.worlds.size(); ++i) text += (i ? " " : "") + std::to_string(int(draw.worlds[i][3].x));
    }
    return text;
  }

  // As the first member it is made before the mesh and the camera, and destroyed after all the
  // other members.
  RecordingGpu gpu;
  std::vector<Ref<Object>> things;
  Mesh* mesh = new Mesh;
  Camera* camera;
};

}  // namespace

TEST_F(Draw, LikeThingsAreOneDrawInTheOrderThatCovers) {
  Material *a = Paint("unlit"), *b = Paint("lit"), *glass = Paint("unlit", 3000);
  Show(glass, {6, 0, 10});
  Show(a, {1, 0, 10});
  Show(b, {3, 0, 10});
  Show(glass, {5, 0, 20});
  Show(a, {2, 0, 10});
  // The two a's share a draw although b was shown between them, because opaque things sort by
  // material. Glass at z 20 goes before glass at z 10, and being neighbours they still become one
  // draw.
  EXPECT_EQ(Frame(), "1 2 | 3 | 5 6");  // the farther glass first

  Show(a, {4, 0, 10})->SortingOrder(1);
  Show(b, {-5, 0, 10})->SortingLayer(-1);
  // By its key, 4 comes after the glass, as the sorting order outranks the queue. It is drawn
  // earlier all the same, because opaque things have a pass of their own before the transparent
  // ones; within that pass it comes last.
  EXPECT_EQ(Frame(), "-5 | 1 2 | 3 | 4 | 5 6");

  // The camera stands at the origin and looks along z: 7 is behind it, 100 is far off to the side,
  // and 8 is in sight but on layer 4, which the mask takes out.
  Show(a, {7, 0, -10});
  Show(a, {100, 0, 10});
  Show(a, {8, 0, 10})->gameObject()->Layer(4);
  camera->CullingMask(~(1u << 4));
  EXPECT_EQ(Frame(), "-5 | 1 2 | 3 | 4 | 5 6") << "what is out of sight or on a hidden layer isn't drawn";

  auto* smoke = Make<Mesh>();  // its vertices are the world's
  smoke->Vertices(std::array{Vec3(0, 0, 15), Vec3(0, 1, 15), Vec3(1, 0, 15)});
  smoke->Triangles(std::array{0, 1, 2});
  // The matrix is the identity, so only the mesh's own box tells that the smoke is 15 away. From
  // far to near that gives 20, 15, 10, which splits the panes into two draws with the smoke last
  // but one.
  Graphics::DrawMesh(smoke, 0, glass, Mat4(1));
  gpu.draws.clear();
  Graphics::DrawCameras();
  EXPECT_EQ(gpu.draws.at(gpu.draws.size() - 2).worlds[0][3].x, 0) << "between the panes";
}

TEST_F(Draw, PropertyBlocksChangeOneRendererAndStillDrawTogether) {
  Material* material = Paint("unlit");
  MeshRenderer *plain = Show(material, {1, 0, 10}), *red = Show(material, {2, 0, 10});
  PropertyBlock block;
  block.SetColor(kColor, {1, 0, 0, 1});
  red->SetPropertyBlock(&block);
  EXPECT_EQ(Frame(), "1 2");
  // The renderer without a block brings the material's white, the other its red: the colour
  // travels with each instance, so it doesn't split the draw.
  EXPECT_EQ(gpu.draws[0].instanceValues["_Color"], (std::vector{Vec4(1), Vec4(1, 0, 0, 1)}));

  auto* texture = new Texture(2, 2);
  things.emplace_back(texture);
  block.SetTexture("_MainTex", texture);
  plain->SetPropertyBlock(&block);
  // The block was changed after the second renderer had been given it. That one must still hold
  // the block without the texture, or both would have the same texture and stay one draw.
  EXPECT_EQ(Frame(), "1 | 2") << "another texture needs a draw of its own";
  EXPECT_NE(gpu.draws[0].textures, gpu.draws[1].textures);
}

TEST_F(Draw, KeywordsAndValuesReachTheShader) {
  Material* material = Paint("lit");
  Show(material);
  Shader::Globals().SetFloat("_Cutoff", 0.9f);
  Frame();
  // Nothing set _Cutoff on this material, so even the value it has from its shader wins over the
  // global 0.9.
  EXPECT_EQ(gpu.draws[0].uniforms["_Cutoff"][0], 0.5f) << "a material's own value goes before the global one";
  GpuId before = gpu.draws[0].program;

  material->EnableKeyword("_EMISSION");
  material->SetColor("_EmissionColor", {0, 1, 0, 1});
  material->SetInt("_SrcBlend", 5);
  material->SetInt("_DstBlend", 10);
  material->SetInt("_ZWrite", 0);
  Frame();
  EXPECT_NE(gpu.draws[0].program, before);
  EXPECT_EQ(gpu.draws[0].uniforms["_EmissionColor"][1], 1);
  // Only the colour factors were set; the factors for alpha follow them.
  EXPECT_EQ(gpu.draws[0].state, (RenderState{.srcBlend = 5, .dstBlend = 10, .srcBlendAlpha = 5, .dstBlendAlpha = 10, .zWrite = 0}));

  material->DisableKeyword("_EMISSION");
  Frame();
  // Without the keyword the very same program is back, so the first variant was kept and not built
  // again.
  EXPECT_EQ(gpu.draws[0].program, before);
  Shader::GlobalKeywords().EnableKeyword("_EMISSION");
  Frame();
  EXPECT_NE(gpu.draws[0].program, before);
  // Global keywords outlast the fixture, so this one is switched off by hand.
  Shader::GlobalKeywords().DisableKeyword("_EMISSION");
}

TEST_F(Draw, InstancesLastOneFrame) {
  Material* material = Paint("unlit");
  std::vector<Mat4> worlds(1023, Mat4(1));
  std::vector<Vec4> colors(1023, Vec4(0, 0, 0, 1));
  // Only the last instance is marked, so the checks below fail if the list is cut short or shifted
  // on its way.
  worlds[1022][3].x = 7;
  colors[1022].x = 0.5f;
  PropertyBlock properties;
  properties.SetVectorArray(kColor, colors);

  Graphics::DrawInstanced(mesh, 0, material, worlds, &properties);
  // Goes to layer 5, while the mask of 1 lets through layer 0 alone; that is why a single draw is
  // expected below.
  Graphics::DrawInstanced(mesh, 0, material, std::span(worlds).first(2), nullptr, 5);
  camera->CullingMask(1);
  gpu.draws.clear();
  Graphics::DrawCameras();
  ASSERT_EQ(gpu.draws.size(), 1u);
  EXPECT_EQ(gpu.draws[0].instances, 1023);
  EXPECT_EQ(gpu.draws[0].worlds[1022][3].x, 7);
  EXPECT_EQ(gpu.draws[0].instanceValues["_Color"][1022].x, 0.5f);
  // Nothing was queued anew, so the next frame is empty.
  EXPECT_EQ(Frame(), "");

  // 1023 instances are the most for one call; one more throws. So does a block whose array, with 3
  // values here, doesn't reach as far as the 1023 matrices.
  EXPECT_THROW(Graphics::DrawInstanced(mesh, 0, material, std::vector<Mat4>(1024)), std::invalid_argument);
  properties.SetVectorArray(kColor, std::span(colors).first(3));
  EXPECT_THROW(Graphics::DrawInstanced(mesh, 0, material, worlds, &properties), std::invalid_argument);
}

TEST_F(Draw, PassesRunByEventWhileTheyAreOn) {
  // Writes its name down when it runs, before it may throw, so the text shows the order of the
  // passes, the failing one included. With a material given it also draws the opaque things of
  // layer 3 once more.
  struct Note : RenderPass {
    Note(std::string_view name, PassEvent event, std::string& to, Material* over = nullptr)
        : RenderPass(name, event), to(to), over(over) {}
    void Run(PassContext& context) override {
      to += name + " ";
      if (name == "broken") throw std::runtime_error("broken pass");
      if (over) context.DrawRenderers({.lastQueue = 2500, .layers = 1u << 3, .overrideMaterial = over});
    }
    std::string& to;
    Material* over;
  };
  Material *material = Paint("unlit"), *over = Paint("lit");
  Show(material, {1, 0, 10});
  Show(material, {2, 0, 10})->gameObject()->Layer(3);
  Show(Paint("unlit", 3000), {3, 0, 10});
  std::string order;
  camera->AddPass(std::make_shared<Note>("last", PassEvent::AfterPost, order));
  camera->AddPass(std::make_shared<Note>("broken", PassEvent::BeforeOpaques, order));
  auto outline = std::make_shared<Note>("outline", PassEvent::AfterOpaques, order, over);
  camera->AddPass(outline);
  // The passes were added as last, broken, outline but run by their events. The one that throws
  // doesn't stop the frame, and the outline's second draw of 2 falls between the opaque things and
  // the transparent 3.
  EXPECT_EQ(Frame(), "1 2 | 2 | 3");
  EXPECT_EQ(order, "broken outline last ");
  EXPECT_NE(gpu.draws[1].program, gpu.draws[0].program);

  // Two ways to stop a pass: this one stays in the camera's list but is skipped, the other is
  // taken out by name.
  outline->enabled = false;
  camera->RemovePass("broken");
  order.clear();
  EXPECT_EQ(Frame(), "1 2 | 3");
  EXPECT_EQ(order, "last ");
}

TEST_F(Draw, InstancesBringSevenValuesAlsoWhenDrawnOneByOne) {
  // The shader reads seven values for each instance. The block brings six of them; _E isn't in it
  // and keeps the 7 from the shader's head.
  Material* material =
      Write("crowd", "_E 7 7 7 7", "in float _A;\nin vec4 _B;\nin float _C;\nin vec4 _D;\nin vec4 _E;\nin vec4 _F;\nin float _G;");
  PropertyBlock block;
  for (auto [name, first] : {std::pair("_A", 1.0f), {"_C", 3}, {"_G", 5}}) block.SetFloatArray(name, std::array{first, first + 1});
  for (auto [name, first] : {std::pair("_B", 10.0f), {"_D", 20}, {"_F", 30}})
    block.SetVectorArray(name, std::array{Vec4(first), Vec4(first + 1)});
  for (bool instancing : {true, false}) {
    RenderQuality::Current().instancing = instancing;
    // Empties the record and leaves the instances of the round before behind, so the counts below
    // are of this round alone.
    Frame();
    Graphics::DrawInstanced(mesh, 0, material, std::array{Mat4(1), Mat4(1)}, &block);
    Graphics::DrawCameras();
    ASSERT_EQ(gpu.draws.size(), instancing ? 1u : 2u);
    std::vector<float> second;
    for (auto& [name, values] : gpu.draws.back().instanceValues) second.push_back(values.back().x);
    // By name from _A to _G, the second instance has 1+1, 10+1, 3+1, 20+1, the constant 7, 30+1
    // and 5+1. Drawn one by one, it is the only instance of the last draw, so back() finds it both
    // times.
    EXPECT_EQ(second, (std::vector<float>{2, 11, 4, 21, 7, 31, 6}));
  }
}

TEST_F(Draw, BatchesLastAndShowWhatTheirOwnerChooses) {
  // There are only three instances, so 99 must be dropped, and 2 before 0 shows that the owner's
  // order is kept.
  std::vector<int> chosen{2, 0, 99};
  BatchGroup group([&](BatchGroup::Culling& culling) {
    // Plane 4 is the near one. The camera is at the origin and looks along z, so the plane's
    // distance is minus the near clip.
    EXPECT_NEAR(culling.planes[4].distance, -camera->NearClip(), 1e-3f);
    for (BatchGroup::Visibility& batch : culling.batches)
      for (int index : chosen) culling.visibleIndices[size_t(batch.offset + batch.visibleCount++)] = index;
  });
  for (int x : {10, 20, 30}) {
    int index = group.AddBatch({.mesh = mesh, .material = Paint("unlit"), .bounds = {Vec3(0), Vec3(9)}, .instanceCount = 3});
    // Counts up a copy of x, so the batches hold 10 to 12, 20 to 22 and 30 to 32.
    for (Mat4& world : group.Matrices(index)) world[3].x = float(x++);
  }
  // Without a material there is nothing to draw with, and no batch is made.
  EXPECT_EQ(group.AddBatch({.mesh = mesh, .instanceCount = 1}), -1);
  EXPECT_EQ(Frame(), "12 10 | 22 20 | 32 30");
  group.RemoveBatch(0);
  EXPECT_EQ(group.Matrices(0)[0][3].x, 30) << "the last one takes its place";
  chosen = {1};
  // The batch with 31 now has index 0 but is still drawn second: opaque things sort by material,
  // not by batch.
  EXPECT_EQ(Frame(), "21 | 31");
}

TEST_F(Draw, CamerasChooseARendererWhoseFeaturesAddPasses) {
  // Feature and pass in one: it queues itself, and draws just what has a shader with its tag. The
  // tag is a member because the filter only points at it.
  struct Outline : RenderFeature, RenderPass {
    Outline() : RenderPass("outline", PassEvent::BeforeOpaques) {}
    void Create() override { ++created; }
    void AddRenderPasses(PassQueue& queue, Camera&) override { queue.Enqueue(*this); }
    void Run(PassContext& context) override { context.DrawRenderers({.shaderTags = {&tag, 1}}); }
    PropertyId tag = "Outline";
    int created = 0;
  };
  struct Blind : RendererData {
    std::unique_ptr<CameraRenderer> Create() override { return nullptr; }
  };
  Show(Paint("unlit"), {1, 0, 10});
  Show(Write("rim", "tag Outline"), {2, 0, 10});
  auto* outline = Make<Outline>();
  auto* pipeline = Make<PipelineAsset>();
  pipeline->rendererDataList = {Make<RendererData>(), Make<RendererData>(), Make<Blind>()};
  pipeline->rendererDataList[1]->rendererFeatures = {outline};
  PipelineAsset::Use(pipeline);
  EXPECT_EQ(outline->created, 1);
  // With -1 or an index past the end, the first renderer draws; it has no feature, so the tagged 2
  // stays out. Number 2 creates no renderer and its picture is empty. Number 1 has the outline,
  // which runs before the opaque things.
  for (auto [index, drawn] : {std::pair(-1, "1"), {2, ""}, {7, "1"}, {1, "2 | 1"}}) {
    camera->RendererIndex(index);
    EXPECT_EQ(Frame(), drawn) << index;
  }
  // The camera still uses renderer 1 from the last round. SetDirty has it made anew, so Create
  // runs a second time, but the inactive feature adds no pass.
  outline->active = false;
  pipeline->rendererDataList[1]->SetDirty();
  EXPECT_EQ(Frame(), "1");
  EXPECT_EQ(outline->created, 2);
}

TEST_F(Draw, AnotherCameraCanBeDrawnAsOneBegins) {
  Show(Paint("unlit"), {1, 0, 10});
  Show(Paint("unlit"), {2, 0, -10});
  auto* mirror = GameObject::Create("mirror")->AddComponent<Camera>();
  // Switched off, it draws only when RenderAlone is called.
  mirror->Enabled(false);
  // This view flips z, so the mirror sees the thing at z -10 and not the one at 10.
  mirror->View(Compose({}, {1, 0, 0, 0}, {1, 1, -1}));
  mirror->TargetTexture(Make<RenderTexture>(20, 10));
  Func<void, Camera&> reflect = [&](Camera&) { mirror->RenderAlone(); };
  PipelineAsset::BeginCameraRendering() += reflect;
  EXPECT_EQ(Frame(), "2 | 1");
  // The handler holds references to this test's locals, so it must leave the event before they are
  // gone.
  PipelineAsset::BeginCameraRendering() -= reflect;
  EXPECT_NE(gpu.draws[0].target, 0u);
  EXPECT_EQ(gpu.draws[1].target, 0u) << "with nothing switched on, straight to the screen";
}

TEST_F(Draw, APlainerQualityIsObeyed) {
  RenderQuality& quality = RenderQuality::Current();
  auto* texture = Make<Texture>(8, 8, TextureFormat::Rgba8, true);
  Material* water = Write("water", "lod 300\nfallback unlit\n_MainTex white");
  water->SetTexture("_MainTex", texture);
  MeshRenderer* lake = Show(water, {1, 0, 10});
  Show(Write("foam", "lod 300"), {2, 0, 10});
  EXPECT_EQ(Frame(), "1 | 2");
  // Just below the 300 that both shaders ask for: the water turns to its fallback, and the foam
  // has none and disappears.
  quality.maximumShaderLod = 299;
  quality.masterTextureLimit = 2;
  quality.anisotropicFiltering = AnisotropicFiltering::ForceEnable;
  EXPECT_EQ(Frame(), "1");
  EXPECT_EQ(gpu.samplings[gpu.draws[0].textures.at(0)], (Sampling{.mips = true, .firstMip = 2, .anisotropy = 8}));

  quality.renderFrameInterval = 3;
  std::string drawn;
  for (int i = 0; i < 6; ++i) drawn += Frame();
  // Of six frames with an interval of 3 two are drawn, each giving a 1; the others add nothing to
  // the text.
  EXPECT_EQ(drawn, "11");
  EXPECT_TRUE(lake->IsVisible()) << "also between two pictures";

  gpu.plainFormats = true;
  auto* target = Make<RenderTexture>(TargetDescription{4, 4, RenderTexture::kHdr});
  Graphics::Clear(*target, {});
  // On a gpu with plain formats only, the target asked for as HDR ends up with 8 bits a channel.
  EXPECT_EQ(target->Format(), TextureFormat::Rgba8);
  EXPECT_FALSE(gpu.samplings[Make<Texture>(4, 4, TextureFormat::RgbaHalf, true)->Ready()].mips) << "it couldn't make them";
}

TEST_F(Draw, WarmedVariantsAreNotCompiledAgain) {
  Show(Paint("Lit"))->SharedMaterial()->EnableKeyword("_EMISSION");
  auto* collection = Make<ShaderVariantCollection>();
  collection->variants = {{.shader = "Lit", .keywords = {"_EMISSION"}}};
  collection->WarmUp();
  // The recorder's ids rise, for buffers and programs alike, so a program with an id below this
  // buffer's was made by WarmUp and not by the frame.
  GpuId next = gpu.MakeBuffer();
  Frame();
  EXPECT_LT(gpu.draws[0].program, next);
}

TEST_F(Draw, RenderersOwnTheirMaterialCopies) {
  Material* shared = Paint("unlit");
  shared->Name("wall");
  MeshRenderer *first = Show(shared), *second = Show(shared);
  // The first call to Material makes this renderer's own copy and renames it; the next call
  // returns the same one, and the other renderer keeps the shared material.
  Ref<Material> own = first->Material();
  EXPECT_EQ(own->Name(), "wall (Instance)");
  EXPECT_EQ(first->Material(), own.get());
  EXPECT_EQ(second->SharedMaterial(), shared);

  own->SetColor(kColor, {0, 0, 1, 1});
  GameObject* clone = GameObject::Instantiate(first->gameObject());
  DestroyNow(first->gameObject());
  // The copy belongs to its renderer and goes with it, which leaves this reference empty.
  EXPECT_FALSE(own);
  Material* cloned = clone->GetComponent<MeshRenderer>()->Material();
  ASSERT_TRUE(cloned) << "a clone keeps its looks when the original goes";
  // The clone's material is a copy of a copy, yet the suffix isn't added twice.
  EXPECT_EQ(cloned->Name(), "wall (Instance)");
  EXPECT_EQ(cloned->GetColor(kColor), (Color{0, 0, 1, 1}));
}

TEST_F(Draw, CamerasConvertBetweenWorldAndScreen) {
  EXPECT_EQ(Camera::Main(), camera);
  camera->transform()->Position({5, 0, 0});
  camera->transform()->EulerAngles({0, 90, 0});  // looks along x
  struct Case {
    bool orthographic;
    Rect viewport;
    Vec3 world, screen;
  };
  const Rect whole{0, 0, 1, 1}, right{0.5f, 0, 0.5f, 1};
  // The upper edge at distance 10 is 10 * tan 30°, about 5.77. The orthographic picture reaches 5
  // up and, on a screen twice as wide, 10 sideways. The right half spans x 100 to 200, so its
  // middle is 150.
  for (const Case& c : {Case{false, whole, {15, 0, 0}, {100, 50, 10}},
                        Case{false, whole, {15, 10 * std::tan(glm::radians(30.0f)), 0}, {100, 100, 10}},  // the upper edge
                        Case{false, right, {15, 0, 0}, {150, 50, 10}},
                        Case{true, whole, {15, 5, -10}, {200, 100, 10}},  // z to the left: the right edge
                        Case{true, right, {25, -5, 0}, {150, 0, 20}}}) {
    camera->Orthographic(c.orthographic);
    camera->Viewport(c.viewport);
    Vec3 screen = camera->WorldToScreenPoint(c.world), world = camera->ScreenToWorldPoint(c.screen);
    Ray ray = camera->ScreenPointToRay(Vec2(c.screen));
    // The point of the ray nearest to the world point; it is the world point itself if the ray
    // goes through it, wherever the ray begins.
    Vec3 onRay = ray.Point(glm::dot(c.world - ray.origin, ray.direction));
    for (int i = 0; i < 3; ++i) {
      EXPECT_NEAR(screen[i], c.screen[i], 0.01f);
      EXPECT_NEAR(world[i], c.world[i], 0.01f);
      EXPECT_NEAR(onRay[i], c.world[i], 0.01f);
    }
  }
  EXPECT_LT(camera->WorldToViewportPoint({0, 0, 0}).z, 0) << "behind the camera";

  // Left, right, bottom, top, near, far.
  const float distances[] = {3, 7, 6, 4, 9.7f, 990};
  // The camera is as the last case left it: orthographic in a square half of the screen, so 5 to
  // each side. Its right is -z, so the point is 2 left of the middle and 1 above it: 5-2, 5+2,
  // 5+1, 5-1. It lies 10 ahead, which gives 9.7 to the near plane and 990 to the far one.
  for (size_t i = 0; Plane plane : camera->FrustumPlanes())
    EXPECT_NEAR(glm::dot(plane.normal, {15, 1, 2}) + plane.distance, distances[i++], 0.01f);
}

TEST_F(Draw, BrokenShadersAreNamedAndDrawNothing) {
  for (const char* text :
       {"void main() {}", "_Color red\n#vertex\n#fragment\n", "_Color 1 2\n#vertex\n#fragment\n", "queue nan\n#vertex\n#fragment\n",
        "#vertex\n#include \"none\"\n#fragment\n", "#vertex\nin mat4 _A;\n#fragment\n",
        "#vertex\nin vec3 a;\nin vec3 b;\nin vec3 c;\nin vec3 d;\nin vec3 e;\nin vec2 f;\n#fragment\n"})
    EXPECT_THROW(Shader::Add("broken", text), std::invalid_argument) << text;
  // A text that throws leaves no shader behind under its name, and a material that asks for an
  // unknown name gets unlit.
  EXPECT_EQ(Shader::Find("broken"), nullptr);
  EXPECT_EQ(Paint("broken")->Shader(), Shader::Find("unlit"));
}
