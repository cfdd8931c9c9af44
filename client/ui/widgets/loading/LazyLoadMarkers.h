/*
 * Three plain data components carry loading hints for the node they sit on: whether it wants a
 * lazy image loader, a load priority, and a thumb texture with a scale. They load nothing
 * themselves and only hand their values to a FieldList.
 */
#pragma once
// Settings on the nodes of templates that only the hot-update half reads.
#include "host/draw/Texture.h"
#include "host/objects/Component.h"
#include "resources/IResourceManager.h"

namespace VkGUI {

enum class LazyLoadConfigType { None, DontAddLazyImageLoader };

class LazyLoadConfig : public host::Component {
  DESCRIBE(LazyLoadConfig, host::Component)

 public:
  LazyLoadConfigType lazyLoadConfigType = LazyLoadConfigType::None;
  // The default None answers true; only DontAddLazyImageLoader turns the loader down.
  bool NeedLazyImageLoader() const { return lazyLoadConfigType != LazyLoadConfigType::DontAddLazyImageLoader; }
  void Fields(host::FieldList& f) override { f("lazyLoadConfigType", lazyLoadConfigType); }
};

class SpriteLoadPriority : public host::Component {
  DESCRIBE(SpriteLoadPriority, host::Component)

 public:
  Velkin::Resources::LoadPriority Priority = Velkin::Resources::LoadPriority::Prior;
  void Fields(host::FieldList& f) override { f("Priority", Priority); }
};

class TextureThumb : public host::Component {
  DESCRIBE(TextureThumb, host::Component)

 public:
  float GenScale = 0.2f;
  Ref<host::Texture> ThumbTexture;
  void Fields(host::FieldList& f) override {
    f("GenScale", GenScale);
    f("ThumbTexture", ThumbTexture);
  }
};

}  // namespace VkGUI
