/*
 * Runs a link puzzle board and a small battle beside it. Begin loads the level, joins the card
 * buttons and hooks the handlers to the puzzle's events; after that EachFrame must run every frame
 * to uncover the board and keep its rectangle current. A finished chain goes from OnChain through
 * Throw and Show, which load one flying gem for each plain chip, and only its landing calls Hit,
 * which changes the life and a gauge and redraws both. Cards act on the board itself and get their
 * stars from OnFlyFromCard. OnDestroyed takes the hooks off and drops the effects still in flight.
 */
#include "sample/hotfix/puzzle/LinkUI.h"

#include "engine/core/TimerMod.h"
#include "facade/CardBattle.h"
#include "facade/Link.h"
#include "facade/Wiring.h"
#include "game/LayerConst.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/device/Screen.h"
#include "localization/Lang.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/spine/SpineGraphicInstance.h"
#include "puzzle/states/FSMControl.h"
#include "puzzle/view/FlyEffects.h"
#include "puzzle/view/LinkConfigHelp.h"
#include "puzzle/view/TipPath.h"
#include "ui/framework/GameObjectUtil.h"

using namespace Assets::AOTAssembly::Game::Link;
using Chess::Common::SpineGraphicInstance;
using host::GameObject;
using VlkGame::TimerMod;

