/*
 * Gives a list of points to a line renderer and draws it as one line or in segments, with copies
 * of the renderer for those after the first. SetPositions stores the points, GenerateLine hands
 * each renderer its range through Fill, and OnLoadRes draws again once an instance is there, so
 * points may come before the load. Width and colour count only once set; until then the template's
 * look stays.
 */
#include "worldmap/view/visuals/components/Line.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/particles/LineRenderer.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

using host::LineRenderer;

void Line::OnLoadRes() {
  GameObjectRender* render = RequireRender();
  if (!render || !render->IsLoaded()) return;
  _lineRender = render->SceneObject()->GetComponent<LineRenderer>();
  // Read before GenerateLine, which may overwrite the look with the set width and colour.
  if (_lineRender)
    _ownLook = {_lineRender->StartWidth(), _lineRender->EndWidth(), _lineRender->StartColor(), _lineRender->EndColor()};
  GenerateLine();
}

void Line::OnDestroy(bool isReload) {
  if (LineRenderer* line = std::exchange(_lineRender, nullptr)) {
    line->gameObject()->SetActive(false);
    line->StartWidth(_ownLook.startWidth);
    line->EndWidth(_ownLook.endWidth);
    line->StartColor(_ownLook.startColor);
    line->EndColor(_ownLook.endColor);
  }
  // A reload keeps points, width and colour, and the next OnLoadRes draws with them again.
  if (!isReload) {
    ForgetPoints();
    _widthSet = _colorSet = false;
  }
  for (LineRenderer* copy : _copies)
    if (copy) host::DestroyNow(copy->gameObject());
  _copies.clear();
}

void Line::ForgetPoints() {
  _sourcePointList = nullptr;
  _workIgnoreHeight.clear();
  _segmentIndexs.clear();
}

void Line::ClearWidthSetting() {
  _widthSet = false;
  ForgetPoints();
}

void Line::SetPositions(LinePoints posList, bool duplicate, const std::vector<bool>& ignoreHeight,
                        const std::vector<int>& segmentIndexs, float midPathOffset) {
  // Without duplicate the list is shared with the caller, whose later changes to it show at the
  // next GenerateLine.
  _sourcePointList = duplicate && posList ? std::make_shared<std::vector<Vec3>>(*posList) : std::move(posList);
  _workIgnoreHeight = ignoreHeight;
  _segmentIndexs = segmentIndexs;
  MidPathOffset = midPathOffset;
  SetLineVisiable(true);
  GenerateLine();
}

void Line::GenerateLine() {
  if (!_lineRender || !_sourcePointList || _sourcePointList->empty()) return;
  int count = int(_sourcePointList->size());
  // Points without a flag get false, so Fill can cut its range from a list as long as the points.
  _workIgnoreHeight.resize(size_t(count));
  // Segments follow one another: with ends 3 and 7 the first renderer draws points 0 to 2 and the
  // first copy 3 to 6. Points after the last end aren't drawn.
  if (_segmentIndexs.empty()) Fill(*_lineRender, 0, count, MidPathOffset);
  else Fill(*_lineRender, 0, _segmentIndexs[0], 0);

  // One copy fewer than segments; max keeps the unsigned count from wrapping when there are none.
  size_t further = std::max<size_t>(_segmentIndexs.size(), 1) - 1;
  // Never shrinks here, so surplus copies are hidden below and used again later.
  _copies.resize(std::max(_copies.size(), further));
  for (size_t i = 0; i < _copies.size(); ++i) {
    Ref<LineRenderer>& copy = _copies[i];
    if (i < further && !copy) {
      // Of one without copies below it.
      LineRenderer& model = i ? *_copies[i - 1] : *_lineRender;
      copy = host::GameObject::Instantiate(model.gameObject(), _lineRender->transform())->GetComponent<LineRenderer>();
      copy->transform()->LocalPosition(Vec3(0));
      copy->transform()->LocalRotation(host::kNoRotation);
      copy->transform()->LocalScale(Vec3(1));
    }
    if (i < further) Fill(*copy, _segmentIndexs[i], _segmentIndexs[i + 1], 0);
    else if (copy) copy->gameObject()->SetActive(false);
  }
}

void Line::Fill(LineRenderer& line, int from, int to, float midPathOffset) const {
  // The end is cut first, as it limits the start. With 5 points, a range of 3 to 9 becomes 3 to 5,
  // and one that lies beyond the list becomes empty.
  to = std::clamp(to, 0, int(_sourcePointList->size()));
  from = std::clamp(from, 0, to);
  line.gameObject()->SetActive(_visible);
  line.PositionCount(0);
  static std::vector<bool> ignoreHeight;
  ignoreHeight.assign(_workIgnoreHeight.begin() + from, _workIgnoreHeight.begin() + to);
  BigSceneUtils::SetLineRenderData(&line, std::span(*_sourcePointList).subspan(size_t(from)), ignoreHeight, to - from,
                                   BigSceneUtils::MarchLineHeightOffset, midPathOffset);
  Style(&line);
}

void Line::SetLineVisiable(bool visible) {
  _visible = visible;
  // Copies that an earlier route left over stay hidden.
  for (size_t i = 0; i < _copies.size() && i + 1 < _segmentIndexs.size(); ++i) {
    if (_copies[i]) _copies[i]->gameObject()->SetActive(visible);
    else VlkGame::D::Error("_segmentLineRenders i={0} gameObject is null.visible={1}", i + 1, visible);
  }
  if (_lineRender) _lineRender->gameObject()->SetActive(visible);
}

void Line::UpdateLastPos(const Vec3& pos, bool calcHeight) {
  // Without points the index is -1, which SetPoint refuses.
  if (_lineRender) SetPoint(_lineRender->PositionCount() - 1, pos, calcHeight);
}

void Line::SetPoint(int index, Vec3 pos, bool calcHeight) const {
  if (!_lineRender || index < 0 || index >= _lineRender->PositionCount()) return;
  if (calcHeight) Facade::Common::GetHeight(pos.x, pos.z, pos.y);
  // Only the renderer changes; the next GenerateLine lays the stored points over it.
  _lineRender->SetPosition(index, pos);
}

void Line::Width(float width) {
  _width = width;
  _widthSet = true;
  StyleAll();
}

void Line::Color(const host::Color& color) {
  _color = color;
  _colorSet = true;
  StyleAll();
}

void Line::StyleAll() const {
  Style(_lineRender);
  for (LineRenderer* copy : _copies) Style(copy);
}

void Line::Style(LineRenderer* line) const {
  if (line && _widthSet) {
    line->StartWidth(_width);
    line->EndWidth(_width);
  }
  if (line && _colorSet) {
    line->StartColor(_color);
    line->EndColor(_color);
  }
}

}  // namespace Velkin::BigSceneFx::View
