/*
 * Draws an image of 40 by 40 under a red mask, once in each mode, and compares the colours just
 * below and just above the edge of the mask. Both modes must give the same picture.
 */
#include "ui/framework/ColorMaskMeshModify.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/testing/Stage.h"

using namespace host;
using VlkGame::EColorMaskImplType;

namespace {

using ColorMask = Stage;

TEST_F(ColorMask, CoversAnImageFromBelow) {
  constexpr Color32 kRed{255, 0, 0, 255}, kWhite{255, 255, 255, 255};
  auto* canvas = GameObject::CreateWith<RectTransform>("canvas");
  canvas->AddComponent<Canvas>();
  auto* image = GameObject::CreateWith<RectTransform>("image", canvas->transform())->AddComponent<Image>();
  // Puts the lower edge at y 0, so that the mesh modifier gets 40 as the image's height.
  image->rectTransform()->Pivot({0.5f, 0});
  image->rectTransform()->SizeDelta({40, 40});
  image->Sprite(Make<Sprite>(WhiteTexture(), Rect{0, 0, 1, 1}, Vec2(0)));
  auto* mask = image->gameObject()->AddComponent<VlkGame::ColorMaskMeshModify>();

  // Alone; and as the upper half of a whole that is covered to five eighths.
  for (auto [progress, base, offset, level] : {std::tuple(0.5f, 0.0f, 0.0f, 2.0f), {0.625f, 80, 40, 1}})
    for (EColorMaskImplType type : {EColorMaskImplType::ByVertexAttribute, EColorMaskImplType::ByMaterial}) {
      auto* material = Make<Material>(type == EColorMaskImplType::ByMaterial ? "UI/ColorMask" : "UI/ColorMaskV");
      image->Material(material);
      // The mesh is built in Frame(), so the values set after this line still count.
      image->SetVerticesDirty();
      mask->ImplType = type;
      mask->ImgMat = material;
      mask->MaskColor = ToColor(kRed);
      mask->MaskProgress = progress;
      mask->BaseSizeY = base;
      mask->SelfOffset = offset;
      // In the material mode the shader takes these values from the material, so they repeat what
      // the component was given.
      material->SetColor("_MaskColor", ToColor(kRed));
      material->SetFloat("_Progress", progress);
      material->SetFloat("_BaseSizeY", base);
      material->SetFloat("_SelfY", offset);
      Frame();
      // The edge is at 0.5 * 40 = 20 alone, and at 0.625 * 80 - 40 = 10 as the upper half. The
      // levels 2 and 1 are the same heights in tens.
      EXPECT_EQ(At(0, level - 0.2f), kRed) << base;
      EXPECT_EQ(At(0, level + 0.2f), kWhite) << base;
    }
}

}  // namespace
