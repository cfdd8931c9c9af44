#pragma once
#include <list>
#include <string>

#include "host/base/Action.h"
#include "puzzle/spine/ObjectCounter.h"

namespace Chess::Utility {

// Keeps instances of templates for their next use, so many a name and so many in all. When it is too full, the name that
// was given back longest ago loses all of its own.
class InstantiateObjectPool : public host::Tracked {
 public:
  // Gets the key and the object, or none; says whether it takes it.
  using ObjectComplete = Func<bool, const std::string&, host::GameObject*>;

  explicit InstantiateObjectPool(host::Transform* cacheRoot) : cacheRootTrans(cacheRoot) {}

  int32_t cacheMaxCount() const { return m_CacheMaxCount; }  // 0 or less is no cap
  void cacheMaxCount(int32_t count) { m_CacheMaxCount = count; }
  int32_t cachePerObjectMaxCount() const { return m_CacheCounter.maxCount(); }
  void cachePerObjectMaxCount(int32_t count) { m_CacheCounter.maxCount(count); }

  // At once where one is kept; never for a name that no bundle has.
  void LoadRes(const std::string& key, ObjectComplete fun);
  host::GameObject* GetObj(const std::string& key);
  void FreeObj(const std::string& key, host::GameObject* gObj);
  // For those that were destroyed while they were out.
  void ForgetDestroyed(const std::string& key);
  void DestroyCache(const std::string& key);
  // Only of names that have nothing out.
  void ClearUseless(const std::string& key);
  void ClearAllUseless();
  // After a restart the names may stand for other things: what is still out is destroyed when it comes back.
  void BeginAnew();

  int32_t GetTotalActiveCount() const { return m_ActiveCounter.GetTotalCount(); }
  int32_t GetTotalCacheCount() const { return m_CacheCounter.GetTotalCount(); }
  int32_t GetActiveCount(const std::string& key) const { return m_ActiveCounter.GetTypeCount(key); }
  int32_t GetCacheCount(const std::string& key) const { return m_CacheCounter.GetTypeCount(key); }
  std::vector<std::string> GetActiveObjectKeys() const { return m_ActiveCounter.GetAllTypes(); }
  std::vector<std::string> GetCacheObjectKeys() const { return m_CacheCounter.GetAllTypes(); }
  const std::vector<std::string>& UselessList() const { return m_UselessList; }

  const Ref<host::Transform> cacheRootTrans;

 private:
  using Objects = ObjectCounter<std::string, Ref<host::GameObject>>;

  void Complete(const std::string& key, host::GameObject* object, const ObjectComplete& fun);
  bool IsBack(const host::GameObject& object) const {
    return object.transform()->Parent() == cacheRootTrans && !object.ActiveSelf();
  }
  // Gives how many are left.
  static int32_t RemoveDestroyed(Objects& objects, const std::string& key);

  Objects m_CacheCounter, m_ActiveCounter;
  std::vector<std::string> m_UselessList;
  std::list<std::string> dequeue;  // the latest first
  int32_t m_CacheMaxCount = 0;
  int firstId_ = 0;  // those with a lower one are from before the last restart
};

}  // namespace Chess::Utility
