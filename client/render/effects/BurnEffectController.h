#pragma once
#include "host/base/Action.h"
#include "host/draw/Renderer.h"
#include "host/particles/ParticleSystem.h"

// One stretch of a ground fire, in real time.
class BurnState {
 public:
  virtual ~BurnState() = default;

  // Either may be none.
  void Init(host::Material* material, host::ParticleSystem* emitter, Func<void, BurnState*> ended);
  void Start(float seconds);
  void Update();
  float GetCurrPercent() const;  // quick at first, then slower
  float GetPastedTime() const;

  virtual void OnUpdate(float /*percent*/) {}
  virtual void OnInited() {}
  virtual void OnEnd() { OnUpdate(1); }
  virtual void Recovery() { Restore(burnMat, particle); }
  // Gives these, which may be its own or their copies, what its own had at first.
  virtual void Restore(host::Material* /*material*/, host::ParticleSystem* /*emitter*/) const {}

 protected:
  Ref<host::Material> burnMat;
  Ref<host::ParticleSystem> particle;

 private:
  double startTime = 0;
  float totalTime = 0;
  Func<void, BurnState*> act;
};

class BurningState : public BurnState {
 public:
  static constexpr float MIN_BURNED_GROUND_PERCENT = 0.7f, MAX_BUNRED_GROUND_PERCENT = 0.4f;

  void OnUpdate(float percent) override;
  void OnInited() override;
  void Restore(host::Material* material, host::ParticleSystem* emitter) const override;

 private:
  float shapeRaidus = 0;
};

class StayState : public BurnState {};

class HideState : public BurnState {
 public:
  void OnUpdate(float percent) override;
  void OnInited() override;
  void Restore(host::Material* material, host::ParticleSystem* emitter) const override;

 private:
  float originOpacity = 0;
};

// Each time it is enabled, fire spreads and scorches the ground, the longer the larger it is; the mark stays, then fades.
class BurnEffectController : public host::Component {
  DESCRIBE(BurnEffectController, host::Component)

 public:
  static constexpr float STAY_TIME = 5, HIDE_TIME = 5;

  Ref<host::Renderer> burnedGroundRender;
  Ref<host::ParticleSystem> fireParticle;

  void SwitchState(BurnState* state, float seconds);  // none: it rests
  void OnRecycle() {}

  void Fields(host::FieldList& f) override {
    f("burnedGroundRender", burnedGroundRender);
    f("fireParticle", fireParticle);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void OnStateEnd(BurnState* state);

  BurningState _burningState;
  StayState _stayState;
  HideState _hideState;
  BurnState* currState = nullptr;
};

// A blast: each time it is enabled its two emitters widen to eight times its size, which it gives up for that.
class BlowEffectController : public host::Component {
  DESCRIBE(BlowEffectController, host::Component)

 public:
  Ref<host::ParticleSystem> smokeParticle, grassParticle;

  void Fields(host::FieldList& f) override {
    f("smokeParticle", smokeParticle);
    f("grassParticle", grassParticle);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;

 private:
  double startTime = 0;
  float maxScale = 0;
};
