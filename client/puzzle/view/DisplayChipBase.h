#pragma once
#include <map>
#include <optional>

#include "puzzle/basics/LogicDelegates.h"
#include "puzzle/view/ChipData.h"
#include "puzzle/view/SkeletonView.h"

namespace host {
class Canvas;
}

namespace Assets::AOTAssembly::Game::Link {

enum class DisplayChipLayer : int32_t { None, NomalChip };
// Of a card skill's row: whether its effects show where chips go, or where they come.
enum class DisplayEffectType : int32_t { DestroyEffect, BornEffect };

// How one chip looks. It only reads the logic.
class DisplayChipBase : public SkeletonView {
 public:
  static constexpr const char *kBirth = "birth", *kTip = "tip1";
  static host::Vec3 baseScale;

  ~DisplayChipBase() override { RemoveBuffs(); }

  // With a birth position it appears there, and waits for its drop.
  virtual void SetData(Cell* cell, ICellChip* chip, host::GameObject* parent, int32_t sortingOrder,
                       std::optional<Position> birthPosition, int32_t skillEffectId);
  virtual void Create(std::optional<Position> birthPosition);
  virtual void OnLoadChipEnd();
  virtual void Destroy(bool immediately, ICellDestroyParam* param = nullptr);
  virtual void Drop(Position begin, const CellList& crossCells, ICellFallingProcess* moveProgress) {}
  virtual void DropEnd(int32_t endFrame) {}
  virtual void Update() {}
  virtual void OnDamage(int32_t grade, ICellDestroyParam* param) {}
  virtual void PlayShowAnimation() {}
  virtual void PlayTipAnimation() {}
  virtual void PlayIdleAnimation() {}
  virtual void SetGray(bool gray) {}
  virtual void PlayTweenScale(DisplayChipScaleType type) {}
  virtual void PlayFlyEffect() {}
  virtual void Reshuffle(const host::Vec3& center, Position end) {}
  virtual void SetGuideState(bool guided) {}
  // "idle" ends frozen, but for a bonus chip. Without that animation `onEnd` is called at once.
  virtual void PlayUIAnimation(const std::string& name, bool loop, Func<void> onEnd = nullptr, bool clearTracks = false);
  virtual void OnDisplayChipScaleTypeChange(DisplayChipBase* view, DisplayChipScaleType type);
  // Effects that lie on the chip until they are removed, one of each.
  virtual void AddBuff(const std::string& asset);
  virtual void RemoveBuff(const std::string& asset);
  // Nothing of it shows any more, or is to come.
  virtual bool IsGone() const { return !Loads(); }

  void PlayIdleAnimation(const std::string& name, bool clearTracks);
  void PlayAnimationEndPlayIdle();
  void PlayAnimationEndPlayIdleWithClearTracks();
  Position GetBirthPos() const { return birthPosition; }
  DisplayChipLayer GetLayer() const;
  // Empty where the skeleton keeps its own.
  std::string GetChipSkin() const;

  Ref<Cell> cell;  // when it was set up
  ChipPtr chip;
  int32_t sortingOrder = 0, skillEffectId = 0;
  Ref<ChipData> chipData;
  Ref<host::Canvas> canvas;
  std::map<std::string, Ref<host::GameObject>> BuffEffectList;  // none while it loads
  std::string lastAnimation;

 protected:
  // The row of the card skill that does it, or none.
  static const TableLink_SkillEffect* SkillOf(const ICellDestroyParam* param);
  // That of the skill that brings this bonus chip, where it has a flight to wait for.
  const TableLink_SkillEffect* BornEffect() const;
  void AddUIEffect(const TableLink_SkillEffect& skill);
  void PlaceEffect(host::GameObject& effect, host::Transform* parent, const host::Vec3& point) const;
  void ApplySkin();
  void PlayOnceThenIdle(const std::string& name, bool clearTracks = false);
  void DestroyNow() { DisplayChipBase::Destroy(true); }

  Position birthPosition;
  std::optional<Position> cachePosition;

 private:
  void SpineLoadEnd();
  void OnBuffLoaded(const std::string& asset, host::GameObject* effect);
  void RemoveBuffs();

  const int32_t start_ = Restarts();
};

}  // namespace Assets::AOTAssembly::Game::Link
