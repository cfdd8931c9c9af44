/*
 * Makes one building of a city answer to the player: a tap on its model makes it pulse and brings
 * up a tip, and a march aimed at it enters and leaves it as a target. Update watches for the
 * city's model to change and binds the picture and the target to the new one; the touch handlers
 * then test a screen point against that model. They are wired from construction to destruction,
 * and share aimedAt_ to know whether the target has been entered.
 */
#include "sample/hotfix/cities/Gate.h"

#include "config/tables/TableMapPos_City_Building.h"
#include "facade/Touch.h"
#include "host/physics/Collider.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapTouch.h"
#include "sample/hotfix/map/News.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/view/MapCityContent.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame::Hotfix {

Gate::Gate(SlgGame::MapCity* city, int32_t row) : CityBuildingBase(city, TableMain::TableMapPos_City_Building::Get(row)) {
  Content = &picture_;
  Wire({true});
}

Gate::~Gate() {
  Wire({false});
  picture_.Free();
}

void Gate::Wire(Wiring wire) {
  wire(Facade::Touch::OnSceneClicked, {this, &Gate::Tapped});
  wire(MapTouch::Inst().Moved, {this, &Gate::Aimed});
  wire(MapTouch::Inst().Lost, {this, &Gate::AimLost});
}

void Gate::Update() {
  MapCityContent* city = MapCity() ? MapCity()->Content() : nullptr;
  host::GameObject* model = city ? city->ResProxy->Model.get() : nullptr;
  if (model == model_.get()) return;
  // The model goes to a pool, and must leave them behind.
  picture_.HideMatColorTweening();
  target_.OnRelease();
  aimedAt_ = false;
  // Assigns, then tests. With no model there is nothing to bind, and LiesUnder answers false until
  // one comes.
  if (!(model_ = model)) return;
  picture_.OBJ(this);
  picture_.OnCityModelLoaded();
  target_.MainGo(picture_.MainGo());
}

bool Gate::LiesUnder(int x, int y) const {
  if (!model_) return false;
  const host::Ray ray = CameraUtils::ScreenPointToRayExtend(MapMod::Engine().Active->Camera(), host::Vec3(x, y, 0));
  // Any hit along the ray counts, not just the nearest, so something in front doesn't shield the
  // gate.
  return std::ranges::any_of(host::Physics::RaycastAll(ray),
                             [&](const auto& hit) { return hit.collider->gameObject() == picture_.MainGo(); });
}

void Gate::Tapped(int x, int y) {
  if (!LiesUnder(x, y)) return picture_.HideMatColorTweening();
  picture_.ShowMatColorTweening(picture_.MainGo());
  News::Tip(Lang::Get("news_gate"));
}

void Gate::Aimed(int x, int y, bool letGo) {
  constexpr int32_t kRed = 1;
  // Letting go also counts as leaving. The exit gets true for a release over the gate and false
  // when the aim slides off it.
  const bool under = LiesUnder(x, y), was = std::exchange(aimedAt_, under && !letGo);
  if (aimedAt_ && !was) target_.OnMarchTargetEnter(0, kRed);
  else if (was && !aimedAt_) target_.OnMarchTargetExit(0, under);
}

void Gate::AimLost() {
  if (std::exchange(aimedAt_, false)) target_.OnMarchTargetExit(0, false);
}

}  // namespace SlgGame::Hotfix
