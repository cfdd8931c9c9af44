#pragma once
#include "render/passes/MaterialPass.h"

namespace SlgGame {

class CardBattleBlackPass : public FullScreenPass {
 public:
  CardBattleBlackPass(host::PassEvent evt, host::Material* material, uint32_t brightLayers)
      : FullScreenPass("CardBattleBlackPass", evt, material), brightLayers_(brightLayers) {}
  void Run(host::PassContext& context) override;

 private:
  uint32_t brightLayers_;
};

// Darkens the scene while a skill plays.
class CardBattleBlackRenderFeature : public MaterialFeature {
  DESCRIBE(CardBattleBlackRenderFeature, MaterialFeature)

 public:
  static bool isEnabled;

  uint32_t brightLayers = 0;  // drawn once more over the dark: those who take part in the skill

  void Create() override { renderPass = std::make_unique<CardBattleBlackPass>(settings.renderPassEvent, material, brightLayers); }
  void Fields(host::FieldList& f) override {
    MaterialFeature::Fields(f);
    f("brightLayers", brightLayers);
  }

 protected:
  bool IsWanted() const override { return isEnabled; }
};

}  // namespace SlgGame
