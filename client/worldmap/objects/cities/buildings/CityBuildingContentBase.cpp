/*
 * Finds the child of a loaded city model that stands for one building and makes it clickable. OBJ
 * links the building to its city's content and subscribes to OnCityModelLoaded; when that fires,
 * the handler looks up the child, keeps it in _mainGo and tags it with the ids of the city and the
 * building. Events are dispatched back onto this object through IContentEventInterface. The colour
 * wave is separate and works on whichever object the caller passes.
 */
#include "worldmap/objects/cities/buildings/CityBuildingContentBase.h"

#include "config/tables/TableMapPos_City_Building.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "render/effects/CSMatColorIndensity.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "worldmap/scene/events/IObjEventData.h"

namespace SlgGame {

using VlkGame::D;
using Base = CityBuildingContentBase;

void Base::OBJ(CityBuildingBase* building) {
  _data = building;
  if (!building) return;
  // Unsubscribes through the old _cityContent, so it must run before that pointer is replaced. The
  // qualified call runs this class's Free even where a kind overrides it.
  Base::Free();
  _cityContent = building->MapCity() ? building->MapCity()->Content() : nullptr;
  if (_cityContent) _cityContent->ResProxy->OnCityModelLoaded += {this, &Base::OnCityModelLoaded};
}

void Base::Free() {
  if (_cityContent) _cityContent->ResProxy->OnCityModelLoaded -= {this, &Base::OnCityModelLoaded};
}

EObjectViewStateType Base::FSMStateType() const {
  return _cityContent ? _cityContent->ViewFSM->CurrentStateType() : EObjectViewStateType::Null;
}

void Base::OnCityModelLoaded() {
  if (!_data || !_cityContent || !_cityContent->ResProxy->Model) return;
  const MapCity& city = *_cityContent->OBJ;
  std::string_view name = _data->BuildingPosCfg()->ColliderName;
  // An empty ColliderName isn't searched for and ends in the same error as a child that isn't
  // found.
  host::Transform* child = name.empty() ? nullptr : _cityContent->ResProxy->Model->transform()->Find(name);
  if (!child)
    return D::Error("CityBuildingContentBase::OnCityModelLoaded 找不到建筑 city:{0} building:{1}",
                    std::string_view(city.ModelMapCfg()->ResName), name);
  _mainGo = child->gameObject();
  AddClickInfo(MapConst::ClickType_CityBuilding, city.id, _data->id);
}

void Base::AddClickInfo(int32_t clickType, int64_t dataId, int64_t dataId2) {
  if (!_mainGo) return D::Error("[MapObjContentResProxy.AddClickInfo] _mainGo is null!");
  auto* info = _mainGo->GetOrAddComponent<World::CSWorldObjClickInfo>();
  info->dataType = clickType;
  info->dataId = dataId;
  info->dataId2 = dataId2;
}

void Base::OnEvent(IObjEventData& eventData) { eventData.Execute(static_cast<IContentEventInterface&>(*this)); }

void Base::OnRelease() {
  if (_cityContent && _cityContent->ViewState() != Velkin::BigSceneFx::eViewContentState::Null) ReleaseContent();
}

void Base::ShowMatColorTweening(host::GameObject* go) {
  if (!go) return;
  // The wave on the former object is stopped first, since matColor is the sole handle on it here.
  if (matColor && matColor->gameObject() != go) {
    HideMatColorTweening();
    matColor = nullptr;
  }
  if (!matColor) matColor = go->GetOrAddComponent<CSMatColorIndensity>();
  matColor->StartColorWave(0.8f, 1.8f, 2);
}

void Base::HideMatColorTweening() {
  if (matColor) matColor->StopColorWave();
}

void Base::Unsupported(const char* event) const {
  // typeid of *this yields the dynamic type, so the message names the derived kind.
  throw std::logic_error(Format("{0} does not implement {1}", host::ShortName(typeid(*this)), event));
}

}  // namespace SlgGame
