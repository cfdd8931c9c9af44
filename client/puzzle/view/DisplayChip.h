/*
 * Declares the view of colour and bonus chips, which adds falling, greying, scaling and
 * reshuffling to the base view, and a plain view for blocks. The path of a fall is kept in a
 * DisplayChipDropParam beside the view's state.
 */
#pragma once
#include "puzzle/view/DisplayChipBase.h"

namespace Assets::AOTAssembly::Game::Link {

enum class DisplayChipState : int32_t { None, Drop };

// The way of one fall, in the space of the board.
struct DisplayChipDropParam {
  DisplayChipDropParam(Position begin, Position end, const CellList& crossCells, ICellFallingProcess* moveProgress,
                       DisplayChipLayer layer);
  // So far along it, from 0 to 1.
  host::Vec3 PointAt(float fraction) const;

  host::Vec3 beginPos, endPos;
  std::vector<host::Vec3> crossPoints;
  // Not owned: the path neither keeps the process alive nor frees it.
  ICellFallingProcess* moveProgress;
};

// A colour chip or a bonus chip.
class DisplayChip : public DisplayChipBase {
 public:
  using DisplayChipBase::PlayIdleAnimation;

  void Destroy(bool immediately, ICellDestroyParam* param = nullptr) override;
  void Drop(Position begin, const CellList& crossCells, ICellFallingProcess* moveProgress) override;
  void DropEnd(int32_t endFrame) override;
  void Update() override;
  void PlayShowAnimation() override;
  void PlayTipAnimation() override;
  // Asks for a loop, but the base turns "idle" into PlayAndFreeze for a colour chip, so just a
  // bonus chip goes on moving.
  void PlayIdleAnimation() override { PlayUIAnimation("idle", true); }
  void SetGray(bool gray) override;
  void PlayTweenScale(DisplayChipScaleType type) override;
  void Reshuffle(const host::Vec3& center, Position end) override;
  void SetGuideState(bool guided) override;
  void ResetNormalSkin() { ApplySkin(); }

  DisplayChipState state = DisplayChipState::None;
  std::optional<DisplayChipDropParam> dropParam;
  DisplayChipScaleType curScaleType = DisplayChipScaleType::None;
  host::Color grayColor{0, 0, 0, 0};  // clear for the usual one

 private:
  void HeadFor(Position end);
  void ShowBonus();
  void ShowSkillEffects(const TableLink_SkillEffect& skill);
  bool guided_ = false;
};

class DisplayChipBlock : public DisplayChipBase {
 public:
  // For a Link_Block chip the base hands any name to PlayAndFreeze, so the false decides nothing
  // here.
  void PlayShowAnimation() override { PlayUIAnimation("animation", false); }
};

}  // namespace Assets::AOTAssembly::Game::Link
