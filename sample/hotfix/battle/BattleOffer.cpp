#include "sample/hotfix/battle/BattleOffer.h"

#include "battle/frames/HBattleMod.h"
#include "facade/Wiring.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/hero_battle.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame::Hotfix {

BattleOffer& BattleOffer::Inst() {
  static BattleOffer inst;
  return inst;
}

void BattleOffer::Wire(bool on) { Wiring{on}(Message::MsgDef::SCHRoundFrameMsg, {this, &BattleOffer::OnFrame}); }

// The client makes nothing of a battle that is off screen, so the way to one comes from its frames.
void BattleOffer::OnFrame(const Facade::Message::Object& message) {
  constexpr float kSilence = 3;  // seconds without a frame, after which it is taken to be over
  const auto* round = MessageAs<Message::SCHRoundFrameMsg>(message);
  const Message::HBattleFrame* frame = round ? round->BatFrame() : nullptr;
  if (!frame || !frame->BatPos() || (IsOpen() && frame->Battleid() != id_)) return;
  if (frame->Stop()) return void(id_ = 0);
  id_ = frame->Battleid();
  until_ = host::Clock::RealTime() + kSilence;
  field_ = Velkin::BigSceneFx::BigSceneUtils::MsgMapPosToClientPosV3(frame->BatPos()->X(), frame->BatPos()->Y(), true);
}

bool BattleOffer::IsOpen() const { return id_ && host::Clock::RealTime() < until_; }

void BattleOffer::Take() {
  leftTrial_ = Trial::Inst().Runs();
  Trial::Inst().Leave();
  const auto& view = MapMod::Engine().Active->currentKnow;
  from_ = view.ViewPos;
  distance_ = view.ViewDist;
  MapPlay::Inst().GoTo({field_.x, field_.z}, BattleWatch::kOverField, Lang::Get("name_battle"), {this, [this, id = id_] {
                                                                                                   taken_ = id;
                                                                                                   News::Clear();
                                                                                                 }});  // its page tells the rest
}

// It ended while he was on the way, and there is nothing to see.
void BattleOffer::TurnBack() {
  const Func<void> tell{this, [] { News::Say("news_battle_missed"); }};
  if (leftTrial_) MapPlay::Inst().GoToCastle("name_own_land", tell);
  else MapPlay::Inst().GoTo({from_.x, from_.z}, distance_, Lang::Get("name_place"), tell);
  tell();
}

void BattleOffer::Update() {
  if (ShowcaseMod::Inst().CoversMap()) taken_ = 0;  // on the way he has turned to something else
  if (!taken_) return;
  if (!IsOpen() || id_ != taken_) {
    taken_ = 0;
    TurnBack();
  } else if (HBattleMod::Inst().GetGroup(taken_)) {
    BattleWatch::Inst().Watch(std::exchange(taken_, 0));
  }
}

}  // namespace SlgGame::Hotfix
