/*
 * Flies the particles of an emitter by rewriting their positions each frame. PlayAnimation calls
 * SetUp first, which takes the emitter, the callbacks and a random speed for each particle, then
 * shapes the emission and calls Emit. From there Update reads the living particles, moves those
 * that Flies lets go toward Goal, writes them back and decides whether the flight is over. The two
 * subclasses differ in how they emit, in how long a particle waits, and in what a frame without
 * particles means.
 */
#include "render/effects/CSPlayResourceCollect.h"

#include "engine/core/D.h"
#include "game/Profiles.h"
#include "host/base/Clock.h"
#include "host/base/Random.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "render/effects/CanvasPlace.h"
#include "ui/framework/FrameMgr.h"

using host::Clock;
using host::GameObject;
using host::Random;
using host::Vec3;

REGISTER(CSPlayResourceCollect);
REGISTER(CSPlayResourceCollectContinuous);

bool ResourceCollectEffect::SetUp(Profile* profile, GameObject* target, GameObject* followTarget, Func<void> collisionCallBack,
                                  Func<void> finishCallBack, int particleCount, float minSpeed, float maxSpeed) {
  _particle = GetComponent<host::ParticleSystem>();
  profile_ = profile;
  if (!_particle || !profile)
    return VlkGame::D::Error("[{0}] {1} lacks its emitter or its profile", GetType().Name(), Name()), false;
  _target = target ? target->transform() : nullptr;
  _followTarget = followTarget;
  // Without a target widget the particles leave by the corner and hit nothing, so this callback is
  // dropped.
  _collisionCallBack = target ? std::move(collisionCallBack) : nullptr;
  _finishCallBack = std::move(finishCallBack);
  _arrPar.resize(size_t(std::max(particleCount, 0)));
  _randomSpeed.resize(_arrPar.size());
  for (float& speed : _randomSpeed)
    speed = Random::Range(minSpeed > 0 ? minSpeed : profile->FlyMinSpeed, maxSpeed > 0 ? maxSpeed : profile->FlyMaxSpeed);
  return true;
}

void ResourceCollectEffect::Emit() {
  // With a finish callback the object's end is left to the caller. Without one this delay bounds
  // its life, though Update may destroy it sooner.
  if (!_finishCallBack) host::Destroy(gameObject(), _particle->Main().duration);
  time = 0;
  _isPlay = true;
  _particle->Stop(true, host::ParticleSystem::StopBehavior::StopEmittingAndClear);
  _particle->Play();
}

void ResourceCollectEffect::Follow() {
  // Assigned but null means that it was set and has since been destroyed. Clearing it below keeps
  // the error from coming again each frame.
  if (_isPlay && _followTarget.Assigned() && !_followTarget) {
    VlkGame::D::Error("[{0}] what {1} follows is gone", GetType().Name(), Name());
    _followTarget = nullptr;
  }
  Vec3 place;
  if (_followTarget && CanvasPlace::Of(_followTarget->transform()->Position() + Vec3(0, 0.05f, 0), *gameObject(), place))
    transform()->Position(place);
}

Vec3 ResourceCollectEffect::Goal() const {
  // The goal is put into the emitter's own space, because Move compares it with the particles'
  // positions and blends them toward it.
  if (_target) return transform()->InverseTransformPoint(_target->Position());
  Vec3 corner(host::Screen::Width(), host::Screen::Height(), 0);
  if (host::Camera* camera = VlkGame::FrameMgr::Inst().UICamera()) corner = camera->ScreenToWorldPoint(corner);
  return {host::Vec2(transform()->InverseTransformPoint(corner)), 0};
}

bool ResourceCollectEffect::Move(Particle& particle, float& speed, const Vec3& goal) const {
  const Profile& profile = *profile_;
  float distance = glm::distance(particle.position, goal);
  if (distance < profile.ParticleDestoryDistance) {
    // No life left makes the emitter drop the particle, so it isn't counted as arrived again in a
    // later frame.
    particle.remainingLifetime = particle.startLifetime = 0;
    return true;
  }
  if (distance < profile.AlphaStartChangeDistance) {
    host::Color color = ToColor(particle.startColor);
    color.a -= profile.AlphaChangeValue;
    particle.startColor = ToColor32(color);
  }
  // The speed grows without limit and is clamped only for the blend: from 0.02 with a gain of 0.01
  // the particle covers 0.03 of the remaining way, then 0.04 of what is left.
  speed += profile.FlyAcclerateSpeed;
  particle.position = glm::mix(particle.position, goal, std::clamp(speed, 0.0f, 1.0f));
  if (particle.startSize > profile.TargetParticleSize) particle.startSize -= profile.ShrinkSize;
  return false;
}

