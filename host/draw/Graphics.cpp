#include "host/draw/Graphics.h"

#include <algorithm>
#include <array>
#include <memory>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/Light.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/RenderPass.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/window/Screen.h"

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
  std::vector<Instanced> instanced;  // those past `used` are kept for their memory
  size_t used = 0;
  int frame = 0;
  // One for each camera that is drawing: a pass may draw another camera.
  std::vector<std::unique_ptr<DrawList>> lists;
  size_t drawing = 0;
  RenderTexture* screen = nullptr;  // in place of the real one
  Action<Camera&, DrawList&> collecting;
  Action<Gpu&> over;
} state;

// Sides of what a camera sees, pointing inwards.
struct Sight {
  Vec4 sides[6];
  explicit Sight(const Mat4& viewProjection) {
    Mat4 rows = glm::transpose(viewProjection);
    for (int i = 0; i < 3; ++i) sides[i * 2] = rows[3] + rows[i], sides[i * 2 + 1] = rows[3] - rows[i];
  }
  bool Sees(const Bounds& box) const {
    for (const Vec4& side : sides)
      if (glm::dot(Vec3(side), box.center) + side.w + glm::dot(glm::abs(Vec3(side)), box.extents) < 0) return false;
    return true;
  }
};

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

void SetGlobals(const Camera& camera) {
  static const PropertyId view = "_ViewProjection", position = "_CameraPosition";
  Shader::Globals().SetMatrix(view, camera.Projection() * camera.View());
  Shader::Globals().SetVector(position, Vec4(camera.transform()->Position(), 1));
}

void SetSun() {
  static const PropertyId direction = "_SunDirection", color = "_SunColor", ambient = "_AmbientColor", time = "_Time";
  Light* sun = Light::Main();
  Shader::Globals().SetVector(direction, Vec4(sun ? sun->transform()->Forward() : Vec3(0, -1, 0), 0));
  Shader::Globals().SetVector(color, sun ? sun->Color().Vector() * sun->Intensity() : Vec4(0));
  Shader::Globals().SetColor(ambient, Light::Ambient());
  Shader::Globals().SetFloat(time, Clock::Time());
}

// Draws one thing at once, into the target in use.
void DrawNow(Gpu& gpu, Mesh& mesh, int submesh, const Mat4& world, Material& material, const PropertyBlock* properties,
             Texture* texture = nullptr) {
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

void AimAt(Gpu& gpu, RenderTexture* target) {
  if (!target) target = state.screen;
  if (target) gpu.UseTarget(target->Target(), 0, 0, target->Width(), target->Height());
  else gpu.UseTarget(0, 0, 0, Screen::Width(), Screen::Height());
}

}  // namespace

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
  AimAt(*gpu, target);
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
  AimAt(gpu, nullptr);
  static const Color black{0, 0, 0, 1};
  if (cameras.empty()) gpu.Clear(&black, true);
  Shader::Globals().SetMatrix(view, glm::orthoLH_NO(0.0f, float(Screen::Width()), 0.0f, float(Screen::Height()), -1000.0f, 1000.0f));
  state.over(gpu);
}

Action<Camera&, DrawList&>& Graphics::Collecting() { return state.collecting; }
Action<Gpu&>& Graphics::DrawingOver() { return state.over; }

Picture Graphics::Capture(int scale) {
  Gpu* gpu = Gpu::Current();
  Picture picture(Screen::Width(), Screen::Height());
  if (gpu && scale > 1) {
    state.screen = RenderTexture::Temporary(picture.width * scale, picture.height * scale, true);
    DrawCameras();
    picture = state.screen->Read();
    RenderTexture::Release(std::exchange(state.screen, nullptr));
  } else if (gpu) {
    gpu->Read(0, 0, 0, picture.width, picture.height, picture.pixels.data());
  }
  for (Color32& pixel : picture.pixels) pixel.a = 255;  // nothing lies behind the screen
  return picture;
}

void Camera::Render() {
  if (!Gpu::Current()) return;
  Draw(*this);
  for (size_t i = 0; i < overlays_.size(); ++i)
    if (Camera* overlay = overlays_[i]; overlay && overlay != this && overlay->ActiveAndEnabled()) overlay->Draw(*this);
}

