// A player who travels over the map and never looks away: flights, jumps, flings and zooms, while the servers answer late and frames
// take long. In every frame what is in view must show, stay, and be drawn where it is; at the end all must look as on a map that was
// just entered. Only fuzz/play plays this, by hand.
#include <random>

#include "army/MapObjEx.h"
#include "facade/Message.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/device/Device.h"
#include "host/draw/Camera.h"
#include "host/draw/Renderer.h"
#include "host/draw/Shader.h"
#include "host/objects/Loop.h"
#include "host/particles/ParticleSystem.h"
#include "localization/LocalizationMod.h"
#include "messages/game/map_sync.h"
#include "net/NetMod.h"
#include "render/quality/GraphicsSettingMod.h"
#include "render/quality/QualityMod.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

using namespace SlgGame;
using namespace Velkin::BigSceneFx;
using host::Format;
using host::TouchPhase;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;

namespace {

// In frames. What has to load waits for its turn among four at a time.
constexpr int kPatience = 10, kLoads = 90;
// Travel picks one of these on one journey in six, before it sets out.
constexpr const char* kCues[] = {"alliance.join", "alliance.quit", "march.passerBy", "link.drop"};
// The card of what is selected, and a plate that takes its point's new holder when it next comes into view.
constexpr std::string_view kPassed[] = {"UI-HeadCard.prefab", "UI-3DHeadHoldStrongResource.prefab"};

// How far a point is from the middle, by the worse of its two axes: 0 there, 1 at the edge, more
// outside. With the middle at (640, 360), the point (320, 360) gives 0.5.
float Aside(const Vec2& point) {
  const Vec2 aside = glm::abs(point / Tour::Middle() - 1.0f);
  return std::max(aside.x, aside.y);
}

// Moves about at random and watches at the same time. Travel, Go and Distract send input and let
// time go by through Pass. During each frame Watch compares the scene with what should show and
// leaves its first complaint in wrong_, which Pass then checks. All chance comes from one seeded
// generator, so an added or removed draw changes everything that follows.
class Traveller : public host::Tracked {
 public:
  Traveller(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {
    // Listens to what the game sends, to know for which place it last asked the server. The
    // request counts in hundredths of the map's units, hence the division.
    SlgGame::Facade::Message::DoSendMsgDirectly += {this, [this](const SlgGame::Facade::Message::Object& message) {
                                                      if (auto* view = dynamic_cast<Message::CSReqSimpleMapData*>(message.get()))
                                                        asked_ = Vec2(view->ReqX(), view->ReqY()) / 100.0f;
                                                    }};
  }

  // Travels under watch, then notes what shows, leaves the map, enters it again, and expects the
  // same at the same place.
  void Play(int travels) {
    // One of four levels, from Low upwards.
    QualityMod::Inst().Level(QualityLevel(int(QualityLevel::Low) + Below(4)));
    map_.Enter();
    tour_.Announce("TimeoutTime=30s");  // who follows a march for longer than the camera's orders last
    for (int seconds = Below(480); seconds > 0; --seconds) tour_.Frame(1);  // any hour of the day
    // Watched only while travelling: the waits, the leaving and the new entry below would look
    // like things that blink.
    host::Loop::Draw() += {this, &Traveller::Watch};
    while (travels-- > 0) Travel();
    host::Loop::Draw() -= {this, &Traveller::Watch};

    tour_.Wait(8);                                                            // until a show gives the camera back
    if (map_.Camera().ViewDist() < 25) tour_.Tap(map_.kScreen, "Play/Home");  // his castle may be open
    map_.Settle();
    const auto place = map_.Camera().ViewPos();
    const float distance = map_.Camera().ViewDist();
    const host::Quat rotation = map_.Camera().Context().Rotation();  // two fingers may have turned it
    // Within 0.8 of the middle, as what stands right at the edge may be in on one map and out on
    // the other.
    auto here = Seen(0.8f, true);
    tour_.Tap(map_.kScreen, "Top/Back");
    map_.Enter();
    // The rotation has to be restored as well, or other objects would be in view and the lists
    // couldn't agree.
    map_.Camera().ResetPos(place, distance, rotation);
    map_.Settle();
    auto fresh = Seen(0.8f, true);
    // Marches go on meanwhile.
    for (auto* lines : {&here, &fresh})
      std::erase_if(*lines, [](auto& line) { return MapObjRule::ToClientObjType(std::atoll(line.c_str())) == eMapObjType::March; });
    // Compared both ways: this finds what was left over from the travels, the next line what they
    // lost. A widget whose text differs fails here, as the text is part of its line.
    for (const auto& line : here) tour_.Check(fresh.contains(line), "this shows on a fresh map, too: " + line);
    for (const auto& line : fresh) tour_.Check(here.contains(line), "this shows as on a fresh map: " + line);
    // Travel may have changed the size of the window; the stops that follow get the usual one.
    tour_.Resize(1280, 720);
  }

 private:
  // What WatchBlinks remembers of one line of Seen: whether it shows, and since which frame.
  struct Sight {
    bool shows;
    // 0 where the time doesn't count, because the change happened out of sight or at the first
    // look.
    int since;
  };

  // From 0 to end - 1. The end must be above 0, as it is a divisor.
  int Below(int end) { return int(random_() % unsigned(end)); }
  bool OneIn(int count) { return Below(count) == 0; }

  // All time that the traveller spends himself goes through here, so the complaints of each such
  // frame are raised at once, together with the journey that led to them.
  void Pass(int frames) {
    while (frames-- > 0) {
      // On a slow journey the game gets a tenth of a second in each frame, so all that is timed
      // makes large steps.
      tour_.Frame(slow_ ? 0.1f : Tour::FrameSeconds);
      WatchCanvases();
      tour_.Check(wrong_.empty(), Format("{0} ({1})", wrong_, told_));
    }
  }

  // One journey: perhaps a new window size and some news, then a way of moving, perhaps with
  // silent servers, and perhaps a distraction. One in four ends with a rest and a check of what
  // the game asked for and has received.
  void Travel() {
    constexpr float kDistances[] = {15, 30, 50, 80, 180, 400, 600};
    // x from 620 to 769 and z from 360 to 559.
    const Vec3 to(620 + Below(150), 105, 360 + Below(200));
    // From 0.5 to 2.4 seconds.
    const float distance = kDistances[Below(std::size(kDistances))], seconds = 0.5f + float(Below(20)) / 10;
    slow_ = OneIn(8);
    if (OneIn(10)) tour_.Resize(800 + Below(480), 450 + Below(270));
    if (OneIn(6)) map_.Cue(kCues[Below(std::size(kCues))]);
    const int kind = Below(10);
    // Made before moving, so that a complaint on the way can already name the journey.
    told_ = Format("travel {0} to {1}, {2}, {3} away, in {4} s", kind, to.x, to.z, distance, seconds);
    std::printf("flights: at %d, %s\n", host::Clock::FrameCount(), told_.c_str());
    auto go = [&] {
      Go(kind, to, distance, seconds);
      Pass(Below(60));
    };
    // They may be silent for several hops.
    auto hop = [&] {
      for (int hops = Below(5); hops > 0; --hops) {
        // Tells WatchBlinks that the view was moved on purpose; what changes just after that is no
        // fault.
        jumped_ = host::Clock::FrameCount();
        // Up to 40 to each side of the goal, so the hops ask for overlapping parts of the map.
        map_.Camera().ResetPos(to + Vec3(Below(80) - 40, 0, Below(80) - 40), distance);
        Pass(Below(20));
      }
      go();
    };
    OneIn(4) ? tour_.WhileServersStand(hop) : go();
    if (OneIn(3)) Distract();
    // Resting each time would let everything catch up, and the next journey would never start in
    // the middle of things.
    if (!OneIn(4)) return;
    tour_.Until("the game is connected", [] { return VlkGame::NetMod::S_bConnected(); });
    map_.Settle();
    const Vec3 view = map_.Camera().ViewPos();
    const auto& registry = MapObjMgrMod::Inst();
    // The two are equal only when nothing older than the last complete answer is still shown.
    tour_.Check(registry.OldestShownSerial() == registry.LastCompleteSerialNumInLod2(), "what the last answer left out is hidden");
    // Soldiers are looked for only on the nearer levels; a march that isn't in the Show state may
    // be without them.
    if (map_.Scene().currentKnow.CurrentViewLod <= 2)
      for (auto* march : map_.InView(eMapObjType::March))
        tour_.Check(march->ecsState != eObjECSState::Show || MapObjEx::GetArmyTotalMembers(march->id) > 0,
                    Format("march {0} has soldiers ({1})", march->id, told_));
    // The server answers for more than is seen.
    tour_.Check(glm::distance(asked_, Vec2(view.x, view.z)) < (map_.Scene().currentKnow.CurrentLod < 3 ? 35 : 65),
                Format("the server is asked for the place where he ends ({0})", told_));
  }

  // What comes between, perhaps while he still flies.
  void Distract() {
    constexpr const char* kShows[] = {"Orbit", "Tower", "Flyover", "Mountains"};
    constexpr const char* kNews[] = {"battle.own", "battle.other", "march.attack", "march.hunt", "march.gather", "castle.burn"};
    // 0 to 9 have a case of their own, and 10 falls to the default.
    const int kind = Below(11);
    std::printf("flights: at %d, distraction %d\n", host::Clock::FrameCount(), kind);
    // Added to the journey and not put in its place, as both may have led to a complaint.
    told_ += Format(", then {0}", kind);
    switch (kind) {
      case 0: QualityMod::Inst().Level(QualityLevel(int(QualityLevel::Low) + Below(4))); break;
      case 1: LocalizationMod::Inst().SetLang(OneIn(2) ? GameLanguage::English : GameLanguage::ChineseSimplified, false); break;
      case 2: tour_.PutAway(float(Below(60))); break;
      case 3:
        // Leaves for the server list and comes back through it, wherever the camera was.
        tour_.Tap(map_.kScreen, "Top/Back");
        tour_.ToServerList();
        tour_.Tap("UI-ServerList.prefab", "Bottom/Enter");
        tour_.Until("the map has loaded", [&] { return tour_.Node(map_.kScreen, "Play"); }, 60);
        break;
      case 4:
        tour_.Tap(map_.kScreen, "Play/Town");
        Pass(Below(120));
        break;
      case 5:
        tour_.Tap(map_.kScreen, "Play/Move");
        Pass(10 + Below(120));
        // Marked before the second tap, so that what this tap brings or takes away isn't reported
        // as blinking.
        jumped_ = host::Clock::FrameCount();
        tour_.Tap(map_.kScreen, "Play/Move");
        break;
      case 6:
        tour_.Tap(map_.kScreen, "Play/Sights");
        tour_.Tap(map_.kScreen, Format("Play/SightList/{0}", kShows[Below(std::size(kShows))]));
        Pass(Below(200));
        break;
      case 8:
        for (int pinches = 1 + Below(3); pinches > 0; --pinches) {
          // Each call gives a new point, up to 250 and 150 from the middle, so the two fingers may
          // pinch, turn and drag all at once.
          auto finger = [&] { return tour_.Middle() + Vec2(Below(500) - 250, Below(300) - 150); };
          tour_.TwoFingers(finger(), finger(), finger(), finger(), 0.1f * float(1 + Below(10)));
        }
        break;
      case 9:
        map_.Cue("alliance.quit");  // the fresh server knows of none
        tour_.Announce("connection lost");
        // He goes on travelling while the server is dead, so the connection comes back to a view
        // that has moved.
        tour_.WhileGameServerIsDead([&] {
          Go(Below(10), {685, 105, 432}, 50, 1);
          Pass(Below(200));
        });
        tour_.Wait(20);
        break;
      case 7: map_.Cue(kNews[Below(std::size(kNews))]); break;
      default: {
        const auto castles = map_.InView(OneIn(2) ? eMapObjType::Castle : eMapObjType::ResMine);
        // There may be none in view, so the list is looked at before its first entry. One near the
        // edge is left alone.
        if (!castles.empty() && Aside(Tour::PointOf(castles[0]->Position())) < 0.6f)
          tour_.Tap(Tour::PointOf(castles[0]->Position()));
      }
    }
    Pass(Below(60));
  }

  // Carries out one of ten ways to move. Some return before the movement has ended, so the next
  // input can cut into it.
  void Go(int kind, const Vec3& to, float distance, float seconds) {
    constexpr auto kSmooth = Interpolation::Method::SimulatedAccelerationAndDeceleration;
    switch (kind) {
      case 0:
      case 1:
      case 2: {
        // Kind 0 only flies; 1 and 2 zoom on the way. Both orders are queued before Execute, so
        // that they start together.
        auto& orders =
            *BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root())->Camera->GetComponent<CameraControlCommandQueueComponent>();
        orders.Push_MoveView(to, seconds, -1, kSmooth);
        if (kind) orders.Push_Zooming_Parallel(distance, seconds, -1, kSmooth);
        orders.Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
        // For a flight of 2 seconds this passes 0 to 79 frames.
        return Pass(Below(int(seconds * 40)));  // he may have something else in mind by then
      }
      case 3: tour_.Tap(map_.kScreen, "Play/Home"); return Pass(50);
      // Without a flight between, everything in view may change at once, hence the mark.
      case 4: jumped_ = host::Clock::FrameCount(); return map_.Camera().ResetPos(to, distance);
      case 5:
        // Five moves, one in each frame, and the finger is lifted at the last point without a
        // pause, so the map is let go while it still has speed.
        for (int flings = 1 + Below(4); flings > 0; --flings) {
          const Vec2 step = Vec2(Below(100) - 50, Below(60) - 30);
          host::Input::SendTouch(0, TouchPhase::Began, tour_.Middle());
          Pass(1);
          for (int i = 1; i < 6; ++i) {
            host::Input::SendTouch(0, TouchPhase::Moved, tour_.Middle() + step * float(i));
            Pass(1);
          }
          host::Input::SendTouch(0, TouchPhase::Ended, tour_.Middle() + step * 5.0f);
          Pass(10);
        }
        return;
      // The finger stays down through several changes of direction, with rests between them, and
      // is lifted only at the end.
      case 6: {  // to and fro, with his finger down
        host::Input::SendTouch(0, TouchPhase::Began, tour_.Middle());
        Pass(1);
        Vec2 at = tour_.Middle();
        for (int turns = 1 + Below(6); turns > 0; --turns) {
          const Vec2 step(Below(80) - 40, Below(50) - 25);
          for (int i = 0; i < 8; ++i) {
            // Kept 20 inside the edges, since the steps add up and would otherwise run off the
            // screen.
            at = glm::clamp(at + step, Vec2(20), 2.0f * tour_.Middle() - 20.0f);
            host::Input::SendTouch(0, TouchPhase::Moved, at);
            Pass(1);
          }
          Pass(Below(20));
        }
        host::Input::SendTouch(0, TouchPhase::Ended, at);
        return Pass(5);
      }
      // Marches move and may be gone from the middle, or there may be none; then this way of
      // moving does nothing.
      case 7: {
        const auto marches = map_.InView(eMapObjType::March);
        if (!marches.empty() && Aside(Tour::PointOf(marches[0]->Position())) < 0.5f) {
          tour_.Tap(Tour::PointOf(marches[0]->Position()));
          Pass(Below(90));
        }
        return;
      }
      default:
        host::Input::SendMouseMove(tour_.Middle());
        // The direction is chosen once at the start, by whether he is further than 100 away, so
        // one turn of the wheel doesn't reverse halfway.
        for (int notches = Below(30), way = map_.Camera().ViewDist() > 100 ? 1 : -1; notches > 0; --notches) {
          host::Input::SendScroll({0, way});
          Pass(1 + Below(3));
        }
    }
  }

