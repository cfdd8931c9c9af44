#pragma once
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "host/objects/Object.h"

namespace Velkin::Resources::Standard {

class FreeAssetsManager;
class VlkBundleResource;

// One loaded asset, how many hold it, and the spare instances of it. While anybody holds it, it holds its bundle.
class VlkAsset {
 public:
  VlkAsset(std::string name, host::Object* object, VlkBundleResource& bundle, FreeAssetsManager& freeAssets);
  ~VlkAsset();
  VlkAsset(const VlkAsset&) = delete;

  const std::string& Name() const { return mName; }
  host::Object* Object() const { return asset; }  // none when somebody destroyed it
  // A picture is loaded as a texture. Who wants a sprite gets one of it, so that both can be shown at the same time.
  host::Object* Object(const Type& type) const;
  static const Type& LoadedAs(const Type& type);
  bool AssetValid() const { return bool(asset); }
  void SetAsset(host::Object* object) { asset = object; }

  int Reference() const { return mReference; }
  bool HasReference() const { return mReference > 0; }
  VlkBundleResource* Bundle() const { return bundle; }  // none once that is closed
  float FreeTime() const { return mFreeTime; }          // when the last one let go; 0 while it is held
  // Below 0 where `a` was let go first; times less than about a tenth of a second apart count as equal.
  static int32_t CompareFreeTime(const VlkAsset& a, const VlkAsset& b);
  void RetainReference();
  void ReleaseReference();
  void ReleaseByName();  // that of the asset, or of an instance that its owner has destroyed

  // The spare one that came last; none where there is none. Nobody can tell which kind he gets, so it stands where a new one
  // would, and is as active.
  host::Object* InstantiateFromPool();
  host::Object* InstantiateSync();
  int PoolCount() const { return int(mFreeIntances.size()); }
  bool IsInPool(const host::Object* instance) const;  // or just being taken back
  // Forgets one instance that was given out and has been destroyed since; false where there is none.
  bool ForgetLostInstance();
  // Takes an instance back as a spare one, or destroys it.
  void ReleaseAssetInstance(host::Object* instance, bool cache);
  void ClearPoolObjects();

 private:
  friend class FreeAssetsManager;
  friend class VlkBundleResource;
  bool IsFree() const { return link_.empty(); }
  // Its bundle is closed.
  void Forget();
  // Nobody wanted it for long: it lets go of its bundle. Templates stay as they are until the bundle is closed, so that
  // instances which are still about keep what they are made of; everything else is unloaded.
  void Release();
  host::Object* GiveOut(host::Object* instance);

  const std::string mName;
  host::Ref<host::Object> asset;
  VlkBundleResource* bundle;  // none once that is closed
  FreeAssetsManager& mFreeMgr;
  int mReference = 0;
  bool mReleased = true;  // doesn't hold its bundle
  float mFreeTime = 0;
  std::vector<host::Ref<host::Object>> mFreeIntances, out_;  // spare ones; those that were given out
  const host::Object* returning_ = nullptr;  // the one being hidden or destroyed, whose hooks may give it back once more
  // Its link in the list of free assets: here while it is held, there while it is free.
  std::list<VlkAsset*> link_{this};
  const std::list<VlkAsset*>::iterator at_ = link_.begin();
};

}  // namespace Velkin::Resources::Standard
