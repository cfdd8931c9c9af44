#pragma once
// For tests: stands behind the screens' asset hooks, answers when told to, and counts the references that it has given.
#include <deque>
#include <map>

#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "resources/IResourceManager.h"
#include "ui/framework/facade/UI.h"

namespace VkGUI {

class AssetDesk : public host::Tracked {
 public:
  using Externals = VlkGame::Facade::UI::Externals;
  using Name = const std::string&;

  AssetDesk() {
    Externals::GetAssetAction = {this, &AssetDesk::Ask<host::Object>};
    Externals::GetSpriteAssetAction = {this, &AssetDesk::Ask<host::Sprite>};
    Externals::GetAssetSyncAction = {this, &AssetDesk::Give<host::Object>};
    Externals::GetSpriteAssetSyncAction = {this, &AssetDesk::Give<host::Sprite>};
    Externals::ReleaseAssetAction = {this, [this](Name name) { --held_[name]; }};
    Externals::ReleaseInstanceAssetAction = {this, [this](Name name, host::GameObject* instance) {
                                               --held_[name];
                                               host::DestroyNow(instance);
                                             }};
  }
  ~AssetDesk() {
    for (auto& [name, asset] : assets_) host::DestroyNow(asset);
  }

  template <class T>
  T* Add(Name name, T* asset) {
    asset->Name(name);
    assets_[name] = asset;
    return asset;
  }
  host::Sprite* AddSprite(Name name, int width = 8) {
    return Add(name, new host::Sprite(Add(name + " texture", new host::Texture(width, 8))));
  }

  // All who wait, and those who ask meanwhile. Gives the names in order.
  std::string Answer() {
    std::string names;
    for (; !waiting_.empty(); waiting_.pop_front()) names += waiting_.front()() + " ";
    return names;
  }
  // "a b b "; a name that was given back too often as "-a ".
  std::string Held() const {
    std::string names;
    for (auto& [name, count] : held_)
      for (int i = 0; i < std::abs(count); ++i) names += (count < 0 ? "-" : "") + name + " ";
    return names;
  }

 private:
  template <class T>
  T* Give(Name name) {
    auto* asset = dynamic_cast<T*>(assets_[name].get());
    held_[name] += asset != nullptr;
    return asset;
  }
  template <class T>
  void Ask(Name name, Externals::Got<T> got, Velkin::Resources::LoadPriority) {
    waiting_.push_back([=, this] {
      got(name, Give<T>(name));
      return name;
    });
  }

  std::map<std::string, Ref<host::Object>> assets_;
  std::map<std::string, int> held_;
  std::deque<std::function<std::string()>> waiting_;
};

}  // namespace VkGUI
