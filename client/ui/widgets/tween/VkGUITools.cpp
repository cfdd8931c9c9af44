/*
 * Supports the tweens with ready curves, groups, a smooth way through points and the means to set
 * a tween to a chosen point. Curves travel as flat lists of numbers, which two functions turn into
 * keys and back. To place a tween, the code samples it, and sampling changes the object itself;
 * values must therefore be read before, and the chosen point shown again after.
 */
#include "ui/widgets/tween/VkGUITools.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Splines.h"
#include "host/base/Vectors.h"
#include "host/draw/Camera.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/TweenSize.h"

using host::AnimationCurve;
using host::Vec3;

namespace VkGUI {

using Curves = VkGUITools::AnimationCurveUtil;

Ref<host::Camera> VkGUITools::UICamera;
// Rises to about 1 near the middle and falls back to almost 0 at the end.
const AnimationCurve Curves::PingPong{{{0, 0, 1.616842f, 1.616842f},
                                       {0.5014536f, 0.9942372f, -0.05073502f, -0.05073502f},
                                       {1, 2.384186e-7f, -1.796484f, -1.796484f}}};
const AnimationCurve Curves::Line = AnimationCurve::Line();
const AnimationCurve Curves::FastSlow{{{0, 0, 2, 2}, {1, 1, 0, 0}}};
const AnimationCurve Curves::SlowFast{{{0, 0, 0, 0}, {1, 1, 2, 2}}};
// Passes 1 after a third of the time, swings back to 0.68 and then to 0.80, and ends at 1.
const AnimationCurve Curves::Spring{{{0, 0, 0, 0},
                                     {0.3356082f, 1.003395f, -0.009396353f, -0.009396353f},
                                     {0.4980627f, 0.6775948f, -0.1013705f, -0.1013705f},
                                     {0.6885577f, 0.9871603f, 0.01436878f, 0.01436878f},
                                     {0.8469173f, 0.802407f, -0.1054157f, -0.1054157f},
                                     {1, 1, 1, 1}}};

AnimationCurve Curves::GenerateCurve(const std::vector<float>& keyFrameInfo) {
  AnimationCurve curve;
  if (keyFrameInfo.size() % 4) {
    VlkGame::D::Error("GenerateCurve requires keyframe information as a multiple of 4. (time, value, inTangent, outTangent)");
    return curve;
  }
  // The check above keeps i + 3 within the list: 8 numbers make two keys, 6 make none.
  for (size_t i = 0; i < keyFrameInfo.size(); i += 4)
    curve.keys.push_back({keyFrameInfo[i], keyFrameInfo[i + 1], keyFrameInfo[i + 2], keyFrameInfo[i + 3]});
  return curve;
}
// The reverse of GenerateCurve, which makes the same keys of the result again.
std::vector<float> Curves::CurveToFloatArray(const AnimationCurve& curve) {
  std::vector<float> numbers;
  for (const AnimationCurve::Key& key : curve.keys)
    numbers.insert(numbers.end(), {key.time, key.value, key.inTangent, key.outTangent});
  return numbers;
}

float RealTime::time() { return host::Clock::Coarse(host::Clock::RealTime()); }
float RealTime::deltaTime() { return host::Clock::RealDeltaTime(); }

void TweenGroup::ResetAndPlayForward() {
  for (const auto& tween : Tweens)
    if (tween) tween->ResetAndPlayForward();
}
// Merely disables the tweens. They aren't marked as stopped, so they can be played again without a
// reset.
void TweenGroup::Stop() {
  for (const auto& tween : Tweens)
    if (tween) tween->Enabled(false);
}

std::map<int, TweenGroup> VkGUITools::GetTweenGroup(host::GameObject* go,
                                                    const std::function<void(int, UITweener*)>& onProcessTweener) {
  std::map<int, TweenGroup> groups;
  for (UITweener* tween : go->GetComponents<UITweener>()) {
    // Runs before the group is read for the map, so a callback that changes tweenGroup decides
    // where the tween is filed.
    if (onProcessTweener) onProcessTweener(tween->tweenGroup, tween);
    groups[tween->tweenGroup].Tweens.push_back(tween);
  }
  return groups;
}

void VkGUITools::ToStart(UITweener& tween) {
  tween.ResetToBeginning();
  // The reset goes to the beginning of the current direction, which is the far end for a tween
  // played back last, so the factor is set to 0 by hand.
  tween.tweenFactor(0);
  tween.Sample(0, false);
}

// Tries the 65 factors from 0 to 1 in steps of 1/64 and keeps the one whose value is nearest to
// the present one; of equals the earliest wins. A linear fade from 0 to 1 on an object at 0.5 gets
// factor 0.5. The step is an exact binary fraction, so the sum does reach 1.
template <class Kind>
static bool Join(UITweener& tween) {
  auto* own = dynamic_cast<Kind*>(&tween);
  if (!own) return false;
  // Read first, because the samples below overwrite it.
  const auto now = own->value();
  own->ResetToBeginning();
  float best = 0, least = INFINITY;
  for (float factor = 0; factor <= 1; factor += 1 / 64.0f) {
    own->Sample(factor, false);
    const auto apart = own->value() - now;
    // The product with 1.0f makes floats of whole numbers, which glm::length needs.
    if (const float distance = glm::length(apart * 1.0f); distance < least) {
      best = factor;
      least = distance;
    }
  }
  own->tweenFactor(best);
  // The search left the object at the end of the way.
  own->Sample(best, false);
  return true;
}
// The kinds are tried in turn until one fits. A tween of any other kind goes to its start.
void VkGUITools::JoinIn(UITweener& tween) {
  if (Join<TweenAlpha>(tween) || Join<TweenScale>(tween) || Join<TweenPosition>(tween)) return;
  if (!Join<TweenWidth>(tween) && !Join<TweenRotation>(tween)) ToStart(tween);
}

std::string VkGUITools::GetFuncName(const host::Object* obj, std::string_view method) {
  return obj ? host::FullName(typeid(*obj)) + (method.empty() ? "" : "/") + std::string(method) : "<null>";
}

host::GameObject* VkGUITools::AddChild(host::GameObject* parent, const host::GameObject* prefab) {
  host::GameObject* copy = host::GameObject::Instantiate(prefab, parent->transform());
  // The copy brings the template's place and turn along, so both are cleared; its scale stays.
  copy->transform()->LocalPosition(Vec3(0));
  copy->transform()->LocalRotation({1, 0, 0, 0});
  return copy;
}

VkGUITools::CRSpline::CRSpline(const std::vector<Vec3>& path) : points_(path) {
  if (path.size() < 2) throw std::invalid_argument("A way needs two points.");
  size_t last = path.size() - 1;
  bool closed = host::Same(path[0], path[last]);
  // The curve needs a neighbour beyond each end. An open way from 0 to 10 gets -10 and 20, its
  // ends mirrored; a closed one borrows the points from its other end, so the joint has no kink.
  points_.insert(points_.begin(), closed ? path[last - 1] : path[0] + (path[0] - path[1]));
  points_.push_back(closed ? path[1] : path[last] + (path[last] - path[last - 1]));
}

// Each stretch between two points takes an equal share of t, however long it is. Three points make
// two stretches: t = 0.5 gives at = 1 and lands on the second point. The clamp lets t = 1 end the
// last stretch instead of reading past the points.
Vec3 VkGUITools::CRSpline::Interp(float t) const {
  int sections = int(points_.size()) - 3;
  float at = t * float(sections);
  int first = std::clamp(int(std::floor(at)), 0, sections - 1);
  const Vec3* p = &points_[size_t(first)];
  return host::CatmullRom(at - float(first), p[0], p[1], p[2], p[3]);
}

}  // namespace VkGUI