namespace SlgGame::Hotfix {
namespace {

using Hooks = Facade::Link;

constexpr int kCards = 6, kEffectOrder = 21;

// Goes by the chip's colour, so chips of one colour share a result. Throw and Hit use it as a
// gauge number that counts from 1.
int32_t EquipOf(int32_t chipId) {
  return LinkConfigHelp::ChipFromColorGetId(LevelConf::GetInstance().GetChipColor(uint32_t(chipId)));
}

// The right anchor runs from 0.08 to 1, so a small part still shows a visible stub: a half gives
// 0.08 + 0.46 = 0.54. Zero would leave that stub too, hence the bar is switched off then.
void Fill(host::Transform* bar, float part) {
  bar->gameObject()->SetActive(part > 0);
  bar->rectTransform()->AnchorMax({0.08f + 0.92f * part, 1});
}

}  // namespace

REGISTER_UI(LinkUI::ScreenName, LinkUI);

// Callers use the result at once, so each path named here must exist in the prefab.
host::Transform* LinkUI::Node(const std::string& path) const { return Root()->transform()->Find(path); }

void LinkUI::Begin(const std::string& level, int32_t seed) {
  game_ = Root()->GetComponent<Game>();
  game_->LoadLevel(level);
  game_->LevelSeed(seed);
  game_->BounsTypes({BonusNone, FreeKickX3, FreeKickX5, FreeKickX9});
  for (int card = 1; card <= kCards; ++card)
    Node(Format("Cards/Card{0}", card))->GetComponent<host::Button>()->OnClick += {this, [this, card] { PlayCard(card); }};
  // The board stays covered until EachFrame finds all its gems drawn.
  Node("mask")->GetComponent<host::Canvas>()->Enabled(false);
  Hook(true);
  // Puts the full life and the empty gauges on the screen before anything has hit.
  ShowBars();
}

// The hooks go first, so that no event can start a new effect while the old ones are dropped.
void LinkUI::OnDestroyed() {
  Hook(false);
  effects_.clear();
  UILogicBase::OnDestroyed();
}

void LinkUI::Hook(bool on) {
  // The flag decides whether the pairs below are joined or parted, so one list serves both ways
  // and a handler added to it is also removed.
  const Wiring wire{on};
  wire(LevelLogicDelegate::Inst().OnWaitStateEnter, {this, &LinkUI::OnWait});
  wire(Facade::CardBattle::OnCastNoramlSkillBall, {this, &LinkUI::OnChain});
  wire(Hooks::OnSelectMoreChip, {this, &LinkUI::OnChainColor});
  wire(Hooks::OnCancelSelectMoreChip, {this, &LinkUI::OnChainDropped});
  wire(Hooks::OnSelectNumChange, {this, &LinkUI::OnChainLength});
  wire(Hooks::OnPressUp, {this, &LinkUI::OnLetGo});
  wire(Hooks::OnAddUIEffect, {this, &LinkUI::OnAddUIEffect});
  wire(Hooks::OnChipFlyEffect, {this, &LinkUI::OnChipFlyEffect});
  wire(Hooks::OnFlyEffectToBrokenChip, {this, &LinkUI::OnFlyToStone});
  wire(Hooks::OnChipFlyEffectToChip, {this, &LinkUI::OnFlyFromCard});
  if (!on) return;  // the others are skipped once this screen is gone
  // These are assigned, not added: each holds one handler, and the next screen's Hook replaces it.
  Hooks::OnAddChip = {this, [this] { OnChainLength(1); }};
  Hooks::StopChipTip = {this, [this] { Say(Lang::Get("puzzle_link")); }};
  Hooks::GetEColorEquipIsUnlock = {this, [](EColor) { return true; }};
  // Purple counts as new until OpenNewColor has run; no other colour ever does.
  Hooks::IsColorFirstUnLock = {this, [this](EColor color) { return color == ColorPurple && purpleIsNew_; }};
  Hooks::ShowChipSpineTip = {this, [this] {
                               // A path of one chip is no chain, so it gives no tip and the caller
                               // gets false.
                               const bool found = game_->displayLevel->longestPath.size() > 1;
                               if (found) Say(Lang::Get("puzzle_try"));
                               return found;
                             }};
}

void LinkUI::EachFrame() {
  // A spare gem of the last board comes some frames before the others: they show together.
  auto* canvas = Node("mask")->GetComponent<host::Canvas>();
  // Once the canvas is on, this test is not made again, so gems that come later do not hide the
  // board.
  if (!canvas->Enabled() && game_->ServerLevel())
    canvas->Enabled(std::ranges::all_of(game_->ServerLevel()->ChessBoard()->Cells(), [this](const Cell* cell) {
      // An empty cell counts as ready; a gem without its graphic holds back the whole board.
      const DisplayChipBase* gem = game_->displayLevel->GetChip(cell->Pos);
      return !gem || gem->Graphic();
    }));
  host::Transform* board = Node("mask/root");
  // Scale and screen size together stand for the layout. The remembered values start at zero, so
  // the first frame with a real screen size refreshes the rectangle, and later ones do so only
  // after a change.
  Vec3 scale = board->LossyScale() * float(host::Screen::Height()), place(host::Screen::Width(), host::Screen::Height(), 0);
  if (scale == boardScale_ && place == boardPlace_) return;
  boardScale_ = scale;
  boardPlace_ = place;
  game_->RefreshRect();
}

void LinkUI::Advise() {
  // The order matters: a lit guide outranks a stuck board, and only without either comes the
  // general hint.
  Say(Lang::Get(guided_ ? "puzzle_shine" : game_->ServerLevel()->ChessBoard()->NeedReshuffle() ? "puzzle_stuck" : "puzzle_link"));
}

void LinkUI::OnWait() {
  // The exchange gives the old value, so this is true at the first wait alone. Later waits change
  // the caption only if the board needs a reshuffle.
  const bool first = !std::exchange(waited_, true);
  if (first || game_->ServerLevel()->ChessBoard()->NeedReshuffle()) Advise();
  if (!first) return;
  Node("Foe/Slime")->GetComponent<SpineGraphicInstance>()->Play("idle", true);
  TimerMod::SetTimeout({this, &LinkUI::OpenNewColor}, 1);
}

void LinkUI::OpenNewColor() {
  // From here IsColorFirstUnLock answers false for purple too. Nothing sets the flag again, so the
  // opening happens once for each screen.
  purpleIsNew_ = false;
  game_->displayLevel->PlayChipOpenEffect({LinkConfigHelp::ChipFromColorGetId(ColorPurple)});
}

// Does nothing unless the level waits for the player. The path is searched anew at each call,
// since the board may have changed since the last one.
void LinkUI::ToggleGuide() {
  Level* level = game_->ServerLevel();
  if (!level || !level->FsmControl->IsWaitState()) return;
  std::vector<Position> path = FindTipPath(*level->ChessBoard());
  if (path.size() < 2) return;
  // At most three places are lit: a path of seven is cut to three, a path of two stays whole.
  path.resize(std::min<size_t>(path.size(), 3));
  PositionSet guide(path.begin(), path.end());
  guided_ = !guided_;
  game_->SetGuideChips(guided_ ? &guide : nullptr);
  Facade::CardBattle::SetBallLightEffect({});  // or what the last card lit would shine, too
  // The others are dark then, but for the stones.
  if (guided_)
    for (Position place : path) game_->displayLevel->GetChip(place)->AddBuff(DisplayLevel::LightBuffRes);
  Advise();
}

// Each card is the row of Link_SkillEffect with its number.
void LinkUI::PlayCard(int card) {
  // A card is ignored while the board is busy or another booster is already selected.
  Level* level = game_->ServerLevel();
  if (!level || !level->FsmControl->IsWaitState() || level->ChessBoard()->SelectedBooster) return;
  if (guided_) ToggleGuide();  // the board that it is for goes
  int32_t count;
  EColor color;
  // Cards 3 to 6 share the last branch. The first two calls need places for count and color, but
  // nothing here reads them afterwards.
  if (card == 1) Events::AttackBrokenChip(level, 4, card, count, nullptr);
  else if (card == 2) Events::ClearColorChip(level, 8, card, color, count, nullptr);
  else Events::CommonEffect(level, card, nullptr);
  Facade::CardBattle::SetBallLightEffect({card});
}

// Takes two passes, because a bonus chip may stand anywhere in the chain and its damage holds for
// all the gems. Five plain chips and one FreeKickX3 throw five gems of 3, so 15 in all; without
// the bonus they would do 5.
void LinkUI::OnChain(const std::vector<int32_t>& codes, const std::string&) {
  std::vector<DisplayChipBase*> views;
  int damage = 1;
  for (int32_t code : codes) {
    // A code packs both coordinates in decimal: 305 is the place {3, 5}, which needs the second
    // one below 100.
    DisplayChipBase* view = game_->displayLevel->GetChip({code / 100, code % 100});
    // Bonus chips throw nothing themselves. Each step of bonus_type above FreeKickX3 adds 2, and
    // with several bonuses the last one in the list counts.
    if (view->chip->ChipType() == CtBonus) damage = 3 + 2 * (view->chip->Data()->bonus_type - FreeKickX3);
    else views.push_back(view);
  }
  for (DisplayChipBase* view : views)
    Throw("LinkScore.prefab", game_->CurSelectChipId, view->Object()->transform()->Position(), damage);
  Facade::CardBattle::SetBallLightEffect({});
  Highlight(0);
  if (std::exchange(guided_, false)) game_->SetGuideChips(nullptr);
}

void LinkUI::OnChainLength(int32_t length) { Say(Lang::Get("puzzle_chain", length)); }

void LinkUI::OnLetGo(bool /*guided*/) {
  Highlight(0);
  if (!game_->MatchList().empty()) Advise();
}

// Gauges count from 1, so 0 matches none and brings all five back to their normal size. With 3,
// the third grows to 1.25 and the others shrink back.
void LinkUI::Highlight(int32_t equipType) {
  for (int gauge = 1; gauge <= std::ssize(gauges_); ++gauge)
    Node(Format("Foe/Gauge{0}/Gem", gauge))->LocalScale(Vec3(gauge == equipType ? 1.25f : 1));
}

void LinkUI::Hit(int32_t equipType, int damage) {
  // equipType must be 1 to 5; at throws for anything else, 0 included.
  int& gauge = gauges_.at(size_t(equipType - 1));
  // The surplus is lost: 19 and a damage of 3 give 20.
  gauge = std::min(gauge + damage, kFullGauge);
  // Taken before the damage, to tell the blow that fells the slime from those that land while it
  // lies. The latter still fill their gauge, but start no second fall and no second timer.
  const bool stands = life_ > 0;
  life_ = std::max(life_ - damage, 0);
  ShowBars();
  if (!stands) return;
  auto* slime = Node("Foe/Slime")->GetComponent<SpineGraphicInstance>();
  if (life_ > 0) return slime->Play("hit", false, [slime] { slime->Play("idle", true); });
  slime->Play("fall", false);
  Say(Lang::Get("puzzle_won"));
  constexpr float kLies = 4;
  TimerMod::SetTimeout({this, &LinkUI::GrowBack}, kLies);
}

void LinkUI::GrowBack() {
  // Set before the animation ends, so gems that land while the slime grows already hurt it. The
  // gauges keep what they have.
  life_ = kLife;
  ShowBars();
  auto* slime = Node("Foe/Slime")->GetComponent<SpineGraphicInstance>();
  slime->Play("grow", false, [slime] { slime->Play("idle", true); });
}

// Draws everything from life_ and gauges_ alone, so it must follow each change of them. The casts
// keep the fraction: 150 of 200 is 0.75, where whole numbers would give 0.
void LinkUI::ShowBars() {
  Node("Foe/Won")->gameObject()->SetActive(life_ == 0);
  Fill(Node("Foe/Life/Fill"), float(life_) / kLife);
  Node("Foe/Life/Text")->GetComponent<host::Text>()->text(Format("{0} / {1}", life_, kLife));
  for (size_t i = 0; i < gauges_.size(); ++i) Fill(Node(Format("Foe/Gauge{0}/Bar/Fill", i + 1)), float(gauges_[i]) / kFullGauge);
}

// Loads an effect, places it at a point of the world and hands it to shown with a function that
// removes it. The ids are never reused, so a late removal cannot hit another effect.
void LinkUI::Show(Effect asset, const Vec3& point, Func<void, GameObject*, const Func<void>&> shown) {
  uint64_t id = ++lastEffect_;
  // The map owns the resource through a pointer, so the reference caught below stays good while
  // other entries come and go.
  GameObjectResource& effect = *(effects_[id] = SkeletonView::NewResource(asset));
  // Attached before Load, so that a load which ends at once is not missed.
  effect.OnResLoaded += [this, id, &effect, point, shown] {
    if (!effect.GameObject()) return;
    host::Transform* layer = Node("Flights");
    SkeletonView::Place(*effect.GameObject(), layer, layer->InverseTransformPoint(point));
    effect.GameObject()->SetLayerRecursively(LayerConst::Layer_UI);
    VlkGame::UIUtil::GameObjectUtil::SetSortingLayer(effect.GameObject(), 0, kEffectOrder);
    // Erasing the entry destroys the resource, which is why users of remove call it as their last
    // step.
    shown(effect.GameObject(), {this, [this, id] { effects_.erase(id); }});
  };
  effect.Load();
}

void LinkUI::OnAddUIEffect(Effect asset, GameObject* chip) {
  Show(asset, chip->transform()->Position(), [](GameObject*, const Func<void>& remove) { TimerMod::SetTimeout(remove, 1); });
}

void LinkUI::OnChipFlyEffect(Effect asset, int32_t chipId, const Vec3& from) { Throw(asset, chipId, from, 1); }

void LinkUI::Throw(Effect asset, int32_t chipId, const Vec3& from, int damage) {
  // The gauge number is worked out now and kept by value, since the selection may be another one
  // when the gem has loaded.
  Show(asset, from, [this, equip = EquipOf(chipId), damage](GameObject* gem, const Func<void>& remove) {
    host::Transform* place = gem->transform();
    place->Find("Body")->GetComponent<host::Image>()->Sprite(
        Node(Format("Foe/Gauge{0}/Gem", equip))->GetComponent<host::Image>()->Sprite());
    // The flight moves in local coordinates, so the slime's place is converted into the space of
    // the gem's parent.
    Vec3 slime = place->Parent()->InverseTransformPoint(Node("Foe/Slime")->Position());
    gem->GetComponent<ScoreFlyEffect>()->Fly(place->LocalPosition(), slime, {this, [=, this](float) {
                                                                               Hit(equip, damage);
                                                                               remove();
                                                                             }});
  });
}

void LinkUI::OnFlyFromCard(Effect asset, int32_t card, const Vec3& to, const Func<void>& arrived) {
  // Target and callback are copied, because the references may be gone when the load ends. On
  // landing arrived runs first, then the star is removed.
  Show(asset, Node(Format("Cards/Card{0}", card))->Position(), [to, arrived](GameObject* star, const Func<void>& remove) {
    auto* flight = star->GetComponent<ChargeChipFlyEffect>();
    flight->SetChip();
    flight->ChargeAnim(star->transform()->Parent()->InverseTransformPoint(to), 0, [=](ChargeChipFlyEffect*) {
      arrived();
      remove();
    });
  });
}

}  // namespace SlgGame::Hotfix
