#pragma once
// A castle's model is the main node of its collapsible root, by which the player's own opens into the home base. The gun sits on
// that model; fire, smoke and shields hang from the proxy's root.
#include <any>

#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/parts/BattleTransparency.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame {

class GameObjectRes;
class LoadProgressGroup;
class UILODCommonIcon;
namespace Collapsiable {
class CollapsibleModel;
class CollapsibleRoot;
}  // namespace Collapsiable
namespace TableMain {
struct TableGiants_Main;
}

enum class eCastleIconType : int32_t { Mine, AllianceMember, AllianceLeader, Others };

// The entity by which armies find the castle.
class MapCastleContentFightLogic {
 public:
  explicit MapCastleContentFightLogic(MapCastleContent* content) : _content(content) {}
  MapCastle* OBJ() const;
  void OnCreate();
  void OnUpdate();
  void OnRelease();

 private:
  MapCastleContent* const _content;
};

class MapCastleContentResProxy : public BattleResProxy<CommonContentResProxy, MapCastle> {
 public:
  using CollapsibleModel = Collapsiable::CollapsibleModel;

  explicit MapCastleContentResProxy(MapCastleContent* content);
  ~MapCastleContentResProxy() override;

  MapCastleContentFightLogic fightLogic;
  eCastleIconType iconType = eCastleIconType::Mine;
  bool IsInHomeState = false;

  void PreOnInit() override;
  void OnRelease() override;
  void OnModelLoaded(int32_t handle) override;

  // Nothing is built beyond view level 2; ShowMainModel makes up for it.
  void ShowOrRefreshMainModel(bool visible);
  void ShowMainModel();
  void HideMainModel();
  void SyncPositoin(const host::Vec3& position);
  void ChangeMainModelColor(const host::Color& color, float saturation);
  void ChangeAllModelColor(const host::Color& color, float saturation);

  Collapsiable::CollapsibleRoot* GetCollapsibleRoot() const { return _collapsibleRoot; }
  CollapsibleModel* MainModel() const;
  void SetCollapsibleState(Collapsiable::eCollapsibleState state, const std::any& param = {});
  CollapsibleModel* FindModel(const host::GameObject* go) const;
  void PreloadCastleForExpand(LoadProgressGroup* progressGroup);
  bool IsPreloadCastleForExpandDone() const;
  std::string GetCastleModelLoadInfoForDebug() const;

  void RefreshStateEffect();
  void HideStateEffect();
  void HideEffectForEnterHome() {
    ShowFire(false);
    ShowSmoke(false);
    ShowAntiScout(false);
    ShowGunEffects(false);
  }
  void ShowFire(bool show);
  void ShowSmoke(bool show);
  void ShowProtect(bool show, bool /*isOpening*/ = false);
  void ShowCrossProtect(bool show, bool /*isOpening*/ = false);
  void ShowAntiScout(bool show);
  void ShowBeAttackedEffect(bool show);

  // By relation: the player's own, a friend's who leads the alliance, another friend's, a stranger's, an enemy's.
  static const std::vector<std::string>& RelationIcons();
  static const std::vector<std::string>& MiniRelationIcons();
  static const std::vector<int32_t>& LodIconSize();
  // The icon ends all state effects; `refreshEffect` brings them back when it goes.
  void ShowOrHideLodIcon(bool isShow, bool refreshEffect);
  void RefreshLodIconInfo();
  void ShowHeadIcon(EHeadUIType type, bool isRelease);
  void HideHeadIcon() { UIProxy->HideHeadUI(EHeadUIType::LODCastle); }
  void UpdateIconSetting(const MapCastleContent* content);
  std::string IconResName() const;

  void MakeRoomForBattle();              // sinks the castle for a battle on its ground, but no open home
  void StartChangeModelToTransparent();  // in half a second
  void ChangeModelToTransparent();
  void RevertModelToTransparent();
  // The same at another place, in the server's hundredths.
  void RefreshTweenPosition(int32_t lastPosX, int32_t lastPosY);

 private:
  enum Effect { kFire, kSmoke, kProtect, kCrossProtect, kAntiScout, kBeAttacked, kEffects };
  void Show(Effect effect, bool show, const std::string& (*name)(), float lifeTime = EffectSlot::kUntilStopped);
  bool TakeRoot();
  void SetUpGun();
  void OnPartLoaded();
  void DropGunEffects();
  void ShowGunEffects(bool show);

  Collapsiable::CollapsibleRoot* _collapsibleRoot = nullptr;
  std::weak_ptr<CollapsibleModel> gun_;
  const TableMain::TableGiants_Main* gunRow_ = nullptr;
  int32_t builtGunLevel_ = 0;
  std::vector<std::unique_ptr<GameObjectRes>> _gunModelEffects;
  std::array<EffectSlot, kEffects> effects_;
  EHeadUIType curHeadUIType = EHeadUIType::Null;
  std::shared_ptr<UILODCommonIcon> uiLodComponent;
  BattleTransparency transparency_{1, true};
};

}  // namespace SlgGame