  // Called while a frame is drawn. Between two maps there is no scene or no world, and nothing to
  // look at.
  void Watch() {
    if (!ActiveScene() || !NodeHelper::World) return;
    WatchNodes(ActiveScene()->currentKnow);
    WatchBlinks(ActiveScene()->currentKnow);
    WatchHidden();
  }
  void Complain(const std::string& what) {
    // The first complaint is kept, as later ones may only follow from it.
    if (wrong_.empty()) wrong_ = what;
  }

  // Land, woods and objects.
  void WatchNodes(const Knowledge& know) {
    auto& entities = NodeHelper::World->Entities();
    // Nodes with an older serial belong to an answer that has been replaced, and are no longer
    // expected to show.
    const int serial = MapObjMgrMod::Inst().OldestShownSerial();
    // Built anew in each frame from those that are still late. One good frame drops a node from
    // it, so only frames in a row add up.
    std::map<int64_t, int> late;
    for (auto& [handle, entity] : NodeHelper::GetNodeEnumerator()) {
      const auto* place = entities.Find<CPos>(entity);
      const auto* levels = entities.Find<CViewLodMask>(entity);
      const auto* named = entities.Find<CDataSerial>(entity);
      const auto* info = entities.Find<CObjInfo>(entity);
      // Passes over what needn't show: nodes near the edge or outside, those made invisible, those
      // beyond the view's radius, on another level or out of date. The mask has one bit for each
      // level: 6 stands for levels 1 and 2, so 6 >> 2 & 1 is 1, and 6 >> 3 & 1 is 0.
      if (!place || !info || Aside(Tour::PointOf(place->Value)) > 0.7f || entities.HasComponent<CForceInvisible>(entity) ||
          GroundDistanceSqr(place->Value, know.ViewPos) > know.ViewRadius * know.ViewRadius ||
          (levels && !(levels->Value >> know.CurrentViewLod & 1)) || (named && named->Value < serial))
        continue;
      // The layer or its content may be missing; such a node isn't judged.
      const Layer* layer = LayerSystem::Inst().GetLayer(info->LayerID);
      const Content* content = layer ? layer->GetContentByKey(info->ObjID) : nullptr;
      if (!content || (content->ViewState() == eViewContentState::Showing && content->IsLoaded())) continue;
      // Content that is already Showing has only to load and gets 90 frames; content that hasn't
      // even been told to show gets 10.
      if ((late[handle] = late_[handle] + 1) > (content->ViewState() == eViewContentState::Showing ? kLoads : kPatience))
        Complain(Format("{0} of {1} doesn't show", info->ObjID, layer->Name));
    }
    late_ = std::move(late);
  }

