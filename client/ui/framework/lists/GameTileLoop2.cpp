/*
 * Connects the control to the UIScrollRect on its parent node and loads the image fonts that the
 * template's rich texts name. Each font is given to its text when it arrives, and once none is
 * loading AdvancedTextFinish is raised, a single time. That can happen within OnInit, so whoever
 * subscribes later has to look at IsAdvancedTextFinish as well.
 */
#include "ui/framework/lists/GameTileLoop2.h"

#include "engine/core/D.h"
#include "resources/IResourceManager.h"
#include "ui/framework/GameObjectUtil.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/widgets/loading/LazyImageLoader.h"

namespace VlkGame {

void GameTileLoop2::OnInit() {
  GameUIComponent::OnInit();
  host::Transform* parent = gameObject->transform()->Parent();
  scrollRect_ = parent ? parent->GetComponent<UIScrollRect>() : nullptr;
  if (!scrollRect_)
    D::Error("[GameTileLoop2] {0} lies in no UIScrollRect", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
  LoadImageFonts();
}

// Before the first item is made, so that each is measured with its pictures.
void GameTileLoop2::LoadImageFonts() {
  std::vector<Ref<VkGUI::AdvancedText>> texts;
  if (host::Transform* source = gameObject->transform()->Find("Template"))
    for (auto* text : source->gameObject()->GetComponentsInChildren<VkGUI::AdvancedText>(true)) {
      auto* loader = text->GetComponent<VkGUI::LazyImageLoader>();
      if (!loader || loader->ImageFontName().empty()) continue;
      texts.emplace_back(text);
      imageFonts_.emplace_back().name = loader->ImageFontName();
    }
  // Requests start only when the list is complete, as adding entries could move those that are
  // already loading.
  for (size_t i = 0; i < imageFonts_.size(); ++i) {
    auto arrived = [this, i, text = texts[i]](const std::string& name, host::Object* asset) {
      auto& font = imageFonts_[i];
      // Read first, since Accept may change it.
      bool awaited = font.loading;
      if (font.Accept(*this, name, asset) && font.result && text) text->ImageFont(font.result->GetComponent<VkGUI::ImageFont>());
      if (awaited) CheckImageFonts();
    };
    imageFonts_[i].Request<host::Object>({this, arrived}, Velkin::Resources::LoadPriority::Prior);
  }
  // Covers a template without image fonts, for which no arrival would ever raise the event.
  CheckImageFonts();
}

void GameTileLoop2::CheckImageFonts() {
  const bool isLoading = std::ranges::any_of(imageFonts_, &VkGUI::LazyLoadState::loading);
  if (isLoading || IsAdvancedTextFinish) return;
  // Set before the event, so that its listeners already see the flag.
  IsAdvancedTextFinish = true;
  AdvancedTextFinish();
}

void GameTileLoop2::Dispose() {
  // Each request made in LoadImageFonts is given up here, along with its font.
  for (auto& font : imageFonts_) font.Release();
  GameUIComponent::Dispose();
}

GameUIComponent::Ptr<GameUIComponent> GameTileLoop2::ControlOf(GameObject* node) {
  return VlkGuiExtensions::ToGameUIComponent(node);
}

}  // namespace VlkGame
