/*
 * Keeps one list of the enabled lazy widgets and has each look again for its assets after a scene
 * load. Join() and Leave() maintain the list, and place_ doubles as the enabled flag. Placeholder
 * supplies the picture shown meanwhile.
 */
#include "ui/widgets/loading/LazyWidget.h"

#include "host/assets/BuiltIn.h"
#include "host/canvas/Mask.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "ui/framework/facade/UI.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VkGUI {
namespace {

// Each knows its place, so that the rows of a list come and go at no cost.
std::vector<LazyWidget*>& Widgets() {
  // Never deleted, because a widget destroyed late still calls Leave() from its destructor.
  static auto* widgets = new std::vector<LazyWidget*>;
  return *widgets;
}

}  // namespace

const std::vector<LazyWidget*>& LazyWidget::Visible() { return Widgets(); }

void LazyWidget::Join() {
  static bool hears = false;
  if (!std::exchange(hears, true)) host::Scene::Loaded() += [](host::Scene*, bool) { CheckAll(); };
  if (IsEnable()) return;
  place_ = int(Widgets().size());
  Widgets().push_back(this);
}

void LazyWidget::Leave() {
  if (!IsEnable()) return;
  // The last widget moves into the gap, so nothing shifts: when 0 of 0, 1, 2 leaves, 2 takes place
  // 0. For the last one itself this changes nothing.
  auto& widgets = Widgets();
  (widgets[size_t(place_)] = widgets.back())->place_ = place_;
  widgets.pop_back();
  place_ = -1;
}

// An answer may switch others off; their memory stays until the end of the frame.
void LazyWidget::CheckAll() {
  // Iterates over a copy, since widgets may join or leave during the calls.
  for (LazyWidget* widget : std::vector(Widgets()))
    if (widget->IsEnable()) widget->OnSceneLoaded();
}

bool LazyWidget::CanLoad() { return bool(Externals::GetAssetAction); }

std::string LazyWidget::Choose(const std::vector<std::string>& candidates, const std::string& current) {
  std::string chosen =
      !candidates.empty() && Externals::GetSpritesInArrayLogic ? Externals::GetSpritesInArrayLogic(candidates) : "";
  return chosen.empty() ? current : chosen;
}

void LazyWidget::RefreshMask(const host::Component& widget, bool enable) {
  auto* mask = widget.GetComponent<host::Mask>();
  if (!mask) return;
  // A mask that is on stays on. Setting the opposite first makes the second call a real change.
  enable |= mask->Enabled();
  mask->Enabled(!enable);
  mask->Enabled(enable);
}

host::Sprite* Placeholder::EmptySprite() {
  static Ref<host::Sprite> sprite;
  // Tried again on later calls until the built-in assets are there.
  if (!sprite && host::BuiltIn::Bundle()) sprite = host::BuiltIn::Load<host::Sprite>("EmptySprite");
  return sprite;
}

host::Texture* Placeholder::EmptyTexture() {
  host::Sprite* sprite = EmptySprite();
  return sprite ? sprite->Texture() : nullptr;
}

host::Sprite* Placeholder::Sprite(bool useThumb, const std::string& thumbName) {
  // Loaded on first use; while one is held, thumbName is ignored.
  if (useThumb && !sprite_ && Externals::GetSpriteAssetSyncAction) sprite_ = Externals::GetSpriteAssetSyncAction(thumbName);
  return useThumb && sprite_ ? sprite_.get() : EmptySprite();
}

host::Texture* Placeholder::Texture(bool useThumb, const std::string& thumbName) {
  if (useThumb && !texture_ && Externals::GetAssetSyncAction) {
    host::Object* asset = Externals::GetAssetSyncAction(thumbName);
    texture_ = dynamic_cast<host::Texture*>(asset);
    // An asset of another kind isn't kept, so its reference goes back now.
    if (asset && !texture_) Externals::ReleaseAssetAction(thumbName);
  }
  return useThumb && texture_ ? texture_.get() : EmptyTexture();
}

}  // namespace VkGUI
