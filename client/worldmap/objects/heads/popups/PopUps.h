#pragma once
// The plain numbers of a battle. Their parameter is a std::string; each class has its own template and pool.
#include "worldmap/objects/heads/GameSceneUIBase.h"

namespace VlkGame {
class GameLabel;
class GameUIEffect;
}  // namespace VlkGame

namespace SlgGame {

class UI3DPopUp : public GameSceneUIBase {
 public:
  void OnInit() override;
  void OnRefresh(uint64_t dataDirtyMask) override;
  using GameSceneUIBase::Dispose;
  void Dispose() override {
    GameSceneUIBase::Dispose();
    text_ = nullptr;
  }

 protected:
  struct Look {
    const char* node;
    const char* sign = "";
    const char* key = nullptr;     // of a text that the number goes into
    const char* glyphs = nullptr;  // the tag of a colour of the image font
    bool anyScale = false, optional = false;
  };
  explicit UI3DPopUp(const Look& look) : look_(look) {}

 private:
  Look look_;
  Ptr<VlkGame::GameLabel> text_;
};

#define POP_UP(Class, ...)                \
  struct Class : UI3DPopUp {              \
    Class() : UI3DPopUp({__VA_ARGS__}) {} \
  }
POP_UP(UI3DOwnDamage, .node = "OwnDamage");
POP_UP(UI3DEnemyDamage, .node = "EnemyDamage");
POP_UP(UI3DEnemyHeroSkillDamage, .node = "EnemySkillDamage");
POP_UP(UI3DOwnHeroSkillDamage, .node = "OwnSkillDamage");
POP_UP(UI3DBuff, .node = "Buff");
POP_UP(UI3DDeBuff, .node = "DeBuff");
POP_UP(UI3DOwnTreatment, .node = "OwnTreatment", .sign = "+");
POP_UP(UI3DPinch, .node = "TxtPinch", .key = "battle_pinch");
POP_UP(UI3DEnemySoldierSkillDamage, .node = "EnemySkillDamage");
POP_UP(UI3DTowerDamage, .node = "EnemySkillDamage");
POP_UP(UI3DSingleOwnDamage, .node = "OwnDamage", .anyScale = true, .optional = true);
POP_UP(UI3DSingleEnemyDamage, .node = "EnemyDamage");
POP_UP(UI3DSingleEnemySkillDamage, .node = "EnemySkillDamage", .glyphs = ":r");
POP_UP(UI3DSingleOwnSkillDamage, .node = "OwnSkillDamage", .glyphs = ":r");
POP_UP(UI3DSingleBuff, .node = "Buff");
POP_UP(UI3DSingleDeBuff, .node = "DeBuff");
POP_UP(UI3DSingleOwnTreatment, .node = "OwnTreatment", .glyphs = ":g");
POP_UP(UI3DSingleOwnShield, .node = "OwnTreatment", .glyphs = ":y", .anyScale = true);
POP_UP(UI3DSingleExtraDamage, .node = "OwnTreatment", .anyScale = true);
POP_UP(UI3DSingleImageFont, .node = "OwnTreatment", .anyScale = true);
#undef POP_UP

// So many kills in a row, with a flash.
class UI3DSingleKillSteak : public GameSceneUIBase {
 public:
  void OnInit() override;
  void OnRefresh(uint64_t dataDirtyMask) override;
  void OnHide() override;
  using GameSceneUIBase::Dispose;
  void Dispose() override {
    GameSceneUIBase::Dispose();
    _TxtTips = nullptr;
    _effectNode = nullptr;
  }

 private:
  void HideEffect();

  Ptr<VlkGame::GameLabel> _TxtTips;
  Ptr<VlkGame::GameUIEffect> _effectNode;
};

}  // namespace SlgGame
