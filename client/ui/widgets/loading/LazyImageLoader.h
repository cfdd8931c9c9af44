#pragma once
#include <string>

#include "host/objects/Component.h"

namespace host {
class RawImage;
class SpriteRenderer;
}  // namespace host

namespace VkGUI {

// Loads what a raw image and a sprite renderer on the same object show, by name. It holds that until it gets another
// name or is destroyed.
class LazyImageLoader : public host::Component {
  DESCRIBE(LazyImageLoader, host::Component)

 public:
  bool DynSize = false;  // the raw image takes its texture's size

  const std::string& RawImageName() const { return raw_.name; }
  void RawImageName(const std::string& name) { Set(raw_, name); }
  const std::string& SpriteName() const { return sprite_.name; }
  void SpriteName(const std::string& name) { Set(sprite_, name); }
  void LoadRawImage();
  void LoadSpriteRenderer();
  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDestroy() override;

 private:
  struct Target {
    std::string name;
    bool loading = false, loaded = false;
  };
  void Set(Target& target, const std::string& name);
  template <class T, class Get, class Show>
  void Load(Target LazyImageLoader::* target, const Get& get, Show show);

  Target raw_, sprite_;
};

}  // namespace VkGUI
