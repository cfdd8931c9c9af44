#pragma once
#include "host/canvas/Image.h"
#include "ui/framework/GameUIComponent.h"

namespace VkGUI {
class LazyImageLoader;
class PolygonUI;
}  // namespace VkGUI

namespace VlkGame {

// A whole texture, loaded by its name where the node has a loader for it.
class GameTexture : public GameUIComponent {
 public:
  host::RawImage* RawImage() const { return tex_; }
  host::Texture* Texture() const { return tex_ ? tex_->Texture() : nullptr; }
  void Texture(host::Texture* texture);
  std::string TextureName() const;
  void TextureName(const std::string& name);
  // The same for a sprite renderer on the node.
  std::string SpriteRenderName() const { return TextureName(); }
  void SpriteRenderName(const std::string& name);
  void DisableLoader(bool disable);
  bool DynSize() const { return dynSize_; }
  void DynSize(bool size);  // also of a texture that is on its way
  void SetGray(bool gray) override;
  void OnInit() override;

 private:
  VkGUI::LazyImageLoader* Loader();

  Ref<host::RawImage> tex_;
  Ref<VkGUI::LazyImageLoader> loader_;  // may be added later
  bool dynSize_ = false;
};

// An area that can be touched and shows nothing.
class GameEmptyGraphic : public GameUIComponent {
 public:
  bool Enable() const { return graphic_ && graphic_->RaycastTarget(); }
  void Enable(bool enable) {
    if (graphic_) graphic_->RaycastTarget(enable);
  }
  void OnInit() override;

 private:
  Ref<host::Graphic> graphic_;
};

// A polygon, such as a chart of somebody's abilities.
class GamePolygon : public GameUIComponent {
 public:
  host::Color Color() const;
  void Color(const host::Color& color);
  void SetPositions(const std::vector<host::Vec3>& positions);
  void SetVertices(std::shared_ptr<std::vector<host::Vec2>> vertList, std::shared_ptr<std::vector<int>> triangleList,
                   std::shared_ptr<std::vector<host::Vec2>> uvList = {});
  void OnInit() override;

 protected:
  Ref<VkGUI::PolygonUI> poly;
};

}  // namespace VlkGame
