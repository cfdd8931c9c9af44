#include "render/effects/EffectObject.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/TrailRenderer.h"

namespace Zarn::Effect {

template <>
std::unordered_map<std::string, ResourceCach<EffectObject>>& ResourcePool<EffectObject>::mCatches() {
  static auto* caches = new std::unordered_map<std::string, ResourceCach<EffectObject>>;
  return *caches;
}

EffectObject::EffectObject(const std::string& name) : GameObjectRes(name) { Active(true); }

// The resource manager keeps the instance, and whoever gets it next takes its pose for the template's.
EffectObject::~EffectObject() {
  if (!Transform()) return;
  Active(false);
  Transform()->Parent(nullptr, false);
  Transform()->LocalPose(originalPos, originalRot, originalScale);
}

void EffectObject::handler(std::shared_ptr<Utils::SafeHandler> handler) {
  if (handler && this->handler()) return VlkGame::D::Error("SafeHandler has already referenced to an object!!!!!");
  ISafeHandlerObject::handler(std::move(handler));
}

void EffectObject::layer(int layer) {
  const bool first = _layer == 0;
  _layer = layer;
  if (!GameObject()) return;
  if (first) _Orilayer = GameObject()->Layer();
  if (GameObject()->Layer() != layer) GameObject()->SetLayerRecursively(layer);
}

void EffectObject::Place(host::Transform& under, const Vec3& position, const Quat& rotation, float scale) {
  localPosition(position);
  localRotation(rotation);
  localScale(Vec3(scale));
  placed_ = !Transform();
  if (!placed_) {
    AddOwnPose(under);
    Transform()->Parent(&under, false);
  }
  parent(&under);
}

void EffectObject::AddOwnPose(const host::Transform& under) {
  host::Transform& at = *Transform();
  at.LocalPose(at.LocalPosition(), at.LocalRotation() * originalRot, at.LocalScale() * originalScale);
  if (originalPos == Vec3(0) || glm::determinant(under.World()) == 0) return;
  at.LocalPosition(under.InverseTransformPoint(under.TransformPoint(at.LocalPosition()) + originalPos));
}

void EffectObject::OnLoadRes(const std::string& name) {
  Ref<EffectObject> self = this;
  GameObjectRes::OnLoadRes(name);
  if (!self) return;  // stopped by what heard that it shows
  if (GameObject()) InitPlay();
  else if (!IsLoaded()) VlkGame::D::Error("[EffectObject] can't load {0}", name);
}

void EffectObject::InitPlay() {
  arrPS.clear();
  arrTrail.clear();
  Collect(*GameObject(), false);
  if (!parent()) return Active(false);  // that went meanwhile
  Ref<EffectObject> self = this;
  if (placed_) TakePlace();
  if (!self || !GameObject()) return;
  if (_layer) {
    const int asked = _layer;
    _layer = 0;  // or it would take the layer that it came with for this one
    layer(asked);
  }
  if (!played_) return;
  played_ = false;
  Play();
  Loaded loaded = std::exchange(loaded_, {});
  if (loaded) loaded(GameObject());
}

void EffectObject::TakePlace() {
  placed_ = false;
  AddOwnPose(*parent());
  // A new instance woke at the template's size, and fires and blasts take theirs when they are enabled.
  if (localScale() == originalScale || !Active()) return;
  Active(false);
  Active(true);
}

// By each object's own flag: the instance as a whole may be hidden when it comes.
void EffectObject::Collect(host::GameObject& object, bool belowEmitter) {
  auto* emitter = object.GetComponent<host::ParticleSystem>();
  if (emitter) arrPS.emplace_back(emitter);
  if (emitter && emitter->Emission().enabled) _CheckDuration(*emitter, !belowEmitter);
  if (auto* trail = object.GetComponent<host::TrailRenderer>()) arrTrail.emplace_back(trail);
  for (host::Transform* child : object.transform()->Children())
    if (child->gameObject()->ActiveSelf()) Collect(*child->gameObject(), belowEmitter || (emitter && &object != GameObject()));
}

void EffectObject::_CheckDuration(const host::ParticleSystem& emitter, bool isRoot) {
  const host::ParticleMain& main = emitter.Main();
  if (main.loop && isRoot && !loop_) loop_ = true;
  else duration_ = std::max(duration_, main.startDelay + std::max(main.duration, main.startLifetime.max));
}

void EffectObject::Play(Loaded loadEndCallBack) {
  if (!IsLoaded()) {
    played_ = true;
    loaded_ = std::move(loadEndCallBack);
    return;
  }
  if (loadEndCallBack) loadEndCallBack(GameObject());
  if (SortingOrder) SetAllRenderOrder(SortingOrder, true);
  lifeTimer = 0;
  loopPlaying_ = lifeTime < 0;
  for (host::ParticleSystem* emitter : arrPS)
    if (emitter && emitter->Emission().enabled) emitter->Play(false);
  for (host::TrailRenderer* trail : arrTrail)
    if (trail) trail->Clear();
  bool emits = duration_ >= 0 || loop_;
  if (emits && (lifeTime == 0 || lifeTime > std::max(duration_, 0.0f))) lifeTime = duration_;
}

void EffectObject::Update() { lifeTimer += host::Clock::DeltaTime(); }

bool EffectObject::IsFinished() {
  if (lifeTime > 0 && lifeTimer >= lifeTime) return true;
  // Its parent went before it could play. One that is taken from its parent later plays on.
  if (IsLost() || (played_ && !parent())) return true;
  if (!IsLoaded()) return false;
  if (loopPlaying_ && duration_ >= 0 && lifeTimer >= duration_ && handler()) Play();
  return !handler() && (loop_ || lifeTime <= 0);
}

void EffectObject::Reset() {
  Active(false);  // by itself, as components tell a user's end from a hidden parent; and the next play shows what hid itself
  RestoreLook();
  if (_layer && _Orilayer != _layer && GameObject()) GameObject()->SetLayerRecursively(_Orilayer);
  _layer = _Orilayer = SortingOrder = 0;
  applyRotation = loopPlaying_ = placed_ = played_ = false;
  loaded_ = nullptr;
  lifeTimer = 0;
}

}  // namespace Zarn::Effect
