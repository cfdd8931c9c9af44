/*
 * Sends load requests to the UI's asset hooks and keeps the count of references right. Request
 * asks, Take decides whether an answer is still wanted, and GiveBack returns what was taken.
 * Whatever Take refuses goes back at once.
 */
#include "ui/widgets/loading/LazyLoadInfo.h"

#include "engine/core/D.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "ui/framework/facade/UI.h"

using Externals = VlkGame::Facade::UI::Externals;
using Velkin::Resources::LoadPriority;

namespace VkGUI {
namespace {

// The pointer is null and only its type picks the hooks; tie refers to them, so the current ones
// are used.
auto HooksFor(host::Object*) { return std::tie(Externals::GetAssetAction, Externals::GetAssetSyncAction); }
auto HooksFor(host::Sprite*) { return std::tie(Externals::GetSpriteAssetAction, Externals::GetSpriteAssetSyncAction); }

}  // namespace

template <class Asset>
void LazyLoadState::Request(Got<Asset> got, LoadPriority priority, bool sync) {
  auto [get, getNow] = HooksFor(static_cast<Asset*>(nullptr));
  if (sync ? !getNow : !get) return;
  // This comes before the call, since a synchronous answer runs inside it and Take may set dirty
  // again.
  dirty = false;
  const std::string asked = name;  // the answer may change it
  if (sync) return got(asked, getNow(asked));
  get(
      asked,
      [got](const std::string& name, Asset* asset) {
        if (got) got(name, asset);
        else if (asset) Externals::ReleaseAssetAction(name);
      },
      priority);
}
// The template's body is only here, so other asset types would not link.
template void LazyLoadState::Request(Got<host::Object>, LoadPriority, bool);
template void LazyLoadState::Request(Got<host::Sprite>, LoadPriority, bool);

// A load that failed holds no reference.
bool LazyLoadState::Take(const host::Object& user, const std::string& arrived, const host::Object* asset, const host::Type& kind) {
  if (!loading || arrived != name) {
    if (asset) Externals::ReleaseAssetAction(arrived);
    return false;
  }
  Stop();
  // Leaving a scene ends all loads, also those of what lies in a pool. Should that ever show, it asks again.
  if (auto* part = dynamic_cast<const host::Component*>(&user); !asset && part && !part->gameObject()->ActiveInHierarchy()) {
    // Stop has just run, so both are set anew.
    loading = dirty = true;
    return false;
  }
  lost = !asset;
  if (!asset || !asset->GetType().Is(kind))
    VlkGame::D::Error("[{0}] {1}: can't load the {2} {3}", user.GetType().Name(), user.Name(), kind.Name(), arrived);
  // An asset of the wrong kind is reported but kept, as its reference still has to go back.
  if (asset) End();
  return asset != nullptr;
}

bool LazyLoadState::GiveBack() {
  Stop();
  // A second call returns nothing twice.
  if (!std::exchange(loaded, false)) return false;
  Externals::ReleaseAssetAction(name);
  return true;
}

}  // namespace VkGUI
