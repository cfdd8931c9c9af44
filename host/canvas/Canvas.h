#pragma once
#include <memory>

#include "host/base/Action.h"
#include "host/canvas/UIBehaviour.h"

namespace host {

class Camera;
class CanvasTree;

// Overlay canvases lie over everything else, in pixels of the screen. Camera canvases stand before their camera at the
// plane distance and fill its view; without a camera they are overlays too. A canvas in the world keeps the place and
// size that it is given, and every camera that sees its layer draws it.
enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

// Shows the graphics below it. A canvas inside another one is drawn at its place there, or by its own sorting order
// where it overrides the sorting. It keeps its triangles by itself: a change inside leaves those of other canvases alone.
class Canvas : public UIBehaviour {
  DESCRIBE(Canvas, UIBehaviour)

 public:
  Canvas();
  ~Canvas() override;

  // Mode, camera, distance and scale count for the outermost canvas.
  host::RenderMode RenderMode() const { return mode_; }
  void RenderMode(host::RenderMode mode) { mode_ = mode; }
  Camera* WorldCamera() const { return camera_; }
  void WorldCamera(Camera* camera);
  float PlaneDistance() const { return planeDistance_; }
  void PlaneDistance(float distance) { planeDistance_ = distance; }
  // Pixels a canvas unit.
  float ScaleFactor() const { return RootCanvas()->scaleFactor_; }
  void ScaleFactor(float scale) { scaleFactor_ = scale; }

  bool OverrideSorting() const { return overrideSorting_; }
  void OverrideSorting(bool override);
  int SortingLayer() const { return sortingLayer_; }
  void SortingLayer(int layer) { sortingLayer_ = layer; }
  // What is higher covers what is lower, and of equals what comes later in the tree.
  int SortingOrder() const { return sortingOrder_; }
  void SortingOrder(int order) { sortingOrder_ = order; }

  bool IsRootCanvas() const;
  const Canvas* RootCanvas() const;
  Canvas* RootCanvas() { return const_cast<Canvas*>(std::as_const(*this).RootCanvas()); }
  // The camera that its pointer events are seen through; none for an overlay. In the world: its own, or the main one.
  Camera* EventCamera() const;
  bool IsInWorld() const { return RootCanvas()->mode_ == host::RenderMode::WorldSpace; }
  bool IsOverlay() const { return !IsInWorld() && !EventCamera(); }
  // From its event camera, along the view.
  float Distance() const;

  // Lays out and rebuilds whatever changed, at once instead of before the next drawing.
  static void ForceUpdateCanvases();
  static bool IsRebuildingLayout();
  static bool IsRebuildingGraphics();

  // The running outermost canvases and those that override the sorting, from back to front.
  static const std::vector<Canvas*>& Sorted() { return sorted_; }
  CanvasTree& Tree() { return *tree_; }
  // Brings the lists of what is drawn up to date, without layout and new meshes.
  static void UpdateTrees();

  void Fields(FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Fit();
  void SortIn();       // with those inside it
  static void Hook();  // to the frame loop and the cameras
  static std::vector<Canvas*> sorted_;

  // Where the outermost canvas was put, so that nothing moves while the camera and the screen stay.
  struct Place {
    Vec3 position{0}, scale{0};
    Quat rotation{0, 0, 0, 0};
    uint32_t above = 0;  // the parent's version
    bool operator==(const Place&) const = default;
  };

  std::unique_ptr<CanvasTree> tree_;
  Place place_;
  Vec3 given_{0};  // the local position that came of it
  Ref<Camera> camera_;
  host::RenderMode mode_ = RenderMode::ScreenSpaceOverlay;
  float planeDistance_ = 100, scaleFactor_ = 1, fittedScale_ = 1;
  int sortingLayer_ = 0, sortingOrder_ = 0;
  bool overrideSorting_ = false;
};

// Sets the scale so that the canvas is about as large as the reference resolution, whatever the screen.
class CanvasScaler : public UIBehaviour {
  DESCRIBE(CanvasScaler, UIBehaviour)

 public:
  const Vec2& ReferenceResolution() const { return reference_; }
  void ReferenceResolution(const Vec2& resolution) { reference_ = resolution; }
  // In place of the match: the canvas is nowhere smaller than the reference, and grows to the screen's shape.
  bool Expand() const { return expand_; }
  void Expand(bool expand) { expand_ = expand; }

  void Fields(FieldList& f) override;

 private:
  friend class Canvas;
  Vec2 reference_{800, 600};
  float match_ = 0;  // 0 keeps the reference width, 1 the height; between them a mix
  float given_ = 0;
  bool expand_ = false;
};

// Holds for everything below it.
class CanvasGroup : public UIBehaviour {
  DESCRIBE(CanvasGroup, UIBehaviour)

 public:
  float Alpha() const { return alpha_; }
  void Alpha(float alpha);
  // Whether controls react.
  bool Interactable() const { return interactable_; }
  void Interactable(bool interactable);
  // Whether pointers can hit anything.
  bool BlocksRaycasts() const { return blocksRaycasts_; }
  void BlocksRaycasts(bool blocks);
  // Starts anew, as if no group were above.
  bool IgnoreParentGroups() const { return ignoreParentGroups_; }
  void IgnoreParentGroups(bool ignore);

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  Part CanvasPart() const final { return Part::Group; }

 private:
  void Changed(bool interaction);
  float alpha_ = 1;
  bool interactable_ = true, blocksRaycasts_ = true, ignoreParentGroups_ = false;
};

}  // namespace host
