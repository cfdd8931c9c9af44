#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "host/draw/Gpu.h"
#include "host/draw/RenderPass.h"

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
// material become one draw, and so do sprites with the same texture. Renderers fill it in Collect; what they hand over
// must stay in place until the camera is done.
class DrawList {
 public:
  // `texture` goes before the material's _MainTex; so a canvas needs one material for all its pictures.
  void AddMesh(Mesh& mesh, int submesh, Material& material, const Mat4& world, Texture* texture = nullptr) {
    AddInstances(mesh, submesh, material, {&world, 1}, texture);
  }
  void AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds,
                    Texture* texture = nullptr);
  // Four corners in a row around the sprite.
  void AddSprite(const SpriteVertex* corners, Texture* texture, Material& material);

  void AddOwn(OwnDrawing& drawing, int queue);

  // For the camera: what is added from now on belongs to a renderer at this distance, or to none.
  void Begin(const Renderer& renderer, int layer, float distance);
  void Begin(const PropertyBlock* properties, int layer, float distance);
  void Begin(int sortingLayer, int sortingOrder, int layer, float distance);
  void Clear() { items_.clear(), keys_.clear(); }
  void Sort();
  void Draw(Gpu& gpu, const RenderFilter& filter);

 private:
  struct Item {
    Mesh* mesh;  // none: a sprite, or what draws itself
    const void* data;  // matrices, or corners
    Material* material;
    const PropertyBlock* properties;
    Texture* texture;
    uint32_t instances;
    uint16_t queue;
    uint8_t submesh, layer;
    OwnDrawing* own = nullptr;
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
    size_t start, count;              // bytes of instance data and instances, or sprites
  };
  void Add(const Item& item, uint32_t meshNumber);
  void WriteInstances(const Item& item, const Material& material, const ShaderVariant& variant);

  std::vector<Item> items_;
  std::vector<Key> keys_, spare_;
  std::vector<Batch> batches_;
  std::vector<float> instances_;
  std::vector<SpriteVertex> sprites_;
  uint64_t order_ = 0;
  uint32_t distance_ = 0;
  const PropertyBlock* properties_ = nullptr;
  uint8_t layer_ = 0;
};

}  // namespace host
