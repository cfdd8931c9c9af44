/*
 * Bakes the layers of a field's mesh into colours and heights. Bake ranks the distinct blue values
 * of the vertices, GetConfig turns a rank into a configured colour, and GetVertexColor raises that
 * colour's opacity near the edge. The source is read into copies first; the target is cleared and
 * refilled at the end.
 */
#include "render/passes/FieldEditorModifyierScriptableObject.h"

#include <set>

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/draw/Mesh.h"

using Field = FieldEditorModifyierScriptableObject;
using host::Color;
using VlkGame::D;

REGISTER(FieldEditorModifyierScriptableObject);

// With alpha 0.4, fadePow 1 and clmapedTarget 0.05, red 0 gives alpha 0.8, and red from 0.05 up
// gives plain 0.4. A target of zero or less means no fade, which also avoids dividing by zero.
Color Field::LayerConfig::GetVertexColor(const Color& meshColor, float fadePow, float clmapedTarget) const {
  float edge = clmapedTarget > 0 ? 1 - std::clamp(meshColor.r, 0.0f, clmapedTarget) / clmapedTarget : 0;
  return {color.r, color.g, color.b, color.a * (edge * fadePow + 1)};
}

// A negative index turns into a huge size_t, so it gets the transparent default like one past the
// end.
Color Field::GetConfig(int index) const {
  return size_t(index) < config.size() ? config[size_t(index)].color : LayerConfig::GetDefaultConfig();
}

void Field::Bake(const host::Mesh& originData, host::Mesh& targetMesh) const {
  std::vector<host::Vec3> positions = originData.Vertices();
  std::vector<host::Color32> colors = originData.Colors();
  // Returns before the target is touched, so its old content survives.
  if (colors.size() != positions.size()) return D::Error("Mesh:{0} has no colours to tell its layers by", originData.Name());
  if (fadeRange <= 0) D::Error("{0} has no fadeRange", Name());

  // Whole hundredths absorb small differences in blue: 203 and 204 both give 80 and count as one
  // layer.
  auto hundredths = [](host::Color32 color) { return host::RoundToInt(color.b * 100.0 / 255); };
  // Sorted downwards, so the highest blue has index 0 and takes the first entry of config.
  std::set<int, std::greater<>> layers;
  for (host::Color32 color : colors) layers.insert(hundredths(color));
  if (layers.size() != config.size())
    D::Error("Mesh:{0}层数与配置对不上 应该的层数{1} 实际的层数:{2}", targetMesh.Name(), layers.size(), config.size());
  for (size_t i = 0; i < positions.size(); ++i) {
    int key = hundredths(colors[i]);
    LayerConfig layer{GetConfig(int(std::distance(layers.begin(), layers.find(key))))};
    // A layerOffset of 1 leaves the heights alone; 11 lifts key 80 by 10 * 0.8 = 8.
    positions[i].y += (layerOffset - 1) * float(key) / 100;
    colors[i] = ToColor32(layer.GetVertexColor(ToColor(colors[i]), fadeValue, fadeRange));
  }

  // The two may be one mesh.
  auto normals = originData.Normals();
  auto tangents = originData.Tangents();
  std::vector<host::Vec4> uvs[] = {originData.Uvs(0), originData.Uvs(1)};
  // The triangles of all submeshes end up in one list.
  std::vector<int> triangles;
  for (int part = 0; part < originData.SubmeshCount(); ++part)
    std::ranges::copy(originData.Triangles(part), std::back_inserter(triangles));
  targetMesh.Clear();
  targetMesh.Vertices(positions);
  targetMesh.Colors(colors);
  if (!normals.empty()) targetMesh.Normals(normals);
  if (!tangents.empty()) targetMesh.Tangents(tangents);
  for (int set : {0, 1})
    if (!uvs[set].empty()) targetMesh.Uvs(uvs[set], set);
  targetMesh.Triangles(triangles);
}

void Field::Fields(host::FieldList& f) {
  f("relativeName", relativeName);
  f("x", x);
  f("y", y);
  f("config", config);
  f("layerOffset", layerOffset);
  f("fadeRange", fadeRange);
  f("fadeValue", fadeValue);
}
