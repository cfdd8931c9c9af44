#pragma once
#include <memory>
#include <vector>

#include "host/base/Action.h"
#include "host/canvas/Image.h"

namespace VkGUI {

enum class ePloygonStyle { None, Position, Vert };
// Forward works on the end of the list of triangles, Back on its start.
enum class ePloygonPlayAnimationStyle { None, Show_Forward, Show_Back, Hide_Forward, Hide_Back };

// Draws a polygon in the colour and texture of its image: an outline around the object, or triangles. These can come or
// go two at a time, in real time; at the end of either all of them show.
class PolygonUI : public host::Image {
  DESCRIBE(PolygonUI, host::Image)

 public:
  // They stay the caller's: what is changed in them shows with the next mesh.
  using Points = std::shared_ptr<std::vector<host::Vec2>>;
  using Indices = std::shared_ptr<std::vector<int>>;

  ePloygonStyle ploygonStyle = ePloygonStyle::None;
  ePloygonPlayAnimationStyle ploygonAnimationStyle = ePloygonPlayAnimationStyle::None;
  // Rides on the moving edge of a band whose vertices come in pairs, one from each side.
  Ref<host::GameObject> PlayAniamtionEffectObj;

  void SetPositions(std::vector<host::Vec3> positions);  // needs a sprite
  // Three indices a triangle. Texture coordinates count where there is one for each vertex. With a style that shows them,
  // the old picture stays until the animation's first step.
  void SetVertices(Points vertList, Indices triangleList, Points uvList = {},
                   ePloygonPlayAnimationStyle animationStyle = ePloygonPlayAnimationStyle::None);
  void SetPlayAnimation(ePloygonPlayAnimationStyle animationStyle, float time, Func<void> callBack = {});
  void PlayFrameEffect(int lastTriangleIndex);
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnPopulateMesh(host::UIMesh& mesh) override;

 private:
  void FillFan(host::UIMesh& mesh) const;
  void FillTriangles(host::UIMesh& mesh);
  int IndexCount() const { return _triangleList ? int(_triangleList->size()) : 0; }
  int VertexAt(int index) const;  // -1 where the index or its vertex isn't there
  bool Grows() const;             // the cursor

  std::vector<host::Vec3> _positions{{-100, 100, 0}, {100, 100, 0}, {40, -29, 0}, {-180, -69, 0}, {-80, 29, 0}};
  Points _vertList, _uvList;
  Indices _triangleList;
  int _triangleCount = 0;  // the animation's cursor, in indices
  double _timer = 0;       // when it last moved
  float _speed = 0;        // seconds between its steps
  Func<void> _onPlayComplete;
};

}  // namespace VkGUI
