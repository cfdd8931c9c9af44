/*
 * Loads an object for the board and a pooled skeleton below it, animates both and gives them back.
 * The object must have come before LoadSkeleton is called, since the skeleton is hung on it.
 * PlayAndFreeze lets an animation blend in and then stops the skeleton by way of RequestFreeze and
 * Freeze. Unload takes it apart again, and a count of restarts keeps what was borrowed before a
 * restart from being released after it.
 */
#include "puzzle/view/SkeletonView.h"

#include "engine/core/AtRestart.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "facade/Audio.h"
#include "game/LayerConst.h"
#include "host/animation/Tween.h"
#include "puzzle/spine/SpineManager.h"
#include "resources/TheResources.h"
#include "ui/widgets/tween/TweenPlace.h"

using Chess::Common::SpineManager;
using VlkGame::TimerMod;
using External = VlkGame::Facade::Common::External;

namespace Assets::AOTAssembly::Game::Link {
namespace {

int32_t restarts = 0;
const VlkGame::AtRestart countRestart([] { ++restarts; });

struct BoardResource : GameObjectResource {
  ~BoardResource() override {
    // The object went with the screen, so just the asset's reference is returned. Clearing
    // borrowed_ means that the base destructor, which runs next, finds it false.
    if (!Object() && std::exchange(borrowed_, false) && start_ == restarts) SkeletonView::GiveBack(Name(), nullptr);
  }
  const int32_t start_ = restarts;
};

}  // namespace

int32_t SkeletonView::Restarts() { return restarts; }

void SkeletonView::GiveBack(const std::string& asset, host::GameObject* instance) {
  // An instance whose asset is no longer known is destroyed directly. For a known asset, a null
  // instance means that the asset's own reference is released.
  auto* resources = Velkin::Resources::TheResources();
  if (!resources || !resources->HasAsset(asset)) host::DestroyNow(instance);  // after a restart
  else if (instance) resources->ReleaseInstance(asset, instance);
  else resources->ReleaseAsset(asset);
}

void SkeletonView::PlaySound(int32_t cue) {
  if (cue > 0 && SlgGame::Facade::Audio::AddSound) SlgGame::Facade::Audio::AddSound(cue, false);
}

std::unique_ptr<GameObjectResource> SkeletonView::NewResource(const std::string& asset) {
  auto resource = std::make_unique<BoardResource>();
  resource->Name(asset);
  return resource;
}

void SkeletonView::Place(host::GameObject& object, host::Transform* parent, const host::Vec3& point, const host::Vec3& scale) {
  object.transform()->Parent(parent, false);
  object.transform()->LocalScale(scale);
  object.transform()->LocalPosition(point);
  object.SetActive(true);
}

void SkeletonView::Load(const std::string& asset, Func<void> loaded) {
  resource_ = NewResource(asset);
  resource_->OnResLoaded += {this, [this, loaded] {
                               if (!Object() || !root) return;
                               tweenScale = Object()->GetComponent<VkGUI::TweenScale>();
                               if (tweenScale) tweenScale->Enabled(false);  // it may have been under way for its last user
                               loaded();
                             }};
  resource_->Load();
}

void SkeletonView::LoadSkeleton(const std::string& asset, ESpineType type, float scale, Func<void> loaded) {
  SpineManager* manager = SpineManager::GetInstance();
  spine = manager ? manager->GetSpineInstance(asset, type) : nullptr;
  if (!spine) return;
  Place(*spine->root(), Object()->transform(), host::Vec3(0), host::Vec3(scale));
  spine->layer(SlgGame::LayerConst::Layer_UI);
  spine->AddLoadedCallBack({this, [loaded](SpineInstance*) { loaded(); }});
}

void SkeletonView::Unload() {
  CancelFreeze();
  if (spine && SpineManager::IsAlive()) SpineManager::GetInstance()->AddCache(spine);
  // Object() reads resource_, so the tweens must be killed before that is dropped; likewise the
  // skeleton went to the cache while `spine` still held it.
  if (Object()) host::Tween::KillAll(Object()->transform());
  spine = nullptr;
  tweenScale = nullptr;
  resource_ = nullptr;
}

void SkeletonView::PlayAndFreeze(std::string_view name, bool clearTracks) {
  if (!Graphic()) return;
  SpineInstance::Entry entry = spine->PlayUIAnimation(name, false, nullptr, clearTracks);
  // The pose still changes during a blend, so the freeze waits for MixDuration, and RequestFreeze
  // then adds one more frame.
  if (entry && entry->MixDuration > 0) TimerMod::SetTimeout({this, &SkeletonView::RequestFreeze}, entry->MixDuration);
  else External::NextFrameOnce({this, &SkeletonView::RequestFreeze});
}

void SkeletonView::RequestFreeze() { External::NextFrameOnce({this, &SkeletonView::Freeze}); }

void SkeletonView::Freeze() {
  SpineInstance::Entry entry = Graphic() ? Graphic()->Player().Current(0) : nullptr;
  // Another animation may have taken track 0 during the wait, and must not be stopped halfway.
  if (!entry || (entry->Animation().name != "idle" && entry->Animation().name != "animation")) return;
  if (!Graphic()->ActiveAndEnabled()) Graphic()->Player().Advance(entry->MixDuration);  // nothing has moved it while it is hidden
  Graphic()->Freeze(true);
}

void SkeletonView::CancelFreeze() {
  TimerMod::RemoveTimeaction({this, &SkeletonView::RequestFreeze});
  External::Withdraw({this, &SkeletonView::Freeze});
}

void SkeletonView::Unfreeze() {
  if (Graphic()) Graphic()->Freeze(false);
}

void SkeletonView::TweenToScale(DisplayChipScaleType type, const host::Vec3& baseScale) {
  bool big = type == DisplayChipScaleType::Big;
  if (!tweenScale || (!big && type != DisplayChipScaleType::Nomal)) return;
  // Growing starts from the base, shrinking from wherever the tween stands, so that an interrupted
  // growth doesn't jump. A base of 0.9 grows to 0.99.
  tweenScale->from = big ? baseScale : tweenScale->value();
  tweenScale->to = big ? baseScale * 1.1f : baseScale;
  tweenScale->ResetAndPlayForward();
}

}  // namespace Assets::AOTAssembly::Game::Link
