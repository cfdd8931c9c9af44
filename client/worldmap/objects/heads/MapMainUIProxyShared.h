#pragma once
// The head widgets of one object of the map, by type. Some types it makes itself; for all others it asks the hot-update half.
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/heads/IGameSceneUIOwnerGroup.h"

namespace host {
class GameObject;
}

namespace SlgGame {

class ObjectDataBase;

class MapMainUIProxyShared : public IGameSceneUIOwnerGroup {
 public:
  using Vec3 = host::Vec3;
  using Widget = std::shared_ptr<GameSceneUIBase>;

  static std::set<EHeadUIType> HotFixImpUICom;  // what the hot-update half has taken over
  static Vec3 BuildingNameOffset, LODCastleIconOffset, LODKingTitleOffset, MirrorTipsOffset, CastleNameOffset, CityBossNameOffset;
  static float CastleNameYOffset;  // 0 until its parameter is read
  static Vec3 UI3DAllianceName_ResOffset, UI3DAllianceName_FortessOffset;

  MapMainUIProxyShared() = default;
  MapMainUIProxyShared(const MapMainUIProxyShared&) = delete;
  ~MapMainUIProxyShared() override;

  // The widget gets the object as an ObjectDataBase*. It may still be loading; none for what the hot-update half shows.
  Widget ShowOrRefreshHeadUI(EHeadUIType type, host::GameObject* followGo, ObjectDataBase* objData, bool forceRefresh = false);
  template <class T>
  bool ShowOrRefreshHeadUI(std::shared_ptr<T>& ui, EHeadUIType type, host::GameObject* followGo, ObjectDataBase* objData,
                           bool forceRefresh = false) {
    ui = std::dynamic_pointer_cast<T>(ShowOrRefreshHeadUI(type, followGo, objData, forceRefresh));
    return ui != nullptr;
  }
  void HideHeadUI(EHeadUIType type);
  void OnRefresh(uint64_t dataDirtyMask);
  void OnLodChanged(int lod);
  void Free();  // it can be used again

  Widget Get3DHead(EHeadUIType type) const;
  bool Have3DHead(EHeadUIType type) const { return Get3DHead(type) != nullptr; }
  void Remove(GameSceneUIBase* ui) override;
  virtual std::string IconResName() const { return ""; }

 private:
  struct Head {
    EHeadUIType type;
    Widget ui;
  };
  void Drop(Widget ui);
  void ShowByHook(EHeadUIType type, host::GameObject* followGo, ObjectDataBase* objData);

  std::vector<Head> heads_;
  std::shared_ptr<void> _uiProxyHotfix;
  int terms_ = 0;  // how often it was freed
};

// For the bars of the hot-update half.
struct ResMainDef {
  static constexpr const char *Hp_Bai = "main_yingxiongxuetiao_bai_yuanxing.png",
                              *Hp_Yellow = "main_yingxiongxuetiao_huang_yuanxing.png",
                              *Hp_Red = "main_yingxiongxuetiao_hong_yuanxing.png";
  static constexpr host::Color Hp_Bai_Color{1, 1, 1, 0.5f}, Hp_Yellow_Color{1, 146 / 255.0f, 0, 0.5f},
      Hp_Red_Color{179 / 255.0f, 0, 0, 0.5f};
};

// Base of what holds data for a widget.
class UIDataBinding {
 public:
  virtual ~UIDataBinding() = default;
  int DataVersion = 0;

 protected:
  UIDataBinding() = default;
};

}  // namespace SlgGame