void ResourceCollectEffect::Update() {
  // The first particles come with the emitter's first step.
  if (!_isPlay || !_particle || !profile_ || (_particle->IsEmitting() && _particle->Time() == 0)) return;
  auto alive = size_t(_particle->GetParticles(_arrPar));
  size_t arrived = 0;
  Vec3 goal = Goal();
  if (glm::any(glm::isnan(goal))) return;  // while a window grows from nothing
  // A particle that still waits is neither moved nor counted. The count is of this frame alone:
  // with three alive and one there the flight goes on, and when the last two arrive together, two
  // of two end it.
  for (size_t i = 0; i < alive; ++i) arrived += Flies(_arrPar[i], i) && Move(_arrPar[i], _randomSpeed[i], goal);
  _particle->SetParticles({_arrPar.data(), alive});
  time += Clock::DeltaTime();
  bool over = alive ? arrived == alive : EndsWhenEmpty();
  _isPlay = !over;
  // The state is settled and both callbacks are taken out before either runs, so one that plays
  // the effect again doesn't have its new callbacks cleared here.
  Func<void> finish = over ? std::exchange(_finishCallBack, {}) : nullptr;
  if (over && !finish) host::Destroy(gameObject());
  if (Func<void> collide = arrived ? std::exchange(_collisionCallBack, {}) : nullptr) collide();
  if (finish) finish();
}

void CSPlayResourceCollect::PlayAnimation(GameObject* target, GameObject* followTarget, Func<void> collisionCallBack,
                                          Func<void> finishCallBack, int particleCount, float minSpeed, float maxSpeed) {
  if (!SetUp(SlgGame::ResourceCollectProfile::Default, target, followTarget, std::move(collisionCallBack),
             std::move(finishCallBack), particleCount, minSpeed, maxSpeed))
    return;
  // Placed once, before anything is emitted; this effect doesn't follow afterwards.
  Follow();
  auto& bursts = _particle->Emission().bursts;
  (bursts.empty() ? bursts.emplace_back() : bursts[0]).count = particleCount;
  // As long as the particle array, since Flies looks up the delay by the particle's index there.
  _randomStartTime.resize(size_t(std::max(particleCount, 0)));
  for (float& delay : _randomStartTime) delay = Random::Range(profile_->FlyDelayMinTime, profile_->FlyDelayMaxTime);
  Emit();
}

void CSPlayResourceCollectContinuous::PlayAnimation(GameObject* target, GameObject* followTarget, Func<void> collisionCallBack,
                                                    Func<void> finishCallBack, int particleCount, float duration, float minSpeed,
                                                    float maxSpeed) {
  if (!SetUp(SlgGame::ResourceCollectContinuousProfile::Default, target, followTarget, std::move(collisionCallBack),
             std::move(finishCallBack), particleCount, minSpeed, maxSpeed))
    return;
  _duration = duration;
  // The duration has to be drawn before the rate is derived from it: 30 particles over 2 seconds
  // make 15 a second, and a rate below 1 is raised to 1.
  SetDuration();
  _particle->Emission().rateOverTime = std::max(float(particleCount) / _particle->Main().duration, 1.0f);
  Emit();
}

void CSPlayResourceCollectContinuous::SetDuration() {
  // The floor keeps a short `_duration` from giving zero or less, by which the rate would be
  // divided: 0.1 draws from -0.1 to 0.1, and becomes at least 0.05.
  if (_particle) _particle->Main().duration = std::max(Random::Range(_duration - 0.2f, _duration), 0.05f);
}

bool CSPlayResourceCollectContinuous::Flies(const Particle& particle, size_t) const {
  constexpr float kWaits = 0.274f;  // of its life
  // The difference is the particle's age, so with a lifetime of 2 seconds it sets off after about
  // 0.55.
  return particle.startLifetime - particle.remainingLifetime >= kWaits * particle.startLifetime;
}
