#pragma once
// What one canvas draws: its objects in order, and the triangles and draw calls made of them. Kept up to date with the
// least work: new objects or another order list everything anew; what moved, faded or has a new mesh writes only its own
// vertices; and when the canvas itself moves nothing is written. Used by the host's canvas alone.
#include <array>
#include <vector>

#include "host/base/Ref.h"
#include "host/canvas/UIMesh.h"
#include "host/draw/DrawList.h"

namespace host {

class Canvas;
class CanvasGroup;
class Graphic;
class Mask;
class Material;
class RectMask2D;
class RectTransform;
class Texture;

inline bool Meet(const Rect& a, const Rect& b) { return a.x < b.xMax() && b.x < a.xMax() && a.y < b.yMax() && b.y < a.yMax(); }

class CanvasTree : public OwnDrawing {
 public:
  struct Node {
    RectTransform* rect = nullptr;  // none once it has left
    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    RectMask2D* clipper = nullptr;
    Mask* mask = nullptr;
    Canvas* canvas = nullptr;  // another one begins here
    int parent = -1, end = 0;  // behind the last one below it

    Mat4 place{1};  // from its space to the canvas's
    float alpha = 1;
    bool hittable = true;               // no group above says otherwise
    int clip = -1, clipBelow = -1;      // which of the clips cuts it, and its children
    uint8_t masks = 0, masksBelow = 0;  // how many masks do

    bool stale = true, shown = false;
    host::Rect box;  // what it covers of the canvas
    uint32_t vertex = 0, vertexCount = 0, triangle = 0, triangleCount = 0;
  };
  // What the canvas inherits from the one around it.
  struct Surroundings {
    float alpha = 1;
    bool hittable = true, clipped = false;
    host::Rect clip;
    uint8_t masks = 0;
    bool operator==(const Surroundings&) const = default;
  };

  explicit CanvasTree(Canvas& canvas) : canvas_(canvas) { cells_.fill(-1); }
  ~CanvasTree() {
    Clear();
    Drop();
  }

  // The objects of the canvas around it, or what they are, changed.
  static void StructureChanged(RectTransform* rect);
  static void StateChanged(RectTransform* rect);  // its size, a group's alpha, a mask's looks
  static void Forget(RectTransform* rect);
  static void MeshChanged(Graphic& graphic);
  static void LooksChanged(Graphic& graphic);  // material or texture

  void Clear();
  // Only an update `forPicture` tells that what moved has come to rest.
  void Update(const Surroundings& around, bool forPicture);

  const std::vector<Node>& Nodes() const { return nodes_; }
  // At which of them other canvases begin.
  const std::vector<int>& Nested() const { return nested_; }
  // By node: no point of the canvas outside it hits the node, or the canvas that begins there.
  const std::vector<host::Rect>& Reaches() const { return reaches_; }
  bool InsideClips(const Node& node, const Vec2& canvasPoint) const;

  // Draw calls of this canvas alone.
  struct Batch {
    Ref<host::Material> material;
    Ref<host::Texture> texture;
    int clip = -1;
    uint8_t masks = 0;
    enum Kind : uint8_t { Show, PushMask, PopMask, Nested } kind = Show;
    bool visible = true;  // a mask may hide itself
    uint32_t first = 0, count = 0;
    Ref<Canvas> canvas;

    bool Joins(const Batch& next) const {
      return kind == Show && next.kind == Show && material.Same(next.material) && texture.Same(next.texture) && clip == next.clip &&
             masks == next.masks;
    }
    void Mask(RenderState& state) const;
  };
  const std::vector<Batch>& Batches() const { return batches_; }
  const std::vector<UIVertex>& Vertices() const { return vertices_; }
  // How often everything, or single graphics, were written; for tests of stillness.
  int Writes() const { return writes_; }

  void Draw(Gpu& gpu) override;

 private:
  void List(RectTransform* rect, int parent);
  void Walk(const Surroundings& around, bool all);
  bool Patch();
  void Pack();
  void Sort(int node);
  void Flush();
  bool StaysInOrder(const Node& node) const;
  void Emit(Node& node);
  bool Visible(const Node& node) const;
  void Upload(Gpu& gpu);
  void Drop();

  Canvas& canvas_;
  std::vector<Node> nodes_;
  struct Touched {
    bool is;
  };
  std::vector<Touched> touched_;  // by node: it moved, or its state changed
  std::vector<int> nested_;       // the nodes at which other canvases begin
  std::vector<host::Rect> reaches_, clips_;
  std::vector<Batch> batches_;
  std::vector<UIVertex> vertices_;
  std::vector<UIVertexExtra> extra_;
  std::vector<uint32_t> triangles_;
  uint32_t vertexEnd_ = 0, triangleEnd_ = 0;  // while packing
  struct OpenMask {
    int node;
    size_t batch;
  };
  std::vector<OpenMask> openMasks_;
  // Graphics on their way into batches, as lists of equal looks.
  struct Run {
    Batch batch;
    int first, last;
  };
  struct Box {
    host::Rect rect;
    int node, next, run;
  };
  struct Entry {
    int box, next;
  };
  static constexpr int kCells = 16;  // a side
  std::vector<Run> runs_;
  std::vector<Box> boxes_;
  std::vector<Entry> entries_;
  std::array<int, kCells * kCells> cells_;
  bool reordered_ = false, withExtra_ = false;
  bool settling_ = false;  // something moved: once all is still again, more may be drawn together
  Surroundings around_;
  bool listStale_ = true, meshStale_ = true, packStale_ = true, uploadStale_ = true;
  int writes_ = 0;

  int age_ = 0;
  GpuId buffer_ = 0, indices_ = 0, id_ = 0;
  bool extraLayout_ = false;
};

}  // namespace host
