/*
 * Draws an alliance's banner from pattern, frame and emblem, with two optional effects layered
 * around it. SetData is the full path: it sets the images, places the canvas and switches each
 * effect on or off, so an item can be used again. The Update methods change single parts, and
 * UpdateIcon also looks up the effect that belongs to the new emblem.
 */
#include "worldmap/objects/heads/icons/UIAllianceFlagComponent.h"

#include "config/tables/TableAlliance_Flag.h"
#include "host/canvas/Canvas.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/media/GameUIEffect.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/heads/RowImage.h"

using VlkGame::GameUIEffect;

namespace SlgGame {
namespace {

// Offsets from the order of the parent. With 100 there, the halo gets 103, the banner 104 and the
// shape effect 108, so the halo lies behind the banner and the shape in front.
constexpr int kHaloOrder = 3, kBannerOrder = 4, kShapeOrder = 8;
constexpr int kEmblems = 2;  // their level among the rows of banners

}  // namespace

void UIAllianceFlagComponent::OnInit() {
  GameUIComponent::OnInit();
  _imgPattern = Make<RowImage>("ImgLogPattern");
  _imgFrame = Make<RowImage>("ImgLogFrame");
  _imgIcon = Make<RowImage>("ImgLogIcon");
  // The effects are optional in the template, hence the null checks wherever they are used.
  _effectShape = TryMake<GameUIEffect>("EffectShape");
  _effHolo = TryMake<GameUIEffect>("FlagEffectNode");
  cv = gameObject->GetComponent<host::Canvas>();
}

void UIAllianceFlagComponent::Dispose() {
  // Has to come before the pointers are dropped, or it would find nothing to hide.
  HideEffect();
  _effectShape = _effHolo = nullptr;
  _imgPattern = _imgFrame = _imgIcon = nullptr;
  GameUIComponent::Dispose();
}

// Falls back to 0 when there is no screen or it has no canvas.
int UIAllianceFlagComponent::ScreenOrder() const {
  return LogicHandler && LogicHandler->Canvas() ? LogicHandler->Canvas()->SortingOrder() : 0;
}

void UIAllianceFlagComponent::SetData(const AllianceFlagData& flag, bool bHoloEffect, bool bShapeEffect, int fatherSortingOrder) {
  SetFlag(flag);
  // An order below 1 means the caller gave none, so the screen's own is taken.
  if (fatherSortingOrder < 1 && LogicHandler) fatherSortingOrder = ScreenOrder();
  if (cv) cv->SortingOrder(fatherSortingOrder + kBannerOrder);
  // Kept for UpdateIcon, which has no such parameter.
  _bShapeEffect = bShapeEffect;
  // Neither stays from the banner before, in an item that is used again.
  const bool shaped = bShapeEffect && !flag.ShapeEffect().empty();
  if (shaped) ShowShapeEffect(std::string(flag.ShapeEffect()), fatherSortingOrder + kShapeOrder);
  else if (_effectShape) _effectShape->Visible(false);
  if (bHoloEffect) ShowHoloEffect(fatherSortingOrder + kHaloOrder);
  else if (_effHolo) _effHolo->Visible(false);
}

void UIAllianceFlagComponent::SetFlag(const AllianceFlagData& flag) {
  UpdateImgBgFrame(flag.BgImg(), flag.FrameImg());
  UpdateColor(flag.BgColor());
  if (_imgIcon) _imgIcon->Show(flag.IconImg());
}

void UIAllianceFlagComponent::HideEffect() {
  if (_effHolo) _effHolo->Visible(false);
  if (_effectShape) _effectShape->Visible(false);
}

void UIAllianceFlagComponent::ShowShapeEffect(const std::string& shapeEffect, int layer) {
  if (!_effectShape) return;
  _effectShape->PrefabName(shapeEffect);
  _effectShape->Visible(true);
  // A layer of 0 or less leaves the effect's order as it is.
  if (layer > 0) _effectShape->SetOrder(layer);
}

void UIAllianceFlagComponent::ShowHoloEffect(int layer) {
  if (!_effHolo) return;
  _effHolo->PrefabName(EFF_FLAG_NAME);
  _effHolo->Visible(true);
  _effHolo->SetOrder(layer);
}

void UIAllianceFlagComponent::UpdateImgBgFrame(std::string_view bg, std::string_view frame) {
  if (_imgPattern) _imgPattern->Show(bg);
  if (_imgFrame) _imgFrame->Show(frame);
}

void UIAllianceFlagComponent::UpdateColor(const host::Color& color) {
  if (_imgPattern) _imgPattern->Color(color);
}

void UIAllianceFlagComponent::UpdateIcon(std::string_view sprite) {
  if (_imgIcon) _imgIcon->Show(sprite);
  if (!_effectShape) return;
  if (_bShapeEffect) {
    auto rows = TableMain::TableAlliance_Flag::array();
    // Only emblem rows count, matched by the sprite's name; empty rows are passed over.
    auto found =
        std::ranges::find_if(rows, [&](const auto* row) { return row && row->UnionFlagLevel == kEmblems && row->Res1 == sprite; });
    if (found != rows.end() && !(*found)->EffectName.empty())
      return ShowShapeEffect(std::string((*found)->EffectName), ScreenOrder() + kShapeOrder);
  }
  // Reached when effects are off, the emblem is unknown or it has no effect, so that the one of
  // the emblem before does not stay.
  _effectShape->Visible(false);
}

}  // namespace SlgGame
