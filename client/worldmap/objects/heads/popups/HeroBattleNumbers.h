#pragma once
// The numbers of a hero battle, in image glyphs. Their parameter is a BattleUIParam* or a std::string.
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/heads/RowImage.h"

namespace host {
class Animation;
}
namespace VkGUI {
class AdvancedText;
}

namespace SlgGame {

struct BattleUIParam;

class HeroBattleNumber : public GameSceneUIBase {
 public:
  void OnRefresh(uint64_t dataDirtyMask) override;

 protected:
  void BindNumber(std::string_view rootId, const char* reportClip, const char* worldClip);
  // `hit` is none for a plain text. Numbers on the map are smaller than in a report.
  virtual void Place(const BattleUIParam* hit, float scale) = 0;

  Ref<VkGUI::AdvancedText> damage_txt;
  Ptr<GameUIComponent> uiRoot;
  Ref<host::Animation> animation;

 private:
  const char *reportClip_ = "", *worldClip_ = "";
};

class UI3DHNormalDamage : public HeroBattleNumber {
 public:
  static int ShowDamageOffset;  // negative until it is read
  void OnInit() override;

 private:
  void Place(const BattleUIParam* hit, float scale) override;
};

class UI3DHNormalAddUnit : public HeroBattleNumber {
 public:
  void OnInit() override;

 private:
  void Place(const BattleUIParam* hit, float scale) override;
};

class UI3DHNormalMechaDamage : public HeroBattleNumber {
 public:
  static Vec2 DamgeBirthPosition, DamgeBirthPosition2;  // of the first hit, and of the others
  static int ShowDamageOffset;                          // negative until it is read
  void OnInit() override;

 private:
  void Place(const BattleUIParam* hit, float scale) override;

  Ptr<GameUIComponent> uiAdvance;
  Ptr<RowImage> gameImage;
};

}  // namespace SlgGame
