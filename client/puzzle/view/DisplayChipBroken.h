#pragma once
#include <list>

#include "puzzle/view/DisplayChipBase.h"

namespace Assets::AOTAssembly::Game::Link {

// A stone. What a card skill does to it shows when the skill's flight arrives.
class DisplayChipBroken : public DisplayChipBase {
 public:
  void Destroy(bool immediately, ICellDestroyParam* param = nullptr) override;
  void OnDamage(int32_t grade, ICellDestroyParam* param) override;
  void PlayShowAnimation() override;
  bool IsGone() const override { return DisplayChipBase::IsGone() && effects_.empty(); }

  void DoDamage(int32_t grade);
  void LoadDamageEffect() { LoadEffect("UIEffect_Line_icon_shikuai_baodian.prefab"); }
  void LoadDestroyEffect() { LoadEffect("UIEffect_Line_icon_shikuai_suilie.prefab"); }

 private:
  void LoadEffect(const std::string& asset);
  void WhenHit(const TableLink_SkillEffect* skill, Func<void> show);

  std::list<std::unique_ptr<GameObjectResource>> effects_;  // the oldest first
  std::optional<double> lastDamgeTime;
};

}  // namespace Assets::AOTAssembly::Game::Link