void Camera::Draw(Camera& base) {
  struct Level {
    Level() { ++state.drawing; }
    ~Level() { --state.drawing; }
  } level;
  if (state.lists.size() < state.drawing) state.lists.push_back(std::make_unique<DrawList>());
  DrawList& list = *state.lists[state.drawing - 1];
  list.Clear();

  Mat4 view = View();
  Sight sight(Projection() * view);
  Vec4 depth = glm::transpose(view)[2];
  const std::vector<Renderer*>& renderers = Renderer::All();
  for (size_t i = 0; i < renderers.size(); ++i) {
    Renderer* renderer = renderers[i];
    if (!renderer) continue;
    int layer = renderer->gameObject()->Layer();
    if (!(v_.cullingMask >> layer & 1)) continue;
    Bounds bounds = renderer->Bounds();
    if (!sight.Sees(bounds)) continue;
    list.Begin(*renderer, layer, glm::dot(depth, Vec4(bounds.center, 1)));
    renderer->Collect(list);
  }
  for (size_t i = 0; i < state.used && state.frame == Clock::FrameCount(); ++i) {
    const Instanced& draw = state.instanced[i];
    if (!draw.mesh || !draw.material || !(v_.cullingMask >> draw.layer & 1) || (draw.forOne && draw.camera != this)) continue;
    list.Begin(&draw.properties, draw.layer, glm::dot(depth, draw.worlds.empty() ? Vec4(0) : draw.worlds[0][3]));
    list.AddInstances(*draw.mesh, draw.submesh, *draw.material, draw.worlds);
  }
  state.collecting(*this, list);
  list.Sort();

  PassContext context(*this, base, *Gpu::Current(), list);
  context.Aim();
  bool overlay = &base != this;
  if (v_.clear == ClearFlags::Color && !overlay) context.gpu_.Clear(&v_.background, true);
  else if (v_.clear != ClearFlags::Nothing) context.gpu_.Clear(nullptr, true);
  // By their place, since a pass may add others.
  for (size_t i = 0; i < passes_.size(); ++i) {
    std::shared_ptr<RenderPass> pass = passes_[i];
    if (!pass->enabled) continue;
    try {
      pass->Run(context);
    } catch (...) {
      Console::WriteException(std::current_exception());
    }
    context.target_ = nullptr;
  }
}

PassContext::~PassContext() {
  for (auto [name, texture] : temporaries_) {
    Shader::Globals().SetTexture(name, nullptr);
    RenderTexture::Release(texture);
  }
}

void PassContext::Aim() {
  SetGlobals(camera_);
  if (target_) return AimAt(gpu_, target_);
  Rect pixels = base_.PixelRect();
  RenderTexture* target = base_.TargetTexture() ? base_.TargetTexture() : state.screen;
  float scale = target && !base_.TargetTexture() ? float(target->Width()) / float(Screen::Width()) : 1;
  gpu_.UseTarget(target ? target->Target() : 0, int(pixels.x * scale), int(pixels.y * scale), int(pixels.width * scale),
                 int(pixels.height * scale));
}

void PassContext::Target(RenderTexture* target) { target_ = target; }

void PassContext::Clear(const Color& color, bool depth) {
  Aim();
  gpu_.Clear(&color, depth);
}

void PassContext::DrawRenderers(const RenderFilter& filter) {
  Aim();
  list_.Draw(gpu_, filter);
}

void PassContext::DrawMesh(Mesh& mesh, const Mat4& world, Material& material, int submesh, const PropertyBlock* properties) {
  Aim();
  DrawNow(gpu_, mesh, submesh, world, material, properties);
}

void PassContext::Blit(Texture& source, Material* material) {
  Aim();
  FillTarget(gpu_, source, material);
}

RenderTexture* PassContext::Temporary(std::string_view name, int width, int height, bool depth) {
  PropertyId id(name);
  for (auto [known, texture] : temporaries_)
    if (known == id.value) return texture;
  RenderTexture* texture = RenderTexture::Temporary(width, height, depth);
  temporaries_.emplace_back(id.value, texture);
  Shader::Globals().SetTexture(id, texture);
  return texture;
}

RenderTexture* PassContext::Grab(std::string_view name) {
  RenderTexture* from = target_ ? target_ : base_.TargetTexture() ? base_.TargetTexture() : state.screen;
  int width = from ? from->Width() : Screen::Width(), height = from ? from->Height() : Screen::Height();
  RenderTexture* texture = Temporary(name, width, height);
  gpu_.Copy(from ? from->Target() : 0, 0, 0, width, height, texture->Ready());
  return texture;
}

}  // namespace host
