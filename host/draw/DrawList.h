#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "host/draw/Gpu.h"
#include "host/draw/LodGroup.h"
#include "host/draw/RenderPass.h"
#include "host/draw/Shading.h"
#include "host/draw/Sight.h"

namespace host {

class Renderer;
class SceneLight;
struct ShaderVariant;

struct SpriteVertex {
  Vec3 position;  // in the world
  Color32 color;
  Vec2 uv;
};

// Something that makes its own calls when its turn comes, such as a canvas.
class OwnDrawing {
 public:
  virtual void Draw(Gpu& gpu) = 0;

 protected:
  virtual ~OwnDrawing() = default;
};

// What one camera sees, or what casts its shadows, sorted, and drawn in as few goes as that order allows: neighbours
// with the same mesh and material become one draw, and so do sprites with the same texture. Renderers fill it in
// Collect; the matrices they hand over must stay in place until the camera is done.
class DrawList {
 public:
  static constexpr int kMostBones = 64;

  struct View {
    Camera* camera = nullptr;
    Mat4 cameraToWorld{1};  // columns: right, up, forward, position. For what faces the camera
    LodParameters lod;
    Mat4 view{1}, projection{1};  // of the sun, for shadows
    unsigned layers = ~0u;
    bool forShadows = false;

    bool Shows(int layer, ShadowCastingMode mode) const {
      return layers >> layer & 1 && mode != (forShadows ? ShadowCastingMode::Off : ShadowCastingMode::ShadowsOnly);
    }
  };
  const View& Viewer() const { return view_; }
  const host::Sight& Sight() const { return sight_; }

  // What is added from now on belongs to this renderer. False where the box around it is out of sight: add nothing then.
  // Inlined, the box never passes through memory: that is a fifth of what a sprite costs.
  [[gnu::always_inline]] bool Begin(const Renderer& renderer, const Bounds& box) {
    if (!sight_.Sees(box)) return false;
    if (needsBoxes_) box_ = box;
    BeginSeen(renderer, sight_.DistanceTo(box.center));
    return true;
  }
  // The same for what is no renderer, at a distance from the camera.
  void Begin(const PropertyBlock* properties, int layer, float distance, Shading shading = {});
  void Begin(int sortingLayer, int sortingOrder, int layer, float distance);
  // Until the next Begin, vertices follow these matrices by their joints and weights, in every shader, and the mesh's
  // world matrix is applied after them. More than the most throws.
  void Bones(std::span<const Mat4> bones);

  // `texture` goes before the material's _MainTex; so a canvas needs one material for all its pictures.
  void AddMesh(Mesh& mesh, int submesh, Material& material, const Mat4& world, Texture* texture = nullptr) {
    AddInstances(mesh, submesh, material, {&world, 1}, texture);
  }
  void AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, Texture* texture = nullptr);
  // Only those with these numbers, which are copied; numbers that aren't there are left out.
  void AddChosen(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, std::span<const int> chosen);
  // The caller fills in the four corners of each, in a row around it, before it adds anything else.
  SpriteVertex* AddSprite(Texture* texture, Material& material) { return AddSprites(texture, material, 1); }
  // `byMaterial`: after the other transparent things of its queue and beside its like, so that many become one draw.
  SpriteVertex* AddSprites(Texture* texture, Material& material, size_t count, bool byMaterial = false);

  void AddOwn(OwnDrawing& drawing, int queue);

  // For the camera. Without a light, things get the values that shaders have globally.
  void Clear(const View& view, const SceneLight* light);
  // Asks all renderers, batches and instanced draws of the view's layers, and sorts.
  void Collect();
  bool ReceivesShadows() const;
  bool Holds(unsigned layers) const;
  void Draw(Gpu& gpu, const RenderFilter& filter);

 private:
  // What the scene's light has for one thing. Only things with the same are drawn together.
  struct Lit {
    const Renderer* own = nullptr;  // where it has a lightmap or probes
    const Mat4* bones = nullptr;
    uint32_t lamps = 0;  // one bit each
    uint8_t boneCount = 0;
    bool receives = false, sunless = false, twoSided = false;
    bool operator==(const Lit&) const = default;
  };
  struct Item {
    Mesh* mesh = nullptr;  // none: sprites, or what draws itself
    const Mat4* worlds = nullptr;
    Material* material = nullptr;
    const PropertyBlock* properties = nullptr;
    Texture* texture = nullptr;
    OwnDrawing* own = nullptr;
    uint32_t instances = 1;
    uint32_t first = 0;  // place of its first corner; or of its first chosen number, plus 1
    uint32_t lit = 0;    // place in lits_
    uint16_t queue = 0;
    uint8_t submesh = 0, layer = 0;
  };
  struct Key {
    uint64_t order;
    uint32_t item;
  };
  // What a thing is drawn with in the pass at hand. Without a variant it isn't drawn.
  struct Look {
    Material* material;
    ShaderVariant* variant;
    Lit lit;
  };
  struct Batch : Look {
    const Item* first;
    const PropertyBlock* properties;  // where they hold more than what instances bring
    size_t start, count;              // instances, from a byte on; or indices of sprites
  };
  Item& Add(Material& material, Texture* texture, uint32_t meshNumber);
  void BeginSeen(const Renderer& renderer, float distance);
  void LightUp(const Lit& lit);
  const Mat4& WorldOf(const Item& item, uint32_t instance) const;
  void FindLamps(Item& item);
  Lit LitBy(Shading shading) const;
  void Sort();
  uint32_t FeaturesOf(const Lit& lit, int queue) const;
  Look LookOf(Gpu& gpu, const Item& item, bool hides, const RenderFilter& filter) const;
  static bool Joins(const Item& item, const Look& look, const PropertyBlock* properties, const Batch& batch, bool sameLight);
  void MakeBatches(Gpu& gpu, const RenderFilter& filter);
  void WriteInstances(const Item& item, const Material& material, const ShaderVariant& variant);
  void WriteCorners(const Item& item);
  void FillBuffers(Gpu& gpu);
  void UseMaterial(Gpu& gpu, const Batch& batch);

  View view_;
  host::Sight sight_;
  const SceneLight* light_ = nullptr;
  int frame_ = 0;
  std::vector<Item> items_;
  std::vector<Lit> lits_;
  std::vector<int> chosen_;
  std::vector<Key> keys_, spare_;
  std::vector<Batch> batches_;
  PropertyBlock values_;  // of the batch being drawn
  // These three only grow; the first of them are in use.
  std::vector<Vec4> instances_;
  std::vector<SpriteVertex> sprites_;
  std::vector<uint32_t> spriteIndices_;
  size_t instanceEnd_ = 0, corners_ = 0, cornerIndices_ = 0;
  // On the graphics processor of that age. Its own for each list, since a pass may draw another camera.
  struct Buffers {
    int age = 0;
    GpuId instances = 0, sprites = 0, spriteIndices = 0, spriteVertices = 0;
    bool spritesStale = true;
    size_t indicesSent = 0;  // so many are the same there
  } buffers_;
  // Since the last Begin.
  uint64_t order_ = 0;
  uint32_t distance_ = 0, lit_ = 0;
  const PropertyBlock* properties_ = nullptr;
  Bounds box_;
  uint8_t layer_ = 0;
  bool needsBoxes_ = false, plain_ = true, lampsKnown_ = false;
};

}  // namespace host
