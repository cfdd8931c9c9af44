/*
 * Once a frame StepAll steps the enabled systems that play, sub-emitters before the parent whose
 * dying particles feed them. A step first ages what lives, passing the dead through Die to the
 * sub-emitters' EmitFor, and then emits what falls into its slice of time, already aged to the
 * slice's end. Playing, stopping and simulating share the flags playing_, emitting_ and paused_,
 * and the clock time_, which Restart sets back. Awake must have set the parents before a family is
 * walked, so Restart and Simulate call it too.
 */
#include "host/particles/ParticleSystem.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/base/Lanes.h"
#include "host/base/Random.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"

namespace host {

REGISTER(ParticleSystem);

namespace {

// Time and EmitBetween divide by the duration, so it must not reach 0.
constexpr float kShortestRound = 0.05f;
constexpr int kMostParticles = 100'000;

// Never freed, so a system switched off while the program ends still finds the list.
std::vector<ParticleSystem*>& systems = *new std::vector<ParticleSystem*>;

// The draws of one particle. They follow from who it is, not from what was drawn before it.
class Draws {
 public:
  Draws(uint32_t seed, uint32_t stream, uint64_t number) : state_((uint64_t(seed) << 32 | stream) ^ number * 0xd1342543de82ef95u) {}
  // Mixes as SplitMix64 does and keeps the top 24 bits, which a float holds exactly: the result is
  // at least 0 and below 1.
  float Next() {
    uint64_t bits = state_ += 0x9e3779b97f4a7c15u;
    bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9u;
    bits = (bits ^ bits >> 27) * 0x94d049bb133111ebu;
    return float(bits >> 40) * 0x1p-24f;
  }

 private:
  uint64_t state_;
};

}  // namespace

const bool ParticleSystem::inFrame_ = (Loop::Simulate() += &ParticleSystem::StepAll, true);

template <class Each>
void ParticleSystem::ForFamily(Each each) {
  for (const auto& sub : subEmitters_)
    if (sub && sub->parent_ == this && sub->listed_ >= 0) sub->ForFamily(each);
  each(*this);
}

void ParticleSystem::StepAll() {
  // What a step leaves to a sub-emitter is as old as it should be at the step's end, so that one has had its own step.
  auto step = [seconds = Clock::DeltaTime()](ParticleSystem& one) {
    if (one.IsPlaying()) one.Step(seconds);
  };
  for (ParticleSystem* system : systems) {
    // One whose parent is off or no longer lists it steps on its own; otherwise the parent's
    // family reaches it.
    ParticleSystem* parent = system->parent_;
    if (!parent || parent->listed_ < 0 || !std::ranges::count(parent->subEmitters_, system, &Ref<ParticleSystem>::get))
      system->ForFamily(step);
  }
}

void ParticleSystem::Awake() {
  for (const auto& sub : subEmitters_) {
    const ParticleSystem* above = this;
    while (above && above != sub) above = above->parent_;
    // A sub-emitter met on the way up would close a circle: if A lists B and B lists A, A becomes
    // B's parent but not the reverse.
    if (sub && !above) {
      sub->parent_ = this;
      sub->Awake();  // never in a circle
    }
  }
}

void ParticleSystem::OnEnable() {
  listed_ = int(systems.size());
  systems.push_back(this);
  if (main_.playOnAwake) Play(false);
}

void ParticleSystem::OnDisable() {
  // The last system fills the gap, so it must learn its new index first. Where this is the last
  // one itself, the -1 below has the final say.
  systems.back()->listed_ = listed_;
  systems[size_t(listed_)] = systems.back();
  systems.pop_back();
  listed_ = -1;
  Stop(false, StopBehavior::StopEmittingAndClear);
}

template <class Each>
void ParticleSystem::ForEach(bool withChildren, Each each) {
  if (!withChildren) return each(*this);
  auto visit = [&](auto& self, Transform& place) -> void {
    // Parents come before their children, objects without a system are passed through, and a
    // switched-off child hides its whole branch.
    if (auto* system = place.GetComponent<ParticleSystem>()) each(*system);
    for (Transform* child : place.Children())
      if (child->gameObject()->ActiveSelf()) self(self, *child);
  };
  visit(visit, *transform());
}

void ParticleSystem::Restart() {
  Awake();
  if (autoSeed_) seed_ = uint32_t(Random::Range(0, INT32_MAX));
  // A delay is time below zero: after a delay of 2 the clock starts at -2, and nothing is emitted
  // until it passes 0.
  time_ = -std::max(main_.startDelay, 0.0f);
  due_ = 0;
  calledFor_ = 0;
  playing_ = emitting_ = true;
  placed_ = false;
}

void ParticleSystem::Play(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& one) {
    // Whoever plays it again after its duration counts this frame, which it hasn't stepped through yet.
    bool ends = !one.main_.loop && one.time_ > 0 &&
                one.time_ + Clock::DeltaTime() * one.main_.simulationSpeed >= std::max(one.main_.duration, kShortestRound) - 1e-4;
    const bool goesOn = std::exchange(one.paused_, false) || (one.emitting_ && !ends);
    // Particles still alive stay, so a new run can overlap the last one.
    if (!goesOn) one.Restart();
  });
}

