/*
 * Draws either a fan around the object's origin or a list of triangles, and can reveal or remove
 * the list in steps. SetPositions and SetVertices choose the shape, and OnPopulateMesh builds it.
 * During an animation Update moves a cursor through the indices on the real-time clock, and
 * FillTriangles draws what lies on one side of it. SetVertices has to come before
 * SetPlayAnimation, which counts its steps from the list.
 */
#include "ui/widgets/meshes/PolygonUI.h"

#include "host/base/Clock.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

REGISTER(PolygonUI);

using enum ePloygonPlayAnimationStyle;

constexpr int kStep = 6;  // indices

void PolygonUI::SetPositions(std::vector<host::Vec3> positions) {
  _positions = std::move(positions);
  ploygonStyle = ePloygonStyle::Position;
  SetVerticesDirty();
}

void PolygonUI::SetVertices(Points vertList, Indices triangleList, Points uvList, ePloygonPlayAnimationStyle animationStyle) {
  _vertList = std::move(vertList);
  _triangleList = std::move(triangleList);
  _uvList = std::move(uvList);
  ploygonStyle = ePloygonStyle::Vert;
  ploygonAnimationStyle = animationStyle;
  bool shows = animationStyle == Show_Forward || animationStyle == Show_Back;
  _triangleCount = shows ? 0 : IndexCount();
  if (!shows) SetVerticesDirty();
}

// Forward styles draw the indices before the cursor and Back styles those from it on, so showing
// forward and hiding from the start both move it up.
bool PolygonUI::Grows() const { return ploygonAnimationStyle == Show_Forward || ploygonAnimationStyle == Hide_Back; }

void PolygonUI::SetPlayAnimation(ePloygonPlayAnimationStyle animationStyle, float time, Func<void> callBack) {
  if (!_triangleList) return;
  ploygonAnimationStyle = animationStyle;
  if (animationStyle != None) _triangleCount = Grows() ? 0 : IndexCount();
  // Rounded up, so that a single last triangle has its step too: 18 indices make 3 steps, 21 make
  // 4. An empty list gets an infinite step, which Update never reaches.
  int steps = (IndexCount() + kStep - 1) / kStep;
  _speed = steps ? time / float(steps) : std::numeric_limits<float>::infinity();
  _timer = host::Clock::RealTime();
  _onPlayComplete = std::move(callBack);
}

void PolygonUI::Update() {
  auto passed = float(host::Clock::RealTime() - _timer);
  if (ploygonAnimationStyle == None || passed < _speed) return;
  // A slow frame takes several steps.
  auto most = float(IndexCount());
  // With zero seconds a step the cursor goes to the end at once. Otherwise the cap keeps a tiny
  // step from giving a number too large for int.
  int steps = int(_speed > 0 ? std::min(passed / _speed, most) : most);
  // Moves on by whole steps and not to the present, so the rest counts towards the next one: 0.51
  // seconds at 0.5 a step leave 0.01.
  _timer += float(steps) * _speed;
  _triangleCount += (Grows() ? kStep : -kStep) * steps;
  SetVerticesDirty();
  if (Grows() ? _triangleCount < IndexCount() : _triangleCount > 0) return;
  // The style and the stored callback are cleared before the call, so that the callback can start
  // another animation without losing it here.
  ploygonAnimationStyle = None;
  if (Func<void> complete = std::exchange(_onPlayComplete, nullptr)) complete();
}

void PolygonUI::OnPopulateMesh(host::UIMesh& mesh) {
  if (ploygonStyle == ePloygonStyle::Position && Sprite()) FillFan(mesh);
  if (ploygonStyle == ePloygonStyle::Vert && _vertList) FillTriangles(mesh);
}

// The sprite's upper left corner is in the middle, its lower right one on the outline.
void PolygonUI::FillFan(host::UIMesh& mesh) const {
  const host::Vec4& uv = Sprite()->OuterUv();
  host::Color32 color = host::ToColor32(Color());
  for (size_t i = 0; i < _positions.size(); ++i) {
    auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.push_back({host::Vec3(0), color, {uv.x, uv.w}});
    for (size_t point : {i, (i + 1) % _positions.size()}) mesh.vertices.push_back({_positions[point], color, {uv.z, uv.y}});
    mesh.triangles.insert(mesh.triangles.end(), {first, first + 1, first + 2});
  }
}

void PolygonUI::FillTriangles(host::UIMesh& mesh) {
  host::Color32 color = host::ToColor32(Color());
  bool textured = _uvList && _uvList->size() == _vertList->size();
  for (size_t i = 0; i < _vertList->size(); ++i)
    mesh.vertices.push_back({{(*_vertList)[i], 0}, color, textured ? (*_uvList)[i] : host::Vec2(0)});

  bool toCursor = ploygonAnimationStyle == Show_Forward || ploygonAnimationStyle == Hide_Forward;
  int first = toCursor || ploygonAnimationStyle == None ? 0 : std::max(_triangleCount, 0);
  int end = toCursor ? std::min(_triangleCount, IndexCount()) : IndexCount();
  for (int i = first; i < end; i += 3) {
    auto corners = {VertexAt(i), VertexAt(i + 1), VertexAt(i + 2)};
    if (std::min(corners) >= 0) mesh.triangles.insert(mesh.triangles.end(), corners.begin(), corners.end());
  }
  // For the Forward styles, end is the first index that isn't drawn, and it names a vertex on the
  // moving edge: in 0 1 2 2 1 3 2 3 4, end 6 gives vertex 2.
  if (ploygonAnimationStyle != None) PlayFrameEffect(toCursor ? end : end - 1);
  else if (int last = VertexAt(end - 1); last >= 0 && PlayAniamtionEffectObj)
    PlayAniamtionEffectObj->transform()->LocalPosition({(*_vertList)[size_t(last)], 0});
}

int PolygonUI::VertexAt(int index) const {
  // The lists are shared with the caller, who may change them between two meshes, so both the
  // index and the vertex are checked at each read.
  int vertex = index >= 0 && index < IndexCount() ? (*_triangleList)[size_t(index)] : -1;
  return vertex >= 0 && _vertList && size_t(vertex) < _vertList->size() ? vertex : -1;
}

void PolygonUI::PlayFrameEffect(int lastTriangleIndex) {
  int vertex = VertexAt(lastTriangleIndex);
  if (vertex < 0 || !PlayAniamtionEffectObj) return;
  // Pairs are 0 and 1, 2 and 3: an even vertex looks ahead and an odd one back. Between (10, 0)
  // and (10, 4) the object sits at (10, 2).
  int partner = vertex % 2 == 0 && size_t(vertex + 1) < _vertList->size() ? vertex + 1 : std::max(vertex - 1, 0);
  PlayAniamtionEffectObj->transform()->LocalPosition({((*_vertList)[size_t(vertex)] + (*_vertList)[size_t(partner)]) / 2.0f, 0});
}

void PolygonUI::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("ploygonStyle", ploygonStyle);
  f("effectObject", PlayAniamtionEffectObj);
}

}  // namespace VkGUI