  // Of what is hidden, no part may stay behind.
  void WatchHidden() {
    // Like late in WatchNodes, this forgets a part as soon as it is gone for one frame.
    std::map<std::string, int> left;
    for (const auto& one : Seen(1, false)) {
      // The lines of Seen begin with the object's id, and atoll stops at the space after it.
      const ObjectDataBase* object = MapObjMgrMod::Inst().GetObject(std::atoll(one.c_str()));
      if (object && object->baseContent && object->baseContent->ViewState() == eViewContentState::Hide &&
          !one.ends_with("Ring(Clone)") && (left[one] = left_[one] + 1) > kLoads)
        Complain(one + " stays though its object is hidden");
    }
    left_ = std::move(left);
  }

  // What comes or goes for a few frames, though the view's level stays.
  void WatchBlinks(const Knowledge& know) {
    const int frame = host::Clock::FrameCount();
    const auto* castle = MapCastle::MyCastle;
    // The view's level together with the state of his own castle, as a change of either one brings
    // and removes things in plenty. Without a castle the second half stays at its default.
    const std::pair level(know.CurrentViewLod,
                          castle ? Collapsiable::CollapsibleMod::Inst().GetCollapsibleRoot(castle->id)->CurrentState()
                                 : Collapsiable::eCollapsibleState());
    // exchange stores the new value and gives back the old one, so this is true only in the frame
    // of the change.
    if (std::exchange(level_, level) != level) jumped_ = frame;
    // All is loaded anew.
    const bool connected = VlkGame::NetMod::S_bConnected();
    // Lies 30 frames ahead, so the excuse covers the time of loading too, both when the connection
    // is lost and when it returns.
    if (std::exchange(connected_, connected) != connected) jumped_ = frame + 30;
    // Reaches far over the edges, so that something which only slides off the screen isn't taken
    // for gone.
    const auto seen = Seen(100, false);
    // At the first look everything counts as there already. What turns up later is entered as not
    // showing, and the loop below flips it in the same frame.
    const bool isFirst = sights_.empty();
    for (const auto& one : seen) sights_.try_emplace(one, Sight{isFirst, 0});
    for (auto& [name, sight] : sights_) {
      if (sight.shows == seen.contains(name)) continue;
      // Who leaves the screen, or the server's view, isn't gone.
      const ObjectDataBase* object = MapObjMgrMod::Inst().GetObject(std::atoll(name.c_str()));
      // An object that is no longer known has no place, and so isn't in sight.
      const bool inSight = object && Aside(Tour::PointOf(object->Position())) < 0.7f;
      // Last changed in frame 500 and again in 505, with the last jump at 490: 5 is less than 8
      // and 500 is over 492, so it is reported. With the jump at 499 it wouldn't be.
      if (inSight && frame - sight.since < 8 && sight.since > jumped_ + 2)
        Complain(Format("{0} {1} for {2} frames", name, sight.shows ? "shows" : "is gone", frame - sight.since));
      // Since 0 can't be later than a jump, so after a change out of sight the next one isn't
      // reported either.
      sight = {!sight.shows, inSight ? frame : 0};
    }
  }

