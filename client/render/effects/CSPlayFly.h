#pragma once
#include <optional>
#include <string>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace host {
class CanvasGroup;
}
namespace VkGUI {
class UITweener;
}

// An icon, its first child, hops aside and then flies across the screen: to a widget, or to where something of the scene shows.
// Speeds are parts of the way a frame.
class CSPlayFly : public host::Component {
  DESCRIBE(CSPlayFly, host::Component)

 public:
  using Vec3 = host::Vec3;
  struct FlyStyle {
    static constexpr int LinnerAcceler = 0, Bezier2Curve = 1, ParabolaForward = 2;
  };
  struct Flight {
    Ref<host::GameObject> target;  // none: the bone, or else the position
    Vec3 targetWorldPosition{0};
    Ref<host::GameObject> followTarget;  // of the scene: the icon stays over it until it flies
    Func<void> changeEffect, finish;     // when it starts to fly, and when it arrives
    bool bAutoRoundStart = false;        // the hop begins anywhere within `radius`
    float scaleBegin = 1, scaleTo = 1, alphaTo = 1;
    float speedBase = 0.02f, acceler = 0.01f;
    bool direct = false;  // without the hop
    int flyStyle = FlyStyle::LinnerAcceler;
    Vec3 bezierControl1{0};    // as the position of a widget
    float parabolaHeight = 0;  // in units of the canvas
    float tweenStay = 0;       // seconds of the hop
  };
  // Between the hop and the flight.
  struct Stay {
    Vec3 tweenEndPos{0};
    Func<void> airStayAct;  // once it has that size
    float airStayScaleTo = 1, airStay = 0, airScaleDuration = 0;
  };

  // (army, bone, its place): the armies fill it.
  static Func<bool, int64_t, const std::string&, Vec3&> GetMainHeroBonePos;

  float radius = 50;
  int64_t _targetId = 0;  // an army, whose main hero has that bone
  std::string _targetBoneName;

  void PlayAnimation(Flight flight);
  // Waits in place of the hop.
  void PlayAnimationWithGuide(Flight flight);
  void PlayAnimationWithStay(Flight flight, Stay stay);
  void StartMoving();

  void Fields(host::FieldList& f) override {
    f("radius", radius);
    f("_targetId", _targetId);
    f("_targetBoneName", _targetBoneName);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override;
  void LateUpdate() override;
  void OnEnable() override {
    StopAllRoutines();
    TakeStep();  // the wait ended as it was hidden
  }
  void OnDisable() override;
  void OnParentChanged() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  bool SetUp(Flight flight);
  float ShowTweening(std::optional<Vec3> end);  // gives its seconds
  void StartAirStay();
  void EndFlight() {
    next_ = nullptr;
    _isPlay = false;
  }
  void Later(float seconds, void (CSPlayFly::*step)());
  host::Routine Wait(float seconds);
  void TakeStep();
  bool FindTarget();
  Vec3 NextPlace(const Vec3& place, float t) const;

  Flight flight_;
  Stay stay_;
  Ref<host::Transform> _animObj;
  Ref<host::CanvasGroup> _alphaCanvas;
  Ref<VkGUI::UITweener> hop_, growth_;
  std::optional<Vec3> targetPosInMySpace;
  Vec3 _curveFlytartPos{0}, _parabolaForward{0};
  float speed = 0, unit_ = 1;
  bool _isPlay = false;
  void (CSPlayFly::*next_)() = nullptr;  // after the wait

  // The icon before it flew. Whoever plays it again after it was hidden may have it from a pool.
  struct Own {
    Vec3 position, scale;
    float alpha;
    void PutBack(host::Transform& icon) const;
  };
  std::optional<Own> own_;
  bool hidden_ = false;
};
