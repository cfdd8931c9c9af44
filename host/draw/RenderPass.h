#pragma once
#include <string>
#include <utility>
#include <vector>

#include "host/base/Math.h"

namespace host {

class Camera;
class DrawList;
class Gpu;
class Material;
class Mesh;
class PropertyBlock;
class RenderTexture;
class Texture;

enum class PassEvent {
  BeforeOpaques = 100,
  Opaques = 200,
  AfterOpaques = 300,
  BeforeTransparents = 400,
  Transparents = 500,
  AfterTransparents = 600,
  BeforePost = 700,
  AfterPost = 800,
};

// Which of the things in sight to draw.
struct RenderFilter {
  int firstQueue = 0, lastQueue = 5000;
  unsigned layers = ~0u;
  Material* overrideMaterial = nullptr;
};

// What a pass can do while its camera draws.
class PassContext {
 public:
  host::Camera& Camera() const { return camera_; }
  void DrawRenderers(const RenderFilter& filter);
  void DrawMesh(Mesh& mesh, const Mat4& world, Material& material, int submesh = 0, const PropertyBlock* properties = nullptr);
  // Draws `source` over the whole target with a material, which reads it as _MainTex.
  void Blit(Texture& source, Material* material = nullptr);

  // Where the next calls draw; none is the camera's own target.
  void Target(RenderTexture* target) { target_ = target; }
  void Clear(const Color& color, bool depth = true);
  // A target that lives until the camera is done. The same name gives the same one, and shaders read it by that name.
  RenderTexture* Temporary(std::string_view name, int width, int height, bool depth = false);
  // The same, with a copy of what the camera has drawn so far.
  RenderTexture* Grab(std::string_view name);

 private:
  friend class host::Camera;
  PassContext(host::Camera& camera, Gpu& gpu, DrawList& list) : camera_(camera), gpu_(gpu), list_(list) {}
  ~PassContext();
  RenderTexture* Picture() const;  // none: the screen
  void Aim();                      // before each call, since a pass may have drawn another camera meanwhile

  host::Camera& camera_;
  Gpu& gpu_;
  DrawList& list_;
  RenderTexture* target_ = nullptr;
  std::vector<std::pair<int, RenderTexture*>> temporaries_;
};

class RenderPass {
 public:
  RenderPass(std::string_view name, PassEvent event, int offset = 0) : name(name), event(int(event) + offset) {}
  virtual ~RenderPass() = default;
  virtual void Run(PassContext& context) = 0;

  const std::string name;
  const int event;
  bool enabled = true;
};

}  // namespace host