  void WatchCanvases() {
    for (host::Canvas* root : host::Canvas::Sorted())
      for (host::Canvas* canvas : root->gameObject()->GetComponentsInChildren<host::Canvas>(false)) {
        // Compares where the canvas has the node, brought into the world by its matrix, with where
        // the node's transform is now. The length of the first column is one unit of the canvas in
        // the world, and more than that is too far.
        const host::Mat4& world = canvas->transform()->World();
        for (const auto& node : canvas->Tree().Nodes())
          if (node.shown && Aside(Tour::PointOf(node.rect->gameObject())) < 1 &&
              glm::distance(world * node.place[3], host::Vec4(node.rect->Position(), 1)) > glm::length(world[0]))
            Complain(Format("{0} of {1} is drawn where it was", node.rect->Name(), canvas->transform()->Name()));
      }
  }

  // A line for each widget over an object and for each part of its model.
  static std::set<std::string> Seen(float within, bool texts) {
    std::set<std::string> seen;
    for (const auto& list : GameSceneUIMod::Inst().UpdateFollowList)
      for (const auto& ui : list) {
        // Given a pointer, any_cast returns null where the parameter is of another type, so
        // widgets that don't follow an object drop out.
        auto* object = std::any_cast<ObjectDataBase*>(&ui->Parameter);
        if (!object || !*object || ui->State != E3DUIState::Showing || !ui->VisibleInHierarchy() ||
            std::ranges::count(kPassed, ui->ResName) || ui->gameObject->transform()->LocalScale().x < 0.01f ||
            Aside(Tour::PointOf(ui->gameObject)) > within)
          continue;
        // The id comes first, as the callers read it back from the line.
        std::string line = Format("{0} {1}", (*object)->id, ui->ResName);
        // Texts are wanted only for the comparison of two maps. What has a colon is taken for a
        // clock, which would differ by then.
        for (auto* part : ui->gameObject->GetComponentsInChildren<host::TextGraphic>(false))
          if (texts && part->text().find(':') == std::string::npos) line += "|" + part->text();  // no clock
        seen.insert(line);
      }
    const auto& all = MapObjMgrMod::Inst().AllMapObjs();
    for (int slot = 0; slot < all.IndexedListCount(); ++slot) {
      auto* content = all[slot] ? dynamic_cast<CommonContent*>(all[slot]->baseContent) : nullptr;
      // Without loaded content there is no model whose parts could be listed.
      if (!content || !content->MainGO() || Aside(Tour::PointOf(all[slot]->Position())) > within) continue;
      for (auto* part : content->MainGO()->GetComponentsInChildren<host::Renderer>(false))
        // What has loaded keeps the effects of its quality.
        if (part->ActiveAndEnabled() && part->gameObject()->Name() != "Windows" &&
            !(texts && part->gameObject()->GetComponent<host::ParticleSystem>()))
          seen.insert(Format("{0} {1}", all[slot]->id, part->gameObject()->Name()));
    }
    // The camera and the graphics belong to no object, so the watchers, which ask without texts,
    // don't get them.
    if (!texts) return seen;
    const host::Camera& eye = *host::Camera::Main();
    // Rounded to one or two places, so that tiny differences in the numbers seldom make two lines
    // differ.
    seen.insert(Format("0 the camera sees layers {0}, {1:F1} wide, from {2:F1} to {3:F1}, ahead by {4:F2}", eye.CullingMask(),
                       eye.FieldOfView(), eye.NearClip(), eye.FarClip(), eye.transform()->Forward().z));
    const auto& graphics = GraphicsSettingMod::Inst();
    seen.insert(Format("0 it draws at scale {0:F1}, with shadows up to {1:F1}, and grass of height {2:F1}", graphics.RenderScale(),
                       graphics.ShadowDistance(), host::Shader::Globals().GetFloat("_GrassShrink")));
    return seen;
  }

