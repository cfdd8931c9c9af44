#pragma once
#include "worldmap/objects/heads/RowImage.h"
#include "worldmap/objects/heads/cities/CityPanel.h"

namespace SlgGame {

class MapObjFamousCityInfoComponent;

// Over a famous city: who holds it, and where its war stands. From afar only who has declared war.
class UI3DHeadCityCenter : public CityPanel {
 public:
  static constexpr const char* kTemplate = "UI-3DFamousCityName.prefab";

  void OnInit() override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  using War = MapObjFamousCityInfoComponent;

  void HideAll() override;
  void ShowOpenCity(const MapCity& city) override;
  void OnViewDist(bool far, float) override;
  void ShowContest(const MapCity& city, const War& war);
  void ShowControl(const War& war);
  void ShowWait(const std::string& text, int64_t until, const std::string& format = "{0}");
  const War* WarOfCity() const;

  void OnDeclareClick(GameObject*);
  void OnNameClick(GameObject*);
  void OnHelpClick(GameObject*);
  void OnTouch(int x, int y);
  void ShowTips(bool show);

  Node m_Protect, m_LayoutHelp, m_Tips, m_Boss_OLD, m_Power, m_Def, m_BaseInfo, m_ItemDeclare;
  Label m_TxtOccupy, m_Txt_BlackList, m_TxtBoss_OLD, m_TxtPower, m_TxtDef, m_TxtLv;
  Button m_BtnHelp;
  CountDown m_TxtTime, m_TxtPowerTime, m_TxtDefTime;
  Ptr<RowImage> m_ImgBoss_OLD;
  Image m_Imgpower, m_Imgdef, m_ImgBackLv, m_ImgMAX, m_Img_declare, m_Img_add;
  Bar m_CommonJindutiao, m_CommonJindutiaoGreen, m_CommonJindutiaoRed;
  int64_t m_MaxSecond = 0;  // that a city must be held
  Node block_;              // the one of the four that the city's state asks for
  bool _isVisibleDeclareImg = false;
};

}  // namespace SlgGame
