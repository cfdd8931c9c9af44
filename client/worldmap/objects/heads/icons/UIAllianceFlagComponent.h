#pragma once
#include "ui/framework/GameUIComponent.h"

namespace host {
class Canvas;
}
namespace VlkGame {
class GameUIEffect;
}  // namespace VlkGame

namespace SlgGame {

class AllianceFlagData;
class RowImage;

// An alliance's banner, on a plate of the map or on any screen.
class UIAllianceFlagComponent : public VlkGame::GameUIComponent {
 public:
  static constexpr const char* EFF_FLAG_NAME = "UI_Alliance_Main_Item_NodeEffectHalo.prefab";

  // Without an order, that of its screen. The halo lies below the banner, the shape above it.
  void SetData(const AllianceFlagData& flag, bool bHoloEffect = false, bool bShapeEffect = false, int fatherSortingOrder = 0);
  void SetFlag(const AllianceFlagData& flag);
  void HideEffect();
  void ShowShapeEffect(const std::string& shapeEffect, int layer);
  void ShowHoloEffect(int layer);
  void UpdateImgBgFrame(std::string_view bg, std::string_view frame);
  void UpdateColor(const host::Color& color);
  void UpdateIcon(std::string_view sprite);

  void OnInit() override;
  using GameUIComponent::Dispose;
  void Dispose() override;

 private:
  int ScreenOrder() const;

  Ptr<RowImage> _imgPattern, _imgFrame, _imgIcon;
  Ptr<VlkGame::GameUIEffect> _effectShape, _effHolo;
  bool _bShapeEffect = false;
  Ref<host::Canvas> cv;
};

}  // namespace SlgGame
