#pragma once
#include <optional>

#include "worldmap/view/visuals/IGameObjectComponent.h"
#include "worldmap/view/visuals/LinePoints.h"

namespace host {
class LineRenderer;
}

namespace Velkin::BigSceneFx::View {

// Lays the line renderer of the visual's scene object over the ground. For segments, copies of that object hang below it, so that
// they hide and move with it.
class Line : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.Line", Line, IGameObjectComponent)

 public:
  bool UpdateHeight = true, GenHeightPoint = true;  // the game's own notes
  float MidPathOffset = 0;                          // lifts the inner points of a line without segments

  // Points whose flag is set keep their height. Each of `segmentIndexs` is where a segment ends; none: one line.
  void SetPositions(LinePoints posList, bool duplicate, const std::vector<bool>& ignoreHeight,
                    const std::vector<int>& segmentIndexs, float midPathOffset);
  void GenerateLine();
  void SetLineVisiable(bool visible);
  // Single points of the first renderer.
  void SetLineCenterPositions(const Vec3& pos) { SetPoint(1, pos, false); }
  void UpdateStartPos(const Vec3& pos, bool calcHeight) { SetPoint(0, pos, calcHeight); }
  void UpdateLastPos(const Vec3& pos, bool calcHeight);

  float Width() const { return _width; }
  void Width(float width);
  const host::Color& Color() const { return _color; }
  void Color(const host::Color& color);
  void ClearColorSetting() { _colorSet = false; }
  void ClearWidthSetting();  // forgets the points too

  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;

 private:
  void Fill(host::LineRenderer& line, int from, int to, float midPathOffset) const;
  void Style(host::LineRenderer* line) const;
  void StyleAll() const;
  void SetPoint(int index, Vec3 pos, bool calcHeight) const;
  void ForgetPoints();

  struct Look {
    float startWidth, endWidth;
    host::Color startColor, endColor;
  };

  Ref<host::LineRenderer> _lineRender;
  Look _ownLook{};                               // as the template has it, for the instance's next use
  std::vector<Ref<host::LineRenderer>> _copies;  // for the segments after the first
  LinePoints _sourcePointList;
  std::vector<bool> _workIgnoreHeight;
  std::vector<int> _segmentIndexs;
  float _width = 1;
  host::Color _color;
  bool _widthSet = false, _colorSet = false, _visible = true;
};

}  // namespace Velkin::BigSceneFx::View
