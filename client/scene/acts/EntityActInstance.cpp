/*
 * Plays an act over time: Update moves the local time on, triggers each step when its time has
 * come, updates it until its life is over, and calls Stop when the act's life time has passed.
 * LoadData must have sized the arrays before that, since a step's flags, class number and state
 * lie at its Index in each of them. Steps run game code that may stop or destroy this run in the
 * middle, so `data`, `entity` and the flags are looked at again after such calls.
 */
#include "scene/acts/EntityActInstance.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "scene/acts/VlkEntityActCache.h"
#include "scene/base/Services.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;
using Velkin::Scenes::Act::VlkEntityActCacheExtensions;

namespace Velkin::Entities::Act {

// The class number fills the upper half and the index the lower: class 3 with index 2 gives 3 *
// 65536 + 2 = 196610. It is worked out once and then kept.
int EntityActParameterKey::ParameterKey() const {
  if (hash < 0) hash = VlkEntityActCacheExtensions::GetActComponentTypeID(TheScenes(), type) << 16 | (index & 0xFFFF);
  return hash;
}

int EntityActInstance::GetParameterValueIndex(int keyValue) const {
  auto found = std::ranges::find(parameterValues, keyValue, &Value::ParameterKey);
  return found == parameterValues.end() ? -1 : int(found - parameterValues.begin());
}

// Finds the entry of the key or adds an empty one. The reference holds only until the next entry
// is added, as the vector may move.
EntityActParameterValue& EntityActInstance::Entry(Key key, EntityActParameterType given) {
  static constexpr std::array kNames{"Unknown", "Integer", "Float", "Vector", "Vector4", "Boolean", "String"};
  if (key.ParameterType() != given)
    throw std::invalid_argument(Format("该参数期待({0})类型的参数", kNames.at(size_t(key.ParameterType()))));
  int at = GetParameterValueIndex(key.ParameterKey());
  return at < 0 ? parameterValues.emplace_back(Value{key.ParameterKey()}) : parameterValues[size_t(at)];
}

// Steps call the game, which may do anything meanwhile.
template <class Each>
void EntityActInstance::ForEachStep(Each each) {
  // The bounds are read anew for each step: a step that destroys the run clears `data` and so ends
  // the loop. The smaller size counts, so that a replaced list of steps can't lead past the
  // arrays.
  for (size_t i = 0; data && i < std::min(data->Components().size(), triggeredArray.size()); ++i)
    if (EntityActComponent* step = data->Components()[i].get()) each(*step);
}

// A run from the pool has its data already and only resets what the last play left. Its enabled
// and triggered flags were cleared by Stop.
void EntityActInstance::Start(IEntity* actor, bool needPreLoad) {
  entity = actor;
  IsPause = false;
  OnPlayEnd = nullptr;
  if (needPreLoad) LoadData();
  mLocalTime = 0;
  PlaySpeed(1);
  LifeOver = false;
  lifeOverArray.assign(lifeOverArray.size(), false);
}

STTask<> EntityActInstance::LoadData() {
  // Keeps the run alive over the wait, even if everyone else has let go of it.
  ActPtr held = shared_from_this();
  Raised loading(loading_);
  try {
    Ref<EntityActData> loaded = co_await TheResources()->GetAsset<EntityActData>(actName);
    if (loaded) LoadData(loaded);  // else the resource manager has said why
  } catch (...) {
    LogException();
  }
}

void EntityActInstance::LoadData(EntityActData* loaded) {
  data = loaded;
  // The run was given up while it loaded. `data` is set before this, so that Destroy finds the
  // reference and returns it.
  if (disposed) return Destroy();
  try {
    if (!loaded) throw std::invalid_argument("No data for the act " + actName);
    size_t count = loaded->Components().size();
    enableArray = lifeOverArray = triggeredArray = std::vector<bool>(count);
    indexArray.assign(count, 0);
    userStatesArray.resize(count);
    initialized = true;
    PreLoad();
    ApplyPlaySpeed();
  } catch (...) {
    LogException();
    initialized = false;
  }
}

void EntityActInstance::PreLoad() {
  ForEachStep([&](EntityActComponent& step) {
    // IsMasked looks the class number up here, so it has to be stored before the first Update.
    indexArray.at(size_t(step.Index())) = VlkEntityActCacheExtensions::GetActComponentTypeID(TheScenes(), step.GetType());
    step.Preload(*this);
  });
}

bool EntityActInstance::IsMasked(const EntityActComponent& step) const {
  // For the quality bits one in common is enough: 6 on the run and 2 on the step give 2, so the
  // step is left out.
  return (ignoreMask && ignoreMask->IsBitSet(indexArray.at(size_t(step.Index())))) || (QualityIgnoreMask & step.IgnoreMask()) > 0;
}

void EntityActInstance::Update() {
  const bool waited = mWaitForOneFrame;
  mWaitForOneFrame = !IsReady();
  // If the run becomes ready at the third update, that one still returns because the second had to
  // wait, and the fourth is the first to move the time.
  if (waited || mWaitForOneFrame || IsPause) return;
  deltaTime = host::Clock::RealDeltaTime() * playSpeed * host::Clock::TimeScale();
  mLocalTime += deltaTime;
  if (!data || data->Components().size() != triggeredArray.size()) return Stop();
  // Read before the steps run, because one of them may destroy the run, and LifeTime would then
  // give 0.
  float lifeTime = LifeTime();
  ForEachStep([&](EntityActComponent& step) {
    if (entity) UpdateStep(step);
  });
  if (!entity || lifeTime <= 0 || mLocalTime <= lifeTime) return;
  // Taken out first, as Stop may end in Destroy, which clears it. If a step has stopped the run,
  // the line above has already returned and nobody is told.
  Action<> ended = std::exchange(OnPlayEnd, nullptr);
  Stop();
  ended();
}

// A step that stops the run is no longer enabled.
void EntityActInstance::UpdateStep(EntityActComponent& step) {
  auto at = size_t(step.Index());
  bool masked = IsMasked(step);
  if (mLocalTime >= step.TriggerTime() && !triggeredArray[at] && !masked) {
    // Set before the call, so that a step that stops the run in OnTrigger has its flags cleared
    // for good and isn't updated below.
    enableArray[at] = triggeredArray[at] = true;
    step.OnTrigger(*this);
  }
  if (enableArray[at] && !masked) step.UpdateAct(*this);
  if (!enableArray[at] || !lifeOverArray[at]) return;
  step.DestroyAct(*this);
  enableArray[at] = false;
}

void EntityActInstance::LateUpdate() {
  if (!IsReady() || mWaitForOneFrame) return;
  ForEachStep([&](EntityActComponent& step) {
    if (enableArray[size_t(step.Index())]) step.LateUpdateAct(*this);
  });
}

void EntityActInstance::Stop() {
  // Keeps a step's DestroyAct from starting the same stop again.
  if (!entity || stopping_) return;
  ActPtr held = shared_from_this();
  EntityPtr actor = entity->shared_from_this();  // a step may end it, and those after it still need it
  {
    Raised stopping(stopping_);
    // What only the act has paused would stand still for good.
    if (IsPause && !(entity->Paused() && Scenes::VlkSceneEntityExtensions::IsPaused(TheScenes()))) Resume();
    ForEachStep([&](EntityActComponent& step) {
      // Steps that never triggered, or whose life was already over, get this call as well, so
      // DestroyAct has to bear being called with nothing to undo.
      step.DestroyAct(*this);
      enableArray[size_t(step.Index())] = triggeredArray[size_t(step.Index())] = false;
    });
  }
  TargetList.clear();
  ignoreMask.reset();
  entity = nullptr;
  // The act component sees this in its Update and gives the run back to the pool.
  LifeOver = true;
  Layer = -1;
  if (disposed) Destroy();
}

// A step's end may end the scene: then the other steps still have to undo what they did.
void EntityActInstance::Destroy() {
  disposed = true;
  // Only marks the run while it stops; Stop calls this again when all steps are done.
  if (stopping_) return;
  entity = nullptr;
  OnPlayEnd = nullptr;
  initialized = false;
  Layer = -1;
  // The exchange returns the reference just once, though the destructor calls Destroy again.
  if (std::exchange(data, nullptr)) TheResources()->ReleaseAsset(actName);
}

void EntityActInstance::Pause() {
  ForEachStep([&](EntityActComponent& step) { step.Pause(*this); });
  IsPause = true;
}

void EntityActInstance::Resume() {
  ForEachStep([&](EntityActComponent& step) { step.Resume(*this); });
  IsPause = false;
  OnResumed();
}

void EntityActInstance::OnResumed() {
  ForEachStep([&](EntityActComponent& step) {
    // When Stop resumes a paused run, its steps get Resume but not this, as they are about to end.
    if (enableArray[size_t(step.Index())] && !stopping_) step.OnResumed(*this);
  });
}

void EntityActInstance::SetLayer(int layer) {
  Layer = layer;
  ForEachStep([&](EntityActComponent& step) { step.SetLayer(*this, layer); });
}

void EntityActInstance::ResetLayer() {
  ForEachStep([&](EntityActComponent& step) { step.ResetLayer(*this); });
  // Cleared last, so the steps can still read the old layer while they reset.
  Layer = -1;
}

void EntityActInstance::ApplyPlaySpeed() {
  ForEachStep([&](EntityActComponent& step) { Guarded([&] { step.ChangePlaySpeed(*this); }); });
}

void EntityActInstance::IgnoreMask(const Common::LongBitSet* mask) {
  if (!mask) return ignoreMask.reset();
  // Starts as an empty mask made for the scene's number of step classes, then takes in the given
  // bits.
  Common::LongBitSet own = VlkEntityActCacheExtensions::CreateActComponentTypeMask(TheScenes(), {});
  own.Or(*mask);
  ignoreMask = std::move(own);
}

}  // namespace Velkin::Entities::Act
