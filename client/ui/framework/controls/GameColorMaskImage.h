/*
 * Keeps the last colour, progress and offsets of a masked image, so that setting the same again
 * costs nothing, and leaves to derived classes how the mask is drawn.
 */
#pragma once
#include "ui/framework/ColorMaskMeshModify.h"
#include "ui/framework/controls/GameImage.h"

namespace VlkGame {

// Covered with a colour, as far as its progress says.
class GameColorMaskImage : public GameImage {
 public:
  void SetMaskColor(const host::Color& maskColor);
  void SetMaskProgress(float progress);
  void SetMaskBaseSizeY(float baseSizeY);
  void SetMaskSelfSizeY(float selfSizeY);
  void SetMaskSelfY(float selfY);
  void SetGray(bool gray) override;
  void OnInit() override;
  using GameUIComponent::Dispose;
  // -1 is far from a progress of 0 to 1, so the next SetMaskProgress gets through.
  void Dispose() override { lastProgress_ = -1; }

 protected:
  void OnDestroyed() override;
  using EColorMaskImplType = VlkGame::EColorMaskImplType;
  // To be chosen before OnInit, which hands it to the modifier and picks the material by it.
  EColorMaskImplType ImplType = EColorMaskImplType::ByVertexAttribute;
  host::Material* ColorMaskMaterial();

  Ref<host::Material> colorMaskMaterial;  // its own; the others share one
  Ref<ColorMaskMeshModify> colorMaskMeshModify;

 private:
  bool ByMaterial() const { return ImplType == EColorMaskImplType::ByMaterial; }
  void Set(const char* property, float ColorMaskMeshModify::* field, float value);

  host::Color lastMaskColor_{0.5f, 0.5f, 0.5f, 1};
  float lastProgress_ = 0, baseSizeY_ = 0, selfY_ = 0;
};

}  // namespace VlkGame
