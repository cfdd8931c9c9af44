#pragma once
#include "host/entities/System.h"

namespace Velkin::BigSceneFx {

struct Frustum;

// Draws the trees that fall, burn or are blown away, one by one, and ends them with their effects. A material goes with the last
// entity that has it.
class SSimpleRender : public host::entities::System {
 public:
  static constexpr float FALLING_DURATION = 7;

  void Clear();  // ends them all: the node world outlasts the map

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  template <class Effect>
  void Draw(const host::entities::Query& query, const Frustum& frustum);

  host::entities::Query _renderQuery, _falling, _burning, _blowing;
  std::vector<host::entities::Entity> _entities;
};

}  // namespace Velkin::BigSceneFx
