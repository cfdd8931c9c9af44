#pragma once
// Whole scene objects that are clones of one template. GameObjectPool parks what is free as inactive;
// GameObjectPoolByLocalScale leaves it active and makes it too small to be seen, for objects that are dear to switch.
#include "resources/pools/ObjectPoolBase.h"
#include "resources/pools/PoolRoot.h"

namespace Dorrel {

// What both do alike.
class InstancePool : public host::Tracked {
 public:
  using GameObject = host::GameObject;
  using Callback = Func<void, GameObject*>;
  virtual ~InstancePool() = default;

  // Whatever the pool makes or takes over, after its own callback.
  Action<GameObject*> internalActionOnNew;

  GameObject* Prefab() const { return mPrefab; }
  int CountCreate() const { return mCountCreate; }
  int CountInactive() const { return free_.Count(); }
  int CountActive() const { return mCountCreate - CountInactive(); }
  int MaxActive() const { return mMaxActive; }  // the most that were out at once
  bool IsPoolNotUsed() const { return CountActive() == 0; }
  bool IsInPool(GameObject* element) const { return free_.Has(element); }

  void Put(GameObject* element);
  void Recycle(GameObject* element);  // one that somebody else made
  void Prepare(int createNum);        // that many more lie ready, at once
  // Throws std::logic_error: the game has nothing that spreads such work over frames.
  [[noreturn]] void PrepareAsync(int createNum, const std::string& asyncTag, Func<void> callback = {});
  void PrepareOne() { Put(CreateInstance(mPrefab)); }
  bool IsPreparing() const { return preparing_; }  // within Prepare
  GameObject* CreateInstance(GameObject* prefab);  // counts as one that is out
  void UpdateMaxActive();
  static void InvokeCallbackSafe(const Callback& callback, GameObject* element) { PoolUtility::SafeInvoke(callback, element); }

  // None where the pool has none. With `worldPositionStays`, what is free keeps its place in the world.
  host::Transform* PoolRoot() { return mUsePoolRoot ? root_.Get() : nullptr; }
  void SetPoolRootMode(bool usePoolRoot, bool worldPositionStays) {
    mUsePoolRoot = usePoolRoot;
    mWorldPositionStays = worldPositionStays;
  }
  // Destroys what is free. The pool can still be used; the profiler lists it again then.
  void ReleasePool();

 protected:
  InstancePool(GameObject* prefab, Callback actionOnNew, Callback actionOnGet, Callback actionOnRelease, bool usePoolRoot);
  GameObject* Take();  // a free one or a new one
  void LeaveRoot(GameObject* element) const;
  void Out(GameObject* element);  // it is ready for its user
  virtual void Park(GameObject* element) = 0;
  virtual void Enlist(bool listed) = 0;  // with the profiler
  void Reserve(int capacity) { free_.Reserve(capacity); }

 private:
  void Adopt(GameObject* element);

  const Ref<GameObject> mPrefab;
  const Callback onNew_, onGet_, onRelease_;
  bool mUsePoolRoot, mWorldPositionStays = false, preparing_ = false;
  int mCountCreate = 0, mMaxActive = 0;
  Dorrel::PoolRoot root_;
  host::Vec3 newScale_;
  FreeList<Ref<GameObject>> free_;
};

class GameObjectPool : public InstancePool {
 public:
  explicit GameObjectPool(GameObject* prefab, Callback actionOnNew = {}, Callback actionOnGet = {}, Callback actionOnRelease = {},
                          bool usePoolRoot = true, bool activeInPool = false);
  GameObjectPool(GameObject* prefab, int capacity, Callback actionOnNew = {}, Callback actionOnGet = {},
                 Callback actionOnRelease = {}, bool usePoolRoot = true)
      : GameObjectPool(prefab, std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease), usePoolRoot) {
    Reserve(capacity);
  }
  ~GameObjectPool() override;

  GameObject* Get(bool elementState = true);
  GameObject* Get(const Callback& actionOnGet);
  GameObject* Get(const host::Vec3& worldPosition, const host::Quat& worldRotation, host::Transform* parent,
                  bool elementState = true);

 protected:
  void Park(GameObject* element) override { element->SetActive(mActiveInPool); }
  void Enlist(bool listed) final;

 private:
  const bool mActiveInPool;
};

class GameObjectPoolByLocalScale : public InstancePool {
 public:
  explicit GameObjectPoolByLocalScale(GameObject* prefab, Callback actionOnNew = {}, Callback actionOnGet = {},
                                      Callback actionOnRelease = {}, bool usePoolRoot = true);
  GameObjectPoolByLocalScale(GameObject* prefab, int capacity, Callback actionOnNew = {}, Callback actionOnGet = {},
                             Callback actionOnRelease = {}, bool usePoolRoot = true)
      : GameObjectPoolByLocalScale(prefab, std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease),
                                   usePoolRoot) {
    Reserve(capacity);
  }
  ~GameObjectPoolByLocalScale() override;

  // Where it was parked, in the size of the template.
  GameObject* Get();
  GameObject* Get(const Callback& actionOnGet);
  GameObject* Get(const host::Vec3& worldPosition, const host::Quat& worldRotation, host::Transform* parent);

 protected:
  void Park(GameObject* element) override;
  void Enlist(bool listed) final;

 private:
  host::Vec3 scale_;  // the template's, also when that is gone
};

}  // namespace Dorrel
