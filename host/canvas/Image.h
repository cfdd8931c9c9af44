#pragma once
#include "host/base/Action.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Layout.h"

namespace host {

class Sprite;

// Sliced keeps the sprite's border and stretches the rest, Tiled repeats it, Filled shows only a part of it.
enum class ImageType { Simple, Sliced, Tiled, Filled };
enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };

// Where a fill begins. Horizontal: 0 left, 1 right. Vertical: 0 bottom, 1 top.
enum class Origin90 { BottomLeft, TopLeft, TopRight, BottomRight };
enum class Origin180 { Bottom, Left, Top, Right };
enum class Origin360 { Bottom, Right, Top, Left };

// Shows a sprite in its colour; without one, the plain colour.
class Image : public Graphic, public ILayoutElement {
  DESCRIBE(Image, Graphic)

 public:
  host::Sprite* Sprite() const { return sprite_; }
  virtual void Sprite(host::Sprite* sprite) { Change(sprite_, sprite); }
  // Shown in its place for a while: a pressed button's.
  void OverrideSprite(host::Sprite* sprite) { Change(override_, sprite); }
  host::Sprite* Drawn() const { return override_ ? override_ : sprite_; }
  ImageType Type() const { return type_; }
  void Type(ImageType type) { Set(type_, type); }
  bool PreserveAspect() const { return preserveAspect_; }
  void PreserveAspect(bool preserve) { Set(preserveAspect_, preserve); }

  host::FillMethod FillMethod() const { return fillMethod_; }
  void FillMethod(host::FillMethod method);  // the origin becomes 0
  bool FillClockwise() const { return fillClockwise_; }
  void FillClockwise(bool clockwise) { Set(fillClockwise_, clockwise); }
  float FillAmount() const { return fillAmount_; }
  void FillAmount(float amount) { Set(fillAmount_, std::clamp(amount, 0.0f, 1.0f)); }

  // Sprite pixels a canvas unit.
  float PixelsPerUnit() const;
  void SetNativeSize() override;
  host::Texture* MainTexture() const override;

  float MinWidth() const override { return 0; }
  float PreferredWidth() const override { return PreferredSize().x; }
  float MinHeight() const override { return 0; }
  float PreferredHeight() const override { return PreferredSize().y; }

  void Fields(FieldList& f) override;

 protected:
  void OnPopulateMesh(UIMesh& mesh) override;

 private:
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    SetVerticesDirty();
  }
  void Change(Ref<host::Sprite>& which, host::Sprite* sprite);
  Vec2 PreferredSize() const;
  // The rectangle to draw in, after the aspect and without the sprite's padding.
  host::Rect DrawnRect() const;
  void FillCells(UIMesh& mesh) const;
  void FillPart(UIMesh& mesh) const;

  Ref<host::Sprite> sprite_, override_;
  ImageType type_ = ImageType::Simple;
  host::FillMethod fillMethod_ = host::FillMethod::Radial360;
  int fillOrigin_ = 0;
  float fillAmount_ = 1;
  bool preserveAspect_ = false, fillClockwise_ = true;
  bool fillCenter_ = true;  // whether a sliced or tiled image shows what lies inside the border
};

// Shows a whole texture, or a part of it.
class RawImage : public Graphic {
  DESCRIBE(RawImage, Graphic)

 public:
  Action<> LayoutDirtied;  // its texture or its size may be another one

  host::Texture* Texture() const { return texture_; }
  void Texture(host::Texture* texture);
  // From 0 to 1; beyond that as the texture wraps.
  const host::Rect& UvRect() const { return uvRect_; }
  void UvRect(const host::Rect& rect);

  host::Texture* MainTexture() const override { return texture_; }
  void SetNativeSize() override;
  void SetLayoutDirty() override;
  void Fields(FieldList& f) override;

 protected:
  void OnRectChanged() override;
  void OnPopulateMesh(UIMesh& mesh) override;

 private:
  Ref<host::Texture> texture_;
  host::Rect uvRect_{0, 0, 1, 1};
};

}  // namespace host
