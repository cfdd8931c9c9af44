/*
 * Counts who holds a loaded asset and recycles its instances. The first holder also takes a
 * reference on the bundle; when the last one lets go, the asset is only stamped with the time and
 * put among the free assets. From there a new holder takes it back, or Release gives up the
 * bundle. Instances move between out_, where GiveOut notes them, and the spare list, which
 * ReleaseAssetInstance fills and InstantiateFromPool empties.
 */
#include "resources/manager/VlkAsset.h"

#include "host/animation/PosePlayer.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "host/timeline/PlayableDirector.h"
#include "resources/ResLogger.h"
#include "resources/manager/FreeAssetsManager.h"
#include "resources/manager/VlkBundleResource.h"

using host::GameObject;

namespace Velkin::Resources::Standard {
namespace {

// Whoever had it may have moved it, or parts of it, to another camera's layer, and a clip may have left its lid open. What lies on
// a canvas is placed by whoever shows it.
void Renew(const host::Transform& from, const host::Transform& to, bool animated = false) {
  to.gameObject()->Layer(from.gameObject()->Layer());
  animated |= to.GetComponent<host::PosePlayer>() != nullptr;
  // Children are paired by index, and surplus ones on either side stay as they are. The name check
  // below keeps a reordered child from getting another one's pose.
  for (int i = 0; i < std::min(from.ChildCount(), to.ChildCount()); ++i) {
    const host::Transform& model = *from.Child(i);
    host::Transform& part = *to.Child(i);
    if (animated && !part.rectTransform() && part.Name() == model.Name())
      part.LocalPose(model.LocalPosition(), model.LocalRotation(), model.LocalScale());
    // The flag is handed down by value: everything below a PosePlayer gets its pose back, while
    // siblings outside it don't.
    Renew(model, part, animated);
  }
}

}  // namespace

VlkAsset::VlkAsset(std::string name, host::Object* object, VlkBundleResource& bundle, FreeAssetsManager& freeAssets)
    : mName(std::move(name)), asset(object), bundle(&bundle), mFreeMgr(freeAssets) {}

VlkAsset::~VlkAsset() { Forget(); }

const Type& VlkAsset::LoadedAs(const Type& type) { return &type == &TypeOf<host::Sprite>() ? TypeOf<host::Texture>() : type; }

// Only a sprite wanted from a held texture is loaded from the bundle, which must still be open
// then. Otherwise the held object comes back without a check against the type.
host::Object* VlkAsset::Object(const Type& type) const {
  bool sprite = &type != &LoadedAs(type) && dynamic_cast<host::Texture*>(Object());
  return sprite ? bundle->AssetBundle->LoadAssetSync(mName, type) : Object();
}

// The bundle gets no ReleaseReference here, since it is being closed itself. With the pointer
// cleared, late calls to ReleaseReference return quietly.
void VlkAsset::Forget() {
  ClearPoolObjects();
  if (IsFree()) mFreeMgr.RemoveFreeAsset(*this);
  bundle = nullptr;
  mReleased = true;
  mReference = 0;
}

int32_t VlkAsset::CompareFreeTime(const VlkAsset& a, const VlkAsset& b) {
  // Let go at 5.0 and 5.2, the sum is -2 + 0.5 = -1.5, so `a` comes out as the earlier one. At 5.0
  // and 5.0 it is 0.5, which is cut to 0.
  return host::Truncate((a.mFreeTime - b.mFreeTime) * 10 + 0.5f);
}

void VlkAsset::RetainReference() {
  // True for the very first holder and again after Release, when the bundle has been let go and
  // must be held anew.
  if (mReleased && bundle) {
    bundle->RetainReference();
    mReleased = false;
  }
  if (mReference == 0 && bundle) bundle->BecomeHomeOf(mName);
  ++mReference;
  mFreeTime = 0;
  // Must leave the free list, or it could be released while somebody holds it.
  if (IsFree()) mFreeMgr.RemoveFreeAsset(*this);
}

void VlkAsset::ReleaseReference() {
  if (!bundle) return;
  if (mReference < 1) return ResLogger::Error("Asset {0} reference is {1}", mName, mReference);
  if (--mReference > 0) return;
  // The bundle stays held from here until Release, so a holder who comes back soon finds
  // everything still loaded.
  mFreeTime = host::Clock::Coarse(host::Clock::RealTime());
  mFreeMgr.AddFreeAsset(*this);
}

void VlkAsset::Release() {
  // Keeps the bundle alive to the end of this method, and stands in for the member, which is out
  // of reach once RemoveAsset has destroyed this asset.
  auto owner = bundle->shared_from_this();
  mReleased = true;
  if (!dynamic_cast<GameObject*>(Object())) {
    // A copy, because mName may die while RemoveAsset is still using the name.
    std::string name = mName;
    owner->AssetBundle->UnloadAsset(name);
    owner->RemoveAsset(name);  // and with it this
  }
  owner->ReleaseReference();
}

host::Object* VlkAsset::InstantiateFromPool() {
  auto* source = dynamic_cast<GameObject*>(Object());
  while (source && !mFreeIntances.empty()) {
    auto* instance = dynamic_cast<GameObject*>(mFreeIntances.back().get());
    mFreeIntances.pop_back();
    if (!instance) continue;  // it went with its scene
    const host::Transform& place = *source->transform();
    // Renew leaves the root's own pose alone, so the next three lines set it. Activation comes
    // last, when layers and poses are already right.
    Renew(place, *instance->transform());
    instance->transform()->LocalPosition(place.LocalPosition());
    instance->transform()->LocalRotation(place.LocalRotation());
    instance->transform()->LocalScale(place.LocalScale());
    instance->SetActive(source->ActiveSelf());
    return GiveOut(instance);
  }
  return nullptr;
}

host::Object* VlkAsset::InstantiateSync() {
  auto* source = dynamic_cast<GameObject*>(Object());
  if (source) return GiveOut(GameObject::Instantiate(source));
  if (Object()) ResLogger::Error("{0} is a {1}: there are no instances of it", mName, Object()->GetType().Name());
  return nullptr;
}

host::Object* VlkAsset::GiveOut(host::Object* instance) {
  out_.emplace_back(instance);
  return instance;
}

bool VlkAsset::ForgetLostInstance() {
  auto gone = std::ranges::find_if(out_, [](const auto& instance) { return !instance; });
  if (gone == out_.end()) return false;
  *gone = out_.back();
  out_.pop_back();
  return true;
}

void VlkAsset::ReleaseByName() {
  ReleaseReference();
  // Each instance holds a reference. Where there are fewer, it was that of one that its owner has destroyed.
  while (int(out_.size()) > mReference && ForgetLostInstance()) {
  }
}

bool VlkAsset::IsInPool(const host::Object* instance) const {
  // During the hide or destroy in ReleaseAssetInstance the instance isn't on the spare list yet,
  // but already counts as taken back.
  if (instance && instance == returning_) return true;
  auto* object = dynamic_cast<const GameObject*>(instance);
  if (!object || object->ActiveSelf()) return false;  // spares most callers the search
  return std::ranges::find(mFreeIntances, instance, &host::Ref<host::Object>::get) != mFreeIntances.end();
}

void VlkAsset::ReleaseAssetInstance(host::Object* instance, bool cache) {
  if (!instance) return ResLogger::Error("[{0}] {1}: instance destroyed before release", "VlkAsset", mName);
  if (auto at = std::ranges::find(out_, instance, &host::Ref<host::Object>::get); at != out_.end()) {
    *at = out_.back();
    out_.pop_back();
  }
  auto* object = dynamic_cast<GameObject*>(instance);
  // A timeline leaves its stage as the last moment shows it, and may have moved anything there.
  const bool keeps = cache && object && !object->GetComponent<host::PlayableDirector>();
  // The previous value is put back afterwards, so a release nested inside a hook doesn't wipe the
  // mark of the outer one.
  const host::Object* outer = std::exchange(returning_, instance);
  if (keeps) {
    host::PlayableDirector::LetGoOf(*object);
    object->SetActive(false);
  } else {
    host::DestroyNow(instance);
  }
  returning_ = outer;
  if (!keeps) return;
  object->transform()->Parent(nullptr);
  mFreeIntances.push_back(instance);
}

void VlkAsset::ClearPoolObjects() {
  // The list is emptied before anything is destroyed, so a hook that reaches this asset can't
  // disturb the loop.
  for (const auto& instance : std::exchange(mFreeIntances, {})) host::DestroyNow(instance);
}

}  // namespace Velkin::Resources::Standard