void ParticleSystem::Pause(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& one) { one.paused_ = one.playing_; });
}

void ParticleSystem::Stop(bool withChildren, StopBehavior behavior) {
  // Clearing comes first, since playing_ is then worked out from what is left.
  if (behavior == StopBehavior::StopEmittingAndClear) Clear(withChildren);
  ForEach(withChildren, [](ParticleSystem& one) {
    one.emitting_ = one.paused_ = false;
    one.playing_ = !one.particles_.empty();
  });
}

void ParticleSystem::Clear(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& one) { one.particles_.clear(); });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart) {
  ForEach(withChildren, [&](ParticleSystem& one) {
    // A sub-emitter holds what its parent's step has just left it.
    if (one.parent_) return;
    one.Awake();
    one.ForFamily([&](ParticleSystem& system) {
      if (restart) {
        system.particles_.clear();
        system.Restart();
      }
      system.Step(seconds);
    });
    // A second pass, because the parent's step can set a sub-emitter playing after that one's own
    // step.
    one.ForFamily([](ParticleSystem& system) { system.paused_ = system.playing_; });
  });
}

float ParticleSystem::Time() const {
  double duration = std::max(main_.duration, kShortestRound), time = std::max(time_, 0.0);
  return float(main_.loop ? std::fmod(time, duration) : std::min(time, duration));
}

void ParticleSystem::Time(float seconds) { time_ = std::isfinite(seconds) ? seconds : 0; }

int ParticleSystem::GetParticles(std::span<Particle> into) const {
  size_t count = std::min(into.size(), particles_.size());
  std::copy_n(particles_.begin(), count, into.begin());
  return int(count);
}

void ParticleSystem::SetParticles(std::span<const Particle> particles) {
  particles_.assign(particles.begin(), particles.end());
  // The negated test also drops lifetimes that are not a number.
  std::erase_if(particles_, [](const Particle& one) { return !(one.remainingLifetime > 0 && one.startLifetime > 0); });
  playing_ |= !particles_.empty();
  Measure();
}

void ParticleSystem::Step(float seconds) {
  seconds *= main_.simulationSpeed;
  if (!(seconds > 0) || !std::isfinite(seconds)) return;
  // Ageing must come before emitting: new particles already carry their age at the step's end and
  // would otherwise be aged twice.
  Age(seconds);
  double from = std::exchange(time_, time_ + seconds);
  if (emitting_ && emission_.enabled && !parent_) EmitBetween(from, time_);
  if (!main_.loop && time_ >= std::max(main_.duration, kShortestRound)) emitting_ = false;
  playing_ = emitting_ || !particles_.empty();
}

