/*
 * Draws pictures and underlines from data that the text hands over while the canvas is already
 * rebuilding. A dirty call at that moment goes to GraphicsDirtyHelper, which holds it until the
 * end of the frame. A layer already queued for its mesh needs no such call: it keeps the new data,
 * and OnPopulateMesh reads it through Fill. So the text must mark its layers dirty before its own
 * mesh is built.
 */
#include "ui/widgets/text/AdvancedTextLayers.h"

#include "host/canvas/Canvas.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/text/AdvancedText.h"

namespace VkGUI {

REGISTER(AdvancedTextImage);
REGISTER(AdvancedUnderline);

GraphicsDirtyHelper::GraphicsDirtyHelper(host::Component* owner, Func<void> setMaterialDirty, Func<void> setVerticesDirty,
                                         Func<void> setLayoutDirty)
    : owner_(owner),
      setMaterialDirty_(std::move(setMaterialDirty)),
      setVerticesDirty_(std::move(setVerticesDirty)),
      setLayoutDirty_(std::move(setLayoutDirty)) {}

host::RoutineHandle GraphicsDirtyHelper::TrySetDirty(DirtyType type) {
  bool busy = type == Layout ? host::Canvas::IsRebuildingLayout() : host::Canvas::IsRebuildingGraphics();
  if (!busy || !owner_ || !owner_->ActiveAndEnabled()) {
    Run(type);
    return {};
  }
  // Vertices and Material asked for in one rebuild add up to 3 and share one routine.
  dirtyType_ |= type;
  if (hasDelayedSetDirty_) return {};
  hasDelayedSetDirty_ = true;
  return owner_->StartRoutine(DelayedSetDirty());
}

host::Routine GraphicsDirtyHelper::DelayedSetDirty() {
  co_await host::EndOfFrame();
  Replay();
}

void GraphicsDirtyHelper::Replay() {
  // State is reset before the callbacks run, so what they ask for starts a new wait and isn't
  // lost.
  hasDelayedSetDirty_ = false;
  Run(std::exchange(dirtyType_, None));
}

void GraphicsDirtyHelper::Run(int types) const {
  if (types & Material && setMaterialDirty_) setMaterialDirty_();
  if (types & Vertices && setVerticesDirty_) setVerticesDirty_();
  if (types & Layout && setLayoutDirty_) setLayoutDirty_();
}

// The callbacks end in Graphic's versions, called by name; the layer's own would lead back into
// the helper.
AdvancedTextLayer::AdvancedTextLayer()
    : graphicsDirtyHelper_(this, {this, [this] { Graphic::SetMaterialDirty(); }}, {this, &AdvancedTextLayer::Queue},
                           {this, [this] { Graphic::SetLayoutDirty(); }}) {}

void AdvancedTextLayer::SetVerticesDirty() {
  if (!waiting_) graphicsDirtyHelper_.TrySetDirty(GraphicsDirtyHelper::Vertices);
}

void AdvancedTextLayer::Queue() {
  // Only an active layer gets a turn that clears the flag; set on another, it would swallow later
  // requests.
  waiting_ = ActiveAndEnabled();
  Graphic::SetVerticesDirty();
}

// Routines end with the layer, so what they held back runs now; otherwise the helper would wait
// for good.
void AdvancedTextLayer::OnDisable() {
  waiting_ = false;
  graphicsDirtyHelper_.Replay();
  Graphic::OnDisable();
}

void AdvancedTextLayer::OnPopulateMesh(host::UIMesh& mesh) {
  waiting_ = false;
  Fill(mesh);
}

void AdvancedTextImage::ImageTexture(host::Texture* texture) {
  if (texture == tex_.get()) return;
  tex_ = texture;
  SetMaterialDirty();
  SetVerticesDirty();
}

void AdvancedTextImage::ImageVertices(std::span<const host::UIVertex> vertices) {
  vertexStream_.assign(vertices.begin(), vertices.end());
  SetVerticesDirty();
}

void AdvancedTextImage::Fill(host::UIMesh& mesh) const { AdvancedText::FillUIQuad(mesh, vertexStream_); }

void AdvancedUnderline::Add(const host::Vec3& start, const host::Vec3& end) {
  posList_.emplace_back(start, end);
  SetVerticesDirty();
}

// Stays quiet when already empty, so a text without links causes no rebuild.
void AdvancedUnderline::Clear() {
  if (posList_.empty()) return;
  posList_.clear();
  SetVerticesDirty();
}

void AdvancedUnderline::height(float thickness) {
  if (offset_.y == -thickness) return;
  offset_.y = -thickness;
  SetVerticesDirty();
}

// A line at y 5 with thickness 2 fills 5 down to 3.
void AdvancedUnderline::Fill(host::UIMesh& mesh) const {
  host::Color32 color = host::ToColor32(Color());
  for (const auto& [start, end] : posList_)
    mesh.AddQuad(std::array<host::UIVertex, 4>{{{start, color}, {end, color}, {end + offset_, color}, {start + offset_, color}}});
}

}  // namespace VkGUI
