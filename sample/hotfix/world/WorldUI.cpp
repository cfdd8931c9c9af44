/*
 * Draws the buttons and labels over the world map, and keeps little of its own beyond a memory of
 * what it last wrote. Controllers ties the prefab's paths to the fields, and OnInit adds the
 * buttons that need no field. From then on the screen polls: LateUpdate asks the modules how
 * things stand and writes the answers into the widgets, and OnShow runs it once by hand to have
 * the first picture right. Clicks go the other way, as calls to those modules.
 */
#include "game/TimeMod.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "sample/hotfix/battle/BattleOffer.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/chat/ChatMod.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Sights.h"
#include "sample/hotfix/map/SiteSearch.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/widgets/badges/UIRedDot.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Layer.h"

using namespace VlkGame;
using host::Vec2;

namespace SlgGame::Hotfix {

// What lies over the map: a bar while it loads, then the server's clock, the last news, the player's orders, and his ways to
// the rest of the game.
class WorldUI : public UILogicBase {
 public:
  WorldUI() { NeedLateUpdateByFrame = true; }

  void OnInit() override {
    UILogicBase::OnInit();
    Make<UIRedDot>("Play:Chat:Unread")->Listen(ChatMod::Badge);
    On("Top:Back", [] { WorldMod::Inst().Leave(); });
    On("Top:Settings", &SettingsMod::Open);
    On("Play:Chat", [] { ShowcaseMod::Inst().Open("Chat"); });
    On("Play:Puzzle", [] { ShowcaseMod::Inst().Open("Puzzle"); });
    On("Play:Trial", [] { Trial::Inst().Enter(); });
    On("Play:Marks", [] { MapPlay::Inst().GoToMark(); });
    On("Play:Move", [] { SiteSearch::Inst().Toggle(); });
    OnMap("Play:Town", [] { HomeMod::Inst().Enter(); });
    OnMap("Play:Home", [] { MapPlay::Inst().GoHome(); });
    OnMap("Play:SightList:Throng", [] { Sights::Inst().SeeThrong(); });
    OnMap("Play:SightList:Coast", [] { MapPlay::Inst().GoTo({618, 356}, 80, Lang::Get("name_coast")); });
    OnMap("Play:SightList:Mountains", [] { MapPlay::Inst().GoTo({690, 530}, 180, Lang::Get("name_mountains")); });
    On("Play:SightList:Flyover", [] { Sights::Inst().FlyOver(); });
    OnMap("Play:SightList:Tower", [] { Sights::Inst().LookFromTower(); });
    OnMap("Play:SightList:Orbit", [] { Sights::Inst().Orbit(); });
  }

  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    title_->Text(WorldMod::Inst().Server());
    Sights::Inst().ListOpen = false;
    // A running clock doesn't read 0, so ShowServer gets past its check and fills the labels at
    // once, not at the next second.
    shownSecond_ = 0;
    ChatMod::Inst().Player();  // his unread messages
    LateUpdate();
  }