// Exact for a step of any length, since the force never changes.
void ParticleSystem::Age(float seconds) {
  // The fourth lanes are the lifetimes, which lie behind position and velocity.
  static_assert(offsetof(Particle, remainingLifetime) == 12 && offsetof(Particle, velocity) == 16);
  // Drift is force * seconds² / 2: a force of -10 over 0.5 seconds gives -1.25. Its fourth lane
  // counts the lifetime down; those of gain and step must be 0 to leave startLifetime alone.
  Lanes gain = LanesOf(main_.force * seconds), drift = gain * (seconds / 2), step = LanesOf(Vec3(seconds));
  drift.w = -seconds;
  Lanes low = INFINITY, high = -INFINITY;
  Particle* to = particles_.data();
  for (Particle& one : particles_) {
    Lanes velocity = Load(&one.velocity), position = Load(&one.position) + velocity * step + drift;
    if (!(position.w > 0)) {
      // The dead one keeps its place from before the step. With 0.1 seconds left and a step of
      // 0.25, `lived` is 0.1 and the lifetime becomes -0.15, the age of what a sub-emitter bears
      // there.
      float lived = std::exchange(one.remainingLifetime, float(position.w));
      Die(one, lived);
      continue;
    }
    to->startSize = one.startSize;
    to->startColor = one.startColor;
    Store(&to->position, position);
    Store(&to->velocity, velocity + gain);
    low = position < low ? position : low;
    high = position > high ? position : high;
    ++to;
  }
  particles_.resize(size_t(to - particles_.data()));
  low_ = {low.x, low.y, low.z};
  high_ = {high.x, high.y, high.z};
  // Otherwise it stays as an upper bound, even when the largest particle has gone.
  if (particles_.empty()) largest_ = 0;
}

void ParticleSystem::EmitBetween(double from, double to) {
  Vec3 place = main_.worldSpace ? transform()->Position() : Vec3(0);
  // The first call after a restart has no earlier place, so nothing is strewn along the way from
  // where the last run ended.
  Vec3 before = std::exchange(placed_, true) ? lastPlace_ : place;
  lastPlace_ = place;
  double duration = std::max(main_.duration, kShortestRound), end = main_.loop ? to : std::min(to, duration),
         begin = std::max(from, 0.0);
  if (end <= begin) return;
  // A moving emitter leaves its particles along its way.
  auto emit = [&](uint32_t stream, uint64_t number, double time) {
    Emit(stream, number, float(to - time), glm::mix(before, place, float((time - from) / (to - from))));
  };
  // Whatever was born before this is long gone.
  double oldest = std::max(begin, to - main_.startLifetime.max * (subEmitters_.empty() ? 1 : 4));
  int most = std::clamp(main_.maxParticles, 0, kMostParticles), tries = kMostParticles;
  // Particles that die at birth don't raise the count, but each uses up a try, which bounds the
  // work of a long step.
  auto room = [&] { return ParticleCount() < most && tries-- > 0; };

  if (!emission_.bursts.empty()) {
    for (double round = std::floor(oldest / duration); round * duration < end && room(); ++round) {
      for (uint32_t i = 0; i < emission_.bursts.size(); ++i) {
        double time = round * duration + emission_.bursts[i].time;
        // The end is left out, so a burst on the border of two steps belongs to the later one
        // alone.
        if (time < oldest || time >= end) continue;
        for (int n = 0; n < emission_.bursts[i].count && room(); ++n)
          emit(i + 2, uint64_t(std::fmod(round, 1e9)) * kMostParticles + uint64_t(n), time);
      }
    }
  }
  if (double rate = emission_.rateOverTime; rate > 0) {
    // At a rate of 10, a first step of 0.25 raises this to 2.5 and emits numbers 1 and 2; the next
    // starts with 3, at 0.3 seconds. It grows even without room, so missed particles are not made
    // up for.
    double had = std::exchange(due_, due_ + (end - begin) * rate);
    const double first = std::floor(had + (oldest - begin) * rate + 1e-6) + 1;
    for (double n = first; n <= due_ + 1e-6 && room(); ++n)
      emit(0, uint64_t(std::fmod(n, 1e15)), std::min(begin + (n - had) / rate, end));
  }
}

void ParticleSystem::Emit(uint32_t stream, uint64_t number, float age, const Vec3& origin) {
  Draws draws(seed_, stream, number);
  Particle one;
  one.startLifetime = main_.startLifetime.At(draws.Next());
  one.remainingLifetime = one.startLifetime - age;
  one.startSize = main_.startSize.At(draws.Next());
  one.startColor = ToColor32(main_.startColor);
  float speed = main_.startSpeed.At(draws.Next());
  // Braces fix the order of the three draws. Reordering any draw here changes what a given seed
  // looks like.
  Ray way = shape_.Pick({draws.Next(), draws.Next(), draws.Next()});
  // The matrix turns and scales the direction too, so speed grows with the object; the origin
  // already holds its place.
  if (main_.worldSpace) {
    glm::mat3 turn(transform()->World());
    way = {turn * way.origin, turn * way.direction};
  }
  one.position = origin + way.origin;
  one.velocity = way.direction * speed;
  if (!(one.remainingLifetime > 0)) {
    // Born and gone within one step: it dies from where it was born.
    return Die(one, one.startLifetime);
  }
  // The same formula as in Age, so it needs the velocity from before the force is added below.
  one.position += (one.velocity + main_.force * (age / 2)) * age;
  one.velocity += main_.force * age;
  // The old box may be stale or inside out once no particle is left, so the first one starts it
  // anew.
  if (particles_.empty()) low_ = high_ = one.position;
  low_ = glm::min(low_, one.position);
  high_ = glm::max(high_, one.position);
  largest_ = std::max(largest_, one.startSize);
  particles_.push_back(one);
}

