#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/RowImage.h"

namespace SlgGame {

class MapCastle;

// The plate of a castle, with its name, level, server and the badges of events. Of another building it shows the level.
class UI3DBuildingName : public MapHeadWidget {
 public:
  static constexpr const char *defaultNameBoard = "Map_bg_mingzi.png", *defaultCrossNameBoard = "Map_bg_mingzi_red.png";
  static constexpr const char *defaultServerBoard = "map_bg_server.png", *defaultCrossServerBoard = "map_bg_server_red.png";
  static constexpr const char *defaultLevelBoard = "Map_bg_lv02.png", *defaultCrossLevelBoard = "Map_bg_lv_red.png";

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  void RefreshCastle(const MapCastle& castle, uint64_t mask);
  void ShowBoards(const std::string& nameBoardId, bool enemy);
  void ShowRank(int rank);
  void ShowRoyalWar(const MapCastle& castle, bool crossServer);
  void ShowParts();  // each, where it has something to say and is near enough to be read
  bool HasName() const;
  void WriteName();
  void ShowName(bool show);
  void HideTime();

  Ptr<RowImage> _nameBg, _ImageLevelBg;
  Image _imgMiddle, _imgServerNameBg, _imgTopRank, m_Intruder, m_ExpeditionaryForce, m_Img;
  Label _txtName, _txtLevel, _txtServerName, _txtTopRank, _txtNormalRank, m_TxtIntruder, m_TxtExpeditionaryForce, m_Traget;
  Node _ImageLevel, _TimeNode, _nameRoot, _serverRoot, _ironBloodRoot, _ibTopRankRoot, _ibNormalRankRoot, m_CrossServiceRC,
      m_CrossServiceRC_Traget;
  CountDown _txtTime;
  bool m_IsShowCrossServiceRC = false, m_IsShowCrossServiceTargetRC = false;
  bool far_ = false;
  Ref<ObjectDataBase> _objData;
};

}  // namespace SlgGame
