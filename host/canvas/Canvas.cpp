/*
 * Keeps the list of enabled canvases and brings them up to date before drawing.
 * ForceUpdateCanvases goes through fades, fitting of the outermost canvases, layout, the text
 * atlas, graphics and trees, in that order, and the trees then give the drawing order. Setters
 * store a value or report a change to the tree, and groups also tell the controls below them where
 * interaction is concerned.
 */
#include "host/canvas/Canvas.h"

#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Layout.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"

namespace host {

REGISTER(Canvas);
REGISTER(CanvasScaler);
REGISTER(CanvasGroup);

namespace {

// All enabled canvases that have a rect, nested ones too; OnDisable must take them out, as these
// are plain pointers.
std::vector<Canvas*> running;
bool updating = false;

// What is higher lies over what is lower.
auto HeightOf(const Canvas& canvas) {
  // Tuples compare from left to right, so a later value counts only where the earlier ones are
  // equal. Distance is negated: of canvases 5 and 10 away, -5 is higher and the nearer one lies on
  // top.
  const Camera* camera = canvas.EventCamera();
  return std::tuple(canvas.IsOverlay(), camera && camera->IsOverlay(), camera ? camera->Depth() : 0, canvas.SortingLayer(),
                    canvas.SortingOrder(), -canvas.Distance());
}
std::vector<decltype(HeightOf(std::declval<Canvas>()))> heights;  // of the sorted ones

}  // namespace

std::vector<Canvas*> Canvas::sorted_;

Canvas::Canvas() : tree_(std::make_unique<CanvasTree>(*this)) {}
// Stands here because deleting the tree needs the whole CanvasTree, which the header only
// declares.
Canvas::~Canvas() = default;

void Canvas::WorldCamera(Camera* camera) { camera_ = camera; }

void Canvas::OverrideSorting(bool override) {
  if (override == overrideSorting_) return;
  overrideSorting_ = override;
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}

// Climbs from canvas to canvas until none is above. One without a rect is its own root.
const Canvas* Canvas::RootCanvas() const {
  const Canvas* root = this;
  while (RectTransform* rect = root->rectTransform()) {
    Canvas* above = rect->above_ ? rect->above_->Canvas() : nullptr;
    if (!above) break;
    root = above;
  }
  return root;
}
bool Canvas::IsRootCanvas() const { return RootCanvas() == this; }

Camera* Canvas::EventCamera() const {
  const Canvas* root = RootCanvas();
  if (root->mode_ == host::RenderMode::ScreenSpaceOverlay) return nullptr;
  // Without a camera of its own, a root in camera mode gives none and so counts as an overlay,
  // while one in the world falls back to the main camera.
  return root->camera_ || root->mode_ == host::RenderMode::ScreenSpaceCamera ? root->camera_.get() : Camera::Main();
}

float Canvas::Distance() const {
  Camera* camera = IsInWorld() ? EventCamera() : nullptr;
  if (!camera) return RootCanvas()->planeDistance_;
  // Measured along the view, not straight: a canvas 10 ahead and 3 to the side is 10 away.
  return glm::dot(transform()->Position() - camera->transform()->Position(), camera->transform()->Forward());
}

void Canvas::Awake() {
  // A static's initializer runs once, so the handlers are added with the first canvas and not
  // again with each.
  static const bool hooked = [] {
    Loop::BeforeDraw() += &Canvas::ForceUpdateCanvases;
    // Whoever goes by the room that there is finds the new one in the frame in which the screen turns.
    Loop::Early() += [size = std::pair(Screen::Width(), Screen::Height())]() mutable {
      const std::pair now(Screen::Width(), Screen::Height());
      if (now == size) return;
      size = now;
      ForceUpdateCanvases();
    };
    Hook();
    return true;
  }();
  (void)hooked;
  if (!rectTransform()) return;
  rectTransform()->ownCanvas_ = this;
  CanvasTree::StructureChanged(rectTransform());
}
void Canvas::OnDestroy() {
  tree_->Clear();
  if (!rectTransform()) return;
  CanvasTree::StructureChanged(rectTransform());
  rectTransform()->ownCanvas_ = nullptr;
}

void Canvas::OnEnable() {
  UIBehaviour::OnEnable();
  if (!rectTransform()) return;
  running.push_back(this);
  CanvasTree::StructureChanged(rectTransform());
  // Fitted at once, so that the size is right before the next update.
  if (IsRootCanvas()) Fit();
}
void Canvas::OnDisable() {
  UIBehaviour::OnDisable();
  std::erase(running, this);
  // Sorted() may be read before the next UpdateTrees and must not show a canvas that is off.
  std::erase(sorted_, this);
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}

void Canvas::Fit() {
  if (mode_ == host::RenderMode::WorldSpace) return;
  RectTransform* rect = rectTransform();
  Camera* camera = EventCamera();
  host::Rect view = camera ? camera->PixelRect() : host::Rect{0, 0, float(Screen::Width()), float(Screen::Height())};
  Vec2 pixels{view.width, view.height};
  // An empty view would put the logarithm below at minus infinity.
  if (pixels.x <= 0 || pixels.y <= 0) return;

  if (auto* scaler = GetComponent<CanvasScaler>();
      scaler && scaler->Enabled()) {  // also while the object is just being switched on
    // Mixing logarithms treats twice and half as equally far from 1. At 1600x600 against 800x600
    // the ratios are 1 and 0: match 0 gives scale 2, match 1 gives 1, match 0.5 about 1.41. Expand
    // takes the smaller, 1.
    Vec2 ratio = glm::log2(pixels / scaler->reference_);
    float scale = std::exp2(scaler->expand_ ? std::min(ratio.x, ratio.y) : glm::mix(ratio.x, ratio.y, scaler->match_));
    // Whoever sets another scale keeps it until the screen changes.
    if (scale != scaler->given_) scaleFactor_ = scaler->given_ = scale;
  }
  // Compared with the last fitted scale, so one set through ScaleFactor is noticed as well.
  if (scaleFactor_ != fittedScale_) {
    fittedScale_ = scaleFactor_;
    for (Graphic* graphic : gameObject()->GetComponentsInChildren<Graphic>(true)) graphic->SetAllDirty();  // glyphs change size
  }

  Vec3 center(pixels * 0.5f, 0);
  Quat rotation(1, 0, 0, 0);
  float unit = 1;  // a pixel in the world
  if (camera) {
    // The height of the view at the plane distance. At distance 100 and a field of view of 90
    // degrees it is 200, so with 1000 pixels one pixel is 0.2 units.
    float height = camera->Orthographic() ? 2 * camera->OrthographicSize()
                                          : 2 * planeDistance_ * std::tan(glm::radians(camera->FieldOfView()) / 2);
    unit = height / pixels.y;
    rotation = camera->transform()->Rotation();
    center = camera->transform()->Position() + rotation * Vec3(0, 0, planeDistance_);
  }
  // From the center to the pivot: in 800x600 pixels at unit 1, pivot (0, 0) gives (-400, -300),
  // and 0.5 on both axes gives nothing.
  Vec3 pivot((rect->Pivot() - Vec2(0.5f)) * pixels * unit, 0);
  // In canvas units: 1600 pixels at scale 2 are 800. A scale of zero or less leaves the pixels
  // undivided.
  Vec2 size = scaleFactor_ > 0 ? pixels / scaleFactor_ : pixels;
  for (int axis : {0, 1})
    if (rect->Size()[axis] != size[axis]) rect->SetSize(axis, size[axis]);
  // The parent's version is part of the place, so a change above it leads to placing the canvas
  // anew.
  Place place{center + rotation * pivot, Vec3(unit * scaleFactor_), rotation, rect->Parent() ? rect->Parent()->Version() : 0};
  // The rect's own position and scale are checked too, so a canvas that somebody moved or rescaled
  // is put back.
  if (place == place_ && rect->LocalPosition() == given_ && rect->LocalScale() == place.scale) return;
  place_ = place;
  rect->LocalScale(place.scale);
  rect->Rotation(rotation);
  rect->Position(place.position);
  // Read back rather than calculated, so that the exact comparison above holds next time.
  given_ = rect->LocalPosition();
}

void Canvas::ForceUpdateCanvases() {
  // A call from within an update returns at once; the running one goes on.
  if (updating) return;
  updating = true;
  Graphic::FadeAll();
  // An index stays usable if the list grows on the way, where an iterator would not.
  for (size_t i = 0; i < running.size(); ++i)
    if (running[i]->IsRootCanvas()) running[i]->Fit();
  Layout::Update();
  TextGraphic::RefreshAtlas();
  Graphic::RebuildAll();
  UpdateTrees();
  updating = false;
}

void Canvas::UpdateTrees() {
  sorted_.clear();
  heights.clear();
  for (Canvas* canvas : running) {
    if (!canvas->IsRootCanvas()) continue;
    // The tree must be current before SortIn walks its nested canvases. Those are reached through
    // their root, which is why the loop skips them.
    canvas->tree_->Update({}, updating);
    canvas->SortIn();
  }
}
void Canvas::SortIn() {
  if (overrideSorting_ || IsRootCanvas()) {
    const auto height = HeightOf(*this);
    // Lands behind its equals, so the later one covers the earlier: with orders 0 and 1 present,
    // another 0 goes to index 1.
    const auto above = std::ranges::upper_bound(heights, height);
    // Both lists take the same index. This one goes first, as inserting into `heights` makes
    // `above` invalid.
    sorted_.insert(sorted_.begin() + (above - heights.begin()), this);
    heights.insert(above, height);
  }
  // Also below a canvas that isn't sorted by itself, since one deeper down may override the
  // sorting.
  for (int at : tree_->Nested()) tree_->Nodes()[size_t(at)].canvas->SortIn();
}
bool Canvas::IsRebuildingLayout() { return Layout::IsRebuilding(); }

void Canvas::Fields(FieldList& f) {
  f("renderMode", mode_);
  f("camera", camera_);
  f("planeDistance", planeDistance_);
  f("scaleFactor", scaleFactor_);
  f("overrideSorting", overrideSorting_);
  f("sortingLayer", sortingLayer_);
  f("sortingOrder", sortingOrder_);
}

void CanvasScaler::Fields(FieldList& f) {
  f("referenceResolution", reference_);
  f("matchWidthOrHeight", match_);
  f("expand", expand_);
}

// `interaction` says whether controls may now react differently; then each Selectable below is
// told, otherwise just the tree.
void CanvasGroup::Changed(bool interaction) {
  CanvasTree::StateChanged(rectTransform());
  if (!interaction || !gameObject()) return;
  for (Selectable* control : gameObject()->GetComponentsInChildren<Selectable>()) control->OnCanvasGroupChanged();
}
void CanvasGroup::Alpha(float alpha) {
  // Clamped before the comparison, so setting 1.5 on a group at 1 changes nothing.
  alpha = std::clamp(alpha, 0.0f, 1.0f);
  if (alpha == alpha_) return;
  alpha_ = alpha;
  Changed(false);
}
void CanvasGroup::Interactable(bool interactable) {
  if (interactable == interactable_) return;
  interactable_ = interactable;
  Changed(true);
}
void CanvasGroup::BlocksRaycasts(bool blocks) {
  if (blocks == blocksRaycasts_) return;
  blocksRaycasts_ = blocks;
  Changed(false);
}
void CanvasGroup::IgnoreParentGroups(bool ignore) {
  if (ignore == ignoreParentGroups_) return;
  ignoreParentGroups_ = ignore;
  // Groups above may have switched the controls off, so these must hear of it too.
  Changed(true);
}
void CanvasGroup::OnEnable() {
  UIBehaviour::OnEnable();
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
  // While switching on or off, a group begins or ceases to count, so controls are told even though
  // no value changed.
  Changed(true);
}
void CanvasGroup::OnDisable() {
  UIBehaviour::OnDisable();
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
  Changed(true);
}
void CanvasGroup::Fields(FieldList& f) {
  f("alpha", alpha_);
  f("interactable", interactable_);
  f("blocksRaycasts", blocksRaycasts_);
  f("ignoreParentGroups", ignoreParentGroups_);
}

}  // namespace host
