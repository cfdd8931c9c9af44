/*
 * Draws each frame's picture and takes requests to draw from elsewhere. DrawInstanced only notes
 * its request, and CollectInstances hands the notes of the current frame to the draw list of a
 * view. Blit and DrawInto draw at once through DrawNow instead. Whatever aims at the screen goes
 * through Aim, so setting `state.screen` sends a whole picture into a texture, as Capture does for
 * larger scales.
 */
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
#include "host/draw/DrawStats.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/RenderQuality.h"

namespace host {
namespace {

struct Instanced {
  Ref<Mesh> mesh;
  Ref<Material> material;
  std::vector<Mat4> worlds;
  PropertyBlock properties;
  Ref<Camera> camera;
  // Kept apart from `camera`, so that a request for one camera can't turn into one for all when
  // that reference is empty.
  bool forOne = false;
  int submesh = 0, layer = 0;
  Shading shading;
};

struct {
  std::deque<Instanced> instanced;  // stay where they are; those past `used` are kept for their memory
  size_t used = 0;
  int frame = 0;
  RenderTexture* screen = nullptr;  // in place of the real one
  Action<Camera&, DrawList&> collecting;
  Action<Gpu&> over;
  bool inverted = false;
  int shownBy = 0;  // the age of the graphics processor that has shown the last picture
} state;

// The corners lie at -1 and 1, which fills the target when the view is the identity. Both
// triangles are wound clockwise, so they are front faces. Made anew whenever the reference is
// empty.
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

}  // namespace

RenderTexture*& ScreenInstead() { return state.screen; }
void ScreenWasShown() { state.shownBy = Gpu::Age(); }

// No target means the screen, or the texture that stands in for it.
void Aim(Gpu& gpu, RenderTexture* target) {
  if (!target) target = ScreenInstead();
  if (target) gpu.UseTarget(target->Target(), 0, 0, target->Width(), target->Height());
  else gpu.UseTarget(0, 0, 0, Screen::Width(), Screen::Height());
}

void LookThrough(Gpu& gpu, const Mat4& viewProjection, bool mirrored) {
  static const PropertyId id = "_ViewProjection";
  Shader::Globals().SetMatrix(id, viewProjection);
  gpu.Mirror(mirrored);
}

void DrawNow(Gpu& gpu, Mesh& mesh, int submesh, std::span<const Mat4> worlds, Material& material, const PropertyBlock* properties,
             Texture* texture, const SceneLight* light) {
  // Kept between calls and emptied before each use.
  static DrawList* list = new DrawList;
  list->Clear({}, light);
  list->Begin(properties, 0, 0);
  list->AddInstances(mesh, submesh, material, worlds, texture);
  // Asks for the tag of the material's own shader, so that it is drawn whatever that tag is.
  PropertyId tag = material.Shader() ? material.Shader()->Tag() : 0;
  list->Draw(gpu, {.shaderTags = {&tag, 1}});
}

void FillTarget(Gpu& gpu, Texture* source, Material* material) {
  const Mat4 same(1);
  LookThrough(gpu, same);  // so that every shader fills the target
  DrawNow(gpu, FullScreen(), 0, {&same, 1}, material ? *material : *BuiltInMaterial("blit"), nullptr, source);
}

void CollectInstances(DrawList& list) {
  const DrawList::View& view = list.Viewer();
  // `used` is only reset by the next DrawInstanced, so the frame is compared too: old requests
  // would otherwise show again.
  for (size_t i = 0; i < state.used && state.frame == Clock::FrameCount(); ++i) {
    const Instanced& draw = state.instanced[i];
    if (!draw.mesh || !draw.material || draw.worlds.empty() || (draw.forOne && draw.camera != view.camera)) continue;
    if (!view.Shows(draw.layer, draw.shading.castShadows)) continue;
    // The whole batch is sorted by the distance to its first instance.
    const Vec3 middle(draw.worlds[0] * Vec4(draw.mesh->Bounds().center, 1));
    list.Begin(&draw.properties, draw.layer, list.Sight().DistanceTo(middle), draw.shading);
    list.AddInstances(*draw.mesh, draw.submesh, *draw.material, draw.worlds);
  }
}

void Graphics::DrawInstanced(Mesh* mesh, int submesh, Material* material, std::span<const Mat4> worlds,
                             const PropertyBlock* properties, int layer, Camera* camera, Shading shading) {
  // As unsigned a negative layer becomes huge, so one comparison covers both ends of 0 to 31.
  if (!mesh || !material || unsigned(layer) > 31) return;
  if (worlds.size() > kMostInstances) throw std::invalid_argument("at most 1023 instances in one go");
  // A single value serves all instances, but an array needs one for each: 4 values for 10
  // instances throw. This comes before the queue is touched, so a refused request leaves nothing
  // behind.
  if (properties)
    for (const auto& entry : properties->Entries())
      if (entry.floats && entry.count > 1 && entry.count < worlds.size())
        throw std::invalid_argument("fewer values of " + PropertyId(entry.id).Name() + " than instances");
  if (state.frame != Clock::FrameCount()) {
    state.frame = Clock::FrameCount();
    state.used = 0;
  }
  if (state.used == state.instanced.size()) state.instanced.emplace_back();
  // Entries are used again from frame to frame, so every field has to be set, and properties
  // cleared where none are given.
  Instanced& draw = state.instanced[state.used++];
  draw.mesh = mesh;
  draw.submesh = submesh;
  draw.material = material;
  draw.layer = layer;
  draw.camera = camera;
  draw.forOne = camera != nullptr;
  draw.shading = shading;
  draw.worlds.assign(worlds.begin(), worlds.end());
  if (properties) draw.properties = *properties;
  else draw.properties.Clear();
}

bool Graphics::SupportsInstancing() { return RenderQuality::Current().instancing; }
bool Graphics::InvertCulling() { return state.inverted; }
void Graphics::InvertCulling(bool invert) { state.inverted = invert; }

void Graphics::Clear(RenderTexture& target, const Color& color) {
  Gpu* gpu = Gpu::Current();
  if (!gpu) return;
  Aim(*gpu, &target);
  gpu->Clear(&color, true);
}

void Graphics::DrawInto(RenderTexture& target, Mesh& mesh, Material& material, std::span<const Mat4> worlds) {
  Gpu* gpu = Gpu::Current();
  if (!gpu) return;
  Aim(*gpu, &target);
  LookThrough(*gpu, Mat4(1));
  DrawNow(*gpu, mesh, 0, worlds, material, nullptr);
}

void Graphics::Blit(Texture* source, RenderTexture* target, Material* material) {
  Gpu* gpu = Gpu::Current();
  if (!gpu || !source) return;
  Aim(*gpu, target);
  FillTarget(*gpu, source, material);
}

void Graphics::DrawCameras() {
  if (!Gpu::Current()) return;
  // The window is about to get a picture that hasn't been shown, which Capture may read as it is.
  if (!state.screen) state.shownBy = 0;
  static const PropertyId time = "_Time";
  Shader::Globals().SetFloat(time, Clock::ShaderTime());
  // A pass may switch cameras on and off.
  static std::vector<Ref<Camera>> cameras;
  cameras.assign(Camera::All().begin(), Camera::All().end());
  // Finds the first camera in the list that draws to the screen. If it clears the colours, the
  // clear below can be saved.
  auto lowest = std::ranges::find_if(cameras, [](const Ref<Camera>& camera) {
    return camera->ActiveAndEnabled() && !camera->IsOverlay() && !camera->TargetTexture();
  });
  Gpu& gpu = *Gpu::Current();
  if (lowest == cameras.end() || !(*lowest)->ClearsColor()) {  // the last picture would show through
    static const Color black{0, 0, 0, 1};
    Aim(gpu, nullptr);
    gpu.Clear(&black, true);
  }
  for (size_t i = 0; i < cameras.size(); ++i)
    if (Camera* camera = cameras[i]; camera && camera->ActiveAndEnabled() && !camera->IsOverlay()) camera->Render();

  // The cameras may have left another target in use. What draws over them works in pixels from the
  // lower left: on a screen 800 wide, x = 400 lands in the middle.
  Aim(gpu, nullptr);
  LookThrough(gpu, glm::orthoLH_NO(0.0f, float(Screen::Width()), 0.0f, float(Screen::Height()), -1000.0f, 1000.0f));
  state.over(gpu);
  DrawStats::EndPicture();
}

Action<Camera&, DrawList&>& Graphics::Collecting() { return state.collecting; }
Action<Gpu&>& Graphics::DrawingOver() { return state.over; }

Picture Graphics::Capture(int scale) {
  Gpu* gpu = Gpu::Current();
  Picture picture(Screen::Width(), Screen::Height());
  if (gpu && scale > 1) {
    // Gives the texture back and returns to the real screen on every way out, also when drawing
    // throws.
    struct Instead {
      ~Instead() { RenderTexture::Release(std::exchange(state.screen, nullptr)); }
    } instead;
    // Scale 2 on a screen of 800 x 600 draws 1600 x 1200 pixels, and the picture returned has that
    // size.
    state.screen = RenderTexture::Temporary(picture.width * scale, picture.height * scale, true);
    DrawCameras();
    picture = state.screen->Read();
  } else if (gpu) {
    // Once shown, the window's buffer may no longer hold the picture, so it is drawn again. 0
    // never matches, as the age is at least 1 once there is a graphics processor.
    if (state.shownBy == Gpu::Age()) DrawCameras();
    gpu->Read(0, 0, 0, picture.width, picture.height, picture.pixels.data());
  }
  for (Color32& pixel : picture.pixels) pixel.a = 255;  // nothing lies behind the screen
  return picture;
}

}  // namespace host
