/*
 * Measures what drawing the sample's town costs beyond its bare graphics calls. The town opens a
 * window without a screen, puts the taping processor in front of the real one, loads the scene,
 * and sets its light, fog and post effects all on or all off. A benchmark then records one frame,
 * checks that playing it back gives the same picture, and times normal drawing against the
 * playback. Recording must come after every setting is final, since the tape keeps the frame as it
 * was. One ratio uses no tape and compares two renderers of the same pipeline instead.
 */
#include <GLES3/gl32.h>

#include <filesystem>
#include <optional>
#include <stdexcept>

#include "benchmarks/Bench.h"
#include "benchmarks/TapedGpu.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/SceneRequest.h"
#include "host/base/Folders.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/light/Environment.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Wait.h"
#include "host/window/Window.h"
#include "render/passes/CurstomPostFeature.h"
#include "render/passes/HeightFogRenderFeature.h"

using namespace host;
namespace fs = std::filesystem;

namespace {

// One sun and one ambient colour, and nothing else that could be switched on.
const char kOneSun[] = R"(_Color 1 1 1 1
_MainTex white
#vertex
in vec4 _Color;
uniform vec4 _MainTex_ST;
out vec3 direction;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  direction = WorldNormal(normal);
  uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = _Color * color;
}
#fragment
uniform sampler2D _MainTex;
uniform vec3 _SunDirection;
uniform vec3 _SunColor;
uniform vec3 _AmbientColor;
in vec3 direction;
in vec2 uv;
in vec4 tint;
void main() {
  pixel = texture(_MainTex, uv) * tint;
  pixel.rgb *= _AmbientColor + _SunColor * max(dot(normalize(direction), -_SunDirection), 0.0);
}
)";

// The sample's.
struct Town {
  explicit Town(bool everything) {
    // The taping processor wraps whichever one is current when it is made, so the window is opened
    // before it.
    Window::Open({.width = 1280, .height = 720, .offScreen = true});
    gpu.emplace();
    Folders::PackagedAssets(fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "packaged");
    for (const auto& file : fs::directory_iterator(Folders::PackagedAssets()))
      if (file.path().filename().string().starts_with("town_")) AssetBundle::Open(file.path());
    const auto scene = SceneRequest::Load("Town");
    WaitFor([&] {
      // Loading moves on with the loop, so a frame is run for each check.
      Loop::Run(1, 1.0f / 60);
      return scene->IsDone();
    });
    // The comparison gives 1 for a directional light and 0 for any other, so the lamps go dark and
    // the sun stays.
    for (Light* light : Light::All()) light->Intensity(light->Kind() == LightType::Directional);
    Light::Main()->transform()->EulerAngles({48, 52, 0});
    Light::Main()->Shadows(everything ? LightShadows::Soft : LightShadows::None);
    Light::Main()->GetComponent<Volume>()->Weight(everything);
    Environment::Current().fog = everything;
    PipelineAsset::Current().shadowDistance = 72;
    // Work done only on the first draws is over before anything is recorded or timed.
    for (int i = 0; i < 3; ++i) Draw();
  }
  ~Town() {
    // The scene and its bundles go while the wrapper is still in place; then the real processor is
    // put back, and the window closes last.
    Scene::UnloadAll();
    AssetBundle::UnloadAll();
    Environment::Current() = {};
    gpu.reset();
    Window::Close();
  }

  static void Draw() {
    Graphics::DrawCameras();
    // Waits until the graphics work is done, so the time holds the drawing and not just the
    // handing over of calls. The bare side waits as well.
    glFinish();
  }
  void DrawBare() {
    gpu->Play();
    glFinish();
  }
  void RecordBare() {
    gpu->Record(Draw);
    // Taken after the recording has ended, so the capture's own calls don't get onto the tape.
    // Equal pixels show that the playback makes the same picture.
    Picture ours = Graphics::Capture();
    DrawBare();
    if (Graphics::Capture().pixels != ours.pixels) throw std::runtime_error("the pictures differ");
  }

  // Optional, so that it can begin after the window opens and end before it closes.
  std::optional<bench::TapedGpu> gpu;
};

void UseShader(Shader* from, Shader* to) {
  // Renderers may share a material; once changed it no longer has the old shader, so it is passed
  // over the next time. Renderers without a material are skipped.
  for (const Renderer::Listed& one : Renderer::All())
    if (Material* material = one.renderer->SharedMaterial(); material && material->Shader() == from) material->Shader(to);
}

}  // namespace

RATIO("town with everything off / its draws, bare, with one sun and no more", 1.05) {
  Town town(false);
  Shader *lit = Shader::Find("Lit"), *oneSun = Shader::Add("one sun", kOneSun);
  // The tape is made with the simple shader and the materials then get their own back, so the
  // normal side draws with Lit against a playback that knows one sun only.
  UseShader(lit, oneSun);
  Town::Draw();
  town.RecordBare();
  UseShader(oneSun, lit);
  bench.Ours(Town::Draw);
  bench.Theirs([&] { town.DrawBare(); });
  // Destroyed after the timing, as the playback still draws with this shader.
  DestroyNow(oneSun);
}

RATIO("town with shadows, fog and post / the same draws, bare", 1.1) {
  Town town(true);
  town.RecordBare();
  bench.Ours(Town::Draw);
  bench.Theirs([&] { town.DrawBare(); });
}

FACT("town with shadows, fog and post, heap allocations beyond the driver's") {
  Town town(true);
  town.RecordBare();
  // Both sides reach the driver with the same calls, so the difference leaves what the drawing
  // code itself allocates.
  return std::to_string(bench::AllocationsOf(Town::Draw) - bench::AllocationsOf([&] { town.DrawBare(); }));
}

RATIO("town with the sample's features, all off / without features", 1.05) {
  Town town(false);
  PipelineAsset::Use(BuiltIn::Load<PipelineAsset>("Pipeline/Pipeline"));
  bench.Ours([] {
    // Both sides share the one camera, so each has to choose its renderer anew on every run.
    Camera::Main()->RendererIndex(0);
    Town::Draw();
  });
  bench.Theirs([] {
    Camera::Main()->RendererIndex(1);
    Town::Draw();
  });
}

RATIO("town with shadows, height fog and three full-screen effects / the same draws, bare", 1.1) {
  Town town(true);
  PipelineAsset::Use(BuiltIn::Load<PipelineAsset>("Pipeline/Pipeline"));
  auto* post = BuiltIn::Load<RadialBurPost::CurstomPostFeature>("Pipeline/Post");
  post->heibai.IsActive = post->radiaBur.IsActive = true;
  post->ChangeEffectValue(true, 0.6f);
  Camera::Main()->RequiresDepthTexture(true);
  Camera::Main()->gameObject()->AddComponent<pingmuPost::HeightFogRenderBehaviour>();
  // The effects and the fog were only just switched on, so one frame goes by before the recording
  // and their first-time work stays off the tape.
  Town::Draw();
  town.RecordBare();
  bench.Ours(Town::Draw);
  bench.Theirs([&] { town.DrawBare(); });
}