void ParticleSystem::Die(const Particle& dead, float lived) {
  // Keeps a circle of sub-emitters from coming back here without end, or from adding to particles_
  // while Age walks over it.
  dying_ = true;
  for (const auto& sub : subEmitters_)
    if (sub && sub->parent_ && !sub->dying_) sub->EmitFor(*this, dead, lived);
  dying_ = false;
}

void ParticleSystem::EmitFor(const ParticleSystem& parent, const Particle& dead, float lived) {
  if (!ActiveAndEnabled() || !emission_.enabled) return;
  // Moves the dead one on to its end under the parent's force, then from the parent's space
  // through the world's into this one's.
  Vec3 place = dead.position + (dead.velocity + parent.main_.force * (lived / 2)) * lived;
  if (!parent.main_.worldSpace) place = parent.transform()->TransformPoint(place);
  if (!main_.worldSpace) place = transform()->InverseTransformPoint(place);
  int most = std::clamp(main_.maxParticles, 0, kMostParticles);
  // Burst times don't count here: all bursts go off at once for each death.
  for (const auto& burst : emission_.bursts)
    for (int n = 0; n < std::min(burst.count, most) && ParticleCount() < most; ++n)
      Emit(1, calledFor_++, -dead.remainingLifetime, place);
  // StepAll passes over what doesn't play, so without this the new particles would never age.
  playing_ = true;
}

void ParticleSystem::Measure() {
  low_ = Vec3(INFINITY);
  high_ = Vec3(-INFINITY);
  largest_ = 0;
  for (const Particle& one : particles_) {
    low_ = glm::min(low_, one.position);
    high_ = glm::max(high_, one.position);
    largest_ = std::max(largest_, one.startSize);
  }
}

const ParticleSystem::Looks& ParticleSystem::LooksOverLife() {
  if (!std::exchange(looksStale_, false)) return looks_;
  largestLook_ = 0;
  for (size_t i = 0; i < looks_.size(); ++i) {
    // Entries 32 and 33 both stand for the end of life, so blending an entry with the next works
    // there too.
    float life = std::min(float(i) / kLookSteps, 1.0f);
    Look& look = looks_[i] = {Vec4(1), sizeOverLife_.keys.empty() ? 1 : sizeOverLife_.Evaluate(life)};
    largestLook_ = std::max(largestLook_, look.size);
    if (colorOverLife_.empty()) continue;
    auto next = std::ranges::find_if(colorOverLife_, [&](const ColorKey& key) { return key.time > life; });
    const ColorKey& to = next == colorOverLife_.end() ? colorOverLife_.back() : *next;
    const ColorKey& from = next == colorOverLife_.begin() ? to : next[-1];
    // `from` is at or before this moment and `to` after it, so the divisor is above 0. Before the
    // first key or after the last, both are the same key and its colour holds.
    const float part = &to == &from ? 0 : (life - from.time) / (to.time - from.time);
    look.color = glm::clamp(glm::mix(from.color.Vector(), to.color.Vector(), part), 0.0f, 1.0f);
  }
  return looks_;
}

// Settings only: particles and clock are left out, and Awake finds the parents again from the
// sub-emitters.
void ParticleSystem::Fields(FieldList& f) {
  f("main", main_);
  f("emission", emission_);
  f("shape", shape_);
  f("colorOverLife", colorOverLife_);
  f("sizeOverLife", sizeOverLife_);
  f("subEmitters", subEmitters_);
  f("autoSeed", autoSeed_);
  f("seed", seed_);
}

}  // namespace host
