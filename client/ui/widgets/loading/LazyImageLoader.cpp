#include "ui/widgets/loading/LazyImageLoader.h"

#include "engine/core/D.h"
#include "host/canvas/Image.h"
#include "host/draw/Sprite.h"
#include "host/draw/SpriteRenderer.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "resources/IResourceManager.h"
#include "ui/framework/facade/UI.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VkGUI {

REGISTER(LazyImageLoader);

void LazyImageLoader::Set(Target& target, const std::string& name) {
  if (name == target.name) return;
  if (target.loaded) Externals::ReleaseAssetAction(target.name);
  target = {name};
}

template <class T, class Get, class Show>
void LazyImageLoader::Load(Target LazyImageLoader::* which, const Get& get, Show show) {
  Target& target = this->*which;
  if (target.name.empty() || target.loading || target.loaded || !get) return;
  target.loading = true;
  get(
      target.name,
      [loader = Ref(this), which, show](const std::string& name, auto* asset) {
        bool wanted = loader && (loader.get()->*which).name == name && !(loader.get()->*which).loaded;
        auto* found = dynamic_cast<T*>(asset);
        if (wanted) (loader.get()->*which).loading = false;
        if (wanted && found) {
          (loader.get()->*which).loaded = true;
          show(*loader, found);
          return;
        }
        if (wanted) VlkGame::D::Error("[LazyImageLoader] {0}: can't load {1}", loader->Name(), name);
        if (asset) Externals::ReleaseAssetAction(name);
      },
      Velkin::Resources::LoadPriority::Prior);
}

void LazyImageLoader::LoadRawImage() {
  Load<host::Texture>(&LazyImageLoader::raw_, Externals::GetAssetAction, [](LazyImageLoader& loader, host::Texture* texture) {
    auto* image = loader.GetComponent<host::RawImage>();
    if (!image) return;
    image->Texture(texture);
    if (loader.DynSize) image->SetNativeSize();
  });
}
void LazyImageLoader::LoadSpriteRenderer() {
  Load<host::Sprite>(&LazyImageLoader::sprite_, Externals::GetSpriteAssetAction, [](LazyImageLoader& loader, host::Sprite* sprite) {
    if (auto* renderer = loader.GetComponent<host::SpriteRenderer>()) renderer->Sprite(sprite);
  });
}

void LazyImageLoader::OnEnable() {
  LoadRawImage();
  LoadSpriteRenderer();
}
void LazyImageLoader::OnDestroy() {
  Set(raw_, "");
  Set(sprite_, "");
}

void LazyImageLoader::Fields(host::FieldList& f) {
  f("rawImageName", raw_.name);
  f("spriteName", sprite_.name);
  f("dynSize", DynSize);
}

}  // namespace VkGUI
