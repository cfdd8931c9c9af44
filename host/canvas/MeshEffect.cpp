/*
 * Gives a graphic's mesh shadows and outlines by adding shifted, recoloured copies of its
 * vertices. Changing a setting or switching an effect marks the graphic's vertices dirty, and
 * ModifyMesh then hands shifts and colour to AddBeneath.
 */
#include "host/canvas/Graphic.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Shadow);
REGISTER(Outline);

void UIMesh::AddBeneath(std::span<const Vec2> shifts, Color32 color, bool graphicAlpha) {
  size_t count = vertices.size(), indices = triangles.size(), copies = shifts.size();
  vertices.resize(count * (copies + 1));
  triangles.resize(indices * (copies + 1));
  // The original moves to the end, so its triangles come last and are drawn over the copies. The
  // first copy then overwrites its old place, hence the reading from `own`.
  auto own = vertices.begin() + std::ptrdiff_t(count * copies);
  std::copy_n(vertices.begin(), count, own);
  for (size_t copy = copies; copy-- > 0;) {
    for (size_t i = 0; i < count; ++i) {
      const UIVertex& from = own[std::ptrdiff_t(i)];
      // With graphicAlpha the two alphas multiply: 128 and 128 give 64.
      uint8_t alpha = graphicAlpha ? uint8_t(color.a * from.color.a / 255) : color.a;
      vertices[count * copy + i] = {from.position + Vec3(shifts[copy], 0), {color.r, color.g, color.b, alpha}, from.uv};
    }
  }
  // Each group of indices is the one before it moved on by `count`: with 4 vertices, index 2
  // becomes 6, then 10.
  for (size_t i = indices; i < triangles.size(); ++i) triangles[i] = triangles[i - indices] + uint32_t(count);
  if (!HasExtra()) return;
  extra_.resize(vertices.size());
  for (size_t i = count; i < extra_.size(); ++i) extra_[i] = extra_[i - count];
}

void MeshEffect::Changed() {
  if (Graphic* graphic = gameObject() ? GetComponent<Graphic>() : nullptr) graphic->SetVerticesDirty();
}
void MeshEffect::OnEnable() {
  UIBehaviour::OnEnable();
  Changed();
}
void MeshEffect::OnDisable() {
  UIBehaviour::OnDisable();
  Changed();
}

void Shadow::EffectColor(const host::Color& color) {
  if (color == color_) return;
  color_ = color;
  Changed();
}
void Shadow::EffectDistance(const Vec2& distance) {
  if (distance == distance_) return;
  distance_ = distance;
  Changed();
}
void Shadow::UseGraphicAlpha(bool use) {
  if (use == useGraphicAlpha_) return;
  useGraphicAlpha_ = use;
  Changed();
}

void Shadow::ModifyMesh(UIMesh& mesh) { mesh.AddBeneath(std::array{distance_}, ToColor32(color_), useGraphicAlpha_); }

void Shadow::Fields(FieldList& f) {
  f("effectColor", color_);
  f("effectDistance", distance_);
  f("useGraphicAlpha", useGraphicAlpha_);
}

void Outline::ModifyMesh(UIMesh& mesh) {
  Vec2 d = EffectDistance();
  // A distance of (1, -1) puts copies at all four diagonals, which makes the mesh five times as
  // large.
  mesh.AddBeneath(std::array{d, Vec2(d.x, -d.y), Vec2(-d.x, d.y), -d}, ToColor32(EffectColor()), UseGraphicAlpha());
}

}  // namespace host
