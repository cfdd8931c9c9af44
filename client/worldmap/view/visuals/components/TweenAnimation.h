#pragma once
#include <array>

#include "host/animation/Tween.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// Moves, turns, scales and hops a visual's scene object. Before the load, the last request of each of these four waits for it;
// afterwards the next takes its place, and a hop that of a move.
// A tween that outlasts its request or the object moves nothing any more, but still calls back at its time.
class TweenAnimation : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.TweenAnimation", TweenAnimation, IGameObjectComponent)

 public:
  void DoMove(const Vec3& endValue, float duration, Func<void> complete);
  void DoLocalMove(const Vec3& endValue, float duration, Func<void> complete);
  void DoScale(const Vec3& endValue, float duration, Func<void> complete);
  void DoRotation(const Vec3& endValue, float duration, Func<void> complete);  // degrees, the shortest way
  void DoLocalRotation(const Vec3& endValue, float duration, Func<void> complete);
  void DoJump(const Vec3& endValue, float jumpPower, int numJumps, float duration, Func<void> complete);

  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;

 private:
  enum Kind { kMove, kScale, kRotation, kJump, kKinds };  // in the order in which they start
  struct Request {
    std::function<host::Tween(host::Transform*)> start;
    Func<void> complete;
  };
  void Ask(Kind kind, Request request);

  Ref<host::Transform> _tranform;
  std::array<Request, kKinds> _pending;
  std::array<host::Tween, kKinds> _running;
};

}  // namespace Velkin::BigSceneFx::View