  Tour& tour_;
  OnTheMap map_{tour_};
  std::mt19937 random_;
  // Drawn anew for each journey; Pass reads it, also during a distraction.
  bool slow_ = false;
  // The place of the last request, in units of the map; Travel holds it against where the view
  // came to rest.
  Vec2 asked_{0};
  // The journey so far, and the first thing that went wrong on it; nothing empties the second.
  std::string told_, wrong_;
  std::map<int64_t, int> late_;      // for how many frames nodes haven't shown
  std::map<std::string, int> left_;  // for how many frames parts have stayed without their object
  // Keeps those that are gone, too, as a return after a few frames can only be told from their
  // last change.
  std::map<std::string, Sight> sights_;
  std::pair<int, Collapsiable::eCollapsibleState> level_;
  // The frame of the last excuse for changes; it may lie in the future after a change of the
  // connection.
  int jumped_ = 0;
  bool connected_ = true;
};

// Twenty journeys. As the seed is read without a test, this relies on being listed only when the
// variable is set.
void Play(Tour& tour) { Traveller(tour, unsigned(std::atoi(std::getenv("MISCHIEF_SEED")))).Play(20); }

// Evaluated at start-up. Without the seed the left side is false, and the stop is never added.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"flights", "travels over the map", Play}), true);

}  // namespace