  void LateUpdate() override {
    UILogicBase::LateUpdate();
    ShowServer();
    const bool stands = MapMod::Inst().Stands();
    loading_->SetActive(!stands);
    count_->SetActive(stands);
    play_->SetActive(stands && !BattleWatch::Inst().IsOpen());
    // The bar's right anchor is the share that is loaded: 0.25 puts it a quarter of the way across
    // the parent. The rest fills what lies under Play, which is off by now, so it can wait.
    if (!stands) return done_->Widget()->AnchorMax({MapMod::Inst().Progress(), 1});
    // The list of sights would cover half of the news.
    Show(*captionBox_, *caption_, Sights::Inst().ListOpen ? std::string_view() : News::Shown());
    Show(*tipBox_, *tip_, News::ShownTip());
    redPoint_->SetActive(MapAssistMod::Inst().AlncMarkRedPoint());
    moving_->SetActive(SiteSearch::Inst().IsOn());
    sightList_->SetActive(Sights::Inst().ListOpen);
    battle_->SetActive(BattleOffer::Inst().IsOpen());
    ShowMenu();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Top:Title", title_);
    ui("Top:Time", time_);
    ui("Top:Count", count_);
    ui("Loading", loading_);
    ui("Loading:Text", loadingText_);
    ui("Loading:Bar:Done", done_);
    ui("Play", play_);
    ui("Play:Marks:New", redPoint_);
    ui("Play:Move:On", moving_);
    ui("Play:Caption", captionBox_);
    ui("Play:Caption:Text", caption_);
    ui("Play:Tip", tipBox_);
    ui("Play:Tip:Text", tip_);
    ui("Play:Battle", battle_, [](GameObject*) { BattleOffer::Inst().Take(); });
    ui("Play:SightList", sightList_);
    // Not bound through On, which closes the list first: the toggle would then find it closed at
    // each click and open it again.
    ui("Play:Sights", sights_, {this, [](GameObject*) { Sights::Inst().ListOpen ^= true; }});
    ui("Play:Menu", menu_);
    for (size_t i = 0; i < MapOrders::kMostChoices; ++i) {
      const std::string path = host::Format("Play:Menu:Choice{0}", i);
      ui(path, choices_[i], [i](GameObject*) { MapOrders::Inst().Choose(i); });
      ui(path + ":Label", choiceLabels_[i]);
    }
  }

 private:
  // Closes the list of sights before the order runs. The order is copied into the callback, since
  // the parameter is gone by the time of a click.
  void On(const char* button, Func<void> order) {
    Make<GameButton>(button)->AddClickCallBack({this, [order](GameObject*) {
                                                  Sights::Inst().ListOpen = false;
                                                  order();
                                                }});
  }
  void OnMap(const char* button, void (*order)()) {
    On(button, [order] {
      Trial::Inst().Leave();
      order();
    });
  }

  static void Show(GameUIComponent& box, GameLabel& label, std::string_view text) {
    box.SetActive(!text.empty());
    if (label.Shown()->text() != text) label.Text(text);
  }

  void ShowMenu() {
    MapOrders::Inst().FollowSelected();
    const auto& menu = MapOrders::Inst().Menu();
    for (size_t i = 0; i < MapOrders::kMostChoices; ++i) {
      choices_[i]->SetActive(i < menu.size());
      // The label is given a key, not the text itself, so choiceTexts_ remembers the last key for
      // the comparison. The assignment inside the call keeps the two together.
      if (i < menu.size() && choiceTexts_[i] != menu[i].text) choiceLabels_[i]->SetLanguageKey(choiceTexts_[i] = menu[i].text);
    }
    if (!menu.empty()) PlaceMenu(menu.size());
  }

  // Its middle may lie beyond the edge, while its near side is still there.
  static bool IsSeen(const host::Vec3& place) {
    // The point is moved up to 1.5 towards ViewPos, but not past it. From 6 away the factor is 1.5
    // / 6 = 0.25, from 1 away it is held at 1. The floor of 0.1 avoids a division by zero when the
    // place is ViewPos itself.
    constexpr float kHalfWidth = 1.5f;
    auto& scene = *MapMod::Engine().Active;
    const host::Vec3 inwards = scene.currentKnow.ViewPos - place;
    const host::Vec3 side = place + inwards * std::min(kHalfWidth / std::max(glm::length(inwards), 0.1f), 1.0f);
    const host::Vec3 view = scene.Camera()->WorldToViewportPoint(side);
    // A point behind the camera can also land between 0 and 1, so z has to be positive. Clamping
    // leaves a point unchanged only if both its coordinates are in that range.
    return view.z > 0 && Vec2(view) == glm::clamp(Vec2(view), 0.0f, 1.0f);
  }

