#pragma once
#include "ui/framework/GameUIComponent.h"
#include "ui/widgets/loading/LazyLoadImage.h"

namespace VlkGame {

// A picture, set by its name where the node's image can load it.
class GameImage : public GameUIComponent {
 public:
  Action<const std::string&> OnLoad;  // the picture that was asked for has come
  bool ResetSpriteName = false;       // loads also what the template shows already

  host::Image* GetSprite() const { return image_; }
  VkGUI::LazyLoadImage* LazyLoadImage() const { return dynamic_cast<VkGUI::LazyLoadImage*>(image_.get()); }
  std::string Sprite() const;
  void Sprite(std::string_view name);  // of a PNG where there is no extension
  bool DynSize() const { return LazyLoadImage() && LazyLoadImage()->DynSize; }
  void DynSize(bool size);
  void ReleaseResAction(const Func<void, VkGUI::LazyLoadImage*>& action);

  host::Color Color() const { return image_ ? image_->Color() : host::Color(); }
  void Color(const host::Color& color);
  float FillAmmount() const { return image_ ? image_->FillAmount() : 0; }
  void FillAmmount(float amount);
  bool FillClockWise() const { return image_ && image_->FillClockwise(); }
  void FillClockWise(bool clockwise);
  bool SpriteEnable() const { return image_ && image_->Enabled(); }
  void SpriteEnable(bool enable);
  bool Maskable() const { return image_ && image_->Maskable(); }
  void Maskable(bool maskable);
  void SetMask(bool mask) {}  // without effect: see Maskable

  void SetGray(bool gray) override;
  void SetGrayColor(bool isGrayColor);
  void OnInit() override;

 protected:
  Ref<host::Image> image_;

 private:
  void Loaded(const std::string& name);
  host::Color cacheColor_;
  bool setsSize_ = false;  // until then the image may have the template's DynSize, which counts for the template's picture
};

}  // namespace VlkGame
