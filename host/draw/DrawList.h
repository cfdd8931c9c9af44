#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "host/draw/Gpu.h"
#include "host/draw/RenderPass.h"
#include "host/draw/Sight.h"

namespace host {

class Renderer;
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

// What one camera sees, sorted, and drawn in as few goes as that order allows: neighbours with the same mesh and
// material become one draw, and so do sprites with the same texture. Renderers fill it in Collect; the matrices they
// hand over must stay in place until the camera is done.
class DrawList {
 public:
  // `texture` goes before the material's _MainTex; so a canvas needs one material for all its pictures.
  void AddMesh(Mesh& mesh, int submesh, Material& material, const Mat4& world, Texture* texture = nullptr) {
    AddInstances(mesh, submesh, material, {&world, 1}, texture);
  }
  void AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, Texture* texture = nullptr);
  // The caller fills in its four corners, in a row around it.
  SpriteVertex* AddSprite(Texture* texture, Material& material);

  void AddOwn(OwnDrawing& drawing, int queue);

  // What is added from now on belongs to this renderer. False where the box around it is out of sight: add nothing then.
  // Inlined, the box never passes through memory: that is a fifth of what a sprite costs.
  [[gnu::always_inline]] bool Begin(const Renderer& renderer, const Bounds& box) {
    if (!sight_.Sees(box)) return false;
    BeginSeen(renderer, sight_.DistanceTo(box.center));
    return true;
  }
  // The same for what is no renderer, at a distance from the camera.
  void Begin(const PropertyBlock* properties, int layer, float distance);
  void Begin(int sortingLayer, int sortingOrder, int layer, float distance);

  // For the camera.
  void Clear(const Sight& sight = {}) { sight_ = sight, items_.clear(), keys_.clear(), corners_ = 0; }
  void Sort();
  void Draw(Gpu& gpu, const RenderFilter& filter);

 private:
  struct Item {
    Mesh* mesh = nullptr;  // none: a sprite, or what draws itself
    const Mat4* worlds = nullptr;
    Material* material = nullptr;
    const PropertyBlock* properties = nullptr;
    Texture* texture = nullptr;
    OwnDrawing* own = nullptr;
    uint32_t instances = 1;
    uint32_t sprite = 0;  // place of its first corner
    uint16_t queue = 0;
    uint8_t submesh = 0, layer = 0;
  };
  struct Key {
    uint64_t order;
    uint32_t item;
  };
  struct Batch {
    const Item* first;
    Material* material;
    ShaderVariant* variant;
    const PropertyBlock* properties;  // where they hold more than what instances bring
    size_t start, count;              // instances, from a byte on; or indices of sprites
  };
  Item& Add(Material& material, Texture* texture, uint32_t meshNumber);
  void BeginSeen(const Renderer& renderer, float distance);
  void FillBuffers(Gpu& gpu);
  void WriteInstances(const Item& item, const Material& material, const ShaderVariant& variant);

  Sight sight_;
  std::vector<Item> items_;
  std::vector<Key> keys_, spare_;
  std::vector<Batch> batches_;
  std::vector<float> instances_;
  // These two only grow; the first of them are in use.
  std::vector<SpriteVertex> sprites_;
  std::vector<uint32_t> spriteIndices_;
  size_t corners_ = 0, cornerIndices_ = 0;
  // On the graphics processor of that age. Its own for each list, since a pass may draw another camera.
  struct Buffers {
    int age = 0;
    GpuId instances = 0, sprites = 0, spriteIndices = 0, spriteVertices = 0;
    bool spritesStale = true;
    size_t indicesSent = 0;  // so many are the same there
  } buffers_;
  uint64_t order_ = 0;
  uint32_t distance_ = 0;
  const PropertyBlock* properties_ = nullptr;
  uint8_t layer_ = 0;
};

}  // namespace host
