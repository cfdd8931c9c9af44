#include "host/draw/Graphics.h"

#include <algorithm>
#include <array>
#include <deque>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/device/Screen.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Light.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/objects/Transform.h"

namespace host {
namespace {

struct Instanced {
  Ref<Mesh> mesh;
  Ref<Material> material;
  std::vector<Mat4> worlds;
  PropertyBlock properties;
  Ref<Camera> camera;
  bool forOne = false;
  int submesh = 0, layer = 0;
};

struct {
  std::deque<Instanced> instanced;  // stay where they are; those past `used` are kept for their memory
  size_t used = 0;
  int frame = 0;
  RenderTexture* screen = nullptr;  // in place of the real one
  Action<Camera&, DrawList&> collecting;
  Action<Gpu&> over;
} state;

Mesh& FullScreen() {
  static Ref<Mesh> mesh;
  if (!mesh) {
    mesh = new Mesh;
    mesh->Name("full screen");
    EndWithWindow(mesh);
    mesh->Vertices(std::array{Vec3(-1, -1, 0), Vec3(-1, 1, 0), Vec3(1, 1, 0), Vec3(1, -1, 0)});
    mesh->Uvs(std::array{Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)});
    mesh->Triangles(std::array{0, 1, 2, 0, 2, 3});
  }
  return *mesh;
}

void SetSun() {
  static const PropertyId direction = "_SunDirection", color = "_SunColor", ambient = "_AmbientColor", time = "_Time";
  Light* sun = Light::Main();
  Shader::Globals().SetVector(direction, Vec4(sun ? sun->transform()->Forward() : Vec3(0, -1, 0), 0));
  Shader::Globals().SetVector(color, sun ? sun->Color().Vector() * sun->Intensity() : Vec4(0));
  Shader::Globals().SetColor(ambient, Light::Ambient());
  Shader::Globals().SetFloat(time, Clock::Time());
}

}  // namespace

RenderTexture*& ScreenInstead() { return state.screen; }

void Aim(Gpu& gpu, RenderTexture* target) {
  if (!target) target = ScreenInstead();
  if (target) gpu.UseTarget(target->Target(), 0, 0, target->Width(), target->Height());
  else gpu.UseTarget(0, 0, 0, Screen::Width(), Screen::Height());
}

void DrawNow(Gpu& gpu, Mesh& mesh, int submesh, const Mat4& world, Material& material, const PropertyBlock* properties,
             Texture* texture) {
  static DrawList* list = new DrawList;
  list->Clear();
  list->Begin(properties, 0, 0);
  list->AddMesh(mesh, submesh, material, world, texture);
  list->Draw(gpu, {});
}

void FillTarget(Gpu& gpu, Texture& source, Material* material) {
  // So that every shader fills the target.
  Shader::Globals().SetMatrix("_ViewProjection", Mat4(1));
  DrawNow(gpu, FullScreen(), 0, Mat4(1), material ? *material : *BuiltInMaterial("blit"), nullptr, &source);
}

void CollectInstances(const Camera& camera, const Sight& sight, DrawList& list) {
  for (size_t i = 0; i < state.used && state.frame == Clock::FrameCount(); ++i) {
    const Instanced& draw = state.instanced[i];
    if (!draw.mesh || !draw.material || !(camera.CullingMask() >> draw.layer & 1) || (draw.forOne && draw.camera != &camera))
      continue;
    list.Begin(&draw.properties, draw.layer, draw.worlds.empty() ? 0 : sight.DistanceTo(Vec3(draw.worlds[0][3])));
    list.AddInstances(*draw.mesh, draw.submesh, *draw.material, draw.worlds);
  }
}

void Graphics::DrawInstanced(Mesh* mesh, int submesh, Material* material, std::span<const Mat4> worlds,
                             const PropertyBlock* properties, int layer, Camera* camera) {
  if (!mesh || !material) return;
  if (worlds.size() > kMostInstances) throw std::invalid_argument("at most 1023 instances in one go");
  if (properties)
    for (const auto& entry : properties->Entries())
      if (entry.floats && entry.count > 1 && entry.count < worlds.size())
        throw std::invalid_argument("fewer values of " + PropertyId(entry.id).Name() + " than instances");
  if (state.frame != Clock::FrameCount()) state.frame = Clock::FrameCount(), state.used = 0;
  if (state.used == state.instanced.size()) state.instanced.emplace_back();
  Instanced& draw = state.instanced[state.used++];
  draw.mesh = mesh, draw.submesh = submesh, draw.material = material, draw.layer = layer;
  draw.camera = camera, draw.forOne = camera != nullptr;
  draw.worlds.assign(worlds.begin(), worlds.end());
  if (properties) draw.properties = *properties;
  else draw.properties.Clear();
}

void Graphics::Blit(Texture* source, RenderTexture* target, Material* material) {
  Gpu* gpu = Gpu::Current();
  if (!gpu || !source) return;
  Aim(*gpu, target);
  FillTarget(*gpu, *source, material);
}

void Graphics::DrawCameras() {
  if (!Gpu::Current()) return;
  SetSun();
  // A pass may switch cameras on and off.
  static std::vector<Ref<Camera>> cameras;
  cameras.assign(Camera::All().begin(), Camera::All().end());
  for (size_t i = 0; i < cameras.size(); ++i)
    if (Camera* camera = cameras[i]; camera && !camera->IsOverlay()) camera->Render();

  static const PropertyId view = "_ViewProjection";
  Gpu& gpu = *Gpu::Current();
  Aim(gpu, nullptr);
  static const Color black{0, 0, 0, 1};
  if (cameras.empty()) gpu.Clear(&black, true);
  Shader::Globals().SetMatrix(view,
                              glm::orthoLH_NO(0.0f, float(Screen::Width()), 0.0f, float(Screen::Height()), -1000.0f, 1000.0f));
  state.over(gpu);
}

Action<Camera&, DrawList&>& Graphics::Collecting() { return state.collecting; }
Action<Gpu&>& Graphics::DrawingOver() { return state.over; }

Picture Graphics::Capture(int scale) {
  Gpu* gpu = Gpu::Current();
  Picture picture(Screen::Width(), Screen::Height());
  if (gpu && scale > 1) {
    struct Instead {
      ~Instead() { RenderTexture::Release(std::exchange(state.screen, nullptr)); }
    } instead;
    state.screen = RenderTexture::Temporary(picture.width * scale, picture.height * scale, true);
    DrawCameras();
    picture = state.screen->Read();
  } else if (gpu) {
    gpu->Read(0, 0, 0, picture.width, picture.height, picture.pixels.data());
  }
  for (Color32& pixel : picture.pixels) pixel.a = 255;  // nothing lies behind the screen
  return picture;
}

}  // namespace host
