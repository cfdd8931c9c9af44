#pragma once
#include <optional>

#include "engine/core/LongBitSet.h"
#include "scene/acts/EntityActData.h"
#include "scene/acts/EntityActParameterKey.h"
#include "scene/entities/IEntity.h"

namespace Velkin::Entities::Act {

// Plays one act on one entity. It first moves on a frame after both have loaded. Once it has stopped it goes back to the scene's
// pool, and serves the next caller with the same parameters, target position and scale: let go of it then.
class EntityActInstance : public std::enable_shared_from_this<EntityActInstance> {
  using Key = const EntityActParameterKey&;
  using Value = EntityActParameterValue;
  using enum EntityActParameterType;

 public:
  explicit EntityActInstance(std::string actName) : actName(std::move(actName)) {}
  ~EntityActInstance() { Destroy(); }

  std::vector<EntityPtr> TargetList;
  Vec3 TargetPosition{0};  // counts while there are no targets
  Vec3 Scale{1};           // of its effects
  std::string UserData;
  Action<> OnPlayEnd;  // only when its life time has passed
  int Layer = -1;      // for the effects still to come; -1: their own
  int QualityIgnoreMask = 0;
  bool IsPause = false, LifeOver = false;

  IEntity* Entity() const { return entity; }  // none once it has stopped
  bool IsStopping() const { return stopping_; }
  IEntity* FirstTarget() const { return TargetList.empty() ? nullptr : TargetList[0].get(); }
  template <class Each>
  void ForEachTarget(Each each) const {
    for (size_t i = 0; i < TargetList.size(); ++i)
      if (EntityPtr target = TargetList[i]) each(*target);
  }
  const std::string& ActName() const { return actName; }
  float LifeTime() const { return data ? data->LifeTime() : 0; }
  float LocalTime() const { return mLocalTime; }
  float DeltaTime() const { return deltaTime; }
  float PlaySpeed() const { return playSpeed; }
  void PlaySpeed(float speed) {
    playSpeed = speed;
    ApplyPlaySpeed();
  }
  // The classes of steps that are left out. It keeps a copy.
  const Common::LongBitSet* IgnoreMask() const { return ignoreMask ? &*ignoreMask : nullptr; }
  void IgnoreMask(const Common::LongBitSet* mask);

  void Pause();
  void Resume();
  void OnResumed();  // its entity, or one that hangs on it, goes on as a whole
  void Stop();
  void SetLayer(int layer);
  void ResetLayer();
  void ApplyPlaySpeed();

  // A value of another type than the key's throws std::invalid_argument.
  void SetParameter(Key key, int value) { Entry(key, Integer).IntValue = value; }
  void SetParameter(Key key, float value) { Entry(key, Float).FloatValue = value; }
  void SetParameter(Key key, const Vec3& value) { Entry(key, Vector).VectorValue = value; }
  void SetParameter(Key key, const host::Vec4& value) { Entry(key, Vector4).Vector4Value = value; }
  void SetParameter(Key key, bool value) { Entry(key, Boolean).BooleanValue = value; }
  void SetParameter(Key key, const std::string& value) { Entry(key, String).StringValue = value; }
  void SetParameter(Key key, const char* value) { SetParameter(key, std::string(value)); }
  int GetParameterInt(Key key, int defautValue = 0) const { return Get(key, &Value::IntValue, defautValue); }
  float GetParameterFloat(Key key, float defautValue = 0) const { return Get(key, &Value::FloatValue, defautValue); }
  Vec3 GetParameterVector(Key key, const Vec3& defautValue = Vec3(0)) const { return Get(key, &Value::VectorValue, defautValue); }
  host::Vec4 GetParameterVector4(Key key, const host::Vec4& defautValue = host::Vec4(0)) const {
    return Get(key, &Value::Vector4Value, defautValue);
  }
  bool GetParameterBoolean(Key key, bool defautValue = false) const { return Get(key, &Value::BooleanValue, defautValue); }
  std::string GetParameterString(Key key, const std::string& defautValue = {}) const {
    return Get(key, &Value::StringValue, defautValue);
  }
  int GetParameterValueIndex(int keyValue) const;

  // By the places of the steps.
  std::vector<bool>& EnableArray() { return enableArray; }
  const std::vector<bool>& TriggeredArray() const { return triggeredArray; }
  std::vector<bool>& LifeOverArray() { return lifeOverArray; }
  std::vector<std::unique_ptr<ActStepState>>& UserStatesArray() { return userStatesArray; }

  // For the act component and the pool.
  void Start(IEntity* actor, bool needPreLoad);
  STTask<> LoadData();
  // Takes over one reference to it.
  void LoadData(EntityActData* loaded);
  void PreLoad();
  void Update();
  void LateUpdate();
  void Destroy();
  // False where its act didn't load, or has gone since, and while it stops.
  bool IsUsable() const { return !disposed && !stopping_ && (loading_ || (initialized && data)); }

 private:
  bool IsReady() const { return entity && entity->IsLoaded() && initialized; }
  bool IsMasked(const EntityActComponent& step) const;
  void UpdateStep(EntityActComponent& step);
  template <class Each>
  void ForEachStep(Each each);
  Value& Entry(Key key, EntityActParameterType given);
  template <class T>
  T Get(Key key, T Value::* member, const T& defautValue) const {
    int at = GetParameterValueIndex(key.ParameterKey());
    return at < 0 ? defautValue : parameterValues[size_t(at)].*member;
  }

  Ref<EntityActData> data;
  std::string actName;
  float mLocalTime = 0, deltaTime = 0, playSpeed = 1;
  std::optional<Common::LongBitSet> ignoreMask;
  Ref<IEntity> entity;
  bool mWaitForOneFrame = false, initialized = false, disposed = false, loading_ = false, stopping_ = false;
  std::vector<bool> enableArray, lifeOverArray, triggeredArray;
  std::vector<int> indexArray;  // the numbers of the steps' classes
  std::vector<std::unique_ptr<ActStepState>> userStatesArray;
  std::vector<Value> parameterValues;
};

using ActPtr = std::shared_ptr<EntityActInstance>;

// A step's own entries in a run.
struct EntityActComponentExtensions {
  using Step = const EntityActComponent&;

  static ActStepState* GetUserData(Step step, EntityActInstance& instance) { return instance.UserStatesArray().at(At(step)).get(); }
  static void SetUserData(Step step, EntityActInstance& instance, std::unique_ptr<ActStepState> data) {
    instance.UserStatesArray().at(At(step)) = std::move(data);
  }
  // It is then destroyed when the run comes to it, also within this update.
  static void SetLifeOver(Step step, EntityActInstance& instance, bool flag) { instance.LifeOverArray().at(At(step)) = flag; }
  // Whether it is updated.
  static void SetEnable(Step step, EntityActInstance& instance, bool flag) { instance.EnableArray().at(At(step)) = flag; }
  static bool GetHasTriggered(Step step, const EntityActInstance& instance) { return instance.TriggeredArray().at(At(step)); }

 private:
  static size_t At(Step step) { return size_t(step.Index()); }
};

}  // namespace Velkin::Entities::Act
