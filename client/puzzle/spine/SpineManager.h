#pragma once
#include "puzzle/spine/BehaviourPool.h"
#include "puzzle/spine/BehaviourSingle.h"
#include "puzzle/spine/ObjectCounter.h"
#include "puzzle/spine/SpineInstance.h"

namespace Chess::Common {

// Hands out skeletons, counts them by kind, and takes them back.
class SpineManager : public Utility::BehaviourSingle<SpineManager> {
  DESCRIBE_AS("Chess.Common.SpineManager", SpineManager, host::Component)

 public:
  enum class ESpineState : int32_t { State_Real, State_Failed, State_All };
  using Instances = std::vector<Ref<SpineInstance>>;

  // It begins to load, and waits far off screen until it is moved. None for an empty name.
  SpineInstance* GetSpineInstance(const std::string& spineResName, ESpineType type, int32_t gameObjectLayer = 0,
                                  int32_t sortingLayerId = 0);
  SpineInstance* GetSpineInstance(const std::string& name, ESpineType type, float x, float y, float z);

  void AddCache(SpineInstance* instance);
  // After so many seconds.
  void AddCache(SpineInstance* instance, float durtion, bool unFollow = false);
  void ClearType(ESpineType type);
  void ClearAll();
  void SetMaxCacheCount(int32_t count);

  int32_t GetSpineCount(ESpineType type, ESpineState state) const;
  // The counter's own list; none for both states together, and for no instance.
  Instances* GetSpineList(ESpineType type, ESpineState state);
  Instances GetSpineList(ESpineType type);
  void RemoveFromSpineCounter(SpineInstance* instance);
  void ChangeCounterToFake(SpineInstance* instance);
  void ChangeCounterToReal(SpineInstance* instance);

  host::Transform* activeRootTran();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override { mSpinePool.Update(); }
  void OnRelease() override;

 private:
  using Counter = Utility::CommonCounter<ESpineType, Ref<SpineInstance>>;
  Counter& CounterOf(const SpineInstance& instance) { return instance.loadFailed() ? m_SpineFailedCounter : m_SpineCounter; }

  Counter m_SpineCounter, m_SpineFailedCounter;
  Utility::BehaviourPool<SpineInstance> mSpinePool;
  Ref<host::Transform> m_ActiveSpineRootTran;
};

}  // namespace Chess::Common
