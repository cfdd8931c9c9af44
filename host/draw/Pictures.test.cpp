/*
 * Draws small scenes off screen and compares single pixels with values worked out by hand, then
 * packs and unpacks picture files. A drawing test puts sprites or meshes into the scene, draws a
 * frame and reads it back as a Picture, whose pixels are looked up by their place in the world.
 * The drawing tests share a fixture that opens a window and a camera for each of them and owns the
 * textures, meshes and materials they make. The tests of files open no window, since decoding
 * works in plain memory.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "host/base/Base64.h"
#include "host/base/LogLines.h"
#include "host/base/Strings.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/RenderPass.h"
#include "host/draw/SpriteRenderer.h"
#include "host/draw/light/Environment.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"

using namespace host;

namespace {

constexpr Color32 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};

// Sees 16 units across and 8 up, 10 pixels each, with the origin in the middle.
class Pictures : public testing::Test {
 protected:
  Pictures() {
    Window::Open({.width = 160, .height = 80, .offScreen = true});
    camera = Eye();
  }
  // What was opened first closes last: the objects go before the things they show, and these
  // before the window they were made under.
  ~Pictures() override {
    Scene::UnloadAll();
    for (const auto& thing : things) DestroyNow(thing);
    Window::Close();
    RunDestroys();
  }

  Camera* Eye() {
    auto* eye = GameObject::Create("camera")->AddComponent<Camera>();
    eye->Orthographic(true);
    // Half of the height in view: 8 units over 80 pixels make 10 pixels a unit, which At relies
    // on.
    eye->OrthographicSize(4);
    eye->BackgroundColor({0, 0, 0, 1});
    // The camera looks towards greater z, so of two sprites the one with the smaller z is nearer.
    eye->transform()->Position({0, 0, -10});
    return eye;
  }
  // What is made here lives until the fixture's destructor destroys it. A test gets a bare pointer
  // and must not delete it.
  template <class T, class... Args>
  T* Make(Args... args) {
    T* thing = new T(args...);
    things.emplace_back(thing);
    return thing;
  }
  Texture* Paint(Color32 color) { return Make<Texture>(Picture(4, 4, color)); }
  // Two units a side.
  SpriteRenderer* Show(Texture* texture, Vec3 at) {
    auto* renderer = GameObject::Create("sprite")->AddComponent<SpriteRenderer>();
    // The last number is pixels per unit. With half the width, a texture of 4 pixels at 2 a unit
    // gets as large as one of 80 at 40 a unit.
    renderer->Sprite(Make<Sprite>(texture, Rect{0, 0, float(texture->Width()), float(texture->Height())}, Vec2(0.5f),
                                  float(texture->Width()) / 2));
    renderer->transform()->Position(at);
    return renderer;
  }
  // From units to pixels, cut to a whole one: (-0.5, 0) is the pixel (75, 40). Row 0 is the
  // lowest, so y grows upwards in both.
  static Color32 At(const Picture& picture, float x, float y) { return picture.At(int(80 + x * 10), int(40 + y * 10)); }
  static Picture Frame() {
    Window::Frame();
    return Graphics::Capture();
  }

  std::vector<Ref<Object>> things;
  Camera* camera;
};

}  // namespace

TEST_F(Pictures, SpritesCoverEachOther) {
  Show(Paint(kRed), {0, 0, 0});
  Show(Paint(kGreen), {1, 0, -1});
  Show(Paint(kBlue), {-1, 0, 5})->SortingOrder(1);
  Picture halves(4, 4, kRed);
  // Left half green, right half red. FlipX swaps them, so the sprite from x 5 to 7 is red at 5.3
  // and green at 6.7.
  for (int y = 0; y < 4; ++y) halves.At(0, y) = halves.At(1, y) = kGreen;
  Show(Make<Texture>(halves), {6, 2, 0})->FlipX(true);
  Picture picture = Frame();
  EXPECT_EQ(At(picture, 0.5f, 0), kGreen) << "the nearer one";
  EXPECT_EQ(At(picture, -0.5f, 0), kBlue) << "the later order, though farther";
  EXPECT_EQ(At(picture, -4, 0), kBlack);
  EXPECT_EQ(At(picture, 5.3f, 2), kRed);
  EXPECT_EQ(At(picture, 6.7f, 2), kGreen);
  // Pixel (85, 40) is where x is 0.5, the green spot from above.
  EXPECT_EQ(Graphics::Capture(2).At(2 * 85, 2 * 40), kGreen) << "in twice the size";
}

TEST_F(Pictures, MeshesAreLitOnTheSideOfTheSun) {
  auto* mesh = Make<Mesh>();
  // Two walls that meet at an edge towards the viewer.
  mesh->Vertices(std::array{Vec3(-2, -1, 1), Vec3(-2, 1, 1), Vec3(0, 1, -1), Vec3(0, -1, -1),  //
                            Vec3(0, -1, -1), Vec3(0, 1, -1), Vec3(2, 1, 1), Vec3(2, -1, 1)});
  // The corners on the shared edge are there twice, so that each wall gets a flat normal of its
  // own and not a mean of both.
  mesh->Triangles(std::array{0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7});
  mesh->RecalculateNormals();
  GameObject* object = GameObject::Create("walls");
  object->AddComponent<MeshFilter>()->SharedMesh(mesh);
  object->AddComponent<MeshRenderer>()->SharedMaterial(Make<Material>("lit"));
  Environment::Current().ambientLight = {0.2f, 0.2f, 0.2f, 1};
  auto* sun = GameObject::Create("sun")->AddComponent<Light>();
  sun->Intensity(0.5f);
  sun->transform()->Rotation(LookRotation({1, 0, 1}));  // from the left behind the viewer
  Picture picture = Frame();
  // The left wall's normal points straight against the light, so it gets the ambient 0.2 and the
  // full 0.5 of the sun. The right wall stands along the light and is left with 0.2.
  EXPECT_NEAR(At(picture, -1, 0).r, 0.7f * 255, 2);
  EXPECT_NEAR(At(picture, 1, 0).r, 0.2f * 255, 2);

  object->transform()->LocalEulerAngles({0, 180, 0});
  EXPECT_EQ(At(Frame(), 1, 0), kBlack) << "nothing is seen from behind";
}

TEST_F(Pictures, CamerasShareTheScreenAndDrawIntoTextures) {
  Show(Paint(kRed), {0, 0, 0});
  Show(Paint(kGreen), {3, 0, 0})->gameObject()->Layer(1);
  // The mask has one bit a layer: 1 lets through layer 0, with the red sprite, and 2 lets through
  // layer 1, with the green one.
  camera->CullingMask(1);
  Camera* over = Eye();
  over->CullingMask(2);
  over->IsOverlay(true);
  EXPECT_EQ(At(Frame(), 3, 0), kBlack) << "nobody has named the overlay camera";
  camera->Overlays().emplace_back(over);
  Picture picture = Frame();
  EXPECT_EQ(At(picture, 3, 0), kGreen);
  EXPECT_EQ(At(picture, 0, 0), kRed);

  auto* target = Make<RenderTexture>(80, 80);
  Camera* corner = Eye();
  // Off, so that frames leave it out and Render draws it by hand. Further down it is turned on to
  // join them.
  corner->Enabled(false);
  corner->TargetTexture(target);
  corner->Overlays().emplace_back(over);
  corner->Render();
  Picture both = target->Texture::Read();
  // The target has 80 pixels for 8 units, so the origin is at 40 and x 3 at 70.
  EXPECT_EQ(both.At(40, 40), kRed);
  EXPECT_EQ(both.At(70, 40), kGreen) << "the overlay camera sees as much as the other";
  corner->Overlays().clear();
  Show(target, {-5, 0, 0});  // the picture of the picture
  corner->TargetTexture(nullptr);
  // A quarter of each side: 40 by 20 pixels from the lower left, with the origin and its red
  // sprite at (20, 10).
  corner->Viewport({0, 0, 0.25f, 0.25f});
  // The greater depth is drawn later, on top of the main camera's picture.
  corner->Depth(1);
  corner->Enabled(true);
  picture = Frame();
  EXPECT_EQ(picture.At(20, 10), kRed) << "in the corner";
  EXPECT_EQ(At(picture, 0, 0), kRed) << "and beside it nothing changed";
  EXPECT_EQ(At(picture, -5, 0), kRed);

  Show(Make<RenderTexture>(4, 4), {0, 3, 0})->SortingOrder(-1);
  picture = Frame();
  EXPECT_EQ(At(picture, 0, 3), kBlack) << "one that nobody has drawn into is empty";
  EXPECT_EQ(At(picture, 0, 0), kRed) << "and what comes after it still reaches the screen";
}

TEST_F(Pictures, NothingStaysOfTheLastOneThoughNoCameraClearsIt) {
  SpriteRenderer* sprite = Show(Paint(kRed), {0, 0, 0});
  // Colour isn't cleared by the camera, so the red of the first frame would still be at the origin
  // if the screen kept it.
  camera->Clear(ClearFlags::Depth);
  Frame();
  sprite->transform()->Position({5, 0, 0});
  const Picture picture = Frame();
  EXPECT_EQ(At(picture, 0, 0), kBlack);
  EXPECT_EQ(At(picture, 5, 0), kRed);
}

TEST_F(Pictures, PassesWorkOnWhatIsDrawnSoFar) {
  struct Mirror : RenderPass {
    explicit Mirror(Material* material) : RenderPass("mirror", PassEvent::BeforePost), material(material) {}
    void Run(PassContext& context) override {
      RenderTexture* half = context.Temporary("_Half", {80, 40});
      // A null texture stands for the camera's picture. It is copied aside first, since reading a
      // texture while drawing into it gives undefined results.
      context.Blit(nullptr, half);
      context.Blit(half, nullptr, material);
    }
    Material* material;
  };
  // Turns left and right around: the pixel at u 0.25, where x is -4, reads from u 0.75, where x is
  // 4 and the sprite stands.
  Shader* shader = Shader::Add("mirror", R"(_MainTex white
_ZTest 0
#vertex
out vec2 uv;
void main() {
  gl_Position = vec4(position, 1.0);
  uv = vec2(1.0 - uv0.x, uv0.y);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { pixel = texture(_MainTex, uv); }
)");
  // Shaders come from Add and not from Make, so they have to be put among the things by hand to be
  // destroyed with them.
  things.emplace_back(shader);
  Show(Paint(kRed), {4, 0, 0});
  camera->AddPass(std::make_shared<Mirror>(Make<Material>(shader)));
  Picture picture = Frame();
  EXPECT_EQ(At(picture, -4, 0), kRed);
  EXPECT_EQ(At(picture, 4, 0), kBlack);
}

TEST_F(Pictures, LargeMeshesOfLinesChangeEachFrame) {
  struct Point {
    Vec3 position;
    Color32 color;
  };
  const std::array layout{VertexField{VertexPart::Position, 3}, VertexField{VertexPart::Color, 0}};
  auto* mesh = Make<Mesh>();
  GameObject* object = GameObject::Create("lines");
  object->AddComponent<MeshFilter>()->SharedMesh(mesh);
  object->AddComponent<MeshRenderer>()->SharedMaterial(Make<Material>("unlit"));
  // Far outside the view and red, so that only the last two points can show. Their indices are
  // above 65535 and don't fit into 16 bits.
  std::vector<Point> points(131072, {{100, 100, 0}, kRed});
  // The line runs through the middle of a row of pixels: 1.05 is at 50.5 and -2.05 at 19.5, so
  // rounding can't move it to the next.
  for (float y : {1.05f, -2.05f}) {
    points[131070] = {{-5, y, 0}, kGreen};
    points[131071] = {{5, y, 0}, kGreen};
    mesh->Fill<Point>(layout, points, std::array{131070u, 131071u}, Topology::Lines);
    Picture picture = Frame();
    EXPECT_EQ(At(picture, 0, y), kGreen);
    // The two heights add up to -1, so this looks where the other round has its line. In the
    // second round it shows that the first line is gone.
    EXPECT_EQ(At(picture, 0, -1 - y), kBlack);
  }
}

TEST_F(Pictures, VerticesReadFloatTexturesAndTargetsHaveFormatsAndMips) {
  Shader* shader = Shader::Add("moved", R"(_Cull 0
#vertex
uniform sampler2D _Places;
void main() { gl_Position = vec4(position + texelFetch(_Places, ivec2(1, 0), 0).xyz, 1.0); }
#fragment
void main() { pixel = vec4(1.0); }
)");
  things.emplace_back(shader);
  auto* mesh = Make<Mesh>();
  // The left half of a target, once it is moved by 300.
  const std::array corners{Vec3(299, -1, 0), Vec3(299, 1, 0), Vec3(300, 1, 0), Vec3(300, -1, 0)};
  mesh->Fill<Vec3>(std::array{VertexField{VertexPart::Position, 3}}, corners, std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3});
  using enum TextureFormat;
  // First the format of the texture that the vertices read, then that of the target. R8 has only
  // red, so nothing but red is compared.
  for (auto [places, drawn] : {std::pair(RgbaFloat, R8), {RgbaHalf, R11G11B10}, {RgbaFloat, RgbaHalf}}) {
    auto* material = Make<Material>(shader);
    material->SetTexture("_Places", Make<Texture>(2, 1, places));
    // The shader fetches the second texel, which moves x from 299 and 300 to -1 and 0. A format
    // that holds only 0 to 1 would lose the -300.
    material->GetTexture("_Places")->SetFloats(std::array{Vec4(0), Vec4(-300, 0, 0, 0)});
    auto *target = Make<RenderTexture>(TargetDescription{.width = 16, .height = 16, .format = drawn, .mips = true}),
         *dot = Make<RenderTexture>(1, 1);
    target->FilterMode(Filter::Point);
    Graphics::Clear(*target, {0, 0, 0, 1});
    Graphics::DrawInto(*target, *mesh, *material, std::array{Mat4(1)});
    // The left half of 16 columns ends with column 7.
    EXPECT_EQ(target->Read().At(7, 0).r, 255);
    EXPECT_EQ(target->Read().At(8, 0).r, 0);
    Graphics::Blit(target, dot);
    // Half of the target is 255 and half 0, so the mean is about 128. Read from the full size with
    // the point filter, one pixel would give 0 or 255.
    EXPECT_NEAR(dot->Read().At(0, 0).r, 128, 2) << "the smallest mip";
  }
}

// As on a surface that is seen edge on: without a GPU the driver would read all that lies between two pixels.
TEST_F(Pictures, ATextureMayChangeEndlesslyFromPixelToPixel) {
  // One pixel to the right moves u by 1000, which is 512000 texels of this texture, while one
  // pixel up moves v by about half a texel.
  Shader* shader = Shader::Add("edge on", R"(_Cull 0
_MainTex white
#vertex
void main() { gl_Position = vec4(position, 1.0); }
#fragment
uniform sampler2D _MainTex;
void main() { pixel = texture(_MainTex, gl_FragCoord.xy * vec2(1000.0, 0.001)); }
)");
  things.emplace_back(shader);
  auto* material = Make<Material>(shader);
  auto* texture = Make<Texture>(Picture(512, 512, kGreen), true);
  texture->AnisoLevel(16);
  material->SetTexture("_MainTex", texture);
  auto* mesh = Make<Mesh>();
  // One triangle that reaches beyond the target covers it whole.
  const std::array corners{Vec3(-1, -1, 0), Vec3(-1, 3, 0), Vec3(3, -1, 0)};
  mesh->Fill<Vec3>(std::array{VertexField{VertexPart::Position, 3}}, corners, std::array<uint16_t, 3>{0, 1, 2});
  auto* target = Make<RenderTexture>(64, 64, false);
  const auto begun = std::chrono::steady_clock::now();
  Graphics::DrawInto(*target, *mesh, *material, std::array{Mat4(1)});
  EXPECT_EQ(target->Read().At(32, 32), kGreen);
  // Reading the pixels back has to wait until they are drawn, so the time includes the drawing and
  // not just the call for it.
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
}

TEST_F(Pictures, AlphaHasBlendFactorsOfItsOwn) {
  auto* target = Make<RenderTexture>(1, 1);
  auto* material = Make<Material>("blit");
  material->SetInt("_SrcBlend", 5);
  material->SetInt("_DstBlend", 10);
  material->SetInt("_SrcBlendAlpha", 1);
  material->SetInt("_DstBlendAlpha", 10);
  // Empty, so that the target adds nothing to the result.
  Graphics::Clear(*target, {0, 0, 0, 0});
  Graphics::Blit(Paint({255, 0, 0, 128}), target, material);
  // Red is scaled by the source's alpha, 255 * 128 / 255 = 128, while alpha comes through whole.
  // Scaled in the same way it would be about 64.
  EXPECT_EQ(target->Read().At(0, 0), Color32(128, 0, 0, 128));
}

TEST_F(Pictures, AShaderThatDoesntCompileIsNamedOnceAndTheRestIsDrawn) {
  const std::string text = "#vertex\nvoid main() { gl_Position = vec4(PLACE); }\n#fragment\nvoid main() {}\n";
  EXPECT_THROW(Shader::Add("torn", text), std::invalid_argument);
  EXPECT_EQ(Shader::Find("torn"), nullptr);

  // What only a keyword breaks shows when it is drawn with it.
  things.emplace_back(Shader::Add("torn", "keywords _A _B\n#vertex\n#ifndef _B\n#define PLACE 0.0\n#endif\n" + text.substr(8)));
  Show(Paint(kRed), {0, 0, 0});
  // Two variants that both lack PLACE: _B alone, and _A with _B. Their sprites are nearer than the
  // red one and would hide it if they were drawn.
  for (bool keyword : {false, true}) {
    auto* material = Make<Material>("torn");
    material->Keyword("_A", keyword);
    material->EnableKeyword("_B");
    Show(Paint(kGreen), {0, 0, -1})->SharedMaterial(material);
  }
  LogLines log;
  // Drawn twice, so that a message for each frame or each variant would make more than one line.
  Frame();
  EXPECT_EQ(At(Frame(), 0, 0), kRed);
  std::string lines = log.Take();
  EXPECT_TRUE(lines.starts_with("Shader \"torn\"") && std::ranges::count(lines, '\n') == 1) << lines;
}

TEST_F(Pictures, TexturesChangeInPartsAndAreReadBack) {
  Texture* texture = Paint(kRed);
  Picture early = texture->Read();
  Show(texture, {0, 0, 0});
  // Drawn once before the change, so that the texture has already been in use.
  Frame();
  texture->SetPixels(1, 2, 2, 1, std::array{kGreen, kBlue});
  Picture late = texture->Read();
  // What was read earlier is a copy and doesn't follow the texture.
  EXPECT_EQ(early.At(1, 2), kRed);
  EXPECT_EQ(late.At(1, 2), kGreen);
  EXPECT_EQ(late.At(2, 2), kBlue);
  EXPECT_EQ(late.At(2, 1), kRed);
  // Columns 3 and 4 are asked for, but the last one is 3.
  EXPECT_THROW(texture->SetPixels(3, 0, 2, 1, std::array{kRed, kRed}), std::out_of_range);
  EXPECT_THROW(texture->SetPixels(0, 0, 2, 2, std::array{kRed}), std::invalid_argument);
}

TEST(Picture, PngFilesKeepEveryPixel) {
  Picture picture(3, 2, {10, 20, 30, 40});
  // One odd pixel in a corner, and sides of different length, would show rows or columns that come
  // back in the wrong order.
  picture.At(2, 1) = kRed;
  std::vector<uint8_t> file = picture.Png();
  std::optional<Picture> read = Picture::Decode(file);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->width, 3);
  EXPECT_EQ(read->pixels, picture.pixels);

  std::vector<std::string> errors;
  Console::Listener listener([&](const std::string& text, const std::string&, LogType) { errors.push_back(text); });
  Console::Listen(listener);
  // Nothing at all, the signature alone, and a file that breaks off in the middle. Each has to
  // give null and one message.
  for (size_t length : {size_t(0), size_t(8), file.size() / 2})
    EXPECT_EQ(Texture::Decode(std::span(file).first(length), "tower.png"), nullptr);
  // Before the first ASSERT that could leave the test, since the listener writes into a local
  // vector.
  Console::Unlisten(listener);
  ASSERT_EQ(errors.size(), 3u);
  EXPECT_NE(errors[2].find("tower.png"), std::string::npos);
}

TEST(Picture, PngFilesOfOtherFormsGetFourBytesAPixelToo) {
  const std::pair<const char*, std::vector<Color32>> files[] = {
      // One bit a pixel into two colours, interlaced; and grey with alpha, of 16 bits.
      {"iVBORw0KGgoAAAANSUhEUgAAAAIAAAABAQMAAAG5691fAAAABlBMVEX/AAAAAP9sof2OAAAAAXRSTlOArV5bRgAAAAxJREFUeNpjYGBoAAAAhACB94g9Pg==",
       {{255, 0, 0, 128}, {0, 0, 255, 255}}},
      {"iVBORw0KGgoAAAANSUhEUgAAAAIAAAABEAQAAAAOu2tCAAAAEUlEQVR42mMQMvn//9+dBgYAFIYEnxcmDu8=",
       {{18, 18, 18, 255}, {254, 254, 254, 128}}}};
  for (auto& [file, pixels] : files) {
    std::optional<Picture> read = Picture::Decode(BytesOf(FromBase64(file)));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->pixels, pixels);
  }
}

// Two squares, one above the other.
constexpr char kJpeg[] =
    "/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAAMCAgMCAgMDAwMEAwMEBQgFBQQEBQoHBwYIDAoMDAsKCwsNDhIQDQ4RDgsLEBYQERMUFRUVDA8XGBYUGBIUFRT/2wBDAQMEBAUEBQkFBQkUDQsNFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBT/wAARCAAQAAgDAREAAhEBAxEB/8QAFQABAQAAAAAAAAAAAAAAAAAABwj/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/8QAFQEBAQAAAAAAAAAAAAAAAAAACQf/xAAUEQEAAAAAAAAAAAAAAAAAAAAA/9oADAMBAAIRAxEAPwCdEMKmAjjB0f/Z";
constexpr char kGreyJpegInScans[] =
    "/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAAMCAgMCAgMDAwMEAwMEBQgFBQQEBQoHBwYIDAoMDAsKCwsNDhIQDQ4RDgsLEBYQERMUFRUVDA8XGBYUGBIUFRT/wgALCAAQAAgBAREA/8QAFQABAQAAAAAAAAAAAAAAAAAABwj/2gAIAQEAAAABYI3/AP/EABQQAQAAAAAAAAAAAAAAAAAAABD/2gAIAQEAAQUCP//EABQQAQAAAAAAAAAAAAAAAAAAABD/2gAIAQEABj8CP//EABQQAQAAAAAAAAAAAAAAAAAAABD/2gAIAQEAAT8hP//aAAgBAQAAABA//8QAFBABAAAAAAAAAAAAAAAAAAAAEP/aAAgBAQABPxA//9k=";
constexpr char kJpegOfInks[] =
    "/9j/7gAOQWRvYmUAZAAAAAAA/9sAQwADAgIDAgIDAwMDBAMDBAUIBQUEBAUKBwcGCAwKDAwLCgsLDQ4SEA0OEQ4LCxAWEBETFBUVFQwPFxgWFBgSFBUU/8AAFAgAEAAIBEMRAE0RAFkRAEsRAP/EABcAAQEBAQAAAAAAAAAAAAAAAAkKAAj/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/9oADgRDAE0AWQBLAAA/AFTFUKoqaVdlVDnd/9k=";

TEST(Picture, JpegFilesOfAllKindsAreRead) {
  const struct {
    const char* file;
    Color32 upper, lower;
  } cases[] = {
      {kJpeg, kRed, kBlue}, {kGreyJpegInScans, {200, 200, 200, 255}, {50, 50, 50, 255}}, {kJpegOfInks, kRed, {0, 0, 204, 255}}};
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    std::optional<Picture> read = Picture::Decode(BytesOf(FromBase64(one.file)));
    ASSERT_TRUE(read);
    ASSERT_EQ(read->pixels.size(), 8u * 16u);
    for (int y = 0; y < 16; ++y) {
      // The lowest row comes first, so the rows below 8 are the lower square.
      const Color32 wanted = y < 8 ? one.lower : one.upper;
      // JPEG loses a little, so the colours need only be close: 0.02 is about 5 steps of 255, over
      // the four channels together.
      EXPECT_LT(glm::distance(ToColor(read->At(3, y)).Vector(), ToColor(wanted).Vector()), 0.02f) << y;
    }
  }
}

TEST(Picture, TheLargestPhotosComeAtHalfTheirSize) {
  using namespace std::string_literals;
  std::string photo = FromBase64(kJpeg);
  // Height and width stand 5 bytes after the start of the marker. These are 108 million pixels,
  // more than the 67 million of kMostPixels, and halving both sides leaves 27 million.
  photo.replace(photo.find("\xff\xc0") + 5, 4, "\x23\x28\x2e\xe0"s);  // 9000 rows of 12000 pixels, most of them missing
  // Decode refuses a file with less than one byte for 1024 pixels, here 105468 bytes. The zeros
  // added lift it over that.
  photo.resize(200'000);
  std::optional<Picture> read = Picture::Decode(BytesOf(photo));
  ASSERT_TRUE(read);
  EXPECT_EQ(std::pair(read->width, read->height), std::pair(6000, 4500));
}

TEST(Picture, WhoeverWantsFewerPixelsGetsTheMeanOfSeveral) {
  Picture wide(5, 4, kRed);
  for (int y = 0; y < 4; ++y) wide.At(3, y) = wide.At(4, y) = {0, 0, uint8_t(50 * y), 255};
  const std::vector<uint8_t> png = wide.Png();
  // Squares of 2 would leave 3 by 2 pixels, still more than 4, so squares of 3 are taken, which
  // leave 2 by 2. They start at the top: the upper right one has only two columns and the mean of
  // 150, 100 and 50, which is 100. The lowest row is left for the lower ones alone.
  std::optional<Picture> read = Picture::Decode(png, nullptr, 4);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->width, 2);
  EXPECT_EQ(read->pixels, (std::vector<Color32>{kRed, {0, 0, 0, 255}, kRed, {0, 0, 100, 255}}));
  const std::string jpeg = FromBase64(kJpeg);
  // 8 by 16 are 128 pixels. Half of each side makes 32, which is within 40.
  read = Picture::Decode(BytesOf(jpeg), nullptr, 40);
  ASSERT_TRUE(read);
  EXPECT_EQ(std::pair(read->width, read->height), std::pair(4, 8));
}

TEST(Picture, SmallFilesMakeNoHugePictures) {
  using namespace std::string_literals;
  const std::vector<uint8_t> plain = Picture(3, 2).Png();
  const std::string png(plain.begin(), plain.end()), jpeg = FromBase64(kJpeg);
  std::string scans = FromBase64(kGreyJpegInScans);
  const std::string last = scans.substr(scans.rfind("\xff\xda"));
  // The last scan is put in again before the two bytes that end the file, without its own copy of
  // them. That takes the file over the limit of 100 scans.
  for (int i = 0; i < 200; ++i) scans.insert(scans.size() - 2, last, 0, last.size() - 2);
  std::string photo = FromBase64(kGreyJpegInScans);
  // 8192 by 8192 is just what kMostPixels allows, so it isn't made smaller. At two bytes for each
  // value, holding it between scans takes the whole 128 MiB of kMostMemory before anything else.
  // The suffix keeps the zero bytes in the text.
  photo.replace(photo.find("\xff\xc2") + 5, 4, "\x20\0\x20\0"s);
  photo.resize(100'000);
  // In a PNG, width and height are the 8 bytes from 16 on. The checksum no longer fits them, which
  // PngReader lets pass, so its own checks decide. 16384 is allowed as a side, but its square is
  // four times kMostPixels. 7936 squared is within the limit, yet it would need some 244 thousand
  // bytes as a PNG and 61504 as a JPEG.
  const std::pair<std::string, const char*> cases[] = {
      {photo, "Backing store not supported"},  // held whole between its scans
      {std::string(png).replace(16, 8, "\0\0\x40\0\0\0\x40\0"s), "it is too large"},
      {std::string(png).replace(16, 8, "\0\0\x1f\0\0\0\x1f\0"s), "it is too short for its size"},
      {std::string(jpeg).replace(jpeg.find("\xff\xc0") + 5, 4, "\x1f\0\x1f\0"s), "it is too short for its size"},
      {scans, "it has too many scans"},
      {"GIF89a", "it is no PNG or JPEG file"},
  };
  for (const auto& [file, reason] : cases) {
    std::string error;
    EXPECT_FALSE(Picture::Decode(BytesOf(file), &error));
    EXPECT_EQ(error, reason);
  }
}
