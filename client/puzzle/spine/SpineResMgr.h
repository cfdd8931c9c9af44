/*
 * Forwards loading, freeing and clearing of skeletons to one pool and holds nothing else itself.
 * OnInit makes the pool and sets its limits, and OnRelease empties and drops it. The forwarding
 * methods dereference it without a check, so they may be called only between those two.
 */
#pragma once
#include "puzzle/spine/BehaviourSingle.h"
#include "puzzle/spine/InstantiateObjectPool.h"

namespace Chess::Utility {

using SpineComplete = InstantiateObjectPool::ObjectComplete;

// Keeps loaded skeletons for their next use.
class SpineResMgr : public BehaviourSingle<SpineResMgr> {
  DESCRIBE_AS("Chess.Utility.SpineResMgr", SpineResMgr, host::Component)

 public:
  // False once it is released.
  static bool s_playing;

  int32_t cacheMaxCount() const { return pool->cacheMaxCount(); }
  void cacheMaxCount(int32_t count) { pool->cacheMaxCount(count); }
  int32_t cachePerObjectMaxCount() const { return pool->cachePerObjectMaxCount(); }
  void cachePerObjectMaxCount(int32_t count) { pool->cachePerObjectMaxCount(count); }

  void LoadRes(const std::string& key, SpineComplete fun) { pool->LoadRes(key, std::move(fun)); }
  void AddCache(const std::string& key, host::GameObject* gObj) { pool->FreeObj(key, gObj); }
  void ClearAllUseless() { pool->ClearAllUseless(); }
  void ClearUseless(const std::string& key) { pool->ClearUseless(key); }

  // Owned here. Null until OnInit and again after OnRelease, which destroys the cache of each key
  // before it resets the pointer.
  std::unique_ptr<InstantiateObjectPool> pool;

 protected:
  void OnInit() override;
  void OnRelease() override;
};

}  // namespace Chess::Utility
