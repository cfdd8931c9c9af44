/*
 * Plays the map's widgets through, stage by stage, and checks them on the screen. A stage moves
 * the camera, sends cues to the map, waits until a widget of the wanted template shows near a
 * place, then takes pictures or taps the widget's nodes. Widgets are looked up in the shared list
 * of GameSceneUIMod, floating numbers in that of BattleUIMod. The stages share one map and build
 * on each other: Cities, for one, leaves the alliance that FromAfar has joined.
 */
#include "game/GameState.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/draw/Sprite.h"
#include "localization/LocalizationMod.h"
#include "sample/tour/objects/Scene.h"
#include "ui/framework/FrameMgr.h"
#include "worldmap/objects/heads/HeadTable.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/objects/heads/MapUIProxyShared.h"
#include "worldmap/objects/heads/popups/BattleHelpUtils.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/model/MapObjBase.h"

using namespace SlgGame;
using namespace sample;
using enum EHeadUIType;
using host::Vec2;
using host::Vec3;
using Widget = GameSceneUIMod::Widget;

namespace {

constexpr Vec3 kSouth{685, 105, 424}, kField{704, 105, 410}, kLakeford{660, 105, 490}, kRoyal{783, 105, 515};

// The one of that template that shows nearest to a place.
Widget Shown(const std::string& name, const Vec3& place) {
  // Stays null when nothing matches, and the first match is taken without being measured. A widget
  // that follows nothing counts as 0 away, so it beats those with a target farther off; of equals
  // the earlier one stays.
  Widget nearest;
  auto way = [&](const Widget& ui) { return ui->FollowTarget() ? glm::distance(ui->FollowTarget()->Position(), place) : 0; };
  for (const auto& list : GameSceneUIMod::Inst().UpdateFollowList)
    for (const Widget& ui : list)
      if (ui->ResName == name + ".prefab" && ui->State == E3DUIState::Showing && (!nearest || way(ui) < way(nearest))) nearest = ui;
  return nearest;
}

Widget Await(Tour& tour, const std::string& name, const Vec3& place) {
  tour.Until(name + " shows", [&] { return Shown(name, place) != nullptr; });
  return Shown(name, place);
}

// The cast asks for exactly this pointer type: a parameter stored as a pointer to a derived class
// would throw std::bad_any_cast.
ObjectDataBase* ObjectOf(const Widget& ui) { return std::any_cast<ObjectDataBase*>(ui->Parameter); }
Vec2 PointOf(const Widget& ui) { return VlkGame::FrameMgr::Inst().uiCamera->WorldToScreenPoint(ui->Position()); }
void Click(Tour& tour, const Widget& ui, const char* id) {
  tour.Tap(Tour::PointOf(GameSceneUIBase::Find(id, ui->gameObject, nullptr)));
}

void Picture(Tour& tour, const std::string& name, float seconds = 0.4f) {
  tour.Wait(seconds);
  tour.Picture(name);
}

// Freed before its template has come, a widget binds its nodes and doesn't show.
void EveryTemplateBinds(Tour& tour) {
  // These handles keep the widgets reachable after Free, so that the last step can still ask for
  // their gameObject.
  std::vector<Widget> all;
  for (int type = 0; type < 500; ++type)
    if (const HeadRow* row = HeadRowOf(EHeadUIType(type)))
      all.push_back(GameSceneUIMod::Inst().Add3DUI(row->of, row->resName, row->root, {}, -1));
  for (const Widget& ui : all) GameSceneUIMod::Inst().Free(ui.get());
  tour.Until("every template has come",
             [&] { return std::ranges::all_of(all, [](const Widget& ui) { return ui->gameObject.get(); }); });
}

void Plates(Tour& tour, OnTheMap& map) {
  map.Cue("heads.dress");
  LookAt(map, kSouth, 56);
  Widget plate = Await(tour, "UI-3DBuildingName", map.kHome);
  Picture(tour, "1-plates");
  // The finger starts 250 beside the middle and moves by (-18, -9) a step, so after 8 steps it is
  // (-144, -72) from its start, and lifts there.
  const Vec2 start = Tour::Middle() + Vec2(250, 0);
  tour.Finger(host::TouchPhase::Began, start);
  for (int step = 1; step <= 8; ++step) {
    tour.Finger(host::TouchPhase::Moved, start + Vec2(-18, -9) * float(step));
    // Worked out anew at each step, since the drag moves the camera: the plate must lie less than
    // 1 from where its target plus offset falls on the screen.
    const Vec2 castle = Tour::PointOf(plate->FollowTarget()->Position() + plate->FollowOffset);
    tour.Check(glm::distance(PointOf(plate), castle) < 1, "a plate stays on its castle while the map is dragged");
  }
  tour.Finger(host::TouchPhase::Ended, start + Vec2(-18, -9) * 8.0f);
  const float scale = plate->Widget()->LocalScale().x;
  LookAt(map, map.kHome, 22);
  tour.Check(Shown("UI-3DBuildingName", map.kHome)->Widget()->LocalScale().x > scale, "plates grow as the camera comes near");
}

void FromAfar(Tour& tour, OnTheMap& map) {
  map.Cue("alliance.join");
  LookAt(map, map.kHome + Vec3(0, 0, -6), 93);
  Await(tour, "UI-LODCommonIcon", map.kHome);
  Picture(tour, "2-icons");
  LookAt(map, map.kHome, 330);
  Picture(tour, "2-mini-icons");

  LookAt(map, {688, 105, 394}, 40);
  tour.UntilShown("Ogre king");
  LocalizationMod::Inst().SetLang(GameLanguage::ChineseSimplified, false);
  tour.Until("the monster's name is written anew", [&] { return !tour.Shows("Ogre king"); });
  Picture(tour, "2-chinese");
  // Later stages wait for English words such as "Opens in", so the language has to go back.
  LocalizationMod::Inst().SetLang(GameLanguage::English, false);
}

void Numbers(Tour& tour, OnTheMap& map) {
  LookAt(map, map.kHome, 30);
  map.Cue("heads.siege");
  Await(tour, "UI-BuildAtkDefInfo", map.kHome);
  for (int hit = 0; hit < 4; ++hit) {
    MapUIProxyShared::PopUp3DHead(nullptr, EnemyDamage, map.kHome + Vec3(-5, 1, 0), std::to_string(-310 - 47 * hit), hit);
    MapUIProxyShared::PopUp3DHead(nullptr, SingleOwnSkillDamage, map.kHome + Vec3(5, 1, 0),
                                  BattleHelpUtils::ParseNumView(-1250 * (hit + 1)), hit);
  }
  Picture(tour, "3-counters-and-bursts", 1.7f);

  auto& numbers = BattleUIMod::Inst();
  numbers.HideAllUI();
  LookAt(map, map.kHome + Vec3(0, 0, -7), 30);
  int count = 0;
  for (int type = 101; type <= 1203; ++type) {
    const char* tag = type == 1201 ? ":r" : type == 1202 ? ":bg" : type == 1203 ? ":y" : "";
    // Six to a row, 2.8 apart, with 1.8 between rows. The integer division comes before the
    // multiplication: count 7 is column 1 of row 1, which puts it at x -4.2 and z -7.3 from the
    // castle.
    const Vec3 place = map.kHome + Vec3(count % 6 * 2.8f - 7, 0, count / 6 * -1.8f - 5.5f);
    // The count grows by what the call returns, so a type that yields 0 leaves no hole in the
    // grid.
    count += numbers.PopUp3DHead(eUI3DType::Dynamic, EHeadUIType(type), place,
                                 BattleHelpUtils::FromatAdvTextString(*tag ? "1.2k" : "128", tag), 0, 0, 0);
  }
  Picture(tour, "3-all-numbers", 0.6f);
  // Battle waits for more than two entries in this same list, and numbers left over from here
  // would pass for blows.
  tour.Until("the numbers have gone", [&] { return numbers.UIList.empty(); });
}

void Battle(Tour& tour, OnTheMap& map) {
  map.Cue("battle.own");
  LookAt(map, kField, 45);
  Await(tour, "UI-3DBattleArmyHp", kField);
  LookAt(map, Await(tour, "UI-HeadBattle", kField)->FollowTarget()->Position() + Vec3(0, 0, -1), 22);
  tour.Until("blows are dealt", [] { return BattleUIMod::Inst().UIList.size() > 2; });
  Picture(tour, "3-battle");
}

void Cities(Tour& tour, OnTheMap& map) {
  LookAt(map, kLakeford, 55);
  Widget panel = Await(tour, "UI-3DFamousCityName", kLakeford);
  tour.UntilShown("Opens in");
  map.Cue("city.protect");
  map.Cue("heads.declare");
  tour.UntilShown("+6h");
  Click(tour, panel, "e_BtnHelp");
  tour.UntilShown("Nobody can attack");
  Picture(tour, "4-protected");
  Click(tour, panel, "e_BtnHelp");
  tour.Check(!tour.Shows("Nobody can attack"), "a second click closes the help");
  map.Cue("city.siege");
  tour.UntilShown("Break the walls");
  Picture(tour, "4-walls");
  map.Cue("heads.control");
  tour.UntilShown("Decided in 00:35");
  // Taken without the usual wait, which would let the countdown run on from 00:35.
  tour.Picture("4-control");

  LookAt(map, kLakeford, 120);
  // Fetched again after the camera has gone out to 120, as the widget of the near view need not be
  // the one that shows now.
  panel = Await(tour, "UI-3DFamousCityName", kLakeford);
  Click(tour, panel, "e_Img_declare");
  tour.UntilShown("War was declared by");
  Picture(tour, "4-declarations");
  Click(tour, panel, "ImgBackName");
  // The view starts at 120, so falling below 60 proves that the tap has set off the flight. Settle
  // follows, since the camera may still be moving then.
  tour.Until("the camera flies to the city", [&] { return map.Camera().ViewDist() < 60; });
  map.Settle();

  map.Cue("royal.war");
  LookAt(map, kRoyal, 70);
  tour.UntilShown("War ends in");
  tour.UntilShown("Held by");
  Picture(tour, "4-royal");
  panel = Await(tour, "UI-3DRayolCityName", kRoyal);
  auto board = [&] {
    return GameSceneUIBase::Find("e_ImgBackName", panel->gameObject, nullptr)->GetComponent<host::Image>()->Sprite()->Name();
  };
  // Kept as it is while the player belongs to the holders, so the two checks below hold whatever
  // the sprites are called.
  const std::string friendly = board();
  map.Cue("alliance.quit");
  tour.Until("the royal city's board is a foe's once the player has left its holders", [&] { return board() != friendly; });
  map.Cue("alliance.join");
  tour.Until("and a friend's when he is back", [&] { return board() == friendly; });
}

void Bubbles(Tour& tour, OnTheMap& map) {
  LookAt(map, kSouth + Vec3(2, 0, 0), 52);
  map.Cue("heads.gather");
  map.Cue("heads.troubles");
  Await(tour, "UI-3DHeadCollectionStatus", map.kHome);

  // This world is no map of the iron-blood event, on which a castle shows its troubles by itself.
  Widget plate = Await(tour, "UI-3DBuildingName", map.kHome + Vec3(-6, 0, -14));
  MapMainUIProxyShared event;
  for (EHeadUIType type : {IronBloodBuff, IronBloodStateTime})
    event.ShowOrRefreshHeadUI(type, plate->FollowTarget()->gameObject(), ObjectOf(plate));
  ObjectOf(Await(tour, "UI-3DMonsterName", kSouth))
      ->EventHandler()
      .Notify_ShowBuildingDialog(int(CommonDialog), "Keep off our land!", "", 2);
  tour.UntilShown("Keep off our land!");
  tour.UntilShown("Shield 00:29");
  Picture(tour, "5-bubbles");
  // Nothing here takes the words away; the stage waits for them to run out by themselves.
  tour.Until("the words have gone", [&] { return !tour.Shows("Keep off our land!"); });
  event.Free();
}

void AlliesAndBounties(Tour& tour, OnTheMap& map) {
  const Vec3 trap = map.kHome + Vec3(-38, 0, -15), chest{662, 105, 459};
  LookAt(map, trap + Vec3(5, 0, 5), 62);
  map.Cue("trap.hold");
  tour.UntilShown("Escapes in");
  Picture(tour, "5-alliance");

  LookAt(map, chest, 36);
  map.Cue("bounty.find");
  tour.Wait(2);
  map.Cue("bounty.dig");
  Widget bubble = Await(tour, "UI-3DCaveAward", chest);
  Picture(tour, "5-digging");
  Click(tour, bubble, "BtnDialog");
}

void Selecting(Tour& tour, OnTheMap& map) {
  LookAt(map, kSouth, 52);
  auto select = [&](const char* plate) {
    tour.Tap(Tour::PointOf(ObjectOf(Await(tour, plate, kSouth))->Position() + Vec3(0, 0.3f, 0)));
    tour.Until("a line leads there", [] { return host::GameObject::Find("HeadLine(Clone)") != nullptr; });
    // On a second call the line of the first may still be there and meet the condition at once;
    // the half second gives the new tap time to act.
    tour.Wait(0.5f);
    return host::GameObject::Find("HeadLine(Clone)");
  };
  host::GameObject* line = select("UI-3DResourceLV");
  tour.Picture("6-line");
  tour.Check(select("UI-3DMonsterName") == line, "the next line is the same one");
  LookAt(map, Await(tour, "UI-HeadBeacon", kSouth)->FollowTarget()->Position(), 18);
  Await(tour, "UI-3DSubUnitHp", kSouth);
  tour.Picture("6-leader");

  Widget beacon = Await(tour, "UI-HeadBeacon", kSouth);
  // Aims 12 beside the beacon's target, which moves it away from the middle of the view. The bar
  // must still lie between 0 and the middle's height: on a screen 720 high, between 0 and 360.
  LookAt(map, beacon->FollowTarget()->Position() + Vec3(0, 0, 12), 30);
  tour.Check(beacon->DynamicRootCanvas()->IsInWorld() && PointOf(beacon).y > 0 && PointOf(beacon).y < Tour::Middle().y,
             "the beacon's bar stays on the screen");
  tour.Picture("7-beacon");
}

// Both roots are asked in one condition, so a moment when both draw, or neither, doesn't pass. The
// state is set back to OutHome at the end.
void AtHome(Tour& tour) {
  auto shows = [](eUI3DType root) { return GameSceneUIMod::Inst().GetUIRootInfo(root)->canvas->Enabled(); };
  GameState::HomeState(EHomeState::InHome);
  tour.Until("the roots of the home take the place of the map's",
             [&] { return shows(eUI3DType::InCity) && !shows(eUI3DType::LowDynamic); });
  GameState::HomeState(EHomeState::OutHome);
  tour.Until("the map's roots are back", [&] { return !shows(eUI3DType::InCity) && shows(eUI3DType::LowDynamic); });
}

}  // namespace

STOP(heads, "what hangs over the map: plates, icons, numbers, the panels of cities, bubbles and lines") {
  OnTheMap map(tour);
  map.Enter();
  EveryTemplateBinds(tour);
  Plates(tour, map);
  FromAfar(tour, map);
  Numbers(tour, map);
  Battle(tour, map);
  Cities(tour, map);
  Bubbles(tour, map);
  AlliesAndBounties(tour, map);
  Selecting(tour, map);
  AtHome(tour);
}