  // Below what it is about, while that is on the screen, but never among the other buttons.
  void PlaceMenu(size_t choices) {
    constexpr float kChoiceWidth = 196, kLowest = 264, kSide = 24, kTop = 210;
    const auto place = MapOrders::Inst().MenuPlace();
    const bool isSeen = !place || IsSeen(*place);
    menu_->SetActive(isSeen);
    // Once its place has left the screen, the menu goes and News is told to take back what it was
    // about. ShowMenu comes here again while there are choices, so the menu can return with the
    // place.
    if (!isSeen) return News::TakeBack(MapOrders::Inst().About());
    // Names hang from a point that sinks as the camera comes near.
    const host::Vec3 name = place.value_or(host::Vec3(0)) + MapMainUIProxyShared::CastleNameOffset;
    const Vec2 share = place ? Vec2(MapMod::Engine().Active->Camera()->WorldToViewportPoint(name)) : Vec2(0.5f, 0);

    // The buttons may keep clear of a notch, which the view doesn't.
    const Vec2 room = play_->Widget()->Size();
    // From a share of the whole screen to units from the room's lower left corner, which needs
    // both to have the same middle. With screen and room at 1280 by 720, a menu without a place
    // has the share (0.5, 0) and gets (640, 0).
    const Vec2 point = (share - 0.5f) * Root()->transform()->rectTransform()->Size() + room / 2.0f;
    // Centres the row under the point: two choices are 392 wide, so (640, 0) becomes (444, -92)
    // when seen from near. The clamp below then lets x run from 24 to 864 and y from 264 to 510,
    // and the menu ends up at (444, 264).
    const Vec2 corner = point - Vec2(kChoiceWidth * float(choices) / 2, MapModMain::Inst().IsSeenFromAfar() ? 64 : 92);
    menu_->Widget()->AnchoredPosition(
        glm::clamp(corner, Vec2(kSide, kLowest), room - Vec2(kChoiceWidth * float(choices) + kSide, kTop)));
  }

  // The client also keeps what the player has seen elsewhere.
  size_t ThingsAround() {
    around_.clear();
    if (const auto& things = MapModMain::Inst().LayerMapObject) things->CollectShowingContent(around_, ~0u, true);
    return around_.size();
  }

  void ShowServer() {
    const char* trouble = WorldMod::Inst().Trouble();
    uint32_t second = TimeMod::Inst().GetServerTime();
    // Once a second is enough, and it spares counting the things around in each frame; a new
    // trouble shows at once. The keys are compared as pointers, so Trouble() should give the same
    // pointer for the same trouble.
    if (shownSecond_ == second && shownTrouble_ == trouble) return;
    shownSecond_ = second;
    shownTrouble_ = trouble;
    if (WorldMod::Inst().IsSilent()) count_->SetLanguageKey("world_lost");
    else count_->SetLanguageParams("world_count", ThingsAround());
    if (!MapMod::Inst().Stands()) loadingText_->SetLanguageKey(trouble ? trouble : "play_loading");
    host::Date date = TimeMod::Inst().GetServerUtcTime();
    time_->Text(TimeMod::Inst().HasSyncServerTime ? host::Format("{0:D2}:{1:D2}:{2:D2}", date.hour, date.minute, date.second)
                                                  : "--:--:--");
  }

  uint32_t shownSecond_ = 0;
  const char* shownTrouble_ = nullptr;

  std::vector<Velkin::BigSceneFx::Content*> around_;
  std::string choiceTexts_[MapOrders::kMostChoices];
  Ptr<GameLabel> title_, loadingText_, time_, count_, caption_, tip_, choiceLabels_[MapOrders::kMostChoices];
  Ptr<GameUIComponent> loading_, done_, play_, captionBox_, tipBox_, redPoint_, moving_, sightList_, menu_;
  Ptr<GameButton> battle_, sights_, choices_[MapOrders::kMostChoices];
};
REGISTER_UI(WorldMod::ScreenName, WorldUI);

}  // namespace SlgGame::Hotfix
