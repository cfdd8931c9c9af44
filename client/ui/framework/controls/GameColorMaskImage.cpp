/*
 * Draws an image with a colour mask, fed in one of two ways that ImplType chooses. By material,
 * the setters write shader properties into a material of the control's own; otherwise they write
 * fields of a mesh modifier and mark the vertices dirty, so that such images can share one
 * material. OnInit puts the modifier and the material in place.
 */
#include "ui/framework/controls/GameColorMaskImage.h"

#include "host/draw/Material.h"
#include "host/objects/Loop.h"

namespace VlkGame {

void GameColorMaskImage::OnInit() {
  GameImage::OnInit();
  colorMaskMeshModify = gameObject->GetOrAddComponent<ColorMaskMeshModify>();
  colorMaskMeshModify->ImplType = ImplType;
  if (image_) image_->Material(ColorMaskMaterial());
  colorMaskMeshModify->ImgMat = colorMaskMaterial;
}

host::Material* GameColorMaskImage::ColorMaskMaterial() {
  static Ref<host::Material> shared;
  // A reference, so that a new material lands in the slot it was missing from. The shared one has
  // no owning control, hence its end at quitting.
  Ref<host::Material>& material = ByMaterial() ? colorMaskMaterial : shared;
  if (!material) {
    material = new host::Material(ByMaterial() ? "UI/ColorMask" : "UI/ColorMaskV");
    material->Name(ByMaterial() ? "ColorMaskMaterial" : "ColorMaskMaterialShared");
    if (!ByMaterial()) host::Application::Quitting() += [] { host::DestroyNow(shared.get()); };
  }
  return material;
}
void GameColorMaskImage::OnDestroyed() {
  // The shared material never gets in here, so the other images keep theirs.
  host::DestroyNow(colorMaskMaterial);
  GameImage::OnDestroyed();
}

void GameColorMaskImage::SetGray(bool gray) {
  if (image_) image_->Material(gray ? GrayMaterial() : ColorMaskMaterial());
}

void GameColorMaskImage::Set(const char* property, float ColorMaskMeshModify::* field, float value) {
  if (ByMaterial()) return ColorMaskMaterial()->SetFloat(property, value);
  if (!colorMaskMeshModify) return;
  colorMaskMeshModify.get()->*field = value;
  if (image_) image_->SetVerticesDirty();
}
void GameColorMaskImage::SetMaskColor(const host::Color& maskColor) {
  if (lastMaskColor_ == maskColor) return;
  lastMaskColor_ = maskColor;
  if (ByMaterial()) return ColorMaskMaterial()->SetColor("_MaskColor", maskColor);
  if (!colorMaskMeshModify) return;
  colorMaskMeshModify->MaskColor = maskColor;
  if (image_) image_->SetVerticesDirty();
}
void GameColorMaskImage::SetMaskProgress(float progress) {
  // Measured against the last applied value, so small steps add up: after 0.5, 0.505 is dropped
  // and 0.511 is applied.
  if (std::abs(lastProgress_ - progress) < 0.01f) return;  // nobody sees it
  lastProgress_ = progress;
  Set("_Progress", &ColorMaskMeshModify::MaskProgress, progress);
}
void GameColorMaskImage::SetMaskBaseSizeY(float baseSizeY) {
  if (baseSizeY_ != baseSizeY) Set("_BaseSizeY", &ColorMaskMeshModify::BaseSizeY, baseSizeY_ = baseSizeY);
}
void GameColorMaskImage::SetMaskSelfY(float selfY) {
  if (selfY_ != selfY) Set("_SelfY", &ColorMaskMeshModify::SelfOffset, selfY_ = selfY);
}
void GameColorMaskImage::SetMaskSelfSizeY(float selfSizeY) {
  // The modifier's own height goes before the argument.
  if (ByMaterial()) ColorMaskMaterial()->SetFloat("_SelfSizeY", colorMaskMeshModify ? colorMaskMeshModify->PixelHeight : selfSizeY);
}

}  // namespace VlkGame
