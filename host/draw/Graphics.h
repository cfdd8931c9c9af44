#pragma once
#include <span>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/draw/Picture.h"
#include "host/draw/Shading.h"

namespace host {

class Camera;
class DrawList;
class Gpu;
class Material;
class Mesh;
class PropertyBlock;
class RenderTexture;
class Texture;

class Graphics {
 public:
  static constexpr int kMostInstances = 1023;
  // Draws the mesh once for each matrix, in this frame and by every camera that sees the layer (or by one alone).
  // An array in `properties` holds a value for each instance. More than the most, or too short an array, throws.
  static void DrawInstanced(Mesh* mesh, int submesh, Material* material, std::span<const Mat4> worlds,
                            const PropertyBlock* properties = nullptr, int layer = 0, Camera* camera = nullptr,
                            Shading shading = {});
  static void DrawMesh(Mesh* mesh, int submesh, Material* material, const Mat4& world, const PropertyBlock* properties = nullptr,
                       int layer = 0, Camera* camera = nullptr, Shading shading = {}) {
    DrawInstanced(mesh, submesh, material, {&world, 1}, properties, layer, camera, shading);
  }
  static bool SupportsInstancing();  // RenderQuality::instancing

  // These three take effect at once, outside any camera.
  static void Clear(RenderTexture& target, const Color& color);
  // Without view and projection: the target reaches from -1 to 1.
  static void DrawInto(RenderTexture& target, Mesh& mesh, Material& material, std::span<const Mat4> worlds);
  // Fills `target` (none: the screen) with `source`, through a material that reads it as _MainTex.
  static void Blit(Texture* source, RenderTexture* target, Material* material = nullptr);

  // While it is on, cameras take back faces for front faces, as a mirrored view needs it.
  static bool InvertCulling();
  static void InvertCulling(bool invert);

  // For what cameras see though it is no Renderer: each camera asks before it draws.
  static Action<Camera&, DrawList&>& Collecting();
  // After all cameras: what lies over the screen, in its pixels from the lower left.
  static Action<Gpu&>& DrawingOver();

  // Draws all cameras. The frame loop does it.
  static void DrawCameras();
  // The screen as it was last drawn; `scale` draws it anew in so many times the size.
  static Picture Capture(int scale = 1);
};

}  // namespace host
