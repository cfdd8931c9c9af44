/*
 * Keeps meshes and tints of graphics up to date. Changes only mark a graphic: SetVerticesDirty
 * puts it in a shared queue, which RebuildAll later empties, filling the meshes of those still
 * enabled, running effects on them and measuring their boxes. Layout and material changes go
 * straight to Layout and CanvasTree. Tints change without a rebuild, through a list of fades that
 * FadeAll moves on.
 */
#include "host/canvas/Graphic.h"

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Layout.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Graphic);

namespace {

// RebuildAll swaps the two, so what is marked during a rebuild lands in the list that isn't being
// walked.
std::vector<Ref<Graphic>> dirty, now;
bool rebuilding = false;

// In a list of their own, so that a still graphic costs nothing.
struct Fade {
  Ref<Graphic> graphic;
  Color from, to;
  double start;
  float duration;
  bool real;
};
std::vector<Fade> fades;

}  // namespace

Graphic::~Graphic() = default;

void Graphic::Color(const host::Color& color) {
  if (color == color_) return;
  color_ = color;
  SetVerticesDirty();
}
void Graphic::Material(host::Material* material) {
  if (material == material_.get()) return;
  material_ = material;
  SetMaterialDirty();
}
void Graphic::Maskable(bool maskable) {
  if (maskable == maskable_) return;
  maskable_ = maskable;
  CanvasTree::StateChanged(rectTransform());
  SetMaterialDirty();
}

Canvas* Graphic::Canvas() const { return rectTransform() ? rectTransform()->Canvas() : nullptr; }
Material* Graphic::Material() const { return material_ ? material_.get() : DefaultMaterial(); }
Material* Graphic::DefaultMaterial() const {
  static Ref<host::Material> material;
  if (!material) {
    material = new host::Material("ui");
    material->Name("Default UI Material");
    EndWithWindow(material);
  }
  return material;
}

void Graphic::SetAllDirty() {
  SetLayoutDirty();
  SetVerticesDirty();
  SetMaterialDirty();
}
void Graphic::SetLayoutDirty() {
  if (ActiveAndEnabled()) Layout::Mark(rectTransform());
}
void Graphic::SetVerticesDirty() {
  // Set even for a disabled graphic, which isn't queued: OnEnable sees the mark and queues it
  // then. `queued_` keeps a graphic from being listed twice.
  stale_ = true;
  if (queued_ || !ActiveAndEnabled()) return;
  queued_ = true;
  dirty.push_back(this);
}
void Graphic::SetMaterialDirty() {
  if (ActiveAndEnabled()) CanvasTree::LooksChanged(*this);
}

void Graphic::OnEnable() {
  UIBehaviour::OnEnable();
  if (!rectTransform()) {
    Console::Write(LogType::Error, "The graphic on \"" + Name() + "\" can't be shown: the object has no rectangle");
    return;
  }
  CanvasTree::StructureChanged(rectTransform());
  SetLayoutDirty();
  // A screen that opens again has most of its meshes still.
  if (stale_) SetVerticesDirty();
}
void Graphic::OnDisable() {
  UIBehaviour::OnDisable();
  if (!rectTransform()) return;
  CanvasTree::StructureChanged(rectTransform());
  CanvasTree::Forget(rectTransform());
  // Not through SetLayoutDirty, which does nothing unless the graphic is active and enabled.
  Layout::Mark(rectTransform());
}
void Graphic::OnRectChanged() { SetVerticesDirty(); }

void Graphic::OnPopulateMesh(UIMesh& mesh) {
  const Rect& rect = rectTransform()->Rect();
  mesh.AddQuad({rect.x, rect.y}, {rect.xMax(), rect.yMax()}, ToColor32(color_), {0, 0}, {1, 1});
}

void Graphic::Rebuild() {
  mesh_.Clear();
  OnPopulateMesh(mesh_);
  // Effects run in the order of the object's list, each on the mesh that the one before it left.
  for (UIBehaviour *one = rectTransform()->behaviours_, *next; one; one = next) {
    next = one->next_;
    if (one->CanvasPart() == Part::Effect) static_cast<MeshEffect*>(one)->ModifyMesh(mesh_);
  }
  // Vertices from x -50 to 50 give a box at -50 with a width of 100. Without vertices the start
  // values stay, and the box gets a negative width and height.
  Vec2 min(1e30f), max(-1e30f);
  for (const UIVertex& vertex : mesh_.vertices) {
    min = glm::min(min, Vec2(vertex.position));
    max = glm::max(max, Vec2(vertex.position));
  }
  meshBox_ = {min.x, min.y, max.x - min.x, max.y - min.y};
  CanvasTree::MeshChanged(*this);
}

void Graphic::RebuildAll() {
  if (dirty.empty()) return;
  now.swap(dirty);
  rebuilding = true;
  for (const Ref<Graphic>& graphic : now) {
    if (!graphic) continue;
    // Both flags are cleared before the rebuild, so a request made inside it queues the graphic
    // again. One that is skipped as disabled stays stale for OnEnable to find.
    graphic->queued_ = false;
    if (!graphic->ActiveAndEnabled() || !graphic->rectTransform()) continue;
    graphic->stale_ = false;
    Guarded([&] { graphic->Rebuild(); });
  }
  now.clear();
  rebuilding = false;
}
bool Canvas::IsRebuildingGraphics() { return rebuilding; }

void Graphic::StartFade(const host::Color& target, float duration, bool ignoreTimeScale) {
  // A graphic has one fade at most; a new one starts from the tint reached so far. Without a
  // duration, or while disabled, the target is set at once.
  std::erase_if(fades, [&](const Fade& fade) { return fade.graphic.Raw() == this; });
  if (duration > 0 && ActiveAndEnabled() && !(target == tint_)) {
    double start = ignoreTimeScale ? Clock::RealTime() : Clock::Time();
    fades.push_back({this, tint_, target, start, duration, ignoreTimeScale});
  } else if (!(target == tint_)) {
    tint_ = target;
    CanvasTree::MeshChanged(*this);
  }
}
void Graphic::CrossFadeColor(const host::Color& target, float duration, bool ignoreTimeScale, bool alphaToo) {
  StartFade(alphaToo ? target : host::Color{target.r, target.g, target.b, tint_.a}, duration, ignoreTimeScale);
}
void Graphic::CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale) {
  StartFade({tint_.r, tint_.g, tint_.b, alpha}, duration, ignoreTimeScale);
}

void Graphic::FadeAll() {
  // The test itself moves the fade on and returns whether to drop it, so nothing called here may
  // start another. A fade of 0.5 begun at 2 is half done at 2.25. A disabled graphic jumps to its
  // target.
  std::erase_if(fades, [](const Fade& fade) {
    Graphic* graphic = fade.graphic.get();
    if (!graphic) return true;
    float part = float((fade.real ? Clock::RealTime() : Clock::Time()) - fade.start) / fade.duration;
    bool done = part >= 1 || !graphic->ActiveAndEnabled();
    Vec4 color = done ? fade.to.Vector() : glm::mix(fade.from.Vector(), fade.to.Vector(), std::max(part, 0.0f));
    graphic->tint_ = {color.r, color.g, color.b, color.a};
    CanvasTree::MeshChanged(*graphic);
    return done;
  });
}

void Graphic::Fields(FieldList& f) {
  f("color", color_);
  f("material", material_);
  f("raycastTarget", raycastTarget_);
  f("maskable", maskable_);
}

}  // namespace host
