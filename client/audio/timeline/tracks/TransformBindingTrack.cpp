/*
 * Shows an effect at another object's bind point while a clip is active. ProcessFrame leads the
 * way: it binds and seeds the effect once, picks the last active clip, looks for the source to
 * follow, copies its place and sets the particles to the time since the clip's start. The source
 * found is kept in SourceTransform, and isPlayParticle remembers whether the effect is shown,
 * which the stop and the copying of objects rely on.
 */
#include "audio/timeline/tracks/TransformBindingTrack.h"

#include "facade/MapObjects.h"
#include "host/base/Log.h"
#include "host/objects/Copies.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "render/effects/TimelineBindInfo.h"
#include "scene/base/GameObjectUtils.h"

using host::GameObject;
using host::ParticleSystem;
using host::Transform;

namespace TimelineExt {

REGISTER(TransformBindingClip);
REGISTER(TransformBindingTrack);

namespace {

// Fixed, so that simulating the same moment again gives the same particles.
constexpr uint32_t kSeed = 9999;

// Sub-emitters get the numbers after their parent's: with 9999, two of them get 10000 and 10001. A
// system with a seed of its own keeps it, but its sub-emitters are still seeded.
void Seed(ParticleSystem* system, uint32_t seed, int depth) {
  constexpr int kDeepest = 8;  // a file may name sub-emitters in a circle
  if (!system || depth > kDeepest) return;
  system->Stop(true, ParticleSystem::StopBehavior::StopEmittingAndClear);
  if (system->UseAutoRandomSeed()) system->RandomSeed(seed);
  for (ParticleSystem* sub : system->SubEmitters()) Seed(sub, ++seed, depth + 1);
}

Transform* ModelOf(const Func<GameObject*, const std::string&>& slot, const std::string& key) {
  GameObject* model = slot ? slot(key) : nullptr;
  return model ? model->transform() : nullptr;
}

}  // namespace

void TransformBehaviour::Fields(FieldList& f) {
  f("BindType", BindType);
  f("BindTransformPath", BindTransformPath);
  f("InTimeLineObjectName", InTimeLineObjectName);
  f("isInit", isInit);
}

void TransformBindingMixerBehaviour::SetRandomSeed(ParticleSystem* particleSystem, uint32_t seed) { Seed(particleSystem, seed, 0); }

// Without an owner this leaves SourceTransform and Index as they were, unlike the overload below,
// which clears the source when it is given none.
bool TransformBindingMixerBehaviour::Follow(const TransformBehaviour& behaviour, int index, GameObject* owner) {
  if (owner)
    return Follow(behaviour, index, Velkin::Scene::Utils::GameObjectUtils::GetBindPoint(owner, behaviour.BindTransformPath));
  host::Console::Write(host::LogType::Error, "Find " + behaviour.InTimeLineObjectName + " Error!");
  return false;
}

// Index changes only on success, so a clip that found nothing is tried again, and reported again,
// on the next frame.
bool TransformBindingMixerBehaviour::Follow(const TransformBehaviour& behaviour, int index, Transform* source) {
  SourceTransform = source;
  if (source) Index = index;
  else
    host::Console::Write(host::LogType::Error,
                         "In " + behaviour.InTimeLineObjectName + " Find " + behaviour.BindTransformPath + " Error!");
  return source != nullptr;
}

void TransformBindingMixerBehaviour::ExecuteBindRuntime(const TransformBehaviour& behaviour, int index) {
  using enum TransformBehaviour::ETransformBindType;
  if (behaviour.BindType == Default) {
    auto* info = m_Director->GetComponent<TimelineBindInfo>();
    Follow(behaviour, index, info ? info->GetBindingGameObject(behaviour.InTimeLineObjectName) : nullptr);
  } else if (behaviour.BindType == MechaCultivate) {
    // Here the path is the key that the slot is asked with; the model's own transform is followed,
    // not a child of it.
    Follow(behaviour, index, ModelOf(SlgGame::Facade::Mecha::GetCultivateModelGo, behaviour.BindTransformPath));
  } else if (behaviour.BindType == GiantWeaponCultivate) {
    Follow(behaviour, index, ModelOf(SlgGame::Facade::Gun::GetCultivateModelGo, behaviour.BindTransformPath));
  }
}

void TransformBindingMixerBehaviour::Bind(Transform* transform) {
  BindTransform = transform;
  if (!transform) return;
  // Inactive ones count too, since the effect may be switched off when it is bound.
  auto found = transform->gameObject()->GetComponentsInChildren<ParticleSystem>(true);
  particleSystems.assign(found.begin(), found.end());
  for (ParticleSystem* system : found) SetRandomSeed(system, kSeed);
}

void TransformBindingMixerBehaviour::ProcessFrame(const FrameData&, host::Object* target) {
  if (!BindTransform) Bind(dynamic_cast<Transform*>(target));
  if (!BindTransform || InputCount() == 0) return;
  int shown = -1;
  // Where clips overlap, the last active one decides the particles' time.
  for (int i = 0; i < InputCount(); ++i)
    if (IsActive(i)) shown = i;
  bool wasShown = std::exchange(isPlayParticle, shown >= 0);
  // While hidden, the effect is switched off on each frame, even if something else turned it on.
  // While shown, it is switched on at the first frame only.
  if (!isPlayParticle || !wasShown) BindTransform->gameObject()->SetActive(isPlayParticle);
  // Switching an object on or off can run other code that ends the graph or loses the target, so
  // both are looked at again.
  if (!isPlayParticle || !Alive() || !BindTransform) return;

  for (int i = 0; i <= shown; ++i) {
    if (!IsActive(i) || i == Index) continue;
    const TransformBehaviour& clip = BehaviourOf(i);
    // A preview looks for the objects by name and lets the last active clip win; if one is
    // missing, the frame ends here. In the game the first source found serves the later clips as
    // well, and without one the particles still play where the effect stands.
    if (m_Director->preview) {
      if (!Follow(clip, i, GameObject::Find(clip.InTimeLineObjectName))) return;
    } else if (!SourceTransform) {
      ExecuteBindRuntime(clip, i);
    }
  }
  if (SourceTransform) {
    BindTransform->Position(SourceTransform->Position());
    BindTransform->Rotation(SourceTransform->Rotation());
  }
  // This is the whole time since the start, not a step, so each system is simulated anew from its
  // beginning. That is what lets the timeline go backwards.
  auto passed = float(std::max(Now() - m_Clips[size_t(shown)].start, 0.0));
  for (ParticleSystem* system : particleSystems)
    if (system && system->gameObject()->ActiveInHierarchy()) system->Simulate(passed, false, true);
}

void TransformBindingMixerBehaviour::OnGraphStop() {
  // Hides the effect only if this mixer has shown it, so a second call does nothing.
  if (std::exchange(isPlayParticle, false) && BindTransform) BindTransform->gameObject()->SetActive(false);
}

// A copy taken while the effect is shown has no running mixer that would hide it later.
void TransformBindingMixerBehaviour::OnCopied(const host::Copies& copies) {
  if (Transform* copy = isPlayParticle ? copies.Of(BindTransform.get()) : nullptr) copy->gameObject()->SetActive(false);
}

GameObject* TransformBindingTrack::BoundObject(const PlayableDirector& director) const {
  host::Object* bound = director.GetGenericBinding(this);
  auto* component = dynamic_cast<host::Component*>(bound);
  return component ? component->gameObject() : dynamic_cast<GameObject*>(bound);
}

// Takes the longest duration among the systems that are drawn, at most 1 s: 0.75 stays 0.75, 3
// becomes 1. Without a bound effect there is no answer.
std::optional<double> TransformBindingTrack::FirstSightDuration(PlayableDirector& director) {
  GameObject* effect = BoundObject(director);
  if (!effect) return {};
  float longest = 0;
  for (ParticleSystem* system : effect->GetComponentsInChildren<ParticleSystem>(true)) {
    auto* renderer = system->GetComponent<host::ParticleSystemRenderer>();
    if (renderer && renderer->RenderMode() != host::ParticleSystemRenderer::Mode::None)
      longest = std::max(longest, system->Main().duration);
  }
  return std::min(longest, 1.0f);
}

void TransformBindingTrack::Prepare(TimelineClip& clip, TransformBindingClip&, TransformBindingMixerBehaviour& mixer) {
  if (BoundObject(*mixer.m_Director)) clip.displayName = "Binding";
}

}  // namespace TimelineExt
