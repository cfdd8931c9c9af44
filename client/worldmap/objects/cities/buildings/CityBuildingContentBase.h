#pragma once
// The picture of a city's building is a child of the city's model, named by the row's ColliderName. A kind overrides the events
// that it cares for. Set OBJ each time the city's content is there anew.
#include <any>

#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/view/MapCityContent.h"

namespace SlgGame {

class CSMatColorIndensity;

class CityBuildingContentBase : public IContentEventInterface, public Velkin::BigSceneFx::IEventListener, public host::Tracked {
 public:
  CityBuildingBase* OBJ() const { return _data; }
  void OBJ(CityBuildingBase* building);
  host::GameObject* MainGo() const { return _mainGo; }
  EObjectViewStateType FSMStateType() const;

  virtual void OnCityModelLoaded();
  virtual void Init() {}
  virtual void Free();
  virtual void OnEvent(int32_t /*evt*/, const std::any& /*param*/, const std::any& /*param1*/) {}
  void OnEvent(IObjEventData& eventData) override;
  virtual void OnRelease();
  virtual void ReleaseContent() {}

  // These throw std::logic_error: a kind that can get them must override them.
  void PassiveSkillEvent(int32_t, int32_t, int64_t, const Ids&, bool) override { Unsupported("PassiveSkillEvent"); }
  void OnHomeStateChange(EHomeState) override { Unsupported("OnHomeStateChange"); }
  void ShowBuildingDialog(int32_t, const std::string&, const std::string&, float) override { Unsupported("ShowBuildingDialog"); }
  void RefreshMapObjSkin(bool) override { Unsupported("RefreshMapObjSkin"); }

  void AddClickInfo(int32_t clickType, int64_t dataId, int64_t dataId2);
  void ShowMatColorTweening(host::GameObject* go);
  void HideMatColorTweening();

 protected:
  Ref<CityBuildingBase> _data;
  Ref<MapCityContent> _cityContent;
  Ref<host::GameObject> _mainGo;

 private:
  [[noreturn]] void Unsupported(const char* event) const;
  Ref<CSMatColorIndensity> matColor;
};

}  // namespace SlgGame
